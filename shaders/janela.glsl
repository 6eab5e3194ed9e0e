// Window glass: hardly there where one looks straight through it, a mirror of the sky at a slant. Dust lies along its
// frame.
@modes alpha two_sided

@surface
@use noise
void surface(inout Surface it) {
    vec2 rim = min(at.uv, 1.0 - at.uv);
    float seen = abs(dot(at.normal, at.position)) / max(at.distance, 0.001), slant = 1.0 - seen;
    float mirror = 0.07 + 0.93 * slant * slant * slant * slant * slant;
    if (!gl_FrontFacing) mirror *= 0.35;     // from the room one sees the day outside
    float dust = 0.04 + 0.22 * (1.0 - smoothstep(0.0, 0.2, min(rim.x, rim.y))) * heap3(at.world * 3.1, 3);
    it.alpha = min(mirror + dust, 1.0);
    it.metallic = mirror / (mirror + dust);  // what mirrors, and what is dust
    it.albedo = mix(vec3(0.42, 0.40, 0.35), vec3(0.94, 0.97, 1.0), it.metallic);
    it.roughness = 0.06;
#ifndef DEPTH_ONLY
    it.normal = normalize(at.normal + 0.02 * (vec3(space_noise(at.world * 2.3), space_noise(at.world * 2.3 + 7.0), space_noise(at.world * 2.3 + 13.0)) - 0.5));
#endif
}
