// A thin line round a thing. The mesh is a hull that shows its inner side: pushed outward, only its rim looks out from
// behind the thing.
@modes unshaded no_fog no_shadows
@parameters
color line_color 1 1 1 1
float width 1.6                  // pixels of a picture 1080 high

@vertex
void vertex(inout Vertex it) {
    float pixel = pixel_at(max(dot(it.position, eye_forward.xyz), 0.1));
    it.position += it.normal * (pixel * width * max(picture.y / 1080.0, 0.6));
    it.position += normalize(it.position) * 0.03;  // behind the thing's own ridges, which need no line
}

@surface
void surface(inout Surface it) { it.albedo = line_color.rgb; }
