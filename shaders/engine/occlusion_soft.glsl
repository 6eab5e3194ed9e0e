// The mean over neighbours, within the same surface.
in vec2 uv;
layout(location = 0) out vec4 out_seen;
uniform highp sampler2D rough;
#ifdef BOUNCES
uniform highp sampler2D depths;
float depth_at(ivec2 p, vec4 seen) { return abs(texelFetch(depths, p, 0).r); }
#else
float depth_at(ivec2 p, vec4 seen) { return seen.g; }
#endif
void main() {
    ivec2 p = ivec2(gl_FragCoord.xy), last = textureSize(rough, 0) - 1;
    float here = depth_at(p, texelFetch(rough, p, 0)), weight = 0.0;
    vec4 sum = vec4(0.0);
    for (int i = 0; i < 16; ++i) {
        ivec2 q = clamp(p + ivec2(i & 3, i >> 2) - 2, ivec2(0), last);
        vec4 near = texelFetch(rough, q, 0);
        float w = max(1.0 - abs(depth_at(q, near) - here) / (0.03 * here + 0.02), 0.001);
        sum += near * w;
        weight += w;
    }
    out_seen = sum / weight;
#ifndef BOUNCES
    out_seen.g = here;
#endif
}
