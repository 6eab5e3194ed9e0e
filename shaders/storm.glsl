// The wall round the safe circle: fire, driven snow or a thunderstorm that rises from the ground. Its mesh is a cylinder
// of radius 1 that stands at 100 m and is stretched to the circle.
@modes alpha unshaded two_sided no_shadows no_fog
@parameters
image noise_tex white
float has_noise_tex 0
float layer 0                    // 1: the flames at its foot
float flame_height 150           // metres

@surface
@use noise
// Tongues that rise, each `size` metres wide and taller than that.
float tongue(vec3 p, float size, float speed) {
    return heap3(vec3(p.x, (p.y - eye.w * speed) * 0.45, p.z) / size, 3);
}

void surface(inout Surface it) {
    float up = at.object_position.y + 100.0;
    vec3 p = vec3(at.object_position.x * storm_radius, up, at.object_position.z * storm_radius);
    float wide = tongue(p, 26.0, 14.0), fine = tongue(p, 7.0, 19.0);
    float grain = has_noise_tex > 0.5 ? texture(noise_tex, (p.xz + p.yy) / 900.0).r : 0.5;
    float tongues = 0.65 * wide + 0.35 * fine + 0.04 * (grain - 0.5);
    float height = max(up, 0.0) / flame_height;
    float body = smoothstep(height * 0.75, height * 0.75 + 0.35, tongues) * (1.0 - smoothstep(0.75, 1.0, height));
    vec3 hot = vec3(4.6, 1.35, 0.16), cool = vec3(0.85, 0.085, 0.008);
    if (zone_look > 1.5) hot = vec3(0.55, 0.7, 2.2), cool = vec3(0.05, 0.07, 0.3);
    else if (zone_look > 0.5) hot = vec3(0.25, 1.0, 1.6), cool = vec3(0.04, 0.25, 0.5);  // white is lost in snow
    float heat = clamp(body * (0.85 - 0.7 * height) + 0.9 * (0.6 * fine + 0.4 * wide - 0.42), 0.0, 1.0);
    float away = length(at.position), near = 1.0 - smoothstep(8.0, 50.0, away);
    if (near > 0.0) {  // large tongues alone would fill the picture with one colour
        float lick = smoothstep(0.3, 0.6, 0.5 * tongue(p, 3.0, 8.0) + 0.5 * tongue(p, 0.9, 5.0));
        float gap = near * (1.0 - lick);
        heat *= 1.0 - 0.6 * gap;
        body *= 1.0 - 0.8 * gap;
    }
    // A flame's thin rim is soot, or it would be pink before a bright sky.
    it.albedo = mix(cool * smoothstep(0.15, 0.6, body), hot, heat * heat);
    // Fog over it would be pink: far away it only grows fainter. Dense at its foot, torn above.
    float faint = exp(-0.35 * min(away * fog.w, 1.6));
    it.alpha = smoothstep(0.0, 0.4, body) * (layer > 0.5 ? 0.95 : 0.8) * faint * smoothstep(-2.0, -1.0, up);  // nothing burns under the sea
}
