// What stands highest round the camera, seen from above: three pictures side by side, a fine one, a wide one, and one
// of what is built alone.
uniform highp sampler2D roofs_from_above;
const float kRoofs = 512.0, kFine = 70.0, kWide = 280.0, kHouses = 240.0, kHigh = 60.0;   // texels; metres, as in engine/render/roofs.h

// The highest thing over a place relative to the eye, as a height relative to it; far below where nothing is known.
float roof_at(vec2 p) {
    vec2 uv = (p - roofs.xz) / kFine + 0.5;
    if (roofs.w < 0.5 || any(lessThan(uv, vec2(0.0))) || any(greaterThan(uv, vec2(1.0)))) return -1e4;
    vec4 near = textureGather(roofs_from_above, vec2(uv.x / 3.0, uv.y), 0);   // no drop comes through a slit
    float depth = min(min(near.x, near.y), min(near.z, near.w));
    return depth >= 1.0 ? -1e4 : roofs.y + (0.6 - depth) * kHigh;
}

// How much of the sky is open over a place: 0 under a roof. Views that know nothing of roofs are indoors.
float open_sky(vec3 p) {
    if (roofs.w < 0.5) return 0.0;
    vec2 off = abs(p.xz - roofs.xz);
    bool fine = max(off.x, off.y) < kFine * 0.48;
    vec3 q = p - (fine ? roofs.xyz : roofs_wide.xyz);
    vec2 at = (q.xz / (fine ? kFine : kWide) + 0.5) * kRoofs - 0.5;
    if (any(lessThan(at, vec2(0.0))) || any(greaterThan(at, vec2(kRoofs - 2.0)))) return 1.0;
    vec2 f = fract(at), uv = (floor(at) + 1.0) / kRoofs;
    vec4 depth = textureGather(roofs_from_above, vec2((uv.x + (fine ? 0.0 : 1.0)) / 3.0, uv.y), 0);
    vec4 over = (0.6 - depth) * kHigh - q.y - (fine ? 0.3 : 1.1);
    vec4 open = 1.0 - clamp(over * 5.0, 0.0, 1.0) * (1.0 - step(vec4(1.0), depth));
    return mix(mix(open.w, open.z, f.x), mix(open.x, open.y, f.x), f.y);
}

// How much of the sky's light comes to a surface: 1 in the open, 0 deep under a roof, and less and less over two metres
// from its edge.
float sky_above(vec3 p, vec3 normal) {
    if (houses.w < 0.5) return 1.0;
    vec3 q = p + normal - houses.xyz;                  // a wall belongs to the side that it faces, a ceiling to the room
    vec2 at = (q.xz / kHouses + 0.5) * kRoofs - 0.5, first = floor(at), f = at - first;
    if (any(lessThan(at, vec2(2.0))) || any(greaterThan(at, vec2(kRoofs - 4.0)))) return 1.0;
    vec4 x = vec4(1.0 - f.x, 2.0 - f.x, 1.0 + f.x, f.x) * 0.25, y = vec4(1.0 - f.y, 2.0 - f.y, 1.0 + f.y, f.y) * 0.25;
    float sum = 0.0;
    for (int i = 0; i < 4; ++i) {                      // a tent over four by four texels
        vec2 corner = first + vec2(i & 1, i >> 1) * 2.0, uv = corner / kRoofs;
        vec4 depth = textureGather(roofs_from_above, vec2((uv.x + 2.0) / 3.0, uv.y), 0);
        vec4 over = (0.6 - depth) * kHigh - q.y - 0.1;
        vec4 open = 1.0 - clamp(over * 5.0, 0.0, 1.0) * (1.0 - step(vec4(1.0), depth));
        vec2 wx = (i & 1) == 0 ? x.xy : x.zw, wy = (i >> 1) == 0 ? y.xy : y.zw;
        sum += dot(open, vec4(wx.x * wy.y, wx.y * wy.y, wx.y * wy.x, wx.x * wy.x));
    }
    return sum;
}
