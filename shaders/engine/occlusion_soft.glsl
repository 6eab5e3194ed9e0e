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

// How 1 / depth goes on from p, which is even on a plane: as on that side where the surface ends last.
float slope(ivec2 p, ivec2 step, ivec2 last, float here) {
    ivec2 a = min(p + step, last), b = max(p - step, ivec2(0));
    float ahead = 1.0 / depth_at(a, texelFetch(rough, a, 0)) - here, behind = here - 1.0 / depth_at(b, texelFetch(rough, b, 0));
    return abs(ahead) < abs(behind) ? ahead : behind;
}

void main() {
    ivec2 p = ivec2(gl_FragCoord.xy), last = textureSize(rough, 0) - 1;
    float here = depth_at(p, texelFetch(rough, p, 0)), weight = 0.0;
    vec2 slopes = vec2(slope(p, ivec2(1, 0), last, 1.0 / here), slope(p, ivec2(0, 1), last, 1.0 / here));
    vec4 sum = vec4(0.0);
    for (int i = 0; i < 16; ++i) {
        ivec2 q = clamp(p + ivec2(i & 3, i >> 2) - 2, ivec2(0), last);
        vec4 near = texelFetch(rough, q, 0);
        float on_plane = 1.0 / max(1.0 / here + dot(slopes, vec2(q - p)), 1e-4);
        float w = max(1.0 - abs(depth_at(q, near) - on_plane) / (0.03 * here + 0.02), 0.001);
        sum += near * w;
        weight += w;
    }
    out_seen = sum / weight;
#ifndef BOUNCES
    out_seen.g = here;
#endif
}
