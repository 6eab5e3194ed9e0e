// What the eye has got used to: follows the mean light of the picture.
in vec2 uv;
layout(location = 0) out vec4 out_exposure;
uniform sampler2D source;
uniform sampler2D before;
uniform vec4 form;       // least, most, share of the way, 1 at the first picture
uniform vec4 mean;       // what the mean light is to become
void main() {
    float sum = 0.0;
    for (int i = 0; i < 64; ++i) {
        vec3 c = textureLod(source, (vec2(i & 7, i >> 3) + 0.5) / 8.0, 0.0).rgb;
        sum += log(max(dot(c, vec3(0.2126, 0.7152, 0.0722)), 0.002));
    }
    float wanted = clamp(mean.x / exp(sum / 64.0), form.x, form.y), last = texelFetch(before, ivec2(0), 0).r;
    out_exposure = vec4(form.w > 0.5 ? wanted : mix(last, wanted, form.z));
}
