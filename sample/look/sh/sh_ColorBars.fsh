// The colours of a test picture.
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform sampler2D u_texture0;

void main()
{
    vec4 picture = v_fragmentColor * texture2D(u_texture0, v_texCoord);
    float light = dot(picture.rgb, vec3(0.299, 0.587, 0.114));
    float bar = 7.0 - floor(v_texCoord.x * 8.0); // white, yellow, cyan, green, magenta, red, blue, black
    vec3 color = vec3(mod(floor(bar / 2.0), 2.0), floor(bar / 4.0), mod(bar, 2.0));
    gl_FragColor = vec4(color * (0.5 * picture.a + 0.5 * light), picture.a);
}
