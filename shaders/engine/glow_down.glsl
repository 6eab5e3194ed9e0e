// Halves the picture; the first time only what is bright passes.
in vec2 uv;
layout(location = 0) out vec4 out_color;
uniform sampler2D source;
uniform vec4 form;       // threshold, share of everything, 1 the first time
void main() {
    vec2 texel = vec2(1.0) / vec2(textureSize(source, 0));
    vec3 sum = vec3(0.0);
    float weight = 0.0;
    for (int i = 0; i < 4; ++i) {
        vec3 c = max(textureLod(source, uv + (vec2(i & 1, i >> 1) * 2.0 - 1.0) * texel, 0.0).rgb, vec3(0.0));
        float bright = max(max(c.r, c.g), c.b), w = 1.0;
        if (form.z > 0.5) {
            float over = clamp(bright - form.x * 0.7, 0.0, form.x * 0.6);
            over = max(over * over / (1.2 * form.x + 1e-4), bright - form.x);
            c *= max(over / max(bright, 1e-4), 0.0) + form.y;
            w = 1.0 / (1.0 + bright);    // single sparks do not flicker
        }
        sum += min(c, vec3(60.0)) * w;
        weight += w;
    }
    out_color = vec4(sum / weight, 1.0);
}
