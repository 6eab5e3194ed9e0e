// The wall of light round the zone that is fought for: a line where it stands, a glow over it, and a column that is seen
// from afar. Whoever is near looks through it, and sees things in their own colours.
@modes alpha unshaded two_sided no_shadows
@parameters
color color 1 0.9 0.3 0.22
float height 30                  // metres

@surface
void surface(inout Surface it) {
    float high = max(at.object_position.y + 0.5 * height, 0.0);   // metres
    float line = 1.0 - smoothstep(0.05, 0.3, high), glow = exp(-1.4 * high);
    float far = smoothstep(25.0, 70.0, at.distance);
    float column = pow(1.0 - min(high / height, 1.0), 2.0) * far;
    glow *= mix(1.0 - smoothstep(0.3, 0.7, high), 1.0, far);      // near the eye it ends at the knee
    it.albedo = color.rgb * mix(0.45, 1.0, smoothstep(0.2, 2.0, sun_color[0].r));  // eyes are used to less on a dull day
    it.alpha = min(color.a * (column + glow + 2.0 * line), 0.9);
}
