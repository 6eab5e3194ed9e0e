// The light of each part of the picture, for the eye to get used to. The weapon in hand hardly counts: it is always near.
in vec2 uv;
layout(location = 0) out vec4 out_light;   // mean of the logarithms, times the weight; the weight
uniform sampler2D source;
uniform highp sampler2D depths;
uniform vec4 form;       // size of a part
void main() {
    vec2 sum = vec2(0.0);
    for (int i = 0; i < 4; ++i) {
        vec2 at = uv + (vec2(i & 1, i >> 1) - 0.5) * 0.5 * form.xy;
        vec3 c = textureLod(source, at, 0.0).rgb;
        float weight = textureLod(depths, at, 0.0).r < 0.0 ? 0.02 : 1.0;
        sum += vec2(log(clamp(dot(c, vec3(0.2126, 0.7152, 0.0722)), 0.002, 1000.0)), 1.0) * weight;
    }
    out_light = vec4(sum * 0.25, 0.0, 0.0);
}
