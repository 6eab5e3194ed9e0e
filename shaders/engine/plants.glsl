// What leaves and blades share: pictures that keep their density far away.
// Where a card's picture is much finer than the pixels, its alpha says how much of a pixel is covered; a limit would make
// far crowns solid, or let them vanish.
float covered_by(float alpha, vec2 uv, vec2 size) {
    vec2 x = dFdx(uv) * size, y = dFdy(uv) * size;
    float level = 0.5 * log2(max(max(dot(x, x), dot(y, y)), 1e-6));
    float sharp = clamp((alpha - cut_at) / max(fwidth(alpha), 0.001) + 0.5, 0.0, 1.0);
    covers = true;
    return mix(sharp, clamp(alpha * 1.5, 0.0, 1.0), smoothstep(0.8, 2.6, level));
}
// The pictures' green is that of paint; what grows is greyer and warmer.
vec3 living_green(vec3 c) { return mix(vec3(dot(c, vec3(0.3, 0.6, 0.1))), c, 0.80) * vec3(1.08, 0.97, 1.0); }
