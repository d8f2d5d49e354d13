// An old photograph.
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform sampler2D u_texture0;

void main()
{
    vec4 picture = v_fragmentColor * texture2D(u_texture0, v_texCoord);
    float light = dot(picture.rgb, vec3(0.299, 0.587, 0.114));
    gl_FragColor = vec4(min(light * vec3(1.2, 1.0, 0.75), picture.a), picture.a);
}
