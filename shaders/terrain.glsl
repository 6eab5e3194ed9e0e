// The ground of maps. The vertices say how much of it is earth (r), dry (g), rock (b) and unburnt (a); the rest is grass.
// Between two kinds the one whose own relief stands higher shows first.
@parameters
images colors white grass_alb dry_alb dirt_alb rock_alb burn_alb
images reliefs flat grass_nor dry_nor dirt_nor rock_nor burn_nor
images looks white grass_arm dry_arm dirt_arm rock_arm    // occlusion, roughness, metalness
image noise_tex grey
color grass_tint 0.74 0.8 0.62 1
color dry_tint 1 1 1 1
float has_burn 0
float has_noise_tex 0

@surface
@use noise
@use color
@use weather
const float kSizes[5] = float[5](2.2, 2.6, 2.4, 4.5, 3.0);   // metres

// One layer, laid a second time larger and turned, so that nobody sees it repeat.
vec3 color_of(float layer, float size, vec2 p, float far) {
    vec3 near = texture(colors, vec3(p / size, layer)).rgb;
    vec2 turned = mat2(0.80, 0.60, -0.60, 0.80) * p;
    return mix(near, texture(colors, vec3(turned / (size * 4.7), layer)).rgb, 0.30 + 0.35 * far);
}

void surface(inout Surface it) {
    vec2 p = at.world.xz;
    float wide = heap(p * 0.045, 3), fine = heap(p * 0.9, 3), far = smoothstep(12.0, 70.0, at.distance);
    vec4 kind = at.color;
    float steep = 1.0 - smoothstep(0.72, 0.86, at.normal.y);

    // How much of each, grass first; patches of all sizes break the borders.
    float share[5];
    share[4] = has_burn * smoothstep(0.35, 0.65, (1.0 - kind.a) + 0.45 * (fine - 0.45));
    share[3] = smoothstep(0.30, 0.62, max(kind.b, steep) + 0.5 * (fine - 0.45));
    share[2] = smoothstep(0.42, 0.66, kind.r * 0.85 + 0.75 * (wide - 0.42) + 0.30 * (fine - 0.45));
    share[1] = smoothstep(0.30, 0.72, kind.g + 0.9 * (wide - 0.42));
    share[0] = 1.0;
    for (int i = 4; i > 0; --i)
        for (int k = 0; k < i; ++k) share[k] *= 1.0 - share[i];

    vec3 color = vec3(0.0), arm = vec3(0.0);
    vec2 relief = vec2(0.0);
    float layer_color[5] = float[5](grass_alb, dry_alb, dirt_alb, rock_alb, burn_alb);
    float layer_relief[5] = float[5](grass_nor, dry_nor, dirt_nor, rock_nor, burn_nor);
    float layer_look[5] = float[5](grass_arm, dry_arm, dirt_arm, rock_arm, dirt_arm);
    vec3 tints[5] = vec3[5](grass_tint.rgb * 1.25, dry_tint.rgb, vec3(1.0), vec3(1.0), vec3(1.0));
    for (int i = 0; i < 5; ++i) {
        if (share[i] < 0.004) continue;
        color += color_of(layer_color[i], kSizes[i], p, far) * tints[i] * share[i];
        relief += (texture(reliefs, vec3(p / kSizes[i], layer_relief[i])).rg * 2.0 - 1.0) * share[i];
        arm += texture(looks, vec3(p / kSizes[i], layer_look[i])).rgb * share[i];
    }
    color *= 0.72 + 0.58 * wide;
#ifndef PHONE
    // Patches of a few metres: damp and dark here, dry and pale there, and the grass with them.
    float dry = heap(p * 0.21 + 9.0, 3) - 0.44, grown = share[0] + share[1];
    color *= 1.0 + 1.0 * dry;
    color = mix(color, vec3(dot(color, vec3(0.3, 0.6, 0.1))) * vec3(1.14, 1.0, 0.62), grown * clamp(0.36 + 1.6 * dry, 0.0, 0.8));
#endif

    // Sand along the coast, in ripples where the wind blows, dark where waves run up it.
    float sandy = 0.0;
    if (terrain_hmap_rect.z > 0.0) {
        vec2 here = (p - terrain_hmap_rect.xy) / terrain_hmap_rect.zw;
        sandy = smoothstep(0.30, 0.60, texture(coast_sand, here).r + 0.35 * (fine - 0.45)) * (1.0 - share[3]);
    }
    if (sandy > 0.0) {
        float wet = 1.0 - smoothstep(-1.05, -0.45, at.world.y + 0.35 * (wide - 0.45));
        vec3 grains = mix(vec3(0.50, 0.39, 0.25), vec3(0.66, 0.55, 0.39), wide) * (0.88 + 0.24 * fine);
        color = mix(color, grains * mix(1.0, 0.52, wet), sandy);
        float ripple = cos(dot(p, vec2(21.0, 9.0)) + 14.0 * heap(p * 0.55, 3)) * (1.0 - smoothstep(5.0, 22.0, at.distance)) * (1.0 - wet);
        relief = mix(relief, 0.5 * relief + vec2(0.9, 0.4) * 0.08 * ripple * wide, sandy);
        arm = mix(arm, vec3(1.0, mix(0.95, 0.55, wet), 0.0), sandy);
    }
    it.albedo = color;
    it.normal = normalize(at.normal + vec3(relief.x, 0.0, -relief.y) * (1.3 - 0.9 * far));
    it.occlusion = arm.r;
    it.roughness = max(arm.g, 0.55);
    least_seen = 0.4;
    if (terrain_hmap_rect.z > 0.0)
        it.occlusion *= texture(ground_ao, (p - terrain_hmap_rect.xy) / terrain_hmap_rect.zw).r;
    weather(it);
}
