// What rain and snow do to all that lies under the open sky. Needs noise.glsl and the values of the whole map.
// Rings of drops on standing water, as a lean of its surface.
vec2 drops(vec2 p) {
    vec2 lean = vec2(0.0);
    for (int i = 0; i < 2; ++i) {
        vec2 q = p * 8.0 + float(i) * 7.7, cell = floor(q);
        float luck = hash(cell + 3.1), age = fract(eye.w * 1.3 + luck * 13.0);
        vec2 off = fract(q) - 0.5 - 0.3 * (vec2(luck, fract(luck * 57.0)) - 0.5);
        float far = length(off), ring = far * 26.0 - age * 15.0;
        lean += off / max(far, 0.02) * sin(ring) * exp(-ring * ring * 0.12) * (1.0 - age) * (1.0 - smoothstep(0.3, 0.5, far));
    }
    return lean;
}

void weather(inout Surface it) {
    float zone = snow_zone.z > 0.0 ? snow_zone.w * (1.0 - smoothstep(snow_zone.z * 0.85, snow_zone.z, distance(at.world.xz, snow_zone.xy))) : 0.0;
    float snow = max(weather_snow, zone);
    if (weather_wet + snow <= 0.001) return;
    // Asked a little before the surface: a wall has its own roof's edge over it. Ragged where the drops fall from.
    float ragged = noise(at.world.xz * 5.0 + at.world.y) - 0.5;
    float open = open_sky(at.position + at.normal * 0.22 + vec3(ragged, 0.0, -ragged) * 0.25), flat_ground = smoothstep(0.6, 0.95, at.normal.y);
    if (open <= 0.0) return;
    float wet = weather_wet * open * (0.45 + 0.55 * flat_ground) * (1.0 - it.metallic);
    float level = heap(at.world.xz * 0.55, 3) + 0.18 * (weather_wet - 0.5), pool = wet * smoothstep(0.9, 0.99, at.normal.y) * smoothstep(0.50, 0.66, level);
    it.albedo *= mix(1.0, 0.55, wet * smoothstep(0.2, 0.8, it.roughness));
    float struck = weather_rain * smoothstep(6.0, 30.0, at.distance);   // by drops, whose rings are finer than a pixel there
    it.roughness = mix(mix(it.roughness, it.roughness * 0.5, wet), mix(0.05, 0.4, struck), pool);
    vec3 still = at.normal;
    if (pool > 0.01 && weather_rain > 0.0 && at.distance < 16.0) {
        vec2 lean = drops(at.world.xz) * (0.055 * weather_rain * (1.0 - smoothstep(5.0, 16.0, at.distance)));
        still = normalize(still + vec3(lean.x, 0.0, lean.y));
    }
    it.normal = normalize(mix(it.normal, still, pool));
#ifndef SKINNED                            // whoever moves shakes it off
    float lies = snow * open * smoothstep(0.35, 0.75, at.normal.y + 0.5 * (noise(at.world.xz * 3.1) - 0.5) - (1.0 - snow) * 0.5);
    float heaped = heap(at.world.xz * 1.3, 3);
    it.albedo = mix(it.albedo, vec3(0.78, 0.83, 0.90) * (0.90 + 0.14 * heaped), lies);
    it.roughness = mix(it.roughness, 0.75, lies);
    it.metallic *= 1.0 - lies;
    it.occlusion = mix(it.occlusion, 1.0, lies * 0.7);
    it.normal = normalize(mix(it.normal, at.normal, lies * 0.75));
#endif
}
