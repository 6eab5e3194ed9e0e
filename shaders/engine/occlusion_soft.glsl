// The mean over neighbours, within the same surface.
in vec2 uv;
layout(location = 0) out vec4 out_seen;
uniform highp sampler2D rough;
void main() {
    ivec2 p = ivec2(gl_FragCoord.xy), last = textureSize(rough, 0) - 1;
    float here = texelFetch(rough, p, 0).g, sum = 0.0, weight = 0.0;
    for (int i = 0; i < 16; ++i) {
        vec2 near = texelFetch(rough, clamp(p + ivec2(i & 3, i >> 2) - 2, ivec2(0), last), 0).rg;
        float w = max(1.0 - abs(near.g - here) / (0.03 * here + 0.02), 0.001);
        sum += near.r * w;
        weight += w;
    }
    out_seen = vec4(sum / weight, here, 0.0, 0.0);
}
