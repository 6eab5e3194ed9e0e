// Smooths jagged edges: finds which way an edge runs, how far it goes on both sides, and blends across it.
in vec2 uv;
layout(location = 0) out vec4 out_color;
uniform sampler2D source;
float grey(vec2 at) { return dot(textureLod(source, at, 0.0).rgb, vec3(0.299, 0.587, 0.114)); }
void main() {
    vec2 texel = vec2(1.0) / vec2(textureSize(source, 0));
    vec4 here = textureLod(source, uv, 0.0);
    out_color = here;
    float m = dot(here.rgb, vec3(0.299, 0.587, 0.114));
    float n = grey(uv + vec2(0.0, texel.y)), s = grey(uv - vec2(0.0, texel.y)), e = grey(uv + vec2(texel.x, 0.0)), w = grey(uv - vec2(texel.x, 0.0));
    float low = min(m, min(min(n, s), min(e, w))), high = max(m, max(max(n, s), max(e, w))), contrast = high - low;
    if (contrast < max(0.04, high * 0.12)) return;
    float ne = grey(uv + texel), sw = grey(uv - texel), nw = grey(uv + vec2(-texel.x, texel.y)), se = grey(uv + vec2(texel.x, -texel.y));
    bool level = abs(n + s - 2.0 * m) * 2.0 + abs(ne + se - 2.0 * e) + abs(nw + sw - 2.0 * w) >=
                 abs(e + w - 2.0 * m) * 2.0 + abs(ne + nw - 2.0 * n) + abs(se + sw - 2.0 * s);
    vec2 across = level ? vec2(0.0, texel.y) : vec2(texel.x, 0.0), along = level ? vec2(texel.x, 0.0) : vec2(0.0, texel.y);
    float a = level ? n : e, b = level ? s : w;
    if (abs(b - m) > abs(a - m)) across = -across, a = b;
    float mean = (a + m) * 0.5, steep = abs(a - m) * 0.25;
    vec2 edge = uv + across * 0.5;
    float ends[2];
    float off[2];
    for (int side = 0; side < 2; ++side) {
        vec2 step = side == 0 ? along : -along;
        float went = 0.0, d = 0.0;
        for (int i = 0; i < 9; ++i) {
            went += i < 4 ? 1.0 : 2.5;
            d = grey(edge + step * went) - mean;
            if (abs(d) >= steep) break;
        }
        ends[side] = went;
        off[side] = d;
    }
    float near = min(ends[0], ends[1]), d = ends[0] < ends[1] ? off[0] : off[1];
    float blend = (d < 0.0) != (m - mean < 0.0) ? 0.5 - near / (ends[0] + ends[1]) : 0.0;
    float around = abs((2.0 * (n + s + e + w) + ne + nw + se + sw) / 12.0 - m) / contrast;
    around = smoothstep(0.0, 1.0, around);
    out_color = vec4(textureLod(source, uv + across * max(blend, around * around * 0.6), 0.0).rgb, here.a);
}
