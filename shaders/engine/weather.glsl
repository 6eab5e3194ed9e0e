// What rain and snow do to all that lies under the open sky. Needs noise.glsl and the values of the whole map.
// How open the sky is above a point near the ground: under roofs and trees nothing gets wet or white.
float open_sky() {
    if (terrain_hmap_rect.z <= 0.0) return 1.0;
    vec2 where = (at.world.xz - terrain_hmap_rect.xy) / terrain_hmap_rect.zw;
    float ground = textureLod(terrain_hmap, where, 0.0).r;
    return mix(smoothstep(0.35, 0.8, textureLod(ground_ao, where, 0.0).r), 1.0, smoothstep(2.0, 4.0, at.world.y - ground));
}

void weather(inout Surface it) {
    float zone = snow_zone.z > 0.0 ? snow_zone.w * (1.0 - smoothstep(snow_zone.z * 0.85, snow_zone.z, distance(at.world.xz, snow_zone.xy))) : 0.0;
    float snow = max(weather_snow, zone);
    if (weather_wet + snow <= 0.001) return;
    float open = open_sky(), flat_ground = smoothstep(0.6, 0.95, at.normal.y);
    float wet = weather_wet * open * (0.45 + 0.55 * flat_ground) * (1.0 - it.metallic);
    float pool = wet * flat_ground * smoothstep(0.50, 0.62, heap(at.world.xz * 0.55, 3) + 0.18 * (weather_wet - 0.5));
    it.albedo *= mix(1.0, 0.58, wet * smoothstep(0.2, 0.8, it.roughness));
    it.roughness = mix(mix(it.roughness, it.roughness * 0.55, wet), 0.04, pool);
    it.normal = normalize(mix(it.normal, at.normal, pool));
    float lies = snow * open * smoothstep(0.35, 0.75, at.normal.y + 0.5 * (noise(at.world.xz * 3.1) - 0.5) - (1.0 - snow) * 0.5);
    it.albedo = mix(it.albedo, vec3(0.80, 0.84, 0.90), lies);
    it.roughness = mix(it.roughness, 0.75, lies);
    it.metallic *= 1.0 - lies;
    it.normal = normalize(mix(it.normal, at.normal, lies * 0.7));
}
