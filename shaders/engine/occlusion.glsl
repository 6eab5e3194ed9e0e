// How much of the light from everywhere reaches each point, as far as the depths of the picture tell; with BOUNCES
// also the light that surfaces near it throw on it.
in vec2 uv;
layout(location = 0) out vec4 out_seen;   // share that is seen, then metres or that light
uniform highp sampler2D depths;
uniform vec4 form;                        // radius in metres, strength, slices, steps
uniform vec4 slopes;                      // half of the picture, a metre away

vec3 place(vec2 at) {
    vec2 size = vec2(textureSize(depths, 0));
    at = (floor(at * size) + 0.5) / size;     // where the depth was taken
    float d = abs(textureLod(depths, at, 0.0).r);
    return vec3((at * 2.0 - 1.0) * slopes.xy * d, d);
}

vec3 slope(vec3 p, vec2 step) {
    vec3 a = place(uv + step), b = place(uv - step);
    float bends_a = abs(2.0 / a.z - 1.0 / place(uv + 2.0 * step).z - 1.0 / p.z), bends_b = abs(2.0 / b.z - 1.0 / place(uv - 2.0 * step).z - 1.0 / p.z);
    return bends_a < bends_b ? a - p : p - b;
}

#ifdef BOUNCES
uniform sampler2D light;                  // the picture before, half the size, with its smaller levels
uniform vec4 bounces;                     // radius in metres, strength

vec3 light_at(vec3 p) {
    vec4 then = last_to_clip * vec4(eye_right.xyz * p.x + eye_up.xyz * p.y + eye_forward.xyz * p.z, 1.0);
    vec2 at = then.xy / then.w * 0.5 + 0.5;
    if (then.w <= 0.0 || any(lessThan(at, vec2(0.0))) || any(greaterThan(at, vec2(1.0)))) return vec3(0.0);
    return min(textureLod(light, at, 2.0).rgb, vec3(4.0));
}

// On each way out, whatever rises higher over the surface than all before it gives its light to the part of the half
// sphere between: of what falls on a plane, that is the growth of the squared sine. Nothing reaches deeper than `thick`
// behind what is seen of it, so that a post before a far wall covers little.
vec3 thrown_light(vec3 p, vec3 normal, float turn, float begin) {
    const int ways = 4, steps = 5;
    const float thick = 1.0;
    vec2 size = vec2(textureSize(depths, 0));
    float reach = min(0.5 * bounces.x / (slopes.y * p.z), 0.7);
    vec3 sum = vec3(0.0);
    for (int i = 0; i < ways; ++i) {
        float round = (float(i) + turn) * 6.2831853 / float(ways), highest = 0.0;
        vec2 along = vec2(cos(round) * slopes.y / slopes.x, sin(round));
        for (int j = 0; j < steps; ++j) {
            float far = (float(j) + begin) / float(steps);
            vec2 at = uv + along * max(reach * far * far, (float(j) + 1.4) / size.y);
            if (any(lessThan(at, vec2(0.0))) || any(greaterThan(at, vec2(1.0)))) break;
            if (textureLod(depths, (floor(at * size) + 0.5) / size, 0.0).r < 0.0) continue;  // the weapon in hand
            vec3 q = place(at), back = q + normalize(q) * thick - p;
            float d = max(distance(q, p), 1e-4), rises = dot(q - p, normal) / d - 0.04;
            if (rises <= highest) continue;
            float from = max(highest, dot(back, normal) / max(length(back), 1e-4));
            sum += light_at(q) * (max(rises * rises - from * from, 0.0) * clamp(1.6 - 1.6 * d / bounces.x, 0.0, 1.0));
            highest = rises;
        }
    }
    return sum * (bounces.y / float(ways));
}
#endif

void main() {
    vec3 p = place(uv);
#ifdef BOUNCES
    if (p.z > 300.0) { out_seen = vec4(1.0, 0.0, 0.0, 0.0); return; }
#else
    if (p.z > 300.0) { out_seen = vec4(1.0, p.z, 0.0, 0.0); return; }
#endif
    vec2 texel = vec2(1.0) / vec2(textureSize(depths, 0));
    // The surface's slope from those neighbours that lie on one plane with it: on a plane 1 / depth is even.
    vec3 right = slope(p, vec2(texel.x, 0.0)), up = slope(p, vec2(0.0, texel.y));
    vec3 normal = normalize(cross(up, right));

    // Slices through the half sphere over the point: in each, how high what stands on either side rises, and what that
    // leaves of the light. Neighbours take other slices, and the next step evens them out.
    vec3 view = -normalize(p);
    // Far away the rows of the ground stand farther apart than the radius: it grows, or only some of them would count.
    float radius = min(max(form.x, 0.003 * p.z * p.z), min(p.z * 0.6, 6.0)), reach = 0.5 * radius / (slopes.y * p.z);   // of the picture's height
    ivec2 cell = ivec2(gl_FragCoord.xy) & 3;
    int order = ((cell.x ^ cell.y) & 1) << 3 | (cell.y & 1) << 2 | ((cell.x ^ cell.y) & 2) | cell.y >> 1;
    float turn = (float(order) + 0.5) / 16.0, begin = fract(turn * 7.3), seen = 0.0, all = 0.0;
    int slices = int(form.z), steps = int(form.w);
    for (int i = 0; i < slices; ++i) {
        float round = (float(i) + turn) * 3.14159265 / form.z;
        vec2 along = vec2(cos(round), sin(round));
        vec3 ahead = vec3(along, 0.0), axis = normalize(cross(ahead, view));
        vec3 lean = normal - axis * dot(normal, axis);
        float length_in = max(length(lean), 1e-4), n = acos(clamp(dot(lean, view) / length_in, -1.0, 1.0)) * sign(dot(ahead - view * dot(ahead, view), lean));
        all += length_in * (cos(n) + n * sin(n));
        for (int side = -1; side <= 1; side += 2) {
            float rises = cos(clamp(n + float(side) * 1.5707963, -3.0, 3.0));          // the surface itself
            for (int j = 0; j < steps; ++j) {
                float far = (float(j) + begin + 0.15) / float(steps);
                float off = max(reach * far * far, (float(j) + 1.4) * texel.y);        // never the point itself
                vec3 q = place(uv + along * vec2(slopes.y / slopes.x, 1.0) * (off * float(side))) - p;
                float d = max(length(q), 1e-4), lifts = dot(q, normal) / d;            // over the surface itself
                float counts = clamp(1.6 - 1.6 * d / radius, 0.0, 1.0) * smoothstep(0.02, 0.12, lifts);
                rises = max(rises, mix(rises, dot(q, view) / d, counts));
            }
            float h = n + clamp(float(side) * acos(clamp(rises, -1.0, 1.0)) - n, -1.5707963, 1.5707963);
            seen += length_in * (cos(n) + 2.0 * h * sin(n) - cos(2.0 * h - n)) * 0.25;
        }
    }
    seen = pow(clamp(seen / all, 0.03, 1.0), form.y);
    float far = smoothstep(50.0, 300.0, p.z);
#ifdef BOUNCES
    out_seen = vec4(mix(seen, 1.0, far), thrown_light(p, normal, turn, begin) * (1.0 - far));
#else
    out_seen = vec4(mix(seen, 1.0, far), p.z, 0.0, 0.0);
#endif
}
