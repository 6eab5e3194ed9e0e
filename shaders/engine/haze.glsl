// Air that can be seen: light on its way to the eye, gathered in a grid of places before it. Each column goes outward slice
// by slice, closer together near the eye; a texel tells of all the air up to the end of its slice.
layout(local_size_x = 8, local_size_y = 8) in;
layout(rgba16f, binding = 0) writeonly uniform highp image3D grid;
uniform highp sampler2DShadow shadow_map;
uniform highp samplerBuffer lamps;
uniform highp samplerCube sky_light;
uniform vec4 form;                         // density, unused, how much light goes on ahead, unused
uniform vec4 tint;                         // w: number of volumes
uniform vec4 volume_place[8];              // relative to the eye; w: density
uniform vec4 volume_size[8];               // half sizes
uniform vec4 volume_tint[8];
uniform vec4 slopes;                       // half of the picture, a metre away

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

// Thicker here and thinner there, in banks that drift.
float banks(vec3 p) {
    vec3 q = (p + eye.xyz) * vec3(0.045, 0.11, 0.045) + vec3(0.035, 0.0, 0.02) * eye.w;
    return 0.45 + 1.1 * (0.65 * space_noise(q) + 0.35 * space_noise(q * 2.7 + 5.0));
}

void main() {
    ivec3 size = imageSize(grid), id = ivec3(gl_GlobalInvocationID);
    if (id.x >= size.x || id.y >= size.y) return;
    vec2 uv = (vec2(id.xy) + 0.5) / vec2(size.xy);
    vec3 way = eye_forward.xyz + eye_right.xyz * ((uv.x * 2.0 - 1.0) * slopes.x) + eye_up.xyz * ((uv.y * 2.0 - 1.0) * slopes.y);
    float toward = dot(normalize(way), sun_toward[0].xyz), g = form.z;
    float ahead = (1.0 - g * g) / pow(max(1.0 + g * g - 2.0 * g * toward, 0.01), 1.5) * 0.25;
    vec3 everywhere = ambient.rgb;
    if (sky_form.y > 0.5) everywhere += textureLod(sky_light, vec3(0.0, 1.0, 0.0), sky_form.x - 1.0).rgb * ambient.w;

    float clear = 1.0 - 0.6 * smoothstep(2.4, 3.2, sun_color[0].r);   // a sunny day is seen without a veil
    vec3 light = vec3(0.0);
    float stays = 1.0, before = 0.0;
    int volumes = int(tint.w);
    for (int i = 0; i < size.z; ++i) {
        float share = float(i + 1) / float(size.z), after = haze_form.y * share * share;
        float depth = 0.5 * (before + after), span = (after - before) * length(way);
        before = after;
        vec3 p = way * depth;
        float density = form.x * banks(p) * clear;
        vec3 color = tint.rgb * density;
        for (int v = 0; v < volumes; ++v) {
            vec3 q = (p - volume_place[v].xyz) / volume_size[v].xyz;
            float inside = (1.0 - smoothstep(0.6, 1.0, length(q))) * exp(-max(q.y, 0.0) * 0.8);
            density += volume_place[v].w * inside;
            color += volume_tint[v].rgb * volume_place[v].w * inside;
        }
        vec3 falls = sun_color[0].rgb * (sun_reaches(p) * ahead) + everywhere * 0.5 + lamps_at(p, uv, max(depth, 0.01)) * 0.25;
        float through = exp(-density * span);
        light += falls * color / max(density, 1e-6) * (stays * (1.0 - through));
        stays *= through;
        imageStore(grid, ivec3(id.xy, i), vec4(light, stays));
    }
}
