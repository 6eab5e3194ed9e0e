// One side of one level of the sky's light: what a surface of that roughness mirrors, or what falls on a plane.
in vec2 uv;
layout(location = 0) out vec4 out_color;
uniform highp samplerCube source;
uniform mat4 ways;
uniform vec4 form;       // roughness, 1 for the light on a plane, level of the source to read, samples
void main() {
    vec3 n = normalize((ways * vec4(uv * 2.0 - 1.0, 1.0, 1.0)).xyz);
    vec3 x = normalize(cross(abs(n.y) < 0.9 ? vec3(0.0, 1.0, 0.0) : vec3(1.0, 0.0, 0.0), n)), y = cross(n, x);
    float a2 = form.x * form.x * form.x * form.x;
    vec3 sum = vec3(0.0);
    float weight = 0.0;
    int count = int(form.w);
    for (int i = 0; i < count; ++i) {
        float share = (float(i) + 0.5) / form.w, turn = float(i) * 2.3999632;
        vec3 way;
        float w = 1.0;
        if (form.y > 0.5) {              // as many as the light of each counts
            float r = sqrt(share);
            way = x * (r * cos(turn)) + y * (r * sin(turn)) + n * sqrt(1.0 - share);
        } else {
            float c = sqrt((1.0 - share) / (1.0 + (a2 - 1.0) * share)), s = sqrt(max(1.0 - c * c, 0.0));
            vec3 h = x * (s * cos(turn)) + y * (s * sin(turn)) + n * c;
            way = reflect(-n, h);
            w = max(dot(way, n), 0.0);
        }
        sum += min(textureLod(source, way, form.z).rgb, vec3(12.0)) * w;
        weight += w;
    }
    out_color = vec4(sum / max(weight, 1e-4), 1.0);
}
