// A football: twelve black fields among twenty white ones, with the seams between them.
@modes

@surface
const float kGolden = 1.618034;

void surface(inout Surface it) {
    vec3 way = normalize(at.object_position), side = abs(way);
    // How near the middles of the fields lie, each kind measured by its distance from the ball's middle.
    vec3 blacks = vec3(dot(side, vec3(0.0, 1.0, kGolden)), dot(side, vec3(1.0, kGolden, 0.0)),
                       dot(side, vec3(kGolden, 0.0, 1.0))) / 1.902113 / 2.327438;
    float black = max(blacks.x, max(blacks.y, blacks.z)), white = 0.0, next = 0.0;
    for (int i = 0; i < 20; ++i) {
        vec3 sign_of = vec3((i & 1) == 0 ? 1.0 : -1.0, (i & 2) == 0 ? 1.0 : -1.0, (i & 4) == 0 ? 1.0 : -1.0);
        vec3 middle = sign_of;
        if (i >= 8) {
            int turn = (i - 8) / 4, k = i - 8 - 4 * turn;
            middle = vec3(0.0, (k & 1) == 0 ? 1.0 : -1.0, (k & 2) == 0 ? 1.0 : -1.0) * vec3(0.0, 1.0 / kGolden, kGolden);
            if (turn == 1) middle = middle.zxy;
            if (turn == 2) middle = middle.yzx;
        }
        float near = dot(way, middle) / 1.7320508 / 2.267284;
        next = max(next, min(near, white)), white = max(white, near);
    }
    float is_black = smoothstep(-0.0006, 0.0006, black - white);
    float seam = 1.0 - smoothstep(0.001, 0.004, min(abs(black - white), max(white, black) - max(min(white, black), next)));
    it.albedo = mix(vec3(0.82, 0.82, 0.8), vec3(0.018), is_black) * (1.0 - 0.7 * seam);
    it.roughness = 0.42;
    it.specular = 0.5;
}
