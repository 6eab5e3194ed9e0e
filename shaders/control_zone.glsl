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
    float column = pow(1.0 - min(high / height, 1.0), 2.0) * mix(0.1, 1.0, smoothstep(25.0, 70.0, at.distance));
    it.albedo = color.rgb;
    it.alpha = min(color.a * (column + glow + 2.0 * line), 0.9);
}
