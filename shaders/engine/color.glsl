// Colours that come as one sees them: those of vertices.
vec3 to_light(vec3 c) { return pow(max(c, vec3(0.0)), vec3(2.2)); }
float grey_of(vec3 c) { return dot(c, vec3(0.2126, 0.7152, 0.0722)); }
