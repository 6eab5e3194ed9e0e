// A sprite that turns to the camera and shows one frame of an image grid: explosions and flames.
@modes unshaded alpha two_sided
@parameters
image flip_tex white
float progress 0                 // 0 to 1, of each object

@vertex
void vertex(inout Vertex it) {
    vec3 center = vec3(object_x.w, object_y.w, object_z.w);
    vec2 size = vec2(length(vec3(object_x.x, object_y.x, object_z.x)), length(vec3(object_x.y, object_y.y, object_z.y)));
    it.position = center + eye_right.xyz * (it.object_position.x * size.x) + eye_up.xyz * (it.object_position.y * size.y);
    it.normal = -eye_forward.xyz;
}

@surface
const float kColumns = 6.0;      // as in the images

vec4 frame(float number, vec2 uv) {
    number = clamp(number, 0.0, kColumns * kColumns - 1.0);
    return texture(flip_tex, (clamp(uv, 0.004, 0.996) + vec2(mod(number, kColumns), floor(number / kColumns))) / kColumns);
}

void surface(inout Surface it) {
    float now = clamp(progress, 0.0, 1.0) * (kColumns * kColumns - 1.0);
    vec4 color = mix(frame(floor(now), at.uv), frame(floor(now) + 1.0, at.uv), fract(now));  // no jumps between frames
    it.albedo = color.rgb * mix(3.2, 1.0, smoothstep(0.0, 0.45, progress));                   // the flash outshines the day
    it.alpha = color.a;
}
