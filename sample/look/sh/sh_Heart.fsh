// A beating heart in front of the picture.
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
    float beat = 1.0 + 0.12 * pow(0.5 + 0.5 * sin(time * 6.0), 4.0);
    vec2 p = (at + vec2(0.0, 0.1)) / (0.75 * beat);
    p.y -= 0.75 * sqrt(abs(p.x)) * 0.75;
    float inside = 0.7 - length(p);
    vec3 color = vec3(1.0, 0.2, 0.35) + 0.4 * smoothstep(0.1, 0.6, inside);
    vec4 light = vec4(min(color, 1.0), 1.0) * smoothstep(0.0, 0.04, inside);
    gl_FragColor = picture * (1.0 - light.a) + light * v_fragmentColor.a;
}
