// From light to a picture: exposure, glow, the film's curve, contrast and saturation, and the step to sRGB.
in vec2 uv;
layout(location = 0) out vec4 out_color;
uniform sampler2D source;
uniform sampler2D glow;
uniform vec4 film;       // exposure, contrast, saturation, white
uniform vec4 finish;     // glow, brightness, transparent, unused

// Bright colours lose their hue on the way to white, as on film: the curve bends a mixed colour, and the mixing is
// undone behind it.
vec3 filmed(vec3 c) {
    const vec3 weights = vec3(0.3, 0.5, 0.2);
    c = max(c, vec3(0.0));
    c = mix(c, vec3(dot(c, weights)), 0.2);
    c = clamp((log2(max(c, vec3(1e-10))) + 10.5) / (10.5 + log2(film.w)), 0.0, 1.0);
    c = c * c * (c * (2.2 - 1.6 * c) + 0.4);
    return clamp((c - dot(c, weights) * 0.17) / 0.83, 0.0, 1.0);
}

void main() {
    vec4 c = texture(source, uv);
    vec3 light = c.rgb + texture(glow, uv).rgb * finish.x;
    vec3 color = filmed(light * film.x);
    color = (color - 0.5) * film.y + 0.5;
    color = mix(vec3(dot(color, vec3(0.2126, 0.7152, 0.0722))), color, film.z) * finish.y;
    float noise = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715)))) - 0.5;
    out_color = vec4(clamp(color + noise / 255.0, 0.0, 1.0), finish.z > 0.5 ? c.a : 1.0);
}
