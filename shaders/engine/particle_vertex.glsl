// Where each particle is follows from its number and its age alone: nothing is kept from frame to frame.
layout(location = 0) in vec3 in_position;
layout(location = 1) in vec4 in_normal;
layout(location = 4) in vec4 in_uv;
layout(location = 7) in vec4 object_x;     // rows of the emitter's place
layout(location = 8) in vec4 object_y;
layout(location = 9) in vec4 object_z;
layout(location = 10) in vec4 object_form;

layout(std140) uniform Emission {          // EmissionBlock in engine/render/particles.h is its twin
    vec4 time;           // now, life, share at once, randomness of the lives
    vec4 run;            // one shot, active share, end of the emission, amount
    vec4 source;         // half sizes; w: 0 point, 1 box, 2 sphere
    vec4 direction;      // w: cosine of the spread
    vec4 speed;          // from, to; damping from, to
    vec4 acceleration;   // w: turbulence
    vec4 turn;           // angle from, to; spin from, to
    vec4 size;           // from, to; 1 for a mesh, 1 if particles move with the emitter
    vec4 flip;           // offset from, to; speed from, to
    vec4 trail_form;     // age of the second place, seconds between the others, seed, 1 if roofs end it, 2 if it lies on them
    vec4 size_keys[4];   // two pairs of time and factor each
    vec4 color_times[2];
    vec4 color_keys[8];
    vec4 trail[32];      // where the emitter has been, relative to the eye
} e;

uint luck;
float draw() {                             // 0 to 1, another one at each call
    luck = luck * 747796405u + 2891336453u;
    uint word = ((luck >> ((luck >> 28u) + 4u)) ^ luck) * 277803737u;
    return float(((word >> 22u) ^ word) & 0xffffffu) / 16777216.0;
}
vec3 turned(vec3 d) { return vec3(dot(object_x.xyz, d), dot(object_y.xyz, d), dot(object_z.xyz, d)); }

vec3 birth_place(float age) {
    if (e.size.w > 0.5) return vec3(object_x.w, object_y.w, object_z.w);
    if (age <= e.trail_form.x) return mix(e.trail[0].xyz, e.trail[1].xyz, age / max(e.trail_form.x, 1e-5));
    float at = 1.0 + (age - e.trail_form.x) / e.trail_form.y;
    int i = min(int(at), 30);
    return mix(e.trail[i].xyz, e.trail[i + 1].xyz, clamp(at - float(i), 0.0, 1.0));
}

float size_at(float share) {
    vec2 before = e.size_keys[0].xy;
    for (int i = 1; i < 8; ++i) {
        vec2 key = i % 2 == 0 ? e.size_keys[i / 2].xy : e.size_keys[i / 2].zw;
        if (share <= key.x) return mix(before.y, key.y, (share - before.x) / max(key.x - before.x, 1e-5));
        before = key;
    }
    return before.y;
}
vec4 color_at(float share) {
    for (int i = 1; i < 8; ++i) {
        float from = e.color_times[(i - 1) / 4][(i - 1) % 4], to = e.color_times[i / 4][i % 4];
        if (share <= to) return mix(e.color_keys[i - 1], e.color_keys[i], clamp((share - from) / max(to - from, 1e-5), 0.0, 1.0));
    }
    return e.color_keys[7];
}

// A point in the source, and which way it goes.
void set_out(out vec3 from, out vec3 way) {
    vec3 r = vec3(draw(), draw(), draw());
    from = vec3(0.0);
    if (e.source.w > 1.5) {
        float up = r.x * 2.0 - 1.0, round = r.y * 6.2831853, flat_part = sqrt(max(1.0 - up * up, 0.0));
        from = vec3(flat_part * cos(round), up, flat_part * sin(round)) * (e.source.x * pow(r.z, 1.0 / 3.0));
    } else if (e.source.w > 0.5) {
        from = (r * 2.0 - 1.0) * e.source.xyz;
    }
    vec3 d = e.direction.xyz, x = normalize(cross(abs(d.y) < 0.9 ? vec3(0.0, 1.0, 0.0) : vec3(1.0, 0.0, 0.0), d)), y = cross(d, x);
    float c = mix(1.0, e.direction.w, draw()), s = sqrt(max(1.0 - c * c, 0.0)), round = draw() * 6.2831853;
    way = d * c + (x * cos(round) + y * sin(round)) * s;
}

void main() {
    float amount = e.run.w, life = e.time.y;
    int number = gl_InstanceID;
    float phase = float(number) / amount * life * (1.0 - e.time.z), since = e.time.x - phase;
    float cycle = e.run.x > 0.5 ? 0.0 : floor(since / life);
    float born = phase + cycle * life, age = e.time.x - born;
    luck = uint(number) * 1973u + uint(int(cycle)) * 9277u + uint(e.trail_form.z) * 26699u + 1u;
    draw();
    float lasts = life * (1.0 - e.time.w * draw());
    bool lives = age >= 0.0 && age < lasts && cycle >= 0.0 && (e.run.z < 0.0 || born <= e.run.z) && draw() <= e.run.y;
    float share = clamp(age / lasts, 0.0, 1.0);

    vec3 from, way;
    set_out(from, way);
    float quick = mix(e.speed.x, e.speed.y, draw()), damp = mix(e.speed.z, e.speed.w, draw());
    float moving = damp > 0.0 ? min(age, quick / damp) : age;
    vec3 p = from + way * (quick * moving - 0.5 * damp * moving * moving);
    vec3 fall = e.acceleration.xyz * (0.5 * age * age);
    if (e.acceleration.w > 0.0) {
        vec3 q = vec3(draw(), draw(), draw()) * 6.28;
        fall += e.acceleration.w * age * 0.35 * vec3(sin(age * 1.9 + q.x) + 0.5 * sin(age * 4.3 + q.y), 0.6 * sin(age * 2.3 + q.y), cos(age * 1.7 + q.z) + 0.5 * cos(age * 3.9 + q.x));
    }
    float scale = length(vec3(object_x.x, object_y.x, object_z.x));
    vec3 center = birth_place(age) + turned(p) + (e.size.w > 0.5 ? turned(fall) : fall * scale);
    if (e.trail_form.w > 0.5) {
        float roof = roof_at(center.xz);
        if (e.trail_form.w > 1.5) {            // splashes: wherever rain ends
            lives = lives && roof > -1e3;
            center.y = roof + 0.02;
        } else if (center.y < roof - 0.05) {   // rain that has reached a roof is gone
            lives = false;
        }
    }
    float wide = mix(e.size.x, e.size.y, draw()) * size_at(share) * scale;
    float angle = mix(e.turn.x, e.turn.y, draw()) + mix(e.turn.z, e.turn.w, draw()) * age, c = cos(angle), s = sin(angle);
    float flips = mix(e.flip.x, e.flip.y, draw()) + mix(e.flip.z, e.flip.w, draw()) * share;

    vec3 right = eye_right.xyz, up = eye_up.xyz, corner = in_position;
    float faint = 1.0;
    if (facing > 1.5) {                        // drops: upright
        right = normalize(vec3(right.x, 0.0, right.z));
        up = vec3(0.0, 1.0, 0.0);
        // What is thinner than a pixel and a half would come and go: it is as wide, and a little fainter, since the eye
        // finds lines that a pixel alone would lose.
        float thin = 2.0 * abs(corner.x) * wide, pixel = 1.5 * pixel_at(length(center)), share = min(thin / max(pixel, 1e-6), 1.0);
        faint = sqrt(share);
        corner.x /= max(share, 1e-3);
    } else if (e.trail_form.w > 1.5) {         // flat on the ground
        right = vec3(1.0, 0.0, 0.0);
        up = vec3(0.0, 1.0, 0.0);
    } else if (e.size.z > 0.5 && facing < 0.5) { // tumbling pieces
        vec3 axis = normalize(vec3(draw(), draw(), draw()) - 0.499);
        corner = corner * c + cross(axis, corner) * s + axis * dot(axis, corner) * (1.0 - c);
        right = vec3(1.0, 0.0, 0.0);
        up = vec3(0.0, 1.0, 0.0);
    } else {
        corner.xy = vec2(c * corner.x - s * corner.y, s * corner.x + c * corner.y);
    }
    vec3 front = cross(right, up);
    v_position = center + (right * corner.x + up * corner.y + front * corner.z) * wide;
    v_normal = right * in_normal.x + up * in_normal.y + front * in_normal.z;
    v_tangent = vec4(right, 1.0);
    v_color = color_at(share) * vec4(1.0, 1.0, 1.0, faint);
    v_uv = in_uv;
    v_object_position = in_position;
    v_object_normal = in_normal.xyz;
    v_custom = vec4(flips, share, draw(), 0.0);
    v_form = vec4(object_form.xyz, scale);
    gl_Position = lives ? in_depth(to_clip * vec4(v_position, 1.0), layers_of(object_form.x)) : vec4(0.0, 0.0, -9.0, 1.0);
}
