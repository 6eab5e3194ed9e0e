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

// Clear air over haze, brighter round the sun; a low sun turns it to gold and violet.
vec3 air(vec3 way, vec3 sun, float low) {
    float up = max(way.y, 0.0), near = max(dot(way, sun), 0.0), beside = near * near * (1.0 - up);
    vec3 zenith = mix(vec3(0.045, 0.135, 0.40), vec3(0.085, 0.115, 0.29), low);
    vec3 horizon = mix(vec3(0.46, 0.64, 0.86), mix(vec3(0.46, 0.40, 0.50), vec3(1.25, 0.58, 0.22), beside), low);
    vec3 color = mix(horizon, zenith, pow(up, mix(0.40, 0.46, low)));
    color += mix(vec3(1.0, 0.90, 0.72), vec3(1.3, 0.62, 0.26), low) * (0.10 * pow(near, 7.0) + 0.28 * pow(near, 48.0) + 0.7 * pow(near, 700.0));
    return color;
}

// Heaps with firm rims and ragged ends.
float clouds(vec2 p, int octaves) {
    vec2 bent = p + 0.32 * vec2(noise(p * 1.3 + 3.1), noise(p * 1.3 + 9.2));
    return heap(bent, octaves) + 0.10 * (1.0 - abs(2.0 * noise(p * 7.3) - 1.0)) - 0.05;
}

vec3 painted(vec3 way, vec3 sun) {
    float low = 1.0 - smoothstep(0.08, 0.42, sun.y), up = max(way.y, 0.0);
    vec3 color = air(way, sun, low);
    vec2 wind = eye.w * drift * vec2(2.0, 1.3);
    if (up > 0.005) {
        vec2 p = way.xz / (up + 0.09) * 1.9 + wind;
        float thick = clouds(p, 6), rim = 0.93 - cloud_cover * 0.88;
        float amount = smoothstep(rim, rim + 0.13, thick);
        // Toward the sun the heap is thinner where light comes in.
        vec2 lean = sun.xz / (sun.y + 0.35) * 0.22;
        float inside = smoothstep(rim, rim + 0.42, thick), shade = clamp(0.25 + 1.0 * inside + (clouds(p + lean, vol_clouds > 0.5 ? 6 : 4) - thick) * 3.2, 0.0, 1.0);
        vec3 bright = mix(vec3(1.45, 1.42, 1.38), vec3(1.65, 0.92, 0.55), low), dark = mix(vec3(0.40, 0.46, 0.56), vec3(0.30, 0.26, 0.36), low);
        vec3 cloud = mix(bright, dark, shade) + bright * pow(max(dot(way, sun), 0.0), 20.0) * (1.0 - inside);
        color = mix(color, cloud, amount * smoothstep(0.01, 0.14, up) * 0.96);
    }
    if (w_over > 0.0) {
        vec2 p = way.xz / (up + 0.16) * 1.1 + wind;
        float thick = clouds(p, 6);
        color = mix(color, mix(vec3(0.40, 0.44, 0.50), vec3(0.78, 0.81, 0.85), smoothstep(0.25, 0.80, thick) * 0.75 + 0.25 * up), w_over);
    }
    return mix(color, mix(vec3(0.74, 0.75, 0.76), vec3(0.58, 0.65, 0.74), up) + 0.2 * pow(max(dot(way, sun), 0.0), 6.0), w_mist);
}

vec3 sky(vec3 way) {
    vec3 sun = sun_toward[0].xyz;
    vec4 clear = panorama(sky_clear, way), over = panorama(sky_over, way), mist = panorama(sky_mist, way);
    vec3 color = clear.a > 0.0 ? clear.rgb : vec3(0.0);
    if (clear.a < 0.5) color = painted(way, sun);
    else color = mix(mix(color, over.rgb, w_over * over.a), mist.rgb, w_mist * mist.a);

    if (night > 0.0) {
        float clouds = dot(color, vec3(0.33));
        vec3 dark = mix(vec3(0.008, 0.012, 0.028), vec3(0.026, 0.036, 0.064), pow(1.0 - max(way.y, 0.0), 3.0)) + color * vec3(0.026, 0.030, 0.042);
        if (stars > 0.0 && purpose.x > 0.5 && way.y > 0.0) {
            vec3 p = way * 230.0, cell = floor(p);
            float lucky = hash(cell.xy + cell.z * 57.0), spark = length(fract(p) - 0.5);
            dark += vec3(0.9, 0.95, 1.1) * step(0.9955, lucky) * smoothstep(0.40, 0.0, spark) * stars * (0.3 + 2.0 * fract(lucky * 7919.0)) * smoothstep(0.02, 0.3, way.y) * clamp(1.2 - clouds, 0.0, 1.0);
        }
        color = mix(color, dark, smoothstep(0.0, 0.85, night));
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
