// Bullet holes, splats and scorches change the surface before it is lit.
uniform highp sampler2DArray decal_pictures;

void add_decals(inout Surface it, uint layers) {
    if (switches.y < 0.5) return;
    vec4 cluster = texelFetch(lamps, cluster_of(max(dot(at.position, eye_forward.xyz), 0.01)));
    int first = int(cluster.z), count = int(cluster.w);
    float pixel = pixel_at(at.distance);
    for (int i = 0; i < count; ++i) {
        int decal = int(texelFetch(lamps, first + i / 4)[i % 4]);
        vec4 x = texelFetch(lamps, decal), y = texelFetch(lamps, decal + 1), z = texelFetch(lamps, decal + 2);
        vec3 p = vec3(dot(x.xyz, at.position) + x.w, dot(y.xyz, at.position) + y.w, dot(z.xyz, at.position) + z.w);
        vec3 inner = 0.5 - abs(p);
        vec4 form = texelFetch(lamps, decal + 4), reach = texelFetch(lamps, decal + 5);
        if (min(min(inner.x, inner.y), inner.z) <= 0.0 || (layers_of(reach.x) & layers) == 0u) continue;
        float facing_it = dot(at.normal, normalize(y.xyz));
        float share = smoothstep(form.w - 0.15, form.w + 0.15, facing_it) * smoothstep(0.0, 0.15, inner.y);
        float level = log2(max(pixel / reach.y, 1.0));
        vec4 tint = texelFetch(lamps, decal + 3);
        vec2 uv = p.xz + 0.5;
        vec4 color = form.x < 0.0 ? vec4(1.0) : textureLod(decal_pictures, vec3(uv, form.x), level);
        if (reach.z > 0.5) color.rgb = pow(color.rgb, vec3(2.2));
        share *= color.a * tint.a;
        it.albedo = mix(it.albedo, color.rgb * tint.rgb, share);
        if (form.y >= 0.0) {
            vec2 lean = textureLod(decal_pictures, vec3(uv, form.y), level).rg * 2.0 - 1.0;
            it.normal = normalize(it.normal + (normalize(x.xyz) * lean.x - normalize(z.xyz) * lean.y) * share);
        }
        if (form.z >= 0.0) {
            vec3 arm = textureLod(decal_pictures, vec3(uv, form.z), level).rgb;
            it.occlusion = mix(it.occlusion, arm.r, share);
            it.roughness = mix(it.roughness, arm.g, share);
            it.metallic = mix(it.metallic, arm.b, share);
        } else {
            it.metallic *= 1.0 - share;
        }
    }
}
