// Noise from 0 to 1 that looks the same on every card.
float hash(vec2 p) {
    p = fract(p * vec2(0.1031, 0.1030));
    p += dot(p, p.yx + 33.33);
    return fract((p.x + p.y) * p.x);
}
float noise(vec2 p) {
    vec2 cell = floor(p), f = p - cell;
    f = f * f * (3.0 - 2.0 * f);
    return mix(mix(hash(cell), hash(cell + vec2(1.0, 0.0)), f.x), mix(hash(cell + vec2(0.0, 1.0)), hash(cell + vec2(1.0)), f.x), f.y);
}
float heap(vec2 p, int octaves) {
    float sum = 0.0, share = 0.5;
    for (int i = 0; i < octaves; ++i) {
        sum += noise(p) * share;
        p = mat2(1.6, 1.2, -1.2, 1.6) * p + 17.3;
        share *= 0.5;
    }
    return sum;
}
float hash3(vec3 p) {
    p = fract(p * vec3(0.1031, 0.1030, 0.0973));
    p += dot(p, p.yzx + 33.33);
    return fract((p.x + p.y) * p.z);
}
float space_noise(vec3 p) {
    vec3 cell = floor(p), f = p - cell;
    f = f * f * (3.0 - 2.0 * f);
    vec2 e = vec2(0.0, 1.0);
    vec4 low = vec4(hash3(cell), hash3(cell + e.yxx), hash3(cell + e.xyx), hash3(cell + e.yyx));
    vec4 high = vec4(hash3(cell + e.xxy), hash3(cell + e.yxy), hash3(cell + e.xyy), hash3(cell + e.yyy));
    vec4 all = mix(low, high, f.z);
    return mix(mix(all.x, all.y, f.x), mix(all.z, all.w, f.x), f.y);
}
float heap3(vec3 p, int octaves) {
    float sum = 0.0, share = 0.5;
    for (int i = 0; i < octaves; ++i) {
        sum += space_noise(p) * share;
        p = p * 2.03 + 11.7;
        share *= 0.5;
    }
    return sum;
}
// How far the nearest of many winding lines is, along a surface with normal n. They are of one width everywhere, since
// the slope is taken out.
float vein(vec3 p, vec3 n) {
    const vec2 e = vec2(0.07, 0.0);
    float here = space_noise(p);
    vec3 slope = (vec3(space_noise(p + e.xyy), space_noise(p + e.yxy), space_noise(p + e.yyx)) - here) / e.x;
    return abs(here - 0.5) / max(length(slope - n * dot(slope, n)), 0.12);
}
