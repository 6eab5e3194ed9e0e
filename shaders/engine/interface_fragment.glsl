// The interface's colours are those of the screen. Pictures in sRGB come decoded from the card and go back.
in vec2 uv;
in vec4 color;
layout(location = 0) out vec4 out_color;
uniform sampler2D painted;
uniform int kind;  // 0 picture, 1 mask, 2 picture in sRGB
void main() {
    vec4 texel = texture(painted, uv);
    if (kind == 1) texel = vec4(1.0, 1.0, 1.0, texel.r);
    if (kind == 2) texel.rgb = mix(texel.rgb * 12.92, 1.055 * pow(max(texel.rgb, vec3(1e-6)), vec3(1.0 / 2.4)) - 0.055, step(0.0031308, texel.rgb));
    out_color = texel * color;
}
