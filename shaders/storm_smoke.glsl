// Smoke, or the clouds of the storm, that leans inward over the wall round the safe circle.
@modes alpha unshaded two_sided no_shadows
@parameters
image noise_tex white
float has_noise_tex 0

@surface
void surface(inout Surface it) {
    vec2 round = normalize(at.object_position.xz + 1e-5), metres = at.object_position.xz * storm_radius;
    float up = at.object_position.y + 130.0;  // metres over its foot
    vec2 drift = vec2(eye.w * 2.0, up - eye.w * 5.0);
    float a = texture(noise_tex, (vec2(metres.x, 0.0) + drift) / 170.0).r;
    float b = texture(noise_tex, (vec2(metres.y, 0.0) + drift) / 170.0 + 0.21).r;
    float cloud = has_noise_tex > 0.5 ? mix(a, b, smoothstep(0.35, 0.65, abs(round.x))) : 0.5;
    float high = smoothstep(0.0, 60.0, up) * (1.0 - smoothstep(140.0, 250.0, up));
    vec3 lit = vec3(0.42, 0.17, 0.06), dark = vec3(0.055, 0.045, 0.04);
    if (zone_look > 1.5) lit = vec3(0.16, 0.19, 0.34), dark = vec3(0.04, 0.05, 0.08);
    else if (zone_look > 0.5) lit = vec3(0.8, 0.87, 0.95), dark = vec3(0.5, 0.57, 0.66);
    it.albedo = mix(lit, dark, smoothstep(20.0, 130.0, up)) * (1.0 - 0.35 * weather_night);
    it.alpha = high * smoothstep(0.35, 0.75, cloud) * 0.6;
}
