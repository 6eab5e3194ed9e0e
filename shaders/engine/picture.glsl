// Programs that are laid over the whole picture, before the interface.
in vec2 uv;
layout(location = 0) out vec4 out_color;
uniform sampler2D last_picture;            // with its smaller levels
vec3 look(vec2 at) { return textureLod(last_picture, at, 0.0).rgb; }
vec3 look_soft(vec2 at, float level) {     // a blur of 2^level pixels, without the blocks of a single level
    vec2 texel = exp2(level) / vec2(textureSize(last_picture, 0));
    vec3 sum = textureLod(last_picture, at, level).rgb * 2.0;
    for (int i = 0; i < 4; ++i) sum += textureLod(last_picture, at + (vec2(i & 1, i >> 1) - 0.5) * texel * 1.5, level).rgb;
    return sum / 6.0;
}
vec3 seen(vec2 uv);                        // the program's own
void main() { out_color = vec4(clamp(seen(uv), 0.0, 1.0), 1.0); }
