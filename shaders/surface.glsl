// World surfaces. A set of images is laid onto them in metres of the world, so that boxes need no texture coordinates,
// and the palette's colour tints it. Rain wets them and snow settles on them where the sky is open.
@parameters
color base_color 0.7 0.7 0.7 1
float pattern 99                 // 0 to 24, or 99 plain
float has_tex 0
image albedo_tex white
image normal_tex flat
image arm_tex white              // occlusion, roughness, metalness
vec3 tex_mean 0.3 0.3 0.3        // mean light of the colour image: the tint is weighed against it
float tex_scale 2                // metres
float tint_amount 0.5
float projection 0               // 0 flat, along the axis that the surface faces most; 1 blended, for what is curved
float use_vcolor 0
float road_length 0              // metres
float object_space 0             // for all that moves

@surface
@use noise
@use color
const int kGrass = 0, kConcrete = 1, kAsphalt = 2, kWood = 4, kMetal = 5, kPaint = 10, kRoad = 11, kFoliage = 12, kAwning = 16;

struct Sheet {                   // one of the three sides that images are laid from
    vec2 uv;
    vec3 right, up;              // of the picture, in the world
};

// Pictures stand upright on walls; on floors their top is north.
Sheet sheet_of(int axis, vec3 p, vec3 n) {
    float side = n[axis] < 0.0 ? -1.0 : 1.0;
    if (axis == 0) return Sheet(vec2(-side * p.z, -p.y), vec3(0.0, 0.0, -side), vec3(0.0, 1.0, 0.0));
    if (axis == 1) return Sheet(vec2(p.x, p.z), vec3(1.0, 0.0, 0.0), vec3(0.0, 0.0, -1.0));
    return Sheet(vec2(side * p.x, -p.y), vec3(side, 0.0, 0.0), vec3(0.0, 1.0, 0.0));
}

// Where the picture's axes point when it moves with its object.
void turn_with_object(inout Sheet sheet) {
    vec3 px = dFdx(at.position), py = dFdy(at.position);
    vec2 ux = dFdx(sheet.uv), uy = dFdy(sheet.uv);
    vec3 a = cross(py, at.normal), b = cross(at.normal, px);
    vec3 right = a * ux.x + b * uy.x, down = a * ux.y + b * uy.y;
    float size = inversesqrt(max(max(dot(right, right), dot(down, down)), 1e-20));
    sheet.right = right * size * sign(dot(a, px) + 1e-20);
    sheet.up = -down * size * sign(dot(a, px) + 1e-20);
}

// White and yellow lines, worn by the wheels. Where a pixel is wider than a line it takes only its share of the colour, or
// the road would be white from a plane.
vec3 road_lines(vec3 color, vec2 uv, inout float rough) {
    float along = uv.y * road_length, across = abs(uv.x - 0.5) * 2.0, wide = fwidth(uv.x) * 2.0 + 0.002;
    float middle = 1.0 - smoothstep(0.018, 0.018 + wide, across), rim = smoothstep(0.90 - wide, 0.90, across) * (1.0 - smoothstep(0.93, 0.93 + wide, across));
    middle *= 0.018 / (0.018 + 0.5 * wide), rim *= 0.03 / (0.03 + wide);
    float dash = smoothstep(0.0, 0.06, fract(along / 8.0)) * (1.0 - smoothstep(0.44, 0.50, fract(along / 8.0)));
    float worn = smoothstep(0.22, 0.62, heap(at.world.xz * 2.3, 3)) * 0.75 + 0.15;
    color = mix(color, vec3(0.72, 0.50, 0.09), middle * dash * worn);
    color = mix(color, vec3(0.66, 0.66, 0.63), rim * worn);
    rough = mix(rough, 0.6, (middle * dash + rim) * worn);
    return color * (1.0 - 0.10 * (1.0 - smoothstep(0.0, 0.16, abs(across - 0.45))));   // the wheels' tracks
}

// Surfaces without images are not flat either.
void bare(inout Surface it, vec3 color, int kind, vec3 p, vec3 n) {
    float fine = space_noise(p * 23.0), wide = heap3(p * 1.7, 3);
    it.albedo = color * (0.86 + 0.16 * wide + 0.08 * fine);
    it.roughness = kind == kMetal ? 0.45 : kind == kPaint ? 0.4 : 0.85;
    it.metallic = kind == kMetal ? 0.6 : 0.0;
    if (kind == kFoliage) {      // leaves, thatch, hay
        float leaves = space_noise(p * 31.0 + wide * 3.0);
        it.albedo = color * (0.45 + 0.85 * leaves * leaves + 0.25 * wide);
        it.normal = normalize(at.normal + (vec3(space_noise(p * 29.0), space_noise(p * 29.0 + 7.0), space_noise(p * 29.0 + 13.0)) - 0.5) * 1.3);
        it.occlusion = 0.55 + 0.45 * leaves;
        it.roughness = 0.8;
    }
}

#ifndef FIRST_PERSON
@use weather
#endif

void surface(inout Surface it) {
#ifdef FIRST_PERSON
    bool own = true;
#else
    bool own = object_space > 0.5;
#endif
    int kind = int(pattern + 0.5);
    vec3 p = own ? at.object_position * v_form.w : at.world, n = own ? normalize(at.object_normal) : at.normal;
    vec3 tint = use_vcolor > 0.5 ? to_light(at.color.rgb) : base_color.rgb;
    if (has_tex < 0.5) {
        bare(it, tint, kind, p, n);
    } else {
        vec3 share = projection > 0.5 ? pow(abs(n), vec3(5.0)) : vec3(0.0);
        vec3 size = abs(n) + vec3(0.0, 0.002, 0.001);  // the same axis for all of a slanted side
        int most = size.y >= size.x && size.y >= size.z ? 1 : size.x >= size.z ? 0 : 2, sheets = projection > 0.5 ? 3 : 1;
        if (sheets == 1) share[most] = 1.0;
        share /= share.x + share.y + share.z;
        vec3 color = vec3(0.0), arm = vec3(0.0), lean = vec3(0.0);
        for (int i = 0; i < sheets; ++i) {
            int axis = sheets == 1 ? most : i;
            Sheet sheet = sheet_of(axis, p, n);
            if (own) turn_with_object(sheet);
            vec2 uv = sheet.uv / tex_scale;
#ifndef FIRST_PERSON
            if (parallax_on > 0.5 && sheets == 1 && at.distance < 14.0 && kind != kRoad) {  // creases are deep
                vec3 way = at.position / at.distance;
                vec2 slide = vec2(dot(way, sheet.right), -dot(way, sheet.up)) / max(-dot(way, at.normal), 0.35);
                float depth = 0.035 * (1.0 - smoothstep(9.0, 14.0, at.distance)) / tex_scale;
                uv += slide * depth * (1.0 - texture(arm_tex, uv).r);
            }
#endif
            vec2 relief = (texture(normal_tex, uv).rg * 2.0 - 1.0) * share[axis];
            color += texture(albedo_tex, uv).rgb * share[axis];
            arm += texture(arm_tex, uv).rgb * share[axis];
            lean += sheet.right * relief.x + sheet.up * relief.y;
        }
        // The image keeps its own contrasts, and the palette's colour decides its hue before its light.
        vec3 tinted = tint * color / tex_mean;
        const vec3 weights = vec3(0.2126, 0.7152, 0.0722);
        float light = dot(mix(color, tinted, tint_amount), weights);
        vec3 hue = mix(color, tinted, min(tint_amount * 2.5, 1.0));
        it.albedo = hue * (light / max(dot(hue, weights), 1e-4));
        it.normal = normalize(at.normal + lean * 1.1);
        it.occlusion = arm.r;
        it.roughness = arm.g;
        it.metallic = arm.b;
#ifndef FIRST_PERSON
        // Wide stains hide that the image repeats.
        float wide = heap3(p * 0.31, 3);
        it.albedo *= 0.80 + 0.42 * wide;
        if (kind == kRoad && road_length > 0.0) it.albedo = road_lines(it.albedo, at.uv, it.roughness);
#endif
    }
#ifndef FIRST_PERSON
    weather(it);
#endif
}
