// The sky: three panoramas, blended by the weather, with stars, the sun and what burns. Without panoramas it paints its
// own: air, haze, and clouds that drift.
@parameters
image sky_clear black
image sky_over black
image sky_mist black
float w_over 0                   // shares of the overcast and the misty sky
float w_mist 0
float energy 1
float drift 0.002
float sun_strength 1
float flash 0                    // lightning
float night 0
float stars 0
float vol_clouds 0               // clouds with depth
float cloud_cover 0.45
float fire_glow 0                // of the storm, along the horizon
color fire_glow_color 1 0.6 0.25 1
vec3 fire_dir 0 0 -1
float eclipse 0

@sky
@use noise
vec4 panorama(sampler2D from, vec3 way) {
    if (textureSize(from, 0).x < 8) return vec4(0.0);
    vec2 at = vec2(atan(way.x, -way.z) / 6.2831853 + eye.w * drift * 0.02, acos(clamp(way.y, -1.0, 1.0)) / 3.1415927);
    return vec4(textureLod(from, at, 0.0).rgb, 1.0);
}

// Clear air over haze, brighter round the sun.
vec3 air(vec3 way, vec3 sun, float low) {
    float up = max(way.y, 0.0), near = max(dot(way, sun), 0.0);
    vec3 zenith = mix(vec3(0.065, 0.17, 0.42), vec3(0.10, 0.16, 0.34), low);
    vec3 horizon = mix(vec3(0.52, 0.66, 0.82), vec3(0.95, 0.62, 0.38), low * (0.35 + 0.65 * near));
    vec3 color = mix(horizon, zenith, pow(up, mix(0.42, 0.5, low)));
    color += vec3(1.0, 0.78, 0.5) * (0.10 * pow(near, 8.0) + 0.22 * pow(near, 64.0)) * (1.0 - up * 0.5);
    return color;
}

vec3 painted(vec3 way, vec3 sun) {
    float low = 1.0 - smoothstep(0.08, 0.42, sun.y);
    vec3 color = air(way, sun, low);
    vec3 bright = mix(vec3(1.0, 0.98, 0.95), vec3(1.05, 0.72, 0.5), low), dark = mix(vec3(0.46, 0.52, 0.62), vec3(0.36, 0.33, 0.42), low);
    float up = max(way.y, 0.0);
    if (up > 0.005) {
        vec2 p = way.xz / (up + 0.10) * 1.1 + eye.w * drift * vec2(2.0, 1.3);
        float thick = heap(p, 6), cover = 1.0 - cloud_cover * 0.98 - 0.08;
        float amount = smoothstep(cover - 0.02, cover + 0.22, thick);
        // Toward the sun the heap is thinner where light comes in.
        vec2 lean = sun.xz / (sun.y + 0.35) * 0.16;
        float shade = clamp((heap(p + lean, vol_clouds > 0.5 ? 5 : 3) - thick) * 2.4 + amount * 0.55, 0.0, 1.0);
        vec3 cloud = mix(bright, dark, shade) + bright * 0.6 * pow(max(dot(way, sun), 0.0), 24.0) * (1.0 - amount);
        color = mix(color, cloud, amount * smoothstep(0.0, 0.16, up) * 0.94);
    }
    if (w_over > 0.0) {
        vec2 p = way.xz / (up + 0.18) * 0.7 + eye.w * drift * vec2(2.0, 1.3);
        color = mix(color, mix(vec3(0.50, 0.54, 0.60), vec3(0.70, 0.73, 0.77), smoothstep(0.25, 0.75, heap(p, 5)) * 0.8 + 0.2 * up), w_over);
    }
    return mix(color, mix(vec3(0.72, 0.74, 0.76), vec3(0.60, 0.66, 0.74), up), w_mist);
}

vec3 sky(vec3 way) {
    vec3 sun = sun_toward[0].xyz;
    vec4 clear = panorama(sky_clear, way), over = panorama(sky_over, way), mist = panorama(sky_mist, way);
    vec3 color = clear.a > 0.0 ? clear.rgb : vec3(0.0);
    if (clear.a < 0.5) color = painted(way, sun);
    else color = mix(mix(color, over.rgb, w_over * over.a), mist.rgb, w_mist * mist.a);

    if (night > 0.0) {
        float clouds = dot(color, vec3(0.33));
        vec3 dark = mix(vec3(0.010, 0.014, 0.030), vec3(0.026, 0.034, 0.060), pow(1.0 - max(way.y, 0.0), 3.0)) + color * vec3(0.016, 0.020, 0.032);
        if (stars > 0.0 && purpose.x > 0.5 && way.y > 0.0) {
            vec3 p = way * 170.0, cell = floor(p);
            float lucky = hash(cell.xy + cell.z * 57.0), spark = length(fract(p) - 0.5);
            dark += vec3(0.9, 0.95, 1.1) * step(0.9965, lucky) * smoothstep(0.42, 0.0, spark) * stars * 1.6 * smoothstep(0.02, 0.3, way.y) * clamp(1.2 - clouds, 0.0, 1.0);
        }
        color = mix(color, dark, night);
    }
    color *= energy * (1.0 - 0.85 * eclipse);
    color += vec3(0.75, 0.82, 1.0) * flash * (0.35 + 0.65 * smoothstep(-0.1, 0.6, way.y));
    if (fire_glow > 0.0) {
        float toward = 0.5 + 0.5 * dot(normalize(way.xz + 1e-5), normalize(fire_dir.xz + 1e-5));
        color += fire_glow_color.rgb * fire_glow * toward * toward * exp(-max(way.y, 0.0) * 6.0);
    }
    if (purpose.x > 0.5 && sun_strength > 0.0) {
        float off = acos(clamp(dot(way, sun), -1.0, 1.0)), disc = smoothstep(0.0105, 0.0085, off);
        float covered = eclipse * smoothstep(0.0100, 0.0085, off);
        vec3 light = sun_color[0].rgb / max(max(sun_color[0].r, sun_color[0].g), max(sun_color[0].b, 0.001));
        color += light * sun_strength * (mix(18.0, 1.2, night) * disc * (1.0 - covered) + 0.5 * (1.0 - night) * exp(-off * 28.0)) * (1.0 - w_over) * smoothstep(-0.02, 0.02, way.y);
    }
    if (way.y < 0.0) color = mix(color, vec3(dot(color, vec3(0.33))) * vec3(0.42, 0.40, 0.37), smoothstep(0.0, -0.25, way.y));
    return color;
}
