// The streak of a bullet: as thin before the eye as far away, white hot in its middle and gone at both ends. Its mesh is
// a rod of length 1, stretched along z, with a ring between its ends.
@modes additive unshaded two_sided no_shadows no_fog
@parameters
color albedo_color 1 0.9 0.5 1

@vertex
void vertex(inout Vertex it) {
    const float kThick = 0.012, kPixels = 1.4;   // metres as it is made; as it is seen
    vec3 way = vec3(object_x.z, object_y.z, object_z.z), middle = vec3(object_x.w, object_y.w, object_z.w);
    if (abs(it.object_position.z) < 0.25) {           // the middle ring: where it passes the eye it is thinnest
        float nearest = clamp(-dot(middle, way) / dot(way, way), -0.49, 0.49);
        it.position += way * (nearest - it.object_position.z);
        it.object_position.z = nearest;
    }
    vec4 inside = vec4(0.0, 0.0, it.object_position.z, 1.0);
    vec3 axis = vec3(dot(object_x, inside), dot(object_y, inside), dot(object_z, inside));
    it.position = axis + (it.position - axis) * clamp(kPixels * pixel_at(length(axis)) / kThick, 0.12, 8.0);
}

@surface
void surface(inout Surface it) {
    float along = at.object_position.z + 0.5, shown = smoothstep(0.0, 0.3, along) * (1.0 - smoothstep(0.55, 1.0, along));
    it.albedo = albedo_color.rgb * 5.0 + 0.8 * shown;
    it.alpha = 0.9 * shown;
}
