// Out of focus. The samples are counted from the middle outwards, at most 8.
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform sampler2D u_texture0;
uniform vec2 resolution;
uniform float blurRadius;
uniform float sampleNum;

void main()
{
    vec4 sum = vec4(0.0);
    float weights = 0.0;
    float count = clamp(sampleNum, 1.0, 8.0);
    for (int x = -8; x <= 8; ++x)
        for (int y = -8; y <= 8; ++y) {
            vec2 offset = vec2(x, y) / count;
            float weight = 1.0 - length(offset);
            if (weight <= 0.0)
                continue;
            sum += weight * texture2D(u_texture0, v_texCoord + offset * blurRadius / resolution);
            weights += weight;
        }
    gl_FragColor = v_fragmentColor * sum / weights;
}
