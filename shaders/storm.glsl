// The wall round the safe circle: fire, driven snow or a thunderstorm that rises from the ground. Its mesh is a cylinder
// of radius 1 that stands at 100 m and is stretched to the circle.
@modes alpha unshaded two_sided no_shadows
@parameters
image noise_tex white
float has_noise_tex 0
float layer 0                    // 1: the flames at its foot
float flame_height 150           // metres

@surface
// Along the wall in metres, without a seam: from the axis that it runs beside.
float noise_at(vec2 round, float up, float size, float speed) {
    vec2 metres = at.object_position.xz * storm_radius;
    float across = smoothstep(0.35, 0.65, abs(round.x));
    vec2 rise = vec2(0.0, up - eye.w * speed);
    float a = texture(noise_tex, (vec2(metres.x, 0.0) + rise) / size).r;
    float b = texture(noise_tex, (vec2(metres.y, 0.0) + rise) / size + 0.37).r;
    return mix(a, b, across);
}

void surface(inout Surface it) {
    vec2 round = normalize(at.object_position.xz + 1e-5);
    float up = at.object_position.y + 100.0;
    float wide = noise_at(round, up, 90.0, 9.0), fine = noise_at(round, up, 31.0, 17.0);
    float tongues = has_noise_tex > 0.5 ? 0.6 * wide + 0.4 * fine : 0.5;
    float height = max(up, 0.0) / flame_height;
    float body = smoothstep(height * 0.75, height * 0.75 + 0.35, tongues) * (1.0 - smoothstep(0.75, 1.0, height));
    vec3 hot = vec3(3.2, 1.25, 0.25), cool = vec3(1.1, 0.16, 0.03);
    if (zone_look > 1.5) hot = vec3(0.75, 0.9, 1.9), cool = vec3(0.08, 0.1, 0.3);
    else if (zone_look > 0.5) hot = vec3(1.1, 1.25, 1.4), cool = vec3(0.45, 0.62, 0.8);
    float heat = clamp(body * (1.15 - height) + 0.25 * fine, 0.0, 1.0);
    it.albedo = mix(cool, hot, heat * heat);
    it.alpha = body * (layer > 0.5 ? 0.85 : 0.55);
}
