// Being sent away: the shape crumbles and glows where it breaks.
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
    float grain = 0.7 * noise(v_texCoord * 12.0) + 0.3 * noise(v_texCoord * 30.0);
    float rest = grain - 0.32 - 0.12 * sin(u_time * 1.5) + 0.3 * (v_texCoord.y - 0.5);
    float solid = step(0.0, rest);
    vec3 rim = vec3(0.9, 0.45, 1.0) * (1.0 - smoothstep(0.0, 0.08, rest));
    gl_FragColor = vec4(min(picture.rgb + rim * picture.a, picture.a), picture.a) * solid;
}
