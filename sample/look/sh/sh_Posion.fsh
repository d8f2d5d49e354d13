// Poisoned: sickly green, with patches that rise.
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform sampler2D u_texture0;
uniform float u_time;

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
    float blot = smoothstep(0.45, 0.75, noise(v_texCoord * 9.0 + vec2(0.0, u_time * 1.5)));
    vec3 green = light * vec3(0.45, 1.15, 0.35) + blot * picture.a * vec3(0.1, 0.3, 0.0);
    gl_FragColor = vec4(min(mix(picture.rgb, green, 0.8), picture.a), picture.a);
}
