// Two pictures in one; the second one is seen from behind.
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform sampler2D u_texture0;
uniform sampler2D u_texture1;
uniform float u_interpolate;

void main()
{
    vec4 front = texture2D(u_texture0, v_texCoord);
    vec4 back = texture2D(u_texture1, vec2(1.0 - v_texCoord.x, v_texCoord.y));
    gl_FragColor = v_fragmentColor * mix(front, back, u_interpolate);
}
