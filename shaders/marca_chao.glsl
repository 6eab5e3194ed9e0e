// What soles and tyres press into soft ground. It lies just above the ground and fades with its age.
@modes alpha no_shadows
@parameters
float now 0                      // seconds, as the birth of each mark: custom holds its kind (0 tyre, 1 sole) and that

@surface
@use noise
float oval(vec2 p, vec2 center, vec2 size) { return length((p - center) / size); }

// How deep the ground is pressed, 0 to 1. The square reaches from -1 to 1, its top is ahead.
float sole(vec2 p) {
    float ball = oval(p, vec2(0.04, 0.38), vec2(0.62, 0.56)), waist = oval(p, vec2(0.08, -0.20), vec2(0.40, 0.46)),
          heel = oval(p, vec2(0.0, -0.62), vec2(0.50, 0.34));
    float shape = 1.0 - smoothstep(0.82, 1.0, min(min(ball, waist), heel));
    float tread = smoothstep(0.15, 0.45, abs(fract(p.y * 4.5) - 0.5) * 2.0);
    return shape * mix(0.45, 1.0, tread);
}
float tyre(vec2 p) {
    float rim = 1.0 - smoothstep(0.78, 0.98, abs(p.x));
    float blocks = abs(fract(at.world.x * 3.1 + at.world.z * 3.1 + abs(p.x) * 0.9) - 0.5) * 2.0;
    float grooves = smoothstep(0.05, 0.14, abs(abs(p.x) - 0.36));
    return rim * grooves * mix(0.45, 1.0, smoothstep(0.25, 0.45, blocks));
}

void surface(inout Surface it) {
    float age = now - at.custom.y, lasts = at.custom.x > 0.5 ? 45.0 : 70.0;
    vec2 p = vec2(at.uv.x * 2.0 - 1.0, 1.0 - at.uv.y * 2.0);
    float deep = at.custom.x > 0.5 ? sole(p) : tyre(p);
    float crumbs = noise(at.world.xz * 55.0), left = 1.0 - smoothstep(0.45, 1.0, age / lasts);
    it.albedo = mix(vec3(0.030, 0.022, 0.015), vec3(0.34, 0.40, 0.50), clamp(weather_snow, 0.0, 1.0));
    it.alpha = deep * (0.30 + 0.30 * crumbs) * left;
    it.roughness = 0.95;
    it.specular = 0.2;
}
