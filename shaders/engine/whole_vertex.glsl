// One triangle over the whole target.
out vec2 uv;
uniform float upside_down;  // 1 for pictures that others read from the top
void main() {
    vec2 corner = vec2(float(gl_VertexID & 1), float(gl_VertexID >> 1)) * 2.0;
    uv = corner;
#ifdef DEPTH_ZERO_TO_ONE
    const float behind_all = 0.0;
#else
    const float behind_all = 1.0;
#endif
    gl_Position = vec4((corner * 2.0 - 1.0) * vec2(1.0, 1.0 - 2.0 * upside_down), behind_all, 1.0);
}
