// Air that can be seen: light on its way to the eye, gathered in a grid of places before it. Each column goes outward slice
// by slice, closer together near the eye; a texel tells of all the air up to the end of its slice.
layout(local_size_x = 8, local_size_y = 8) in;
layout(rgba16f, binding = 0) writeonly uniform highp image3D grid;
uniform vec4 form;                         // density, unused, how much light goes on ahead, unused
uniform vec4 tint;                         // w: number of volumes
uniform vec4 volume_place[8];              // relative to the eye; w: density
uniform vec4 volume_size[8];               // half sizes
uniform vec4 volume_tint[8];
uniform vec4 slopes;                       // half of the picture, a metre away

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
