// Left and right change sides.
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform sampler2D u_texture0;

void main()
{
    gl_FragColor = v_fragmentColor * texture2D(u_texture0, vec2(1.0 - v_texCoord.x, v_texCoord.y));
}
