// Smoke, or the clouds of the storm, that leans inward over the wall round the safe circle.
@modes alpha unshaded two_sided no_shadows
@parameters
image noise_tex white
float has_noise_tex 0

@surface
@use noise
void surface(inout Surface it) {
    float up = at.object_position.y + 130.0;  // metres over its foot
    vec3 p = vec3(at.object_position.x * storm_radius, up - eye.w * 5.0, at.object_position.z * storm_radius);
    float grain = has_noise_tex > 0.5 ? texture(noise_tex, p.xz / 900.0).r : 0.5;
    float cloud = heap3(p / 48.0, 4) + 0.03 * (grain - 0.5);
    float high = smoothstep(0.0, 60.0, up) * (1.0 - smoothstep(140.0, 250.0, up));
    vec3 lit = vec3(0.42, 0.17, 0.06), dark = vec3(0.055, 0.045, 0.04);
    if (zone_look > 1.5) lit = vec3(0.16, 0.19, 0.34), dark = vec3(0.04, 0.05, 0.08);
    else if (zone_look > 0.5) lit = vec3(0.8, 0.87, 0.95), dark = vec3(0.5, 0.57, 0.66);
    it.albedo = mix(lit, dark, smoothstep(20.0, 130.0, up)) * (1.0 - 0.35 * weather_night);
    it.alpha = high * smoothstep(0.38, 0.68, cloud) * 0.6;
}
