// Places the vertices of meshes, skinned ones too, and hands them to the program's own vertex().
layout(location = 0) in vec3 in_position;
layout(location = 1) in vec4 in_normal;
layout(location = 2) in vec4 in_tangent;
layout(location = 3) in vec4 in_color;
layout(location = 4) in vec4 in_uv;
#ifdef SKINNED
layout(location = 5) in uvec2 in_bones;    // eight bytes
layout(location = 6) in uvec4 in_weights;  // eight shares of 16 bits
uniform highp samplerBuffer bones;
#endif
layout(location = 7) in vec4 object_x;     // rows of the object's place
layout(location = 8) in vec4 object_y;
layout(location = 9) in vec4 object_z;
layout(location = 10) in vec4 object_form; // layers, fade, alpha, first bone
layout(location = 11) in vec4 copy_x;      // rows within the object, of instanced meshes
layout(location = 12) in vec4 copy_y;
layout(location = 13) in vec4 copy_z;
layout(location = 14) in vec4 copy_custom;

struct Vertex {
    vec3 position;         // relative to the eye
    vec3 normal;
    vec4 tangent;
    vec4 color;
    vec2 uv, uv2;
    vec4 custom;           // of the instance
    vec3 object_position;  // in the mesh
    vec3 object_normal;
};

vec3 moved(vec4 x, vec4 y, vec4 z, vec3 p) { return vec3(dot(x.xyz, p) + x.w, dot(y.xyz, p) + y.w, dot(z.xyz, p) + z.w); }
vec3 turned(vec4 x, vec4 y, vec4 z, vec3 d) { return vec3(dot(x.xyz, d), dot(y.xyz, d), dot(z.xyz, d)); }

// Normals keep upright on surfaces that are stretched: they take the inverse scale.
vec3 turned_normal(vec4 x, vec4 y, vec4 z, vec3 n) {
    vec3 a = vec3(x.x, y.x, z.x), b = vec3(x.y, y.y, z.y), c = vec3(x.z, y.z, z.z);
    return a * (n.x / dot(a, a)) + b * (n.y / dot(b, b)) + c * (n.z / dot(c, c));
}

#ifdef HAS_VERTEX
void vertex(inout Vertex it);  // the program's own
#endif

#ifdef SKINNED
void pose(inout Vertex it) {
    vec4 x = vec4(0.0), y = vec4(0.0), z = vec4(0.0);
    float sum = 0.0;
    int first = int(object_form.w + 0.5);
    for (int i = 0; i < 8; ++i) {
        uint pair = in_weights[i / 2];
        float weight = float(i % 2 == 0 ? pair & 0xffffu : pair >> 16) / 65535.0;
        if (weight <= 0.0) continue;
        int bone = (first + int((in_bones[i / 4] >> uint(8 * (i % 4))) & 0xffu)) * 3;
        x += texelFetch(bones, bone) * weight;
        y += texelFetch(bones, bone + 1) * weight;
        z += texelFetch(bones, bone + 2) * weight;
        sum += weight;
    }
    if (sum <= 0.0) return;
    x /= sum, y /= sum, z /= sum;
    it.position = moved(x, y, z, it.position);
    it.normal = turned_normal(x, y, z, it.normal);
    it.tangent.xyz = turned(x, y, z, it.tangent.xyz);
}
#endif

// Turned to the camera, fully or about the vertical, in its own size.
void face_camera(inout Vertex it) {
    vec3 center = vec3(object_x.w, object_y.w, object_z.w);
    vec3 size = vec3(length(vec3(object_x.x, object_y.x, object_z.x)), length(vec3(object_x.y, object_y.y, object_z.y)),
                     length(vec3(object_x.z, object_y.z, object_z.z)));
    vec3 right = eye_right.xyz, up = eye_up.xyz;
    if (facing > 1.5) {
        right = normalize(vec3(right.x, 0.0, right.z));
        up = vec3(0.0, 1.0, 0.0);
    }
    vec3 front = cross(right, up), p = it.position * size;
    it.position = center + right * p.x + up * p.y + front * p.z;
    it.normal = right * it.normal.x + up * it.normal.y + front * it.normal.z;
    it.tangent.xyz = right * it.tangent.x + up * it.tangent.y + front * it.tangent.z;
}

invariant gl_Position;

void main() {
    Vertex it = Vertex(in_position, in_normal.xyz, in_tangent, in_color, in_uv.xy, in_uv.zw, copy_custom, in_position, in_normal.xyz);
#ifdef SKINNED
    pose(it);
#endif
    it.position = moved(copy_x, copy_y, copy_z, it.position);
    it.normal = turned_normal(copy_x, copy_y, copy_z, it.normal);
    it.tangent.xyz = turned(copy_x, copy_y, copy_z, it.tangent.xyz);
    if (facing > 0.5) {
        face_camera(it);
    } else {
        it.position = moved(object_x, object_y, object_z, it.position);
        it.normal = turned_normal(object_x, object_y, object_z, it.normal);
        it.tangent.xyz = turned(object_x, object_y, object_z, it.tangent.xyz);
    }
    it.normal = normalize(it.normal);
#ifdef HAS_VERTEX
    vertex(it);
#endif
    v_position = it.position;
    v_normal = it.normal;
    v_tangent = it.tangent;
    v_color = it.color;
    v_uv = vec4(it.uv, it.uv2);
    v_object_position = it.object_position;
    v_object_normal = it.object_normal;
    v_custom = it.custom;
    v_form = vec4(object_form.xyz, length(vec3(object_x.x, object_y.x, object_z.x)));
    gl_Position = in_depth(to_clip * vec4(it.position, 1.0), layers_of(object_form.x));
}
