// Blends with the pictures before. Each was taken a part of a pixel beside the others, and adds its samples where they
// fall: so edges become smooth, and small pictures make one of the window's size.
in vec2 uv;
layout(location = 0) out vec4 out_color;  // w: metres to the nearest thing round it, below 0 for the weapon in hand
uniform sampler2D source;
uniform highp sampler2D before;
uniform highp sampler2D depths;  // as large as the source
uniform vec4 form;       // 1 where there is no picture before; pixels made of one of the source; its shift, in its pixels
uniform vec4 slopes;
const float kFar = 5000.0;  // [m]
vec3 calm(vec3 c) { return c / (1.0 + max(max(c.r, c.g), c.b)); }
vec3 lively(vec3 c) { return c / max(1.0 - max(max(c.r, c.g), c.b), 0.002); }

// Brightness, orange to blue, green to purple: what mixes two colours is near one axis.
vec3 to_axes(vec3 c) { return vec3(dot(c, vec3(0.25, 0.5, 0.25)), 0.5 * (c.r - c.b), dot(c, vec3(-0.25, 0.5, -0.25))); }
vec3 from_axes(vec3 c) { return vec3(c.x - c.z + c.y, c.x + c.z, c.x - c.z - c.y); }

// Between the pixels of the picture before, through a curve: it is looked up again and again, and must stay sharp.
vec3 remembered(vec2 at) {
    vec2 size = vec2(textureSize(before, 0)), p = at * size - 0.5, cell = floor(p), f = p - cell;
    vec2 w0 = f * (f * (1.0 - 0.5 * f) - 0.5), w3 = f * f * (0.5 * f - 0.5), w1 = 1.0 + f * f * (1.5 * f - 2.5), w2 = 1.0 - w0 - w1 - w3;
    vec2 w12 = w1 + w2, a = (cell - 0.5) / size, b = (cell + 0.5 + w2 / w12) / size, c = (cell + 2.5) / size;
    vec4 sum = vec4(calm(textureLod(before, b, 0.0).rgb), 1.0) * (w12.x * w12.y);
    sum += vec4(calm(textureLod(before, vec2(a.x, b.y), 0.0).rgb), 1.0) * (w0.x * w12.y);
    sum += vec4(calm(textureLod(before, vec2(c.x, b.y), 0.0).rgb), 1.0) * (w3.x * w12.y);
    sum += vec4(calm(textureLod(before, vec2(b.x, a.y), 0.0).rgb), 1.0) * (w12.x * w0.y);
    sum += vec4(calm(textureLod(before, vec2(b.x, c.y), 0.0).rgb), 1.0) * (w12.x * w3.y);
    return max(sum.rgb / sum.a, vec3(0.0));
}

// The last three bits that a distance keeps in such a picture count for how many pictures nothing else has been there.
const uint kLong = 7u;
float with_age(float metres, uint pictures) { return uintBitsToFloat((floatBitsToUint(metres) & 0xffff0000u) | pictures << 13); }
uint age_of(float metres) { return floatBitsToUint(metres) >> 13 & kLong; }

bool as_far(float a, float b) { return abs(a - b) < a * 0.06 + 0.05 || min(a, b) > 400.0; }

// Whether anything between these distances was near that place.
bool was_there(vec2 at, float nearest, float farthest, vec2 texel) {
    for (int i = 0; i < 5; ++i) {
        vec2 beside = i == 4 ? vec2(0.0) : (vec2(i % 2, i / 2) * 2.0 - 1.0) * 2.0;  // beyond a wire
        float old = textureLod(before, at + beside * texel, 0.0).a;
        if (as_far(clamp(old, nearest, farthest), old)) return true;
    }
    return false;
}

void main() {
    vec2 size = vec2(textureSize(source, 0)), texel = 1.0 / size, at = uv * size + form.zw;
    ivec2 near = ivec2(floor(at)), last = ivec2(size) - 1;
    vec3 sum = vec3(0.0), squares = vec3(0.0);
    vec4 fine = vec4(0.0), smoothed = vec4(0.0);
    float depth = kFar;                  // the nearest round it: an edge moves with what is in front
    float farthest = 0.0;
    bool weapon = false;
    for (int i = 0; i < 9; ++i) {
        ivec2 p = clamp(near + ivec2(i % 3, i / 3) - 1, ivec2(0), last);
        vec3 c = calm(texelFetch(source, p, 0).rgb);
        vec2 away = vec2(near + ivec2(i % 3, i / 3) - 1) + 0.5 - at;
        float squared = dot(away, away);
        vec3 axes = to_axes(c);
        sum += axes;
        squares += axes * axes;
        fine += vec4(c, 1.0) * exp(-2.3 * squared * form.y * form.y);
        smoothed += vec4(c, 1.0) * exp(-1.3 * squared);
        float raw = texelFetch(depths, p, 0).r, metres = min(eye_depth(raw), kFar);
        depth = min(depth, metres);
        farthest = max(farthest, metres);
        if (raw > depth_range.z && raw < depth_range.w) weapon = true;
    }
    if (weapon) depth = -depth;
    out_color = vec4(lively(smoothed.rgb / smoothed.a), with_age(depth, 0u));
    vec2 then = uv;
    float shift = 0.0;
    if (depth > 0.0) {                   // the weapon in hand moves with the eye
        vec2 screen = uv * 2.0 - 1.0;
        vec3 p = (eye_forward.xyz + eye_right.xyz * (screen.x * slopes.x) + eye_up.xyz * (screen.y * slopes.y)) * depth;
        vec4 clip = last_to_clip * vec4(p, 1.0);
        if (clip.w <= 0.0) return;
        then = clip.xy / clip.w * 0.5 + 0.5;
        shift = clip.w - depth;
    }
    if (form.x > 0.5 || any(lessThan(then, vec2(0.0))) || any(greaterThan(then, vec2(1.0)))) return;
    if (depth > 0.0 && !was_there(then, depth + shift, farthest + shift, texel)) return;
    // Where nothing moves, the samples of all shifts lie in a wider range, and more of them make a calm picture.
    float moved = length((then - uv) / texel);
    float last_depth = texelFetch(before, ivec2(then * vec2(textureSize(before, 0))), 0).a;
    uint pictures = as_far(last_depth, depth + shift) ? min(age_of(last_depth) + 1u, kLong) : 0u;
    out_color.a = with_age(depth, pictures);
    float still = float(pictures) / float(kLong) * (1.0 - clamp(moved * 4.0, 0.0, 1.0));
    // What was there may have been something else: it must be like the colours round the pixel.
    vec3 mean = sum / 9.0, spread = sqrt(max(squares / 9.0 - mean * mean, vec3(0.0))) * mix(1.25, 2.5, still) + 1e-4;
    vec3 old = remembered(then), off = to_axes(old) - mean, beyond = abs(off) / spread;
    float unlike = max(max(beyond.r, beyond.g), beyond.b);
    old = from_axes(mean + off / max(unlike, 1.0));
    float share = mix(mix(0.2, min(0.05 * form.y * form.y, 0.2), still), 0.3, clamp(moved / 12.0, 0.0, 1.0)) * clamp(fine.a, 0.05, 1.0);
    vec3 now = mix(fine.rgb / fine.a, smoothed.rgb / smoothed.a, clamp(unlike - 1.0, 0.0, 1.0));
    if (depth < 0.0) {                   // the weapon in hand swings by itself as well: then only this picture counts
        vec3 wide = vec3(0.0);
        for (int i = 0; i < 4; ++i) wide += calm(textureLod(before, uv + (vec2(i % 2, i / 2) * 2.0 - 1.0) * texel, 0.0).rgb);
        float swings = smoothstep(0.15, 0.5, length((to_axes(wide * 0.25) - mean) / (sqrt(max(squares / 9.0 - mean * mean, vec3(0.0))) + 0.01)));
        share = mix(share, 0.8, swings);
        now = mix(now, smoothed.rgb / smoothed.a, swings);
    }
    out_color.rgb = lively(mix(old, now, share));
}
