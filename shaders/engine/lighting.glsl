// Light on a surface: suns with their shadows, the lamps of the point's cluster, the light from everywhere, fog.
uniform highp sampler2DShadow shadow_map;
uniform highp samplerBuffer lamps;      // lamps, their shadows, decals, then the clusters and their lists
uniform highp samplerCubeArray room_pictures;  // rougher from level to level
uniform highp sampler2D scene_occlusion;
uniform highp sampler2D scene_depth;        // metres, at half the size
uniform highp sampler3D haze_grid;          // light that the air adds up to a place, share of what lies behind that stays
const float kPi = 3.14159265;

struct Lit {
    vec3 diffuse, specular;
};
#ifdef PASSES_LIGHT
vec3 passed = vec3(0.0);   // light that falls on the back of something thin

// Seen against the sun a leaf glows.
void pass_light(vec3 normal, vec3 view, vec3 toward, vec3 light) {
    float against = max(-dot(view, toward), 0.0);
    passed += light * (0.22 * max(0.5 - 0.5 * dot(normal, toward), 0.0) + 0.55 * against * against * against);
}
#endif

// --- how a surface throws light back ------------------------------------------------------------------------
struct Gloss {
    vec3 f0;                 // colour of its reflections, seen straight
    float a2, nv;
    vec3 view;
};

#ifdef PASSES_LIGHT
const float kLeastFacing = 0.4;  // a crown's normal may look away from whoever sees its leaf: that is no edge, which would shine
#else
const float kLeastFacing = 0.001;
#endif

Gloss gloss_of(Surface it) {
    float rough = max(it.roughness, 0.045);
    vec3 view = -normalize(at.position);
    float nv = clamp(dot(it.normal, view), kLeastFacing, 1.0);
    float a = rough * rough;
    return Gloss(mix(vec3(0.16 * it.specular * it.specular), it.albedo, it.metallic), a * a, nv, view);
}

void add_light(inout Lit sum, Surface it, Gloss gloss, vec3 toward, vec3 light, float highlight) {
    float nl = dot(it.normal, toward);
    if (nl <= 0.0) return;
    sum.diffuse += light * nl;
    if (highlight <= 0.0) return;
    vec3 h = normalize(toward + gloss.view);
    float nh = clamp(dot(it.normal, h), 0.0, 1.0), vh = clamp(dot(gloss.view, h), 0.0, 1.0);
    float d = nh * nh * (gloss.a2 - 1.0) + 1.0;
    float shape = gloss.a2 / (d * d);  // times pi: light counts as what a white plane throws back
    float mask = 0.5 / (nl * sqrt(gloss.nv * gloss.nv * (1.0 - gloss.a2) + gloss.a2) + gloss.nv * sqrt(nl * nl * (1.0 - gloss.a2) + gloss.a2));
    float edge = 1.0 - vh, edge2 = edge * edge;
    float polish = 1.0 - 0.8 * sqrt(gloss.a2);   // rough ground does not shine against a low sun
    vec3 fresnel = gloss.f0 + (clamp(50.0 * gloss.f0.g, 0.0, 1.0) * polish - gloss.f0 * polish) * edge2 * edge2 * edge;
    sum.specular += light * (highlight * nl * shape * mask) * fresnel;
}

// --- shadows ------------------------------------------------------------------------------------------------
// Taps a texel apart, each blended by the card from four texels: soft, and still while the camera moves. Where the
// corners agree, the rest is not asked.
float shadow_taps(vec2 uv, float depth, vec4 tile, float blur) {
    vec2 texel = vec2(1.0 / shadow_form.y, 1.0 / shadow_form.w), low = tile.xy + 0.5 * texel, high = tile.xy + tile.zw - 0.5 * texel;
    int across = int(shadow_form.x) + 1, taps = across * across;
    float middle = 0.5 * float(across - 1), sum = 0.0, weight = 0.0;
    vec2 step = texel * blur;
    if (across > 2) {
        // Where corners and middle agree, so does the rest. Without the middle, spots of light between leaves were cut square.
        sum = textureLod(shadow_map, vec3(clamp(uv, low, high), depth), 0.0);
        for (int i = 0; i < 4; ++i)
            sum += textureLod(shadow_map, vec3(clamp(uv + (vec2(i & 1, i >> 1) * 2.0 - 1.0) * middle * step, low, high), depth), 0.0);
        if (sum <= 0.0 || sum >= 5.0) return sum * 0.2;
        sum = 0.0;
    }
    for (int i = 0; i < taps; ++i) {
        vec2 at = vec2(float(i % across), float(i / across)) - middle, share = middle + 1.0 - abs(at);
        float w = share.x * share.y;
        sum += textureLod(shadow_map, vec3(clamp(uv + at * step, low, high), depth), 0.0) * w;
        weight += w;
    }
    return sum / weight;
}

// How much of the sun reaches the point: 1 all of it. Where its shadow is thin, as under clouds, some comes round what stands
// before it, but not through a roof.
float sun_light(vec3 normal, vec4 toward, vec4 reach, float open) {
    int count = int(shadow_form.z);
    float facing_it = clamp(dot(normal, toward.xyz), 0.0, 1.0), slope = sqrt(1.0 - facing_it * facing_it), light = 1.0, left = 1.0;
    for (int i = 0; i < count; ++i) {        // the first cascade that holds the point; near its rim also the next
        vec4 tile = cascade_tile[i], form = cascade_form[i];
        vec3 p = (cascade[i] * vec4(at.position, 1.0)).xyz;
        vec2 inner = min(p.xy, 1.0 - p.xy);
        float room = min(inner.x, inner.y) - 3.0 * form.w / (shadow_form.y * tile.z);
        if (room <= 0.0 || abs(p.z - 0.5) > 0.48) continue;
        p = (cascade[i] * vec4(at.position + normal * (form.x * reach.z * (0.4 + 1.3 * slope)), 1.0)).xyz;
        float here = shadow_taps(tile.xy + p.xy * tile.zw, p.z - reach.y * form.x / form.y, tile, form.w);
        float share = left * (form.z > 0.0 ? clamp(room / form.z, 0.0, 1.0) : 1.0);
        light -= share * (1.0 - here);
        left -= share;
        if (left < 0.01) break;
    }
    return mix((1.0 - toward.w) * open, 1.0, light);
}

float lamp_shadow(int first, vec3 normal) {
    mat4 to_tile = mat4(texelFetch(lamps, first), texelFetch(lamps, first + 1), texelFetch(lamps, first + 2), texelFetch(lamps, first + 3));
    vec4 tile = texelFetch(lamps, first + 4), form = texelFetch(lamps, first + 5);  // bias, normal bias, blur, metres a texel, a metre away
    vec4 p = to_tile * vec4(at.position, 1.0);
    p = to_tile * vec4(at.position + normal * (form.w * p.w * form.y), 1.0);
    if (p.w <= 0.0) return 1.0;
    vec2 inside = min(p.xy, p.w - p.xy) / p.w;                       // beyond the cone nothing is known
    float known = clamp(min(inside.x, inside.y) * 16.0, 0.0, 1.0);
    if (known <= 0.0) return 1.0;
    return mix(1.0, shadow_taps(tile.xy + p.xy / p.w * tile.zw, p.z / p.w - form.x / (p.w * p.w), tile, form.z), known);
}

// --- lamps --------------------------------------------------------------------------------------------------
int cluster_of(float depth) {
    vec2 cell = clamp(floor(gl_FragCoord.xy * picture.zw * cluster_form.xy), vec2(0.0), cluster_form.xy - 1.0);
    float slice = clamp(floor(log2(depth) * cluster_depth.x + cluster_depth.y), 0.0, cluster_form.z - 1.0);
    return int(cluster_form.w + (slice * cluster_form.y + cell.y) * cluster_form.x + cell.x);
}

// A lamp in a house lights its room; what leaves by the windows falls a few steps from the house.
float past_walls(int lamp, vec3 middle, vec3 half_size, float windows) {
    vec4 turn = texelFetch(lamps, lamp + 4);
    vec3 p = at.position - middle;
    p = vec3(turn.z * p.x - turn.w * p.z, p.y, turn.w * p.x + turn.z * p.z);
    if (all(lessThanEqual(abs(p), half_size))) return 1.0;
    if (windows <= 0.0) return 0.0;
    vec4 house = texelFetch(lamps, lamp + 6);
    vec2 away = abs(p.xz - house.xy) - house.zw;
    return windows * smoothstep(0.6, 2.4, max(away.x, away.y));
}

void add_lamp(inout Lit sum, Surface it, Gloss gloss, int lamp, uint layers, float sky) {
    vec4 place = texelFetch(lamps, lamp);
    vec3 way = place.xyz - at.position;
    float d2 = dot(way, way);
    if (d2 >= place.w * place.w) return;
    vec4 form = texelFetch(lamps, lamp + 3);
    if ((layers_of(form.x) & layers) == 0u) return;
    float d = sqrt(d2), near = max(d, 0.1), share = d2 / (place.w * place.w);
    vec3 toward = way / max(d, 1e-4);
    vec4 light = texelFetch(lamps, lamp + 1);
    float strength = pow(near, -light.w) * (1.0 - share * share) * (1.0 - share * share);
    vec4 cone = texelFetch(lamps, lamp + 2);
    if (cone.w > -1.5) {
        float rim = (1.0 - max(-dot(toward, cone.xyz), cone.w)) / max(1.0 - cone.w, 1e-4);
        strength *= 1.0 - pow(max(rim, 1e-4), form.z);
    } else if (cone.w < -2.5) {
        vec4 room = texelFetch(lamps, lamp + 5);
        strength *= past_walls(lamp, room.xyz, cone.xyz, form.z);
        sum.diffuse += light.rgb * (strength * room.w);
        strength *= 1.0 - room.w;
    } else {
        sum.diffuse += light.rgb * (strength * cone.x * sky);   // ground and walls of a street throw it back, but not into houses
    }
    if (strength <= 0.0 || dot(it.normal, toward) <= 0.0) return;
    if (form.w >= 0.0 && receives_shadows > 0.5) strength *= mix(1.0, lamp_shadow(int(form.w), at.normal), texelFetch(lamps, lamp + 4).y);
    add_light(sum, it, gloss, toward, light.rgb * strength, form.y);
}

void add_lamps(inout Lit sum, Surface it, Gloss gloss, uint layers, float sky) {
    vec4 cluster = texelFetch(lamps, cluster_of(max(dot(at.position, eye_forward.xyz), 0.01)));
    int first = int(cluster.x), count = int(cluster.y);
    for (int i = 0; i < count; ++i) add_lamp(sum, it, gloss, int(texelFetch(lamps, first + i / 4)[i % 4]), layers, sky);
}

// --- light from everywhere ----------------------------------------------------------------------------------
// Where there is no sky, a room: lighter from above, so that metal has something to show.
vec3 room_light(vec3 toward, float rough) {
    float up = toward.y * mix(1.0, 0.4, rough);
    return ambient.rgb * (0.62 + 0.62 * smoothstep(-0.5, 1.0, up) + (1.0 - rough) * 0.5 * smoothstep(0.55, 0.75, up));
}

// What a glossy surface shows of the light round it: how much of its own colour, and how much white at its edges.
vec2 mirror_shares(float rough, float nv) {
    float a = 1.0 - rough, edge = exp2(-9.3 * nv - 1.0 * rough) * a * a;
    return vec2(1.0 - 0.42 * rough * (1.0 - 0.35 * nv) - edge, edge + 0.01 * a);
}

#ifdef MIRRORS
vec4 mirrored_picture(vec3 way, float rough);
#endif

// In a room the room is mirrored: its picture, as if it lay on the sides of its box.
vec3 mirrored_room(vec3 sky, vec3 way, float rough) {
    for (int i = 0; i < int(rooms.x); ++i) {
        vec4 x = room[i * 6], y = room[i * 6 + 1], z = room[i * 6 + 2], middle = room[i * 6 + 3], from = room[i * 6 + 4];
        mat3 turn = mat3(x.xyz, y.xyz, z.xyz);
        vec3 half_size = vec3(x.w, y.w, z.w), p = (at.position - middle.xyz) * turn;
        vec3 inside = half_size - abs(p + at.normal * turn * middle.w);   // a wall belongs to the room that it faces
        float share = clamp(min(min(inside.x, inside.y), inside.z) / middle.w, 0.0, 1.0);
        if (share <= 0.0) continue;
        vec3 toward = way * turn;
        toward = mix(vec3(1e-4), toward, step(vec3(1e-4), abs(toward)));
        p = clamp(p, -half_size, half_size);
        vec3 sides = (half_size * sign(toward) - p) / toward;
        vec3 seen = p + toward * min(min(sides.x, sides.y), sides.z) - from.xyz;
        sky = mix(sky, textureLod(room_pictures, vec4(seen, from.w), rough * rooms.y).rgb * room[i * 6 + 5].rgb, share);
    }
    return sky;
}

void add_surroundings(inout Lit sum, Surface it, Gloss gloss, float open, float sky) {
    vec3 mirrored = reflect(-gloss.view, it.normal);
    vec3 soft = room_light(it.normal, 1.0), sharp = room_light(mirrored, it.roughness);
    if (sky_form.y > 0.5 && ambient.w > 0.0) {
        soft += textureLod(sky_light, it.normal, sky_form.x - 1.0).rgb * (ambient.w * sky);
        sharp += textureLod(sky_light, mirrored, it.roughness * (sky_form.x - 2.0)).rgb * (ambient.w * sky);
    }
    sharp = mirrored_room(sharp, mirrored, it.roughness);
#ifdef MIRRORS
    vec4 near = mirrored_picture(mirrored, it.roughness);
    sharp = mix(sharp, near.rgb, near.a);
#endif
    vec2 shares = mirror_shares(it.roughness, gloss.nv);
    // A point that sees little of the sky mirrors little of it, and nothing from below its own surface.
    float seen = clamp(pow(gloss.nv + open, exp2(-16.0 * it.roughness - 1.0)) - 1.0 + open, 0.0, 1.0);
    float above = clamp(1.0 + 1.3 * dot(mirrored, at.normal), 0.0, 1.0);
    sum.diffuse += soft * open;
    sum.specular += sharp * (gloss.f0 * shares.x + shares.y) * (seen * above * above);
}

// --- fog ----------------------------------------------------------------------------------------------------
// Air that can be seen, from the grid that haze.glsl fills.
vec4 haze_before(float depth) {
    float slice = sqrt(clamp(depth / haze_form.y, 0.0, 1.0)) * haze_form.z;
    vec4 air = textureLod(haze_grid, vec3(gl_FragCoord.xy * picture.zw, (slice - 0.5) / haze_form.z), 0.0);
    return mix(vec4(0.0, 0.0, 0.0, 1.0), air, min(slice, 1.0));
}

vec3 fogged(vec3 color, vec3 position) {
    float far = length(position), adds = fogs > 1.5 ? 0.0 : 1.0;    // what glows over the picture only grows fainter
    float share = 1.0 - exp(-far * fog.w);
    if (share > 0.001) {
        color = mix(color, far_air(position / far) * adds, share);
    }
    if (haze_form.x > 0.5) {
        vec4 air = haze_before(dot(position, eye_forward.xyz));
        color = color * air.a + air.rgb * adds;
    }
    return color;
}

// The occlusion stands at half the size: of the four texels round the point those count that lie at its depth. `thrown`
// is the light that surfaces near the point throw on it.
float seen_share(out vec3 thrown) {
    vec2 size = vec2(textureSize(scene_occlusion, 0)), p = gl_FragCoord.xy * 0.5 - 0.5, f = fract(p);
    vec2 uv = (floor(p) + 1.0) / size;
    vec4 seen = textureGather(scene_occlusion, uv, 0), second = textureGather(scene_occlusion, uv, 1);
    bool bounces = switches.x > 1.5;
    vec4 depths = bounces ? abs(textureGather(scene_depth, uv, 0)) : second;
    vec4 share = vec4((1.0 - f.x) * f.y, f.x * f.y, f.x * (1.0 - f.y), (1.0 - f.x) * (1.0 - f.y));
    float depth = dot(at.position, eye_forward.xyz);
    share *= 1.0 / (0.002 + abs(depths - depth) / depth) + 1e-4;
    share /= dot(share, vec4(1.0));
    thrown = vec3(0.0);
    if (bounces) thrown = vec3(dot(second, share), dot(textureGather(scene_occlusion, uv, 2), share), dot(textureGather(scene_occlusion, uv, 3), share));
    return dot(seen, share);
}

vec4 lit(Surface it) {
    if (unshaded > 0.5 || fog_form.z > 0.5) {
        vec3 color = it.albedo + it.emission;
        return vec4(fogs > 0.5 ? fogged(color, at.position) : color, it.alpha * v_form.z);
    }
    uint layers = layers_of(v_form.x);
    if (eye_up.w > 0.5) {                // relief that is finer than a pixel would sparkle
        vec3 across = dFdx(it.normal), up = dFdy(it.normal);
        float a = it.roughness * it.roughness;
        it.roughness = sqrt(sqrt(a * a + min(0.5 * (dot(across, across) + dot(up, up)), 0.18)));
    }
    Gloss gloss = gloss_of(it);
    Lit sum = Lit(vec3(0.0), vec3(0.0));
    float open = it.occlusion;
    vec3 thrown = vec3(0.0);
#ifdef OPAQUE
    if (switches.x > 0.5) open = min(open, max(seen_share(thrown), least_seen));
#endif
    float sky = 1.0;                     // how much of its light comes here: in rooms some, by the windows
    if (sky_form.y > 0.5 && ambient.w > 0.0) sky = mix(0.25, 1.0, sky_above(at.position, at.normal));
    int suns = int(fog_form.w);
    for (int i = 0; i < suns; ++i) {
        if ((layers_of(sun_reach[i].x) & layers) == 0u) continue;
#ifdef PASSES_LIGHT
        bool lit_at_all = true;
#else
        bool lit_at_all = dot(it.normal, sun_toward[i].xyz) > 0.0;
#endif
        float light = sun_toward[i].w > 0.0 && receives_shadows > 0.5 && lit_at_all ? sun_light(at.normal, sun_toward[i], sun_reach[i], sky) : 1.0;
#ifdef PASSES_LIGHT
        pass_light(it.normal, gloss.view, sun_toward[i].xyz, sun_color[i].rgb * light);
#endif
        if (light > 0.0) add_light(sum, it, gloss, sun_toward[i].xyz, sun_color[i].rgb * light, sun_color[i].w);
    }
    sum.diffuse *= mix(1.0, open, 0.25);  // creases keep some of their dark in full light
    Lit near = Lit(vec3(0.0), vec3(0.0));
    add_lamps(near, it, gloss, layers, sky);
    sum.diffuse += near.diffuse * open;  // most lamps throw no shadows: corners stand in for them
    sum.specular += near.specular * mix(1.0, open, 0.5);
    add_surroundings(sum, it, gloss, open, sky);
    sum.diffuse += thrown * it.occlusion;
    vec3 color = it.albedo * (1.0 - it.metallic) * sum.diffuse + sum.specular + it.emission;
#ifdef PASSES_LIGHT
    color += it.through * passed * mix(1.0, open, 0.5);
#endif
    return vec4(fogs > 0.5 ? fogged(color, at.position) : color, it.alpha * v_form.z);
}
