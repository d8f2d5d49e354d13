// A coloured line around the shape.
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform sampler2D u_texture0;
uniform vec3 u_outlineColor;
uniform float u_radius;
uniform float u_threshold;

void main()
{
    vec4 picture = v_fragmentColor * texture2D(u_texture0, v_texCoord);
    float around = 0.0;
    for (int i = 0; i < 12; ++i) {
        float angle = float(i) * 0.5236;
        around += texture2D(u_texture0, v_texCoord + u_radius * vec2(cos(angle), sin(angle))).a;
    }
    float line = (1.0 - picture.a) * smoothstep(0.0, u_threshold, around) * v_fragmentColor.a;
    gl_FragColor = picture + vec4(u_outlineColor, 1.0) * line;
}
