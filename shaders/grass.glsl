// Tufts of grass. Four numbers place each of them: its foot within its drawable, with how the ground rises there, and turn,
// width and height in one (game/worldkit/scene/built_grass.cpp). It grows out of the ground as one comes near, so that none
// pops up.
@modes cut_out two_sided passes_light
@parameters
image atlas black
color tint 0.84 1.12 0.64 1
vec2 ends 48 60                  // metres over which it sinks into the ground

@vertex
@use noise
@use wind
void vertex(inout Vertex it) {
    float form = it.custom.w, turn = mod(form, 256.0) / 256.0 * 6.2831853;
    float wide = 0.5 + 1.25 * mod(floor(form / 256.0), 256.0) / 255.0, high = 0.6 + 0.8 * floor(form / 65536.0) / 255.0;
    vec2 slope = (floor(it.custom.xz / 32.0) - 128.0) / 64.0, place = mod(it.custom.xz, 32.0);
    vec3 foot = vec3(object_x.w, object_y.w, object_z.w) + vec3(place.x, it.custom.y, place.y), p = it.object_position;
    vec2 where = foot.xz + eye.xz;
    float luck = hash(floor(where * 50.0)), grown = 1.0 - smoothstep(ends.x, ends.y, length(foot) + 0.25 * (ends.y - ends.x) * (luck * 2.0 - 1.0));
    float c = cos(turn), s = sin(turn);
    p = vec3(c * p.x + s * p.z, p.y, c * p.z - s * p.x) * vec3(wide, wide * high * grown, wide);
    it.normal = vec3(c * it.object_normal.x + s * it.object_normal.z - slope.x, it.object_normal.y, c * it.object_normal.z - s * it.object_normal.x - slope.y);
    float up = max(p.y, 0.0);
    p.y += dot(slope, p.xz);   // its cards follow the ground
    vec2 push = pushed(where) * min(up * (0.35 + up), 0.6);
    it.position = grown <= 0.0 ? vec3(0.0) : foot + p + vec3(push.x, -0.5 * dot(push, push) / max(up, 0.05), push.y);
    it.color = vec4(luck, noise(where * 0.11), 0.0, 1.0);
}

@surface
@use noise
@use plants
void surface(inout Surface it) {
    vec4 blade = texture(atlas, at.uv);
    it.alpha = covered_by(blade.a, at.uv, vec2(textureSize(atlas, 0)));
    // Its blades leave the ground one by one, the outer ones first, or one would see where the card ends; and the ground
    // shines through where they do.
    float up = 1.0 - at.uv.y, own = noise(vec2(at.uv.x * 46.0, at.color.r * 91.0)), out_there = 2.0 * abs(at.uv.x - 0.5);
    it.alpha *= smoothstep(0.0, 0.10, up - own * (0.16 * own + 0.24 * out_there * out_there));
#ifndef DEPTH_ONLY
    at.normal = it.normal = normalize(v_normal);
    vec3 dry = mix(vec3(1.0), vec3(1.12, 0.98, 0.80), smoothstep(0.45, 0.8, at.color.g));
    it.albedo = blade.rgb * tint.rgb * dry * (0.56 + 0.22 * at.color.r);
    it.albedo = living_green(it.albedo) * mix(0.55, 1.0, smoothstep(0.0, 0.3, up));   // down there others shade it
    it.occlusion = mix(0.85, 1.0, smoothstep(0.0, 0.4, up));
    it.roughness = mix(0.75, 0.45, weather_wet);
    least_seen = 0.6;
    it.specular = 0.3;
    it.through = it.albedo * vec3(1.1, 1.12, 0.6) * up;
    it.albedo *= 1.0 - 0.3 * weather_wet;
    float lies = weather_snow * smoothstep(0.1, 0.7, up + 0.3 * at.color.r);
    it.albedo = mix(it.albedo, vec3(0.78, 0.83, 0.90), lies);
    it.through *= 1.0 - lies;
#endif
}
