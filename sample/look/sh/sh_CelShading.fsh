// Drawn like a comic: few tones and dark lines.
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform sampler2D u_texture0;
uniform vec2 resolution;

float lightAt(vec2 offset)
{
    return dot(texture2D(u_texture0, v_texCoord + offset / resolution).rgb, vec3(0.299, 0.587, 0.114));
}

float edge()
{
    float d = 1.5;
    float across = lightAt(vec2(d, -d)) + 2.0 * lightAt(vec2(d, 0.0)) + lightAt(vec2(d, d)) - lightAt(vec2(-d, -d))
        - 2.0 * lightAt(vec2(-d, 0.0)) - lightAt(vec2(-d, d));
    float along = lightAt(vec2(-d, d)) + 2.0 * lightAt(vec2(0.0, d)) + lightAt(vec2(d, d)) - lightAt(vec2(-d, -d))
        - 2.0 * lightAt(vec2(0.0, -d)) - lightAt(vec2(d, -d));
    return length(vec2(across, along));
}

void main()
{
    vec4 picture = v_fragmentColor * texture2D(u_texture0, v_texCoord);
    vec3 tones = floor(picture.rgb * 4.0 + 0.5) / 4.0;
    gl_FragColor = vec4(min(tones, picture.a) * (1.0 - smoothstep(0.35, 0.8, edge())), picture.a);
}
