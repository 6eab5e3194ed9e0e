// The promenade along the bay: small stones, black and white, laid in waves that follow the shore.
@parameters
vec2 bay_center 0 0              // x and z, in metres

@surface
@use noise
@use weather
void surface(inout Surface it) {
    const float kWave = 6.0, kBand = 2.33;       // metres along the shore, and across
    vec2 from_bay = at.world.xz - bay_center;
    float away = length(from_bay), along = atan(from_bay.y, from_bay.x) * 520.0;
    float lift = sin(along * 6.2832 / kWave) * 0.42;
    float across = (away + lift) / kBand, soft = fwidth(across) + 0.004;
    float band = abs(fract(across) - 0.5);
    float white = smoothstep(0.25 - soft, 0.25 + soft, band);
    float stones = space_noise(vec3(floor(at.world.xz * 14.0), 1.0)), worn = heap(at.world.xz * 0.9, 3);
    it.albedo = mix(vec3(0.055, 0.055, 0.06), vec3(0.62, 0.6, 0.55), white) * (0.75 + 0.35 * stones) * (0.85 + 0.25 * worn);
    it.roughness = 0.78;
#ifdef OPAQUE
    weather(it);
#endif
}
