// Blends with the pictures before. Each was taken a part of a pixel beside the others, so that edges become smooth.
in vec2 uv;
layout(location = 0) out vec4 out_color;
uniform sampler2D source;
uniform sampler2D before;
uniform highp sampler2D depths;
uniform vec4 form;       // 1 where there is no picture before; the present shift in uv
uniform vec4 slopes;
vec3 calm(vec3 c) { return c / (1.0 + max(max(c.r, c.g), c.b)); }
vec3 lively(vec3 c) { return c / max(1.0 - max(max(c.r, c.g), c.b), 0.002); }
void main() {
    vec2 texel = vec2(1.0) / vec2(textureSize(source, 0));
    vec3 here = calm(textureLod(source, uv, 0.0).rgb), sum = vec3(0.0), squares = vec3(0.0);
    for (int i = 0; i < 9; ++i) {
        vec3 c = calm(textureLod(source, uv + (vec2(i % 3, i / 3) - 1.0) * texel, 0.0).rgb);
        sum += c;
        squares += c * c;
    }
    out_color = vec4(lively(here), 1.0);
    float depth = textureLod(depths, uv, 0.0).r;
    vec2 then = uv;
    if (depth > 0.0) {                   // the weapon in hand moves with the eye
        vec2 at = uv * 2.0 - 1.0;
        vec3 p = (eye_forward.xyz + eye_right.xyz * (at.x * slopes.x) + eye_up.xyz * (at.y * slopes.y)) * min(depth, 5000.0);
        vec4 clip = last_to_clip * vec4(p, 1.0);
        if (clip.w <= 0.0) return;
        then = clip.xy / clip.w * 0.5 + 0.5;
    }
    if (form.x > 0.5 || any(lessThan(then, vec2(0.0))) || any(greaterThan(then, vec2(1.0)))) return;
    // What was there may have been something else: it must be like the colours round the pixel.
    vec3 mean = sum / 9.0, spread = sqrt(max(squares / 9.0 - mean * mean, vec3(0.0))) * 1.25;
    vec3 old = clamp(calm(textureLod(before, then, 0.0).rgb), mean - spread, mean + spread);
    float moved = length((then - uv) / texel);
    out_color = vec4(lively(mix(old, here, mix(0.08, 0.25, clamp(moved / 12.0, 0.0, 1.0)))), 1.0);
}
