// Bad reception.
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform sampler2D u_texture0;
uniform vec2 resolution;
uniform float u_time;

float random(vec2 at)
{
    return fract(sin(dot(at, vec2(12.9898, 78.233))) * 43758.5453);
}

void main()
{
    vec4 picture = v_fragmentColor * texture2D(u_texture0, v_texCoord);
    vec2 pixel = floor(v_texCoord * resolution / 2.0);
    float snow = random(pixel + floor(u_time * 24.0)) - 0.5;
    gl_FragColor = vec4(clamp(picture.rgb + snow * 0.7 * picture.a, 0.0, picture.a), picture.a);
}
