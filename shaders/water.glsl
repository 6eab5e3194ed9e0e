// Rivers, ponds and the sea: waves that show the sky, and the ground below as far down as light reaches. Whoever looks up
// from below sees a bright window in a dark ceiling.
@modes alpha two_sided no_shadows
@parameters
float sea 0              // 0 river or pond, 1 sea

@surface
#ifdef DEPTH_ONLY
void surface(inout Surface it) {}
#else
@use noise
// How the waves lean, the long ones first. What is finer than a pixel goes into `rough`.
vec2 waves(vec2 p, float pixel, out float rough) {
    float turn = 0.7, k = mix(1.3, 0.45, sea), steep = mix(0.035, 0.075, sea) * (1.0 + 0.8 * weather_wind + 0.6 * weather_rain);
    vec2 lean = vec2(0.0);
    rough = 0.0;
    for (int i = 0; i < 7; ++i) {
        vec2 way = vec2(cos(turn), sin(turn));
        float phase = dot(way, p) * k + 3.5 * noise(p * k * 0.31 + float(i) * 9.1) - eye.w * sqrt(9.8 * k);
        float shown = 1.0 - smoothstep(0.6, 2.2, k * pixel);
        lean += way * (cos(phase) * steep * shown);
        rough += steep * steep * (1.0 - shown);
        turn += 2.4, k *= 1.62;
    }
    rough = sqrt(rough);
    return lean;
}

// From below: light comes in through a cone, beyond it the surface mirrors the depth.
void ceiling(inout Surface it, vec3 view) {
    vec3 out_way = refract(view, -it.normal, 1.33);
    float open = dot(out_way, out_way) > 0.5 ? smoothstep(0.0, 0.35, out_way.y) : 0.0;
    vec3 sky = ambient.rgb;
    if (sky_form.y > 0.5) sky += textureLod(sky_light, normalize(out_way + vec3(0.0, 1e-3, 0.0)), 1.0).rgb * ambient.w;
    it.albedo = vec3(0.0);
    it.emission = mix(vec3(0.004, 0.022, 0.026), sky * vec3(0.55, 0.8, 0.82), open);
    it.alpha = mix(0.97, 0.6, open);
    it.specular = 0.0;
}

// Metres down to the ground. What lies behind is known at half the size, of the nearest of four points each, which is the
// lowest one: so its own ray tells how deep it is, or far shallows would show a line in every second row.
float depth_of(float z) {
    vec3 ray = at.position / z, across = dFdx(ray), down = dFdy(ray);
    vec2 lowest = 0.5 - step(0.0, vec2(across.y, down.y));
    ivec2 first = ivec2(floor(gl_FragCoord.xy * 0.5 - 0.5)), last = textureSize(scene_depth, 0) - 1;
    float deep = 0.0, shares = 0.0;
    for (int i = 0; i < 4; ++i) {
        ivec2 p = clamp(first + ivec2(i & 1, i >> 1), ivec2(0), last);
        float behind = texelFetch(scene_depth, p, 0).r;   // below 0 for the weapon in hand
        vec2 off = vec2(2 * p + 1) + lowest - gl_FragCoord.xy;
        float found = at.position.y - (ray + off.x * across + off.y * down).y * behind;
        if (behind <= 0.0 || found <= 0.0) continue;   // what stands before the water or out of it
        float share = max(2.0 - abs(off.x), 0.01) * max(2.0 - abs(off.y), 0.01);
        deep += found * share, shares += share;
    }
    return deep / max(shares, 1e-6);
}

void surface(inout Surface it) {
    vec3 view = at.position / at.distance;
    float pixel = pixel_at(at.distance) / max(abs(view.y), 0.08), rough;
    vec2 lean = waves(at.world.xz, pixel, rough);
    it.normal = normalize(vec3(-lean.x, 1.0, -lean.y));
    it.roughness = clamp(0.05 + 1.6 * rough, 0.05, 0.4);
    it.specular = 0.36;
    if (water_ice > 0.5) {
        float cracks = heap(at.world.xz * 0.7, 4), drifts = smoothstep(0.5, 0.72, heap(at.world.xz * 0.045, 3));
        it.normal = normalize(at.normal + 0.2 * vec3(lean.x, 0.0, lean.y));
        it.albedo = mix(mix(vec3(0.13, 0.26, 0.33), vec3(0.42, 0.58, 0.66), cracks), vec3(0.8, 0.86, 0.9), 0.8 * drifts);
        it.roughness = 0.25 + 0.3 * cracks;
        return;
    }
    if (eye.y < at.world.y) {
        ceiling(it, view);
        return;
    }

    float deep = depth_of(dot(at.position, eye_forward.xyz)), through = deep / max(abs(view.y), 0.02);   // metres of water
    // Even a lagoon that one wades through has a colour, and nobody sees where the ground of the sea ends.
    // From the plane it must not look dry.
    float murk = mix(0.45, 1.4, smoothstep(80.0, 500.0, at.distance)) * smoothstep(0.1, 0.8, deep);
    float veil = 1.0 - exp(-through * mix(0.55, 0.35, sea) - sea * murk);
    veil = mix(veil, 1.0, sea * smoothstep(4.0, 5.7, deep));
    float edge = 1.0 - max(dot(it.normal, -view), 0.0);
    float mirrors = 0.02 + 0.98 * edge * edge * edge * edge * edge;
    it.albedo = mix(vec3(0.05, 0.12, 0.10), vec3(0.010, 0.045, 0.055), veil);
    it.alpha = max(veil, mirrors);

    // Foam where it runs up the shore.
    float reach = mix(0.10, 0.35, sea) * (0.7 + 0.3 * sin(eye.w * 0.9 + 4.0 * noise(at.world.xz * 0.15)));
    float foam = (1.0 - smoothstep(0.0, reach, deep)) * smoothstep(0.35, 0.6, heap(at.world.xz * 3.1 + 0.25 * eye.w, 3));
    it.albedo = mix(it.albedo, vec3(0.75, 0.8, 0.8), foam * 0.8);
    it.alpha = max(it.alpha, foam * 0.7) * smoothstep(0.0, 0.05, deep);
    it.roughness = mix(it.roughness, 0.7, foam);
}
#endif
