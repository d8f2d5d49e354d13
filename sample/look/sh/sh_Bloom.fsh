// Bright parts shine over their edges.
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform sampler2D u_texture0;
uniform vec2 resolution;

void main()
{
    vec4 picture = v_fragmentColor * texture2D(u_texture0, v_texCoord);
    vec3 shine = vec3(0.0);
    for (int x = -4; x <= 4; ++x)
        for (int y = -4; y <= 4; ++y) {
            vec3 near = texture2D(u_texture0, v_texCoord + vec2(x, y) * 2.5 / resolution).rgb;
            shine += near * near;
        }
    gl_FragColor = vec4(min(picture.rgb + v_fragmentColor.a * shine / 81.0 * 0.9, 1.0), picture.a);
}
