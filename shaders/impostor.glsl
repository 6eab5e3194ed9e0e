// A far tree: one card that turns about the vertical. Four numbers place it: its foot within its drawable, and width and
// height in one (game/worldkit/scene/built_plants.cpp). It comes while the tree itself is still there.
@modes cut_out two_sided passes_light no_shadows
@parameters
image tree_tex black
vec2 begins 160 175              // metres over which it comes

@vertex
void vertex(inout Vertex it) {
    float form = it.custom.w, wide = mod(form, 4096.0) * 0.01, high = floor(form / 4096.0) * 0.01;
    vec3 foot = vec3(object_x.w, object_y.w, object_z.w) + it.custom.xyz;
    vec3 right = normalize(vec3(-foot.z, 0.0, foot.x)), front = vec3(-right.z, 0.0, right.x);
    vec3 p = it.object_position;
    float nearer = wide > 1.25 * high ? 0.4 * wide : 0.0;  // a bush hides whoever is in it
    it.position = foot + front * nearer + right * (p.x * wide) + vec3(0.0, p.y * high, 0.0);
    it.normal = normalize(right * (it.uv.x * 2.0 - 1.0) + front * 0.7 + vec3(0.0, 0.45, 0.0));
    it.color.rg = fract(it.custom.xz * 0.73);
    it.color.a = smoothstep(begins.x, begins.y, length(foot + vec3(0.0, 0.5 * high, 0.0)));
    if (it.color.a <= 0.0) it.position = vec3(0.0);
}

@surface
@use noise
@use plants
void surface(inout Surface it) {
    vec4 tree = texture(tree_tex, at.uv);
    it.alpha = covered_by(tree.a, at.uv, vec2(textureSize(tree_tex, 0))) * at.color.a;
#ifndef DEPTH_ONLY
    at.normal = it.normal = normalize(v_normal);
    it.albedo = living_green(tree.rgb);
    it.roughness = 0.8;
    it.specular = 0.2;
    it.through = it.albedo * vec3(0.9, 1.0, 0.45);
    it.albedo = mix(it.albedo, vec3(0.78, 0.83, 0.90), weather_snow * 0.6 * smoothstep(0.3, 0.7, noise(at.uv * 40.0) + 0.2));
#endif
}
