// Metres before the eye, the nearest of four points; negative for the weapon in hand.
in vec2 uv;
layout(location = 0) out vec4 out_depth;
#ifdef MANY_SAMPLES
uniform highp sampler2DMS depths;
float depth_at(ivec2 p) { return texelFetch(depths, p, 0).r; }
#else
uniform highp sampler2D depths;
float depth_at(ivec2 p) { return texelFetch(depths, p, 0).r; }
#endif
void main() {
    ivec2 p = ivec2(gl_FragCoord.xy) * 2, last = ivec2(picture.xy) - 1;
    float near = 1e9;
    bool weapon = false;
    for (int i = 0; i < 4; ++i) {
        float depth = depth_at(min(p + ivec2(i & 1, i >> 1), last));
        near = min(near, eye_depth(depth));
        weapon = weapon || (depth > depth_range.z && depth < depth_range.w);
    }
    out_depth = vec4(weapon ? -near : near);
}
