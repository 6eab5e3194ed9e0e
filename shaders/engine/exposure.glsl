// What the eye has got used to: follows the mean light of the picture.
in vec2 uv;
layout(location = 0) out vec4 out_exposure;
uniform sampler2D metered;   // down to one texel
uniform sampler2D before;
uniform vec4 form;       // least, most, share of the way, 1 at the first picture
uniform vec4 mean;       // what the mean light is to become
const float kMeadow = 0.45;  // light of a meadow in the sun
void main() {
    vec2 light = textureLod(metered, vec2(0.5), 16.0).rg;
    float seen = exp(light.r / light.g), off = seen / kMeadow;
    // The eye goes half of the way to what is bright, and by day four fifths to what is dark: sand in the sun stays bright,
    // and a wood stays darker than the field before it.
    float stays = sqrt(max(off, 1.0)) * pow(clamp(off, 0.2, 1.0), 0.2 * daylight());
    // Under a closed sky, as rain falls, a day is a dull one.
    stays *= 1.0 - 0.28 * daylight() * (1.0 - smoothstep(0.1, 0.5, sun_color[0].r));
    // A day of white clouds is a bright one.
    stays *= 1.0 + 0.45 * daylight() * smoothstep(0.15, 0.4, sun_color[0].r) * (1.0 - smoothstep(0.7, 1.5, sun_color[0].r));
    float wanted = clamp(mean.x / seen * stays, form.x, form.y), last = texelFetch(before, ivec2(0), 0).r;
    out_exposure = vec4(form.w > 0.5 ? wanted : mix(last, wanted, form.z));
}
