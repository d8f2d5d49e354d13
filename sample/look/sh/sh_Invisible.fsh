// Almost gone: a faint shape that shimmers.
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform sampler2D u_texture0;
uniform float u_time;

void main()
{
    vec2 wave = vec2(sin(v_texCoord.y * 30.0 + u_time * 3.0), 0.0) * 0.006;
    vec4 picture = v_fragmentColor * texture2D(u_texture0, v_texCoord + wave);
    float shimmer = 0.18 + 0.1 * sin(v_texCoord.y * 12.0 - u_time * 2.0);
    gl_FragColor = vec4(mix(picture.rgb, picture.a * vec3(0.7, 0.85, 1.0), 0.5), picture.a) * shimmer;
}
