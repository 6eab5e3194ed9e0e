// Soldiers: the grey cloth takes the team's hue or an outfit's pattern; skin, leather and dark gear stay as they are.
@modes skinned
@parameters
color target_color 0.5 0.5 0.5 1
color albedo_color 1 1 1 1
image albedo_tex white
image normal_tex flat
float use_normal 0
image rm_tex white       // roughness
float use_rm 0
float outfit_on 0
float pattern 0          // 0 plain, 1 camouflage, 2 two colours, 3 digital, 4 dark with glowing lines
color c1 0.5 0.5 0.5 1
color c2 0.3 0.3 0.3 1
color c3 0.2 0.2 0.2 1
float metal 0
color glow_color 0 0 0 1
float glow_energy 0
float white_flash 0      // a hit

@surface
@use noise
@use color

vec3 outfit(vec3 p, vec3 n, out float line) {
    int kind = int(pattern + 0.5);
    line = 0.0;
    if (kind == 1 || kind == 2) {
        float a = heap3(p * vec3(7.0, 9.0, 7.0), 3), b = heap3(p * vec3(8.0, 11.0, 8.0) + 31.0, 3);
        vec3 color = a > 0.49 ? c2.rgb : c1.rgb;
        return kind == 1 && b > 0.53 ? c3.rgb : color;
    }
    if (kind == 3) {
        vec3 cell = floor(p * 62.0) / 62.0;
        float a = heap3(cell * 9.0, 2) * 1.33, b = heap3(cell * 12.0 + 9.0, 2) * 1.33;
        return b > 0.60 ? c3.rgb : a > 0.52 ? c2.rgb : c1.rgb;
    }
    if (kind == 4) {
        vec3 warped = p * vec3(6.5, 7.5, 6.5) + 0.7 * space_noise(p * 15.0);
        float far = min(vein(warped, n), 2.0 * vein(warped * 1.8 + 5.0, n));
        line = 1.0 - smoothstep(0.02, 0.05 + fwidth(far), far);
        return mix(c1.rgb, c2.rgb, line * 0.5);
    }
    return c1.rgb;
}

void surface(inout Surface it) {
    vec4 color = texture(albedo_tex, at.uv) * albedo_color;
    float light = grey_of(color.rgb), high = max(max(color.r, color.g), color.b), low = min(min(color.r, color.g), color.b);
    float cloth = (1.0 - smoothstep(0.30, 0.50, (high - low) / max(high, 0.01))) * smoothstep(0.012, 0.05, light);
    it.roughness = use_rm > 0.5 ? texture(rm_tex, at.uv).g : 0.8;
    if (outfit_on > 0.5) {
        float line;
        vec3 own = outfit(at.object_position * v_form.w, normalize(at.object_normal), line);
        it.albedo = mix(color.rgb, own * clamp(0.55 + light * 2.2, 0.5, 1.3), cloth);  // folds and seams stay
        it.metallic = metal * cloth;
        it.roughness = mix(it.roughness, mix(it.roughness, 0.28, metal), cloth);
        it.emission = glow_color.rgb * (glow_energy * line * cloth);
    } else {
        bool own = (layers_of(v_form.x) & kWeaponLayer) != 0u;   // players who see their own sleeves know their team
        vec3 hue = target_color.rgb / max(max(max(target_color.r, target_color.g), target_color.b), 0.05);
        it.albedo = mix(color.rgb, light * mix(vec3(1.0), hue * 1.4, own ? 0.42 : 0.75), cloth * 0.8);
    }
    if (use_normal > 0.5) it.normal = bumped(texture(normal_tex, at.uv).rgb, 1.0);
    it.emission += vec3(1.2) * white_flash;
}
