// Adds a wider glow to the next narrower one.
in vec2 uv;
layout(location = 0) out vec4 out_color;
uniform sampler2D wide;
uniform vec4 form;       // share
void main() {
    vec2 texel = vec2(1.0) / vec2(textureSize(wide, 0));
    vec3 sum = vec3(0.0);
    for (int i = 0; i < 9; ++i) {
        vec2 step = vec2(i % 3, i / 3) - 1.0;
        sum += textureLod(wide, uv + step * texel, 0.0).rgb * (2.0 - abs(step.x)) * (2.0 - abs(step.y));
    }
    out_color = vec4(sum / 16.0 * form.x, 1.0);
}
