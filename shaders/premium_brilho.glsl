// Gold that gleams on a precious chest: brighter along its outline, with a shine that wanders over it.
@modes additive unshaded no_shadows

@surface
void surface(inout Surface it) {
    const vec3 gold = vec3(1.0, 0.62, 0.14);
    float seen = abs(dot(at.normal, at.position)) / max(at.distance, 0.001), rim = 1.0 - seen;
    float along = at.object_position.x + 0.7 * at.object_position.y + 0.35 * at.object_position.z;
    float shine = smoothstep(0.93, 1.0, cos(2.2 * along - 1.9 * eye.w));
    it.albedo = gold * (0.05 + 0.45 * rim * rim * rim + 0.3 * shine);
    it.alpha = 1.0;
}
