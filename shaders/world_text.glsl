// Texts in the world: signs, names over allies, numbers that rise. The renderer makes their letters.
@modes alpha
@parameters
image letters white              // masks
float constant 0                 // 1: the same size on the screen at every distance
float nearer 0                   // metres by which it stands before its place, without looking larger

@vertex
void vertex(inout Vertex it) {
    vec3 center = vec3(object_x.w, object_y.w, object_z.w);
    if (constant < 0.5) {
        it.position *= 1.0 - min(nearer / max(length(center), 0.1), 0.5);
        return;
    }
    it.position = center + (it.position - center) * (dot(center, eye_forward.xyz) * picture.y / eye_forward.w);
}

@surface
void surface(inout Surface it) {
    // Small letters take the mean of several places, or they would flicker.
    vec2 most = 1.4 / vec2(textureSize(letters, 0));       // the next letter is not far
    vec2 dx = clamp(dFdx(at.uv) * 0.33, -most, most), dy = clamp(dFdy(at.uv) * 0.33, -most, most);
    float sum = 0.0;
    for (int i = 0; i < 9; ++i) sum += texture(letters, at.uv + dx * (float(i % 3) - 1.0) + dy * (float(i / 3) - 1.0)).r;
    it.albedo = at.color.rgb;
    it.alpha = at.color.a * sum / 9.0;
    it.roughness = 0.9;
}
