// Paint jobs for guns. Patterns lie on the gun in its own space, so that they fit every model; the painted variants of
// single guns follow a mask image instead.
@parameters
// 0 plain, 1 camouflage, 2 stripes, 3 digital, 4 carbon, 5 glowing veins, 6 gold, 7 ornate gold, 8 engraved steel,
// 9 scales, 10 japanese, 11 leather, 12 and 13 inlaid lines, 14 metal mask, 15 mask
float pattern 0
color c1 0.5 0.5 0.5 1
color c2 0.3 0.3 0.3 1
color c3 0.2 0.2 0.2 1
color c4 0 0 0 1
float metal 0
float rough 0.5
color glow 0 0 0 1
color glow2 0 0 0 1
float glow_energy 0
float flow 0             // speed of the glow
float kill_glow 1
float vein_width 0.035
image base_tex white
image metal_tex white
image detail_tex grey    // fine scratches round a mid grey
image mascara_tex black
image normal_tex flat
float tinta_no_metal 0   // only where metal_tex is white
vec4 mascara_canal 0 0 0 0
float estilo 0
float desgaste 0         // wear
vec3 cortes 0.42 0.53 0.74
vec3 mancha_escala 5.5 8 8
float grade 0            // a fine grid
float riscos 0           // scratches
color riscado_cor 0.2 0.13 0.08 1
float has_normal 0
float barrel_heat 0      // in first person
float heat_start 0       // metres ahead of the camera

@surface
@use noise
@use color

struct Paint {
    vec3 color;
    float metal, rough, line;    // line: how much it glows
};

// A gun seen from its side, its top or its end: metres.
vec2 side_of(vec3 p, vec3 n) {
    n = abs(n) * vec3(0.8, 1.0, 1.15);
    return n.z > n.x && n.z > n.y ? p.xy : n.y > n.x ? p.xz : p.zy;
}
// Lines thinner than a pixel get fainter instead of wider.
float line_at(float value, float width) {
    float pixel = min(fwidth(value), 0.5);
    return (1.0 - smoothstep(width, width + pixel + 0.002, abs(value))) * clamp(2.2 * width / (pixel + 0.001), 0.0, 1.0);
}

// Curls that grow out of each other: filigree.
float curls(vec2 p) {
    vec2 warped = p + 0.32 * vec2(sin(p.y * 2.3), sin(p.x * 2.9 + 1.3));
    vec2 cell = fract(warped) - 0.5;
    float side = mod(floor(warped.x) + floor(warped.y), 2.0) < 0.5 ? 1.0 : -1.0;
    float turn = atan(cell.y, cell.x * side) / 6.2831853, far = length(cell);
    return line_at(fract(far * 3.4 - turn) - 0.5, 0.055) * (1.0 - smoothstep(0.44, 0.52, far));
}

Paint painted(int kind, vec3 p, vec3 n, vec2 q) {
    Paint it = Paint(c1.rgb, metal, rough, 0.0);
    if (kind == 1) {                                     // three colours in blots
        float a = heap3(p * vec3(9.0, 14.0, 14.0), 3), b = heap3(p * vec3(11.0, 16.0, 16.0) + 31.0, 3);
        it.color = a > 0.50 ? c2.rgb : c1.rgb;
        if (b > 0.53) it.color = c3.rgb;
    } else if (kind == 2) {                              // a tiger's
        float wave = q.x * 26.0 + 5.0 * noise(q * vec2(9.0, 17.0)) + q.y * 9.0;
        float thick = 0.22 + 0.55 * noise(q * vec2(13.0, 5.0) + 3.0);
        it.color = mix(c1.rgb, c3.rgb, (1.0 - smoothstep(-0.05, 0.02, q.y)) * 0.8);
        it.color = mix(it.color, c2.rgb, (1.0 - smoothstep(thick - 0.06, thick + 0.06, abs(sin(wave)))));
    } else if (kind == 3) {                              // squares
        vec2 cell = floor(q * 130.0) / 130.0;
        float a = heap(cell * 17.0, 2) * 1.33, b = heap(cell * 23.0 + 9.0, 2) * 1.33;
        it.color = a > 0.55 ? c2.rgb : c1.rgb;
        if (b > 0.62) it.color = c3.rgb;
    } else if (kind == 4) {                              // woven carbon
        vec2 cell = q * 260.0;
        bool over = mod(floor(cell.x) + floor(cell.y), 2.0) < 0.5;
        float thread = over ? abs(fract(cell.x) - 0.5) : abs(fract(cell.y) - 0.5);
        it.color = mix(c2.rgb, c1.rgb, smoothstep(0.05, 0.5, thread)) * (over ? 1.0 : 0.7);
        it.rough = rough + (over ? 0.0 : 0.12);
    } else if (kind == 5) {                              // cracks with light in them
        vec3 warped = p * vec3(17.0, 23.0, 23.0) + 0.7 * space_noise(p * 47.0);
        float crack = min(vein(warped, n), 2.2 * vein(warped * 1.7 + 5.0, n));  // with thin branches
        it.line = line_at(crack, vein_width);
        it.color = mix(c1.rgb * (0.8 + 0.4 * space_noise(p * 60.0)), c2.rgb, it.line * 0.6);
    } else if (kind == 6 || kind == 7) {                 // gold, brushed; with curls
        float brushed = noise(vec2(q.x * 30.0, q.y * 900.0));
        it.color = mix(c1.rgb, c2.rgb, smoothstep(0.3, 0.8, heap3(p * 7.0, 2)) * 0.6);
        it.rough = rough + 0.12 * (brushed - 0.5);
        float curl = curls(q * 26.0);
        it.color = mix(it.color, it.color * (kind == 6 ? 0.62 : 0.25), curl * (kind == 6 ? 0.5 : 0.9));
        it.line = kind == 7 ? curl : 0.0;
    } else if (kind == 8) {                              // steel with cut ornaments
        float curl = max(curls(q * 22.0), line_at(fract(q.y * 16.0) - 0.5, 0.03));
        it.color = mix(c1.rgb * (0.85 + 0.25 * noise(vec2(q.x * 20.0, q.y * 700.0))), c2.rgb, curl * 0.85);
        it.rough = mix(rough, 0.65, curl);
    } else if (kind == 9) {                              // scales
        vec2 cell = q * vec2(70.0, 62.0);
        float row = floor(cell.y);
        vec2 in_scale = vec2(fract(cell.x + 0.5 * mod(row, 2.0)) - 0.5, fract(cell.y));
        float rim = length(vec2(in_scale.x, in_scale.y - 0.12) * vec2(1.25, 0.95));
        it.color = mix(c1.rgb * 1.35, c2.rgb, smoothstep(0.25, 0.72, rim));
        it.line = smoothstep(0.58, 0.66, rim) * smoothstep(0.35, 0.75, space_noise(p * 9.0));
        it.rough = rough + 0.2 * smoothstep(0.4, 0.7, rim);
    } else if (kind == 10) {                             // waves upon waves, and suns
        vec2 cell = q * vec2(16.0, 32.0);
        float row = floor(cell.y), best = 9.0;
        for (int i = 0; i < 3; ++i) {
            float r = row - float(i);
            vec2 from = vec2(fract(cell.x + 0.5 * mod(r, 2.0)) - 0.5, (cell.y - r) * 0.5 - 0.0);
            float far = length(from);
            if (far < 0.5) best = far;
        }
        it.color = mix(c1.rgb, c2.rgb, line_at(fract(best * 6.0) - 0.5, 0.12) * 0.85);
        float sun = length((fract(q * vec2(4.6, 5.0) + vec2(0.31, 0.12)) - 0.5) / vec2(4.6, 5.0));
        it.color = mix(it.color, c3.rgb, (1.0 - smoothstep(0.0245, 0.026, sun)));
    } else if (kind == 11) {                             // leather with bands and stitches
        float grain = space_noise(p * 170.0), band = fract(q.x * 7.0) - 0.5;
        it.color = c1.rgb * (0.75 + 0.4 * grain + 0.2 * heap3(p * 11.0, 2));
        float zigzag = abs(fract(q.y * 34.0) - 0.5) * 0.22;
        it.color = mix(it.color, c2.rgb, line_at(abs(band) - 0.10 - zigzag, 0.018));
        it.color = mix(it.color, c3.rgb, line_at(abs(band) - 0.27, 0.010) * step(0.4, fract(q.y * 120.0)));
        it.rough = rough + 0.15 * grain;
    } else if (kind == 12 || kind == 13) {               // dark metal with lines of light let in
        it.color = mix(c1.rgb, c2.rgb, smoothstep(0.35, 0.75, heap3(p * 6.0, 2)));
        vec2 cell = q * vec2(15.0, 27.0);
        if (kind == 12) {
            float bend = smoothstep(0.30, 0.42, fract(cell.x * 0.5)) - smoothstep(0.72, 0.84, fract(cell.x * 0.5));
            it.line = line_at(fract(cell.y + 0.45 * bend) - 0.5, 0.022);
        } else {                                         // circuits
            vec2 id = floor(cell * 1.6), f = fract(cell * 1.6) - 0.5;
            float way = hash(id), path = way < 0.35 ? abs(f.y) : way < 0.65 ? abs(f.x) : f.x * f.y > 0.0 ? max(abs(f.x), abs(f.y)) - 0.25 : 1.0;
            it.line = max(line_at(path, 0.025), (1.0 - smoothstep(0.10, 0.13, length(f))) * step(0.82, way));
        }
        it.rough = rough + 0.08 * noise(vec2(q.x * 25.0, q.y * 800.0));
    }
    return it;
}

// The masks of single guns: a smooth field that thresholds cut into bands of colour.
Paint masked(vec3 p, vec2 q) {
    float field = dot(texture(mascara_tex, at.uv), mascara_canal);
    int kind = int(estilo + 0.5);
    Paint it = Paint(c1.rgb, metal, rough, 0.0);
    float rim = 0.05 * (space_noise(p * mancha_escala * 9.0) - 0.5);
    if (kind == 0) it.color = mix(c1.rgb, c2.rgb, smoothstep(0.49, 0.51, field));
    if (kind == 1 || kind == 2) {
        if (kind == 2) field = floor(field * 9.0 + 2.0 * hash(floor(q * 150.0))) / 10.0, rim = 0.0;
        field += rim;
        it.color = field > cortes.z ? c4.rgb : field > cortes.y ? c3.rgb : field > cortes.x ? c2.rgb : c1.rgb;
    }
    if (kind == 3) {
        it.color = mix(c1.rgb, c2.rgb, curls(q * 26.0) * 0.7);
        it.metal = 1.0;
    }
    if (kind == 4) it.color = mix(field > 0.62 ? c3.rgb : c1.rgb, c2.rgb, line_at(field - 0.55, 0.035));
    if (kind == 5) it.color = field > 0.74 ? c3.rgb : field > 0.56 ? c2.rgb : mix(c1.rgb, c4.rgb, line_at(field - 0.42, 0.012));
    return it;
}

void surface(inout Surface it) {
    vec3 p = at.object_position * v_form.w, n = normalize(at.object_normal);
    vec2 q = side_of(p, n);
    int kind = int(pattern + 0.5);
    vec3 base = texture(base_tex, at.uv).rgb;
    Paint paint = kind == 15 ? masked(p, q) : painted(kind == 14 ? 1 : kind, p, n, q);
    float detail = texture(detail_tex, at.uv * 3.0).r;

    // The gun's own drawing shows through as light and dark.
    it.albedo = paint.color * clamp(0.62 + 0.75 * sqrt(grey_of(base)), 0.5, 1.25);
    it.metallic = paint.metal;
    it.roughness = clamp(paint.rough + (detail - 0.5) * 0.25, 0.06, 1.0);
    if (has_normal > 0.5) it.normal = bumped(texture(normal_tex, at.uv).rgb, 1.0);
    if (kind >= 14) {
        float cover = tinta_no_metal > 0.5 || kind == 14 ? smoothstep(0.3, 0.6, texture(metal_tex, at.uv).r) : 1.0;
        float worn = desgaste * smoothstep(0.60, 0.80, heap3(p * 38.0, 3) * 0.7 + detail * 0.45);
        float cut = riscos * smoothstep(0.90, 0.94, noise(vec2(q.x * 14.0 + q.y * 60.0, q.y * 420.0 - q.x * 90.0)));
        it.albedo = mix(it.albedo, riscado_cor.rgb, cut);
        it.albedo *= 1.0 - grade * 0.6 * max(line_at(fract(q.x * 160.0) - 0.5, 0.08), line_at(fract(q.y * 160.0) - 0.5, 0.08));
        cover *= 1.0 - worn;
        it.albedo = mix(base, it.albedo, cover);
        it.metallic = mix(0.75, it.metallic, cover);
        it.roughness = mix(0.38, it.roughness, cover);
    }
    if (glow_energy > 0.0 && paint.line > 0.0) {
        float wave = 0.5 + 0.5 * sin(q.x * 17.0 - eye.w * flow * 4.0);
        vec3 light = flow > 0.0 ? mix(glow.rgb, glow2.rgb, wave) * (0.65 + 0.35 * wave) : glow.rgb;
        it.emission = light * (paint.line * glow_energy * kill_glow * 0.8);
    }
#ifdef FIRST_PERSON
    float hot = barrel_heat * smoothstep(heat_start, heat_start + 0.3, dot(at.position, eye_forward.xyz));
    it.emission += vec3(1.0, 0.16, 0.02) * (4.0 * hot * hot) + vec3(0.6, 0.35, 0.1) * (2.0 * hot * hot * hot * hot);
#endif
}
