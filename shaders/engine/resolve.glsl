// One colour of several samples. Bright ones count less, or the edges of lamps would stay jagged.
in vec2 uv;
layout(location = 0) out vec4 out_color;
uniform highp sampler2DMS source;
uniform vec4 form;       // samples
void main() {
    ivec2 p = ivec2(gl_FragCoord.xy);
    vec4 sum = vec4(0.0);
    float weight = 0.0;
    int count = int(form.x);
    for (int i = 0; i < count; ++i) {
        vec4 c = texelFetch(source, p, i);
        float w = 1.0 / (1.0 + max(max(c.r, c.g), c.b));
        sum += c * w;
        weight += w;
    }
    out_color = sum / weight;
}
