// What the vertices of surfaces and particles hand to their pixels.
out vec3 v_position;
out vec3 v_normal;
out vec4 v_tangent;
out vec4 v_color;
out vec4 v_uv;
out vec3 v_object_position;
out vec3 v_object_normal;
flat out vec4 v_custom;
flat out vec4 v_form;  // layers, fade, alpha, scale of the object
