// The shape filled with a turning, folding weave of blue and orange.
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
    float turn = time * 0.4;
    at = mat2(cos(turn), sin(turn), -sin(turn), cos(turn)) * at;
    float wave = 0.0;
    for (int i = 1; i <= 4; ++i) {
        at = abs(at) - 0.35;
        at = mat2(0.8, 0.6, -0.6, 0.8) * at * 1.25;
        wave += sin(at.x * 6.0 + time * 2.0) * cos(at.y * 5.0 - time) / float(i);
    }
    vec3 color = mix(vec3(0.05, 0.15, 0.45), vec3(1.0, 0.6, 0.2), smoothstep(-0.8, 1.2, wave));
    gl_FragColor = vec4(color * picture.a, picture.a);
}
