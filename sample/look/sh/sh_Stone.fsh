// Turned to grey, grained stone.
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform sampler2D u_texture0;

float random(vec2 at)
{
    return fract(sin(dot(at, vec2(12.9898, 78.233))) * 43758.5453);
}

float noise(vec2 at)
{
    vec2 cell = floor(at);
    vec2 f = fract(at);
    f = f * f * (3.0 - 2.0 * f);
    return mix(mix(random(cell), random(cell + vec2(1.0, 0.0)), f.x),
        mix(random(cell + vec2(0.0, 1.0)), random(cell + vec2(1.0, 1.0)), f.x), f.y);
}

void main()
{
    vec4 picture = v_fragmentColor * texture2D(u_texture0, v_texCoord);
    float light = dot(picture.rgb, vec3(0.299, 0.587, 0.114));
    float grain = 0.6 * noise(v_texCoord * 40.0) + 0.4 * noise(v_texCoord * 130.0);
    vec3 stone = (0.25 * picture.a + 0.7 * light) * (0.7 + 0.5 * grain) * vec3(0.98, 0.96, 0.92);
    gl_FragColor = vec4(min(stone, picture.a), picture.a);
}
