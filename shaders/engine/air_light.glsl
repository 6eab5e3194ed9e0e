// Light on what has no surface, such as mist and smoke: how much of the sun comes to a place, and what lamps throw there.
uniform highp sampler2DShadow shadow_map;
uniform highp samplerBuffer lamps;
uniform highp samplerCube sky_light;

float sun_reaches(vec3 p) {
    int count = int(shadow_form.z);
    for (int i = 0; i < count; ++i) {
        vec3 q = (cascade[i] * vec4(p, 1.0)).xyz;
        vec2 inner = min(q.xy, 1.0 - q.xy);
        if (min(inner.x, inner.y) <= 0.01 || abs(q.z - 0.5) > 0.48) continue;
        vec4 tile = cascade_tile[i];
        return mix(1.0, textureLod(shadow_map, vec3(tile.xy + q.xy * tile.zw, q.z), 0.0), sun_toward[0].w);
    }
    return 1.0;
}

vec3 lamps_at(vec3 p, vec2 at, float depth) {
    vec2 cell = clamp(floor(at * cluster_form.xy), vec2(0.0), cluster_form.xy - 1.0);
    float slice = clamp(floor(log2(depth) * cluster_depth.x + cluster_depth.y), 0.0, cluster_form.z - 1.0);
    vec4 cluster = texelFetch(lamps, int(cluster_form.w + (slice * cluster_form.y + cell.y) * cluster_form.x + cell.x));
    vec3 sum = vec3(0.0);
    int count = int(cluster.y);
    for (int i = 0; i < count; ++i) {
        int lamp = int(texelFetch(lamps, int(cluster.x) + i / 4)[i % 4]);
        vec4 place = texelFetch(lamps, lamp), light = texelFetch(lamps, lamp + 1), cone = texelFetch(lamps, lamp + 2), kind = texelFetch(lamps, lamp + 3);
        vec3 way = place.xyz - p;
        float share = dot(way, way) / (place.w * place.w), d = max(length(way), 0.5);
        float strength = pow(d, -light.w) * max(1.0 - share * share, 0.0) * max(1.0 - share * share, 0.0);
        if (cone.w > -1.5) strength *= 1.0 - pow(max((1.0 - max(-dot(way / d, cone.xyz), cone.w)) / max(1.0 - cone.w, 1e-4), 1e-4), kind.z);
        sum += light.rgb * (strength * texelFetch(lamps, lamp + 4).x);
    }
    return sum;
}
