// Frozen stiff: pale blue, with white frost.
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
    float vein = abs(noise(v_texCoord * 7.0) - 0.5) * 2.0;
    float frost = pow(1.0 - vein, 8.0) + 0.35 * smoothstep(0.6, 0.9, noise(v_texCoord * 60.0));
    vec3 cold = light * vec3(0.6, 0.85, 1.2) + picture.a * (vec3(0.08, 0.16, 0.28) + frost * vec3(0.4, 0.45, 0.5));
    gl_FragColor = vec4(min(cold, picture.a), picture.a);
}
