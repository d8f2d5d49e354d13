// A ball of fire in front of the picture.
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform sampler2D u_texture0;
uniform vec2 resolution;
uniform vec2 center;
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

// From the middle, 1 at the nearer edge; y goes up.
vec2 place()
{
    return (v_texCoord - 0.5) * vec2(2.0, -2.0) * resolution / min(resolution.x, resolution.y);
}

void main()
{
    vec4 picture = v_fragmentColor * texture2D(u_texture0, v_texCoord);
    float time = u_time + dot(center, vec2(0.013, 0.007)); // neighbours are out of step
    vec2 at = place();
    float flame = 0.6 * noise(at * 4.0 - vec2(0.0, time * 2.5)) + 0.4 * noise(at * 9.0 - vec2(0.0, time * 4.0));
    float heat = clamp(1.35 - length(at * vec2(1.2, 1.0) + vec2(0.0, 0.1)) * 1.7 + (flame - 0.5) * 0.9, 0.0, 1.0);
    vec4 light = vec4(min(vec3(2.2, 1.3, 0.5) * heat * heat, 1.0), 1.0) * smoothstep(0.0, 0.35, heat);
    gl_FragColor = picture * (1.0 - light.a) + light * v_fragmentColor.a;
}
