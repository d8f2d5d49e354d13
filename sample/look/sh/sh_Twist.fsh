// Turned about the middle, most of all there.
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform sampler2D u_texture0;
uniform vec2 resolution;
uniform float u_time;

void main()
{
    vec2 at = (v_texCoord - 0.5) * resolution;
    float radius = 0.5 * min(resolution.x, resolution.y);
    float share = max(1.0 - length(at) / radius, 0.0);
    float angle = share * share * (3.0 + sin(u_time));
    at = mat2(cos(angle), sin(angle), -sin(angle), cos(angle)) * at;
    gl_FragColor = v_fragmentColor * texture2D(u_texture0, at / resolution + 0.5);
}
