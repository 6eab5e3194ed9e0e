// The lens over the player's eye, for every day: sharpness, grain, vignette, fringes, the grade of the weather, drops,
// and the tint of the zone that burns.
@parameters
float sharpen 0          // 0 to 1
float grain 0
float vignette 0
float aberration 0
float grade_amount 0
float g_temp 0           // cold below 0, warm above
float g_sat 1
float g_con 1
vec3 g_lift 0 0 0
vec3 g_gain 1 1 1
float lens_rain 0
float burn 0
vec3 burn_mul 1 0.6 0.35
vec3 burn_add 0.12 0.04 0
float night_vision 0     // the full lens only, from here on
float suppression 0
float underwater 0

@picture
@use noise
@use color

// Drops that stick, and some that run: how far each bends what lies behind it.
vec2 drops(vec2 at) {
    vec2 bent = vec2(0.0);
    float wide = picture.x * picture.w;
    for (int i = 0; i < 2; ++i) {
        float size = i == 0 ? 9.0 : 17.0;
        vec2 p = vec2(at.x * wide, at.y) * size, cell = floor(p);
        float luck = hash(cell + float(i) * 37.0), age = fract(luck * 7.0 + eye.w * (0.05 + 0.07 * luck));
        if (luck > 0.34 * lens_rain) continue;
        vec2 center = vec2(0.3 + 0.4 * hash(cell + 3.0), 0.75 - (i == 0 ? 0.5 * age * age : 0.3));
        vec2 off = (fract(p) - center) * vec2(1.0, 0.8);
        float r = 0.10 + 0.13 * hash(cell + 9.0), far = length(off) / r;
        float whole = (1.0 - smoothstep(0.75, 1.0, far)) * (1.0 - smoothstep(0.85, 1.0, age));
        bent -= off * vec2(1.0 / wide, 1.0) * (whole * 2.4 / size);                       // what lies behind it upside down
    }
    return bent;
}

vec3 seen(vec2 at) {
    vec2 texel = picture.zw, middle = at - 0.5;
    if (lens_rain > 0.0) at += drops(at);
#ifdef FULL
    if (underwater > 0.5) at += vec2(sin(at.y * 17.0 + eye.w * 1.7), cos(at.x * 13.0 + eye.w * 1.3)) * 0.004;
#endif
    vec3 color = look(at);
    if (sharpen > 0.0) {
        vec3 n = look(at + vec2(0.0, texel.y)), s = look(at - vec2(0.0, texel.y)), e = look(at + vec2(texel.x, 0.0)), w = look(at - vec2(texel.x, 0.0));
        vec3 low = min(color, min(min(n, s), min(e, w))), high = max(color, max(max(n, s), max(e, w)));
        vec3 room = sqrt(clamp(min(low, 1.0 - high) / max(high, vec3(0.001)), 0.0, 1.0));  // nothing rings or clips
        room *= 1.0 - smoothstep(0.15, 0.5, grey_of(high - low));                                // and edges stay soft
        color = clamp(color + (color - (n + s + e + w) * 0.25) * room * sharpen * 1.3, low * 0.94, high * 1.05);
    }
    if (aberration > 0.0) {
        vec2 shift = middle * dot(middle, middle) * aberration * 0.006;   // under a pixel, or signs would have coloured rims
        color.r += look(at + shift).r - look(at).r;
        color.b += look(at - shift).b - look(at).b;
    }
#ifdef FULL
    if (suppression > 0.0) {             // bullets close by, blasts, pain: the rim blurs and darkens
        float rim = smoothstep(0.35, 1.0, length(middle) * 1.4) * suppression;   // whoever is shot at still sees who shoots
        color = mix(color, look_soft(at, 1.0 + 2.0 * rim), clamp(rim * 1.8, 0.0, 1.0));
        color = mix(color, vec3(grey_of(color)), 0.35 * suppression) * (1.0 - 0.5 * rim);
    }
    if (underwater > 0.5) {
        color = mix(look_soft(at, 2.0), color, 0.35);
        color = mix(color, vec3(grey_of(color)), 0.35) * vec3(0.42, 0.78, 0.88) + vec3(0.0, 0.05, 0.08);
    }
#endif
    if (grade_amount > 0.0) {
        vec3 tone = g_gain * (1.0 + g_temp * vec3(0.055, 0.006, -0.065));
        // The sun has warmed the picture already: by day a third more is enough, by dusk it may be gold.
        vec3 graded = color * mix(vec3(1.0), tone, tone.r > tone.b ? mix(0.35, 0.65, smoothstep(0.4, 0.7, g_temp)) : 1.0);
        graded = mix(vec3(grey_of(graded)), graded, g_sat);
        graded = (graded - 0.5) * g_con + 0.5;
        graded += g_lift * (1.0 - graded) * (1.0 - graded);
        color = mix(color, graded, grade_amount);
    }
    if (weather_night > 0.0) {           // by moonlight an eye sees hardly a colour, but lamps keep theirs, and so does what they light
        float dim = grey_of(color), lamp = max(smoothstep(-0.04, 0.08, color.r - color.b), smoothstep(0.6, 0.85, dim));
        color = mix(color, dim * vec3(0.74, 1.0, 1.22), 0.62 * weather_night * (1.0 - lamp) * (1.0 - 0.4 * dim));
    }
    color = mix(color, color * burn_mul + burn_add, burn);
#ifdef FULL
    if (night_vision > 0.5) {            // two tubes' worth of green
        float light = 1.3 * (1.0 - exp(-1.6 * pow(grey_of(mix(color, look_soft(at, 2.0), 0.35)), 0.5)));   // a wall close by keeps its marks
        light += (hash(floor(at * picture.xy * 0.5) + fract(eye.w) * 71.0) - 0.5) * 0.09;
        float ring = (1.0 - smoothstep(0.50, 0.62, length(middle * vec2(picture.x * picture.w, 1.0)) * 0.72));
        color = vec3(0.16, 0.95, 0.36) * light * (0.12 + 0.88 * ring);
    }
#endif
    color *= 1.0 - vignette * smoothstep(0.45, 1.25, length(middle) * 1.25);
    return color + (hash(at * picture.xy + fract(eye.w * 7.0) * 113.0) - 0.5) * grain * 1.5;
}
