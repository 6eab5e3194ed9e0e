// Leaf cards: a crown is shaded as one round thing, its leaves glow against the sun and move in the wind. The vertices'
// colour tells how far out a card hangs (r), its tone (g) and how high (b, 1 at 10 m).
@modes cut_out two_sided passes_light
@parameters
image leaf_tex white
color tint_a 0.7 0.8 0.6 1
color tint_b 0.9 0.9 0.6 1
float recolor 0                  // 1: the tints alone colour it, for flowers

@vertex
@use noise
@use wind
void vertex(inout Vertex it) {
    vec2 where = vec2(object_x.w, object_z.w) + eye.xz + vec2(copy_x.w, copy_z.w);
    float high = it.color.b, tone = it.color.g;
    vec2 push = pushed(where) * (high * high * 0.55 + 0.04);
    float flutter = (0.15 + weather_wind) * 0.035 * sin(eye.w * (4.0 + 3.0 * tone) + tone * 40.0);
    it.position += vec3(push.x, flutter, push.y);
}

@surface
@use noise
@use plants
void surface(inout Surface it) {
    vec4 leaf = texture(leaf_tex, at.uv);
    float there = 1.0;                   // leaves that go get narrower: half of their pixels would be a grid of dots
    if (eye_right.w < 0.5) {             // its shadow stays
        there = smoothstep(0.6, 1.4, at.distance);       // who stands in a tree looks out of it
        // Seen from its edge a card would be one green blade: it thins out as it turns.
        vec3 across = cross(dFdx(at.position), dFdy(at.position));
        there *= smoothstep(0.06, 0.26, abs(dot(across, at.position)) / max(length(across) * at.distance, 1e-9));
    }
    it.alpha = covered_by(leaf.a + there - 1.0, at.uv, vec2(textureSize(leaf_tex, 0)));
#ifndef DEPTH_ONLY
    at.normal = it.normal = normalize(v_normal);   // that of the crown, whichever side of a card is seen
    vec3 tint = mix(tint_a.rgb, tint_b.rgb, 0.1 + 0.4 * at.color.g) * 1.2;
    it.albedo = mix(leaf.rgb * tint, tint * 0.55 * (0.4 + 2.5 * dot(leaf.rgb, vec3(0.33))), recolor) * (0.88 + 0.24 * at.color.g);
    it.albedo = living_green(it.albedo);
    it.occlusion = mix(0.25, 1.0, smoothstep(0.2, 0.95, at.color.r));
    it.roughness = 0.6;
    least_seen = 0.5;
    it.specular = 0.35;
    it.through = it.albedo * vec3(1.2, 1.45, 0.55);
    float lies = weather_snow * smoothstep(-0.7, 0.8, it.normal.y) * smoothstep(0.35, 0.65, noise(at.world.xz * 2.7 + at.world.y) + 0.25);
    it.albedo = mix(it.albedo, vec3(0.78, 0.83, 0.90), lies);
    it.through *= 1.0 - lies;
#endif
}
