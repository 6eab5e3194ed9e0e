// Lays the haze over the picture: the mean over the different beginnings, within the same depth.
in vec2 uv;
layout(location = 0) out vec4 out_color;
uniform highp sampler2D haze;
uniform highp sampler2D depths;
void main() {
    vec2 size = vec2(textureSize(haze, 0)), texel = 1.0 / size, corner = (floor(uv * size - 0.5) + 0.5) * texel;
    float here = abs(textureLod(depths, uv, 0.0).r), weight = 0.0;
    vec4 sum = vec4(0.0);
    for (int i = 0; i < 16; ++i) {
        vec2 at = corner + (vec2(i & 3, i >> 2) - 1.0) * texel;
        float there = abs(textureLod(depths, at, 0.0).r), off = abs(min(there, 90.0) - min(here, 90.0)) / min(here, 90.0);
        float w = 1.0 / (0.02 + off * off);
        sum += textureLod(haze, at, 0.0) * w;
        weight += w;
    }
    out_color = sum / weight;
}
