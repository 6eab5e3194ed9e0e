// What a program's surface() knows, answers and can call.
in vec3 v_position;
in vec3 v_normal;
in vec4 v_tangent;
in vec4 v_color;
in vec4 v_uv;
in vec3 v_object_position;
in vec3 v_object_normal;
flat in vec4 v_custom;
flat in vec4 v_form;

#ifndef DEPTH_ONLY
layout(location = 0) out vec4 out_color;
#endif

// What the program knows of the point that it colours.
struct Point {
    vec3 position;         // relative to the eye
    vec3 world;
    vec3 normal;           // of the mesh, toward the eye
    vec4 tangent;
    vec4 color;
    vec2 uv, uv2;
    vec3 object_position;
    vec3 object_normal;
    vec4 custom;
    float distance;        // metres from the eye
};
Point at;
float least_seen = 0.0;    // of the sky: among blades the picture that tells is too coarse, and would leave black dots
bool covers = false;       // set where the alpha of something cut out is the share of the pixel that it covers

// What it answers.
struct Surface {
    vec3 albedo;
    float alpha;
    vec3 normal;
    float roughness, metallic, specular;
    float occlusion;
    vec3 emission;
    vec3 through;          // of light from behind, what comes through; only with the mode passes_light
};
void surface(inout Surface it);

// From a normal map whose green points up in the picture. Cards may keep no blue of it: it follows from the others.
vec3 bumped(vec3 texel, float strength) {
    vec3 n = vec3(texel.rg * 2.0 - 1.0, 0.0);
    n.z = sqrt(max(1.0 - dot(n.xy, n.xy), 0.0));
    n.xy *= strength;
    vec3 t = at.tangent.xyz, b = cross(at.normal, t) * at.tangent.w;
    return normalize(t * n.x + b * n.y + at.normal * max(n.z, 0.05));
}
float channel(vec4 texel, float which) {  // 0 to 3, and 4 for grey
    int c = int(which + 0.5);
    return c == 0 ? texel.r : c == 1 ? texel.g : c == 2 ? texel.b : c == 3 ? texel.a : dot(texel.rgb, vec3(1.0 / 3.0));
}

// The same pattern for all: what fades out beside what fades in leaves no hole.
void dissolve(float fade) {
    float threshold = fract(52.9829189 * fract(dot(floor(gl_FragCoord.xy), vec2(0.06711056, 0.00583715))));
    if (fade >= 0.0 ? threshold >= fade : threshold < 1.0 + fade) discard;
}
