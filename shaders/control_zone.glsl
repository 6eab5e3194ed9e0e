// The wall of light round the zone that is fought for: an open cylinder that fades upward.
@modes alpha unshaded two_sided no_shadows
@parameters
color color 1 0.9 0.3 0.22
float height 30                  // metres

@surface
void surface(inout Surface it) {
    float up = clamp(at.object_position.y / height + 0.5, 0.0, 1.0);
    float edge = 1.0 - smoothstep(0.0, 0.25, at.object_position.y + 0.5 * height);  // a line where it stands
    it.albedo = color.rgb;
    it.alpha = color.a * (pow(1.0 - up, 2.0) + 2.0 * edge);
}
