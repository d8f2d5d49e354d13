// The shape filled with the Mandelbrot set, coming nearer and going away.
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform sampler2D u_texture0;
uniform vec2 resolution;
uniform vec2 center;
uniform float u_time;

vec3 fractalColor(vec2 z, vec2 c)
{
    float steps = 0.0;
    for (int i = 0; i < 48; ++i) {
        z = vec2(z.x * z.x - z.y * z.y, 2.0 * z.x * z.y) + c;
        if (dot(z, z) > 16.0)
            break;
        steps += 1.0;
    }
    return steps > 47.0 ? vec3(0.02, 0.0, 0.08) : 0.5 + 0.5 * cos(0.18 * steps + vec3(3.4, 4.2, 5.4));
}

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
    vec3 color = fractalColor(vec2(0.0), vec2(-0.7, 0.0) + at * (1.1 + 0.3 * cos(time * 0.5)));
    gl_FragColor = vec4(color * picture.a, picture.a);
}
