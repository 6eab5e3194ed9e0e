// Metres before the eye, the nearest of four points; negative for the weapon in hand.
in vec2 uv;
layout(location = 0) out vec4 out_depth;
#ifdef MANY_SAMPLES
uniform highp sampler2DMS depths;
float depth_at(ivec2 p) { return texelFetch(depths, p, 0).r; }
// The first and the last sample lie on opposite sides of the point: on one surface its depth is between theirs.
float metres_at(ivec2 p, float depth) {
    float one = eye_depth(depth), other = eye_depth(texelFetch(depths, p, int(switches.z) - 1).r), near = min(one, other);
    return max(one, other) < 1.2 * near ? 2.0 / (1.0 / one + 1.0 / other) : near;
}
#else
uniform highp sampler2D depths;
float depth_at(ivec2 p) { return texelFetch(depths, p, 0).r; }
float metres_at(ivec2 p, float depth) { return eye_depth(depth); }
#endif
void main() {
    ivec2 p = ivec2(gl_FragCoord.xy) * 2, last = ivec2(picture.xy) - 1;
    float near = 1e9;
    bool weapon = false;
    for (int i = 0; i < 4; ++i) {
        ivec2 at = min(p + ivec2(i & 1, i >> 1), last);
        float depth = depth_at(at);
        near = min(near, metres_at(at, depth));
        weapon = weapon || (depth > depth_range.z && depth < depth_range.w);
    }
    out_depth = vec4(weapon ? -near : near);
}
