// Points round each one, on a spiral that is turned from pixel to pixel: those that stand before it take light away.
in vec2 uv;
layout(location = 0) out vec4 out_seen;   // share that is seen, metres
uniform highp sampler2D depths;
uniform vec4 form;                        // radius in metres, strength, samples
uniform vec4 slopes;                      // half of the picture, a metre away

vec3 place(vec2 at) {
    float d = abs(textureLod(depths, at, 0.0).r);
    return vec3((at * 2.0 - 1.0) * slopes.xy * d, d);
}

void main() {
    vec3 p = place(uv);
    if (p.z > 300.0) { out_seen = vec4(1.0, p.z, 0.0, 0.0); return; }
    vec2 texel = vec2(1.0) / vec2(textureSize(depths, 0));
    // The surface's slope from the nearer neighbour on each axis.
    vec3 r = place(uv + vec2(texel.x, 0.0)) - p, l = p - place(uv - vec2(texel.x, 0.0));
    vec3 u = place(uv + vec2(0.0, texel.y)) - p, d = p - place(uv - vec2(0.0, texel.y));
    vec3 normal = normalize(cross(abs(u.z) < abs(d.z) ? u : d, abs(r.z) < abs(l.z) ? r : l));

    float radius = min(form.x, p.z * 0.45), reach = 0.5 * radius / (slopes.y * p.z);   // of the picture's height
    ivec2 cell = ivec2(gl_FragCoord.xy) & 3;
    int order = ((cell.x ^ cell.y) & 1) << 3 | (cell.y & 1) << 2 | ((cell.x ^ cell.y) & 2) | cell.y >> 1;
    float turn = float(order) / 16.0;
    float taken = 0.0;
    int count = int(form.z);
    for (int i = 0; i < count; ++i) {
        float share = (float(i) + turn * 0.8 + 0.2) / form.z, angle = (float(i) * 2.3999632 + turn * 6.2831853);
        vec3 q = place(uv + vec2(cos(angle) * slopes.y / slopes.x, sin(angle)) * (reach * share)) - p;
        float far2 = dot(q, q) + 1e-6;
        float above = dot(q, normal) * inversesqrt(far2);    // how high it stands over the surface
        taken += max(above - 0.08 - 0.02 * p.z * inversesqrt(far2) * 0.1, 0.0) * max(1.0 - far2 / (radius * radius), 0.0);
    }
    float seen = 1.0 - taken * form.y * 2.2 / form.z;
    out_seen = vec4(mix(pow(clamp(seen, 0.0, 1.0), 1.3), 1.0, smoothstep(50.0, 300.0, p.z)), p.z, 0.0, 0.0);
}
