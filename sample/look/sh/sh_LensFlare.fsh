// The sun in the lens: a star in the upper corner and its reflections across the picture.
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform sampler2D u_texture0;
uniform vec2 textureResolution;
uniform vec2 resolution;
uniform float u_time;

float ring(vec2 at, vec2 middle, float size)
{
    float reach = length(at - middle) / size;
    return smoothstep(1.0, 0.9, reach) * (0.3 + 0.7 * reach * reach);
}

void main()
{
    vec4 picture = v_fragmentColor * texture2D(u_texture0, v_texCoord);
    float scale = max(textureResolution.x, textureResolution.y) / resolution.y; // small pictures get a small sun
    vec2 at = (v_texCoord - 0.5) * vec2(2.0, -2.0) * textureResolution / min(textureResolution.x, textureResolution.y);
    vec2 sun = vec2(0.55, 0.6) + 0.05 * vec2(sin(u_time * 0.5), cos(u_time * 0.4));
    vec2 ray = at - sun;
    float angle = atan(ray.y, ray.x);
    float star = (0.1 + 0.05 * min(scale, 1.0)) / (length(ray) + 0.02) * (0.8 + 0.2 * sin(angle * 8.0));
    vec3 light = star * vec3(1.0, 0.9, 0.7) + 0.25 * ring(at, -0.3 * sun, 0.18) * vec3(0.4, 1.0, 0.6)
        + 0.2 * ring(at, -0.8 * sun, 0.3) * vec3(0.5, 0.6, 1.0) + 0.25 * ring(at, 0.35 * sun, 0.1) * vec3(1.0, 0.5, 0.3);
    gl_FragColor = vec4(min(picture.rgb + light * picture.a, picture.a), picture.a);
}
