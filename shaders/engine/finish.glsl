// From light to a picture: exposure, glow, the film's curve, contrast and saturation, and the step to sRGB.
in vec2 uv;
layout(location = 0) out vec4 out_color;
uniform sampler2D source;
uniform sampler2D glow;
uniform sampler2D used_to;   // the eye's exposure
uniform highp sampler2D depths;
uniform vec4 film;       // exposure, contrast, saturation, white; without white the colours stay as they are
uniform vec4 form;       // glow, brightness, transparent, sharper weapon

// The film's curve over the stops of light: a middle grey stays one, and six times white is white. Bright colours lose
// their hue on the way, since it bends a mixed colour, and the mixing is undone behind it.
vec3 filmed(vec3 c) {
    const vec3 weights = vec3(0.3, 0.5, 0.2);
    c = max(c, vec3(0.0));
    c = mix(c, vec3(dot(c, weights)), 0.08);
    c = clamp((log2(max(c, vec3(1e-10))) + 10.5) / (10.5 + log2(film.w)), 0.0, 1.0);
    vec3 light = pow(c, vec3(1.46)), dark = pow(1.0 - c, vec3(1.85)) * 3.33;
    c = light / (light + dark);
    return clamp((c - dot(c, weights) * 0.1) / 0.9, 0.0, 1.0);
}

void main() {
    vec4 c = textureLod(source, uv, 0.0);
    if (form.w > 0.5 && textureLod(depths, uv, 0.0).r < 0.0) {   // the weapon in hand
        vec2 texel = vec2(1.0) / vec2(textureSize(source, 0));
        vec3 low = c.rgb, high = c.rgb, sum = vec3(0.0);
        for (int i = 0; i < 4; ++i) {
            vec3 n = textureLod(source, uv + vec2(float(i & 1), float(1 - (i & 1))) * (i < 2 ? texel : -texel), 0.0).rgb;
            low = min(low, n);
            high = max(high, n);
            sum += n;
        }
        float edge = dot(high - low, vec3(1.0)) / (dot(high + low, vec3(1.0)) + 0.001);   // edges stay soft, grain does not
        c.rgb = clamp(c.rgb + (c.rgb - sum * 0.25) * (form.w * (1.0 - smoothstep(0.12, 0.40, edge))), low, high);
    }
    if (form.z > 0.5) {
        c.a = max(c.a, min(max(c.r, max(c.g, c.b)), 1.0));   // sparks that only add their light are seen too
        c.rgb /= max(c.a, 0.002);                            // rims that are half background keep their colour
    }
    if (film.w <= 0.0) {
        vec3 light = clamp(c.rgb, 0.0, 1.0);
        light = mix(light * 12.92, 1.055 * pow(max(light, vec3(1e-6)), vec3(1.0 / 2.4)) - 0.055, step(0.0031308, light));
        out_color = vec4(light, form.z > 0.5 ? c.a : 1.0);
        return;
    }
    vec3 light = (c.rgb + textureLod(glow, uv, 0.0).rgb * form.x) * film.x * texelFetch(used_to, ivec2(0), 0).r;
    vec3 color = filmed(light);
    // By day shadows are deep and lights clear, less so under clouds.
    float curve = daylight() * mix(0.25, 0.6, smoothstep(0.1, 0.42, sun_color[0].r));
    color = mix(color, color * color * (3.0 - 2.0 * color), curve);
    color = (color - 0.5) * film.y + 0.5;
    color = mix(vec3(dot(color, vec3(0.2126, 0.7152, 0.0722))), color, film.z) * form.y;
    float noise = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715)))) - 0.5;
    color = clamp(color + noise / 255.0, 0.0, 1.0);
    out_color = form.z > 0.5 ? vec4(color, c.a) : vec4(color, 1.0);
}
