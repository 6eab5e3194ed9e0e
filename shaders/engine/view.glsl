// What every stage of a view's drawing reads; ViewBlock in engine/render/view_block.h is its twin.
// Places in the shaders are relative to the eye, so that far from the map's middle nothing trembles.
const int kSuns = 4;
const int kCascades = 4;
const int kRooms = 8;

layout(std140) uniform View {
    mat4 to_clip;           // from places relative to the eye
    mat4 from_clip;
    mat4 last_to_clip;      // of the picture before, from places relative to the present eye
    vec4 eye;               // in the world; w: seconds
    vec4 eye_right;         // w: 1 in a shadow map of the sun
    vec4 eye_up;            // w: 1 where rough relief far away makes surfaces rougher
    vec4 eye_forward;       // w: pixels of something a metre high, a metre away
    vec4 picture;           // width, height, 1 / width, 1 / height
    vec4 depth_form;        // from a depth to metres, see eye_depth()
    vec4 depth_range;       // of the world, then of the weapon in hand, which no wall can cut
    vec4 ambient;           // light from everywhere; w: strength of the sky's light
    vec4 sky_form;          // levels of the sky's picture, 1 where there is one, turn of the sky; w: levels by which pictures on surfaces are finer
    vec4 fog;               // w: density
    vec4 fog_form;          // scatter of the sun, share of the sky's colour, 1 in a view without light, number of suns
    vec4 cluster_form;      // columns, rows, slices, first texel of the clusters
    vec4 cluster_depth;     // scale and offset of the slices, of the logarithm of the depth
    vec4 switches;          // occlusion (2: with light from near surfaces), decals, samples a pixel, reflections
    vec4 roofs;             // middle of the fine picture from above, relative to the eye; w: 1 where there is one
    vec4 roofs_wide;        // that of the wide one
    vec4 houses;            // that of what is built alone; w: 1 where there is one
    vec4 haze_form;         // 1 where the air can be seen, metres that its grid reaches, slices of it
    vec4 shadow_form;       // softness, texels across, cascades, texels down
    vec4 sun_toward[kSuns]; // w: opacity of its shadow, 0 without one
    vec4 sun_color[kSuns];  // w: of its highlights
    vec4 sun_reach[kSuns];  // layers, bias, normal bias, unused
    mat4 cascade[kCascades];       // to 0..1 within the tile and in depth
    vec4 cascade_tile[kCascades];  // offset and size in the shadow map
    vec4 cascade_form[kCascades];  // metres a texel, metres of depth, rim that blends into the next, blur
    vec4 rooms;             // how many have a picture, roughest level of the pictures
    // A room: three axes with half its size, middle with metres of its rim, where its picture was taken with its number,
    // tint.
    vec4 room[kRooms * 6];
};

// How far it is day: 0 at night, and wherever no sky lights anything.
float daylight() { return smoothstep(0.2, 0.9, ambient.w); }
// How bright the sky is shown, times its pictures: a clear one as bright as it lights the ground.
float sky_shown() { return mix(1.0, clamp(ambient.w, 0.45, 1.5), smoothstep(0.8, 2.4, sun_color[0].r)); }

// Metres before the eye.
float eye_depth(float depth) {
    bool weapon = depth > depth_range.z && depth < depth_range.w;
    vec2 range = weapon ? depth_range.zw : depth_range.xy;
    depth = (depth - range.x) / (range.y - range.x);
    return (depth_form.x * depth + depth_form.y) / max(depth_form.z * depth + depth_form.w, 1e-7);
}

// Metres that a pixel covers at this distance; a camera without vanishing points sees everything at one size.
float pixel_at(float distance) { return (depth_form.z == 0.0 ? 1.0 : distance) / eye_forward.w; }

const uint kWeaponLayer = 1u << 19;
uint layers_of(float number) { return uint(number + 0.5); }

// The weapon in hand keeps the nearest part of the depth.
vec4 in_depth(vec4 clip, uint layers) {
    vec2 range = (layers & kWeaponLayer) != 0u ? depth_range.zw : depth_range.xy;
#ifdef DEPTH_ZERO_TO_ONE
    clip.z = clip.z * (range.y - range.x) + clip.w * range.x;
#else
    clip.z = clip.z * (range.y - range.x) + clip.w * (range.x + range.y - 1.0);
#endif
#ifdef DEPTH_ZERO_TO_ONE
    const float front = 0.0;
#else
    const float front = -1.0;
#endif
    if (eye_right.w > 0.5) clip.z = max(clip.z, front);  // what stands before the map's box still throws its shadow into it
    return clip;
}
