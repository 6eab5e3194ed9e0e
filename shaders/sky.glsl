// The sky: three panoramas, blended by the weather, with the sun, stars and what burns. The pictures show the sun's light
// on the clouds but not the sun itself, which may stand elsewhere. Without pictures there is air alone.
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
float vol_clouds 0               // clouds change their form on their way
float cloud_cover 0.45           // how soon an overcast sky closes
float fire_glow 0                // of the storm, along the horizon
color fire_glow_color 1 0.6 0.25 1
vec3 fire_dir 0 0 -1
float eclipse 0

@sky
@use noise
vec3 panorama(sampler2D from, vec3 way) {
    vec2 at = vec2(atan(way.x, -way.z) / 6.2831853 - eye.w * drift * 0.02, acos(clamp(way.y, -1.0, 1.0)) / 3.1415927);
    if (vol_clouds > 0.5 && way.y > 0.02) {
        vec2 p = way.xz / (way.y + 0.15) * 2.2, slow = vec2(eye.w * 0.011, -eye.w * 0.008);
        at += (vec2(noise(p + slow), noise(p + 7.0 - slow)) - 0.5) * vec2(0.004, 0.006) * smoothstep(0.02, 0.15, way.y);
    }
    return textureLod(from, vec2(at.x, clamp(at.y, 0.001, 0.999)), 0.0).rgb;   // no ground at the zenith
}

// Clear air: paler toward the horizon. A low sun turns it to gold and violet.
vec3 air(vec3 way, vec3 sun, float low) {
    float up = max(way.y, 0.0), near = max(dot(way, sun), 0.0), beside = near * near * (1.0 - up);
    vec3 zenith = mix(vec3(0.045, 0.135, 0.40), vec3(0.070, 0.105, 0.27), low);
    vec3 horizon = mix(vec3(0.46, 0.64, 0.86), mix(vec3(0.40, 0.36, 0.48), vec3(1.20, 0.54, 0.20), beside), low);
    return mix(horizon, zenith, pow(up, mix(0.40, 0.46, low)));
}

// Clouds are as red as they are blue, and air is not.
float cloud_at(vec3 c) { return smoothstep(0.66, 0.84, c.r / max(c.b, 1e-3)); }

vec3 sky(vec3 way) {
    vec3 sun = sun_toward[0].xyz, light = sun_color[0].rgb / max(max(sun_color[0].r, sun_color[0].g), max(sun_color[0].b, 0.001));
    float low = 1.0 - smoothstep(0.10, 0.45, sun.y), near = max(dot(way, sun), 0.0), cloud = 0.0;
    vec3 color = air(way, sun, low);
    bool pictured = textureSize(sky_clear, 0).x > 8;
    if (pictured) {
        vec3 clear = panorama(sky_clear, way);
        cloud = cloud_at(clear);
        if (low > 0.0 && night < 0.7) {      // lit from the side: gold toward the sun, violet away from it
            float bright = smoothstep(0.35, 1.25, dot(clear, vec3(0.33)));
            vec3 lit = mix(vec3(0.20, 0.17, 0.25), mix(vec3(0.86, 0.50, 0.38), vec3(1.9, 0.92, 0.38), near * near), bright);
            clear = mix(clear, mix(color, mix(lit, color, 0.35 * (1.0 - smoothstep(0.0, 0.2, way.y))), cloud), low);
        }
        color = clear;
    }
    color += mix(vec3(1.0, 0.90, 0.72), vec3(1.4, 0.62, 0.24), low) * ((0.08 + 0.22 * low) * pow(near, 7.0) + 0.30 * pow(near, 60.0)) * (1.0 - 0.8 * night);
    // Clouds close from where there are some already.
    float over = smoothstep(0.0, 1.0, clamp(w_over * (1.0 + cloud_cover) - (1.0 - cloud) * cloud_cover * (1.0 - w_over), 0.0, 1.0));
    color = mix(color, pictured ? panorama(sky_over, way) : mix(vec3(0.62, 0.65, 0.69), vec3(0.42, 0.46, 0.52), max(way.y, 0.0)), over);
    vec3 mist = pictured ? panorama(sky_mist, way) : vec3(0.68, 0.70, 0.73), tint = air(way, sun, low);
    mist *= mix(vec3(1.0), tint / max(dot(tint, vec3(0.33)), 0.01), 0.8 * low);
    color = mix(color, mist, w_mist);
    float open = (1.0 - cloud) * (1.0 - over) * (1.0 - 0.8 * w_mist);

    if (night > 0.0) {
        vec3 dark = mix(vec3(0.008, 0.012, 0.028), vec3(0.026, 0.036, 0.064), pow(1.0 - max(way.y, 0.0), 3.0)) + color * vec3(0.026, 0.030, 0.042);
        if (stars > 0.0 && purpose.x > 0.5 && way.y > 0.0) {
            vec3 p = way * 230.0, cell = floor(p);
            float lucky = hash(cell.xy + cell.z * 57.0), spark = length(fract(p) - 0.5);
            dark += vec3(0.9, 0.95, 1.1) * step(0.9955, lucky) * (1.0 - smoothstep(0.0, 0.40, spark)) * stars * (0.3 + 2.0 * fract(lucky * 7919.0)) * smoothstep(0.02, 0.3, way.y) * open;
        }
        color = mix(color, dark, smoothstep(0.0, 0.85, night));
    }
    color *= energy * (1.0 - 0.85 * eclipse) * (1.0 + low * low * low);   // a low sun leaves most of the light to the sky
    if (purpose.x > 0.5) color *= sky_shown();
    if (fire_glow > 0.0) {
        float toward = 0.5 + 0.5 * dot(normalize(way.xz + 1e-5), normalize(fire_dir.xz + 1e-5));
        color += fire_glow_color.rgb * fire_glow * toward * toward * exp(-max(way.y, 0.0) * 6.0);
    }
    if (purpose.x > 0.5) {
        color += vec3(0.75, 0.82, 1.0) * flash * (0.35 + 0.65 * smoothstep(-0.1, 0.6, way.y));
        float off = acos(clamp(dot(way, sun), -1.0, 1.0)), disc = (1.0 - smoothstep(0.0085, 0.0105, off)), covered = eclipse * (1.0 - smoothstep(0.0085, 0.0100, off));
        color += light * sun_strength * (mix(18.0, 1.2, night) * disc * (1.0 - covered) * open + 0.5 * (1.0 - night) * exp(-off * 28.0) * (1.0 - over)) * smoothstep(-0.02, 0.02, way.y);
    }
    if (way.y < 0.0) {
        vec3 ground = vec3(dot(color, vec3(0.33))) * vec3(0.42, 0.40, 0.37);
        // By night the moon lights the ground more than the sky is bright, and the ground the walls that the moon does not reach.
        if (purpose.x < 0.5) ground += 0.75 * smoothstep(0.0, 0.75, night) * max(sun.y, 0.0) * sun_color[0].rgb;
        color = mix(color, ground, (1.0 - smoothstep(-0.25, 0.0, way.y)));
    }
    return color;
}
