// A golden light around the shape that swells and fades.
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform sampler2D u_texture0;
uniform vec2 resolution;
uniform vec2 center;
uniform float u_time;

void main()
{
    vec4 picture = v_fragmentColor * texture2D(u_texture0, v_texCoord);
    float time = u_time + dot(center, vec2(0.013, 0.007)); // neighbours are out of step
    float around = 0.0;
    for (int i = 0; i < 16; ++i)
        for (int ring = 1; ring <= 4; ++ring) {
            float angle = float(i) * 0.3927;
            around += texture2D(u_texture0, v_texCoord + float(ring) * 6.0 * vec2(cos(angle), sin(angle)) / resolution).a;
        }
    float strength = (0.8 + 0.2 * sin(time * 3.0)) * v_fragmentColor.a;
    float glow = around / 64.0 * strength;
    gl_FragColor = picture + vec4(1.0, 0.8, 0.3, 0.6) * glow * (1.0 - 0.75 * picture.a);
}
