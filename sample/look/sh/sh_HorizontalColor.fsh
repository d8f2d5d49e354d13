// Horizontal bands of rainbow.
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform sampler2D u_texture0;

void main()
{
    vec4 picture = v_fragmentColor * texture2D(u_texture0, v_texCoord);
    vec3 rainbow = 0.5 + 0.5 * cos(6.2832 * (v_texCoord.y + vec3(0.0, 0.33, 0.67)));
    gl_FragColor = vec4(picture.rgb * (0.35 + rainbow), picture.a);
}
