// A flower that opens and turns in front of the picture.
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
    float angle = atan(at.y, at.x) + time * 0.4;
    float reach = 0.5 + 0.25 * cos(angle * 6.0) + 0.06 * sin(time * 2.0);
    float petal = smoothstep(0.0, 0.06, reach - length(at));
    float heart = smoothstep(0.0, 0.04, 0.17 - length(at));
    vec3 color = mix(mix(vec3(1.0, 0.85, 0.95), vec3(0.95, 0.3, 0.6), length(at) / 0.8), vec3(1.0, 0.8, 0.15), heart);
    vec4 light = vec4(color, 1.0) * petal;
    gl_FragColor = picture * (1.0 - light.a) + light * v_fragmentColor.a;
}
