// The shape filled with flowing colours.
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform sampler2D u_texture0;
uniform vec2 resolution;
uniform vec2 center;
uniform float u_time;

// From the middle, 1 at the nearer edge; y goes up.
vec2 place()
{
    return (v_texCoord - 0.5) * vec2(2.0, -2.0) * resolution / min(resolution.x, resolution.y);
}

void main()
{
    vec4 picture = v_fragmentColor * texture2D(u_texture0, v_texCoord);
    float time = u_time + dot(center, vec2(0.013, 0.007)); // neighbours are out of step
    vec2 at = place();
    float flow = sin(at.x * 5.0 + time) + sin(at.y * 6.0 - time * 1.3) + sin(length(at) * 8.0 - time * 1.7)
        + sin((at.x + at.y) * 4.0 + time * 0.7);
    vec3 color = 0.5 + 0.5 * cos(flow * 1.2 + vec3(0.0, 2.1, 4.2));
    gl_FragColor = vec4(color * picture.a, picture.a);
}
