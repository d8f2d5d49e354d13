// Seen through clear, glittering ice.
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
    vec2 facet = vec2(noise(floor(v_texCoord * 14.0)), noise(floor(v_texCoord * 14.0) + 7.0)) - 0.5;
    vec4 picture = v_fragmentColor * texture2D(u_texture0, v_texCoord + facet * 0.03);
    float glitter = pow(0.5 + 0.5 * sin(u_time * 2.0 + (facet.x + v_texCoord.x + v_texCoord.y) * 20.0), 12.0);
    vec3 ice = picture.rgb * vec3(0.65, 0.95, 1.1) + picture.a * (vec3(0.05, 0.15, 0.22) + 0.35 * glitter);
    gl_FragColor = vec4(min(ice, picture.a), picture.a);
}
