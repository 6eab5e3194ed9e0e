// Hens, a white one and a brown one. Each leg is a node of its own, which hangs at the hip.
#include "standin/animals/kit/beast.h"

namespace standin {
namespace {

Field feathers() {
    const Field trunk = limb_field({{{0, 0.330f, -0.205f}, {0.030f, 0.040f}},
                                    {{0, 0.290f, -0.130f}, {0.075f, 0.075f}},
                                    {{0, 0.262f, -0.040f}, {0.105f, 0.100f}},
                                    {{0, 0.268f, 0.060f}, {0.092f, 0.092f}},
                                    {{0, 0.320f, 0.115f}, {0.055f, 0.060f}},
                                    {{0, 0.400f, 0.130f}, {0.034f, 0.036f}},
                                    {{0, 0.455f, 0.138f}, {0.031f, 0.032f}},
                                    {{0, 0.480f, 0.140f}, {0.018f, 0.020f}}});
    const Field tail = join({limb_field({{{0, 0.32f, -0.15f}, {0.035f, 0.055f}},
                                         {{0, 0.41f, -0.235f}, {0.022f, 0.060f}},
                                         {{0, 0.47f, -0.270f}, {0.008f, 0.030f}}})});
    const Field wings = mirrored(egg_field({0.092f, 0.285f, -0.045f}, {0.026f, 0.062f, 0.120f}));
    // The tail flows into the trunk over a wide blend, while the narrow one for the wings keeps
    // their outline visible on the flanks.
    return join(join(trunk, tail, 0.03f), wings, 0.012f);
}

Field face() {  // comb, wattles, beak
    const Field comb = join({egg_field({0, 0.505f, 0.155f}, {0.006f, 0.026f, 0.016f}),
                             egg_field({0, 0.512f, 0.132f}, {0.006f, 0.028f, 0.016f}),
                             egg_field({0, 0.502f, 0.108f}, {0.006f, 0.024f, 0.016f})},
                            0.004f);
    return join(comb, join(mirrored(egg_field({0.010f, 0.418f, 0.166f}, {0.006f, 0.020f, 0.011f})),
                           capsule_field({0, 0.458f, 0.162f}, {0, 0.450f, 0.200f}, 0.012f, 0.003f)));
}

// Drawn where it stands on the hen, not round its own hip; the hip is given only when the parts
// are put together. From the heel three toes go forward and one back.
Field leg(float side) {
    const Vec3 heel(side, 0.018f, 0.012f);
    Field it = join({capsule_field({side, 0.20f, 0}, {side, 0.13f, -0.008f}, 0.032f, 0.014f),
                     capsule_field({side, 0.13f, -0.008f}, heel, 0.009f, 0.007f),
                     capsule_field(heel, {side, 0.006f, 0.075f}, 0.007f, 0.004f),
                     capsule_field(heel, {side - 0.032f, 0.006f, 0.062f}, 0.007f, 0.004f),
                     capsule_field(heel, {side + 0.032f, 0.006f, 0.062f}, 0.007f, 0.004f),
                     capsule_field(heel, {side, 0.006f, -0.022f}, 0.007f, 0.004f)},
                    0.005f);
    return it;
}

Bytes hen(const std::string& name, Vec3 light, Vec3 dark) {
    const Finish skin = [light, dark](const Spot& s) {
        const Vec3 p = s.position;
        const float rows = layers(p * Vec3(45, 45, 20), 2, 2771), patch = layers(p * 12.0f, 2, 2772);
        // A patch value of 0.25 gives 0.35 of the light colour, 0.5 gives 0.575, and from about
        // 0.97 on it is fully light.
        Vec3 color = lerp(dark, light, clamp01(0.35f + 0.9f * (patch - 0.25f)));
        if (p.y > 0.42f && p.z < -0.2f) color = dark * 0.6f;
        Paint out = hair(s, color, 0.8f);
        out.height = 0.002f * rows;
        // The eye is only painted, so this has to follow hair(), whose colour and roughness it
        // replaces.
        if (near(p, {0.028f, 0.464f, 0.150f}, 0.006f)) out.color = Vec3(0.008f), out.roughness = 0.25f;
        return out;
    };
    const Finish red = [](const Spot& s) {
        Paint out;
        // The height limits are needed as well as z, because the front lobe of the comb also
        // passes z 0.164. The wattles end at y 0.438 and that lobe begins at 0.479, so only the
        // beak lies between.
        const bool beak = s.position.z > 0.164f && s.position.y > 0.438f && s.position.y < 0.475f;
        out.color = beak ? Vec3(0.42f, 0.24f, 0.05f) : Vec3(0.42f, 0.02f, 0.02f);
        out.roughness = 0.55f;
        return out;
    };
    const Finish horn = [light, dark](const Spot& s) {
        Paint out;
        // Above 0.135 the leg is the feathered thigh, which ends at about the joint at y 0.13;
        // below it are the bare shank and toes.
        out.color = s.position.y > 0.135f ? lerp(dark, light, 0.6f) : Vec3(0.45f, 0.27f, 0.06f);
        out.roughness = 0.7f;
        return out;
    };
    DressSettings set;
    set.image = 256, set.crease = 80, set.bevel = 0.001f, set.wear_width = 0.01f, set.shade_reach = 0.08f;
    set.drop_hidden = false;
    set.material = "penas";
    constexpr float kSide = 0.045f;
    // The numbers given to finished() pick from the list of finishes at the end, so the order
    // there matters. Face and legs use a finer cell than the body because the comb is only 12 mm
    // thick and the toes taper to 8 mm. The legs hang at y 0.19, just below their upper end at
    // 0.20, so they turn at the hip.
    return write_glb(dress(name,
                           {{"Corpo", mesh(finished(feathers(), 0), 0.008f, 900)},
                            {"Corpo", mesh(finished(face(), 1), 0.003f, 260)},
                            {"Perna_D", mesh(finished(leg(-kSide), 2), 0.003f, 150), {-kSide, 0.19f, 0}},
                            {"Perna_E", mesh(finished(leg(kSide), 2), 0.003f, 150), {kSide, 0.19f, 0}}},
                           {skin, red, horn}, set));
}

const Asset white_hen("assets/custom/bichos/galinha_a.glb", [] {
    return hen("galinha_a", {0.72f, 0.69f, 0.62f}, {0.55f, 0.50f, 0.42f});
});
const Asset brown_hen("assets/custom/bichos/galinha_b.glb", [] {
    return hen("galinha_b", {0.20f, 0.082f, 0.028f}, {0.085f, 0.03f, 0.012f});
});

}  // namespace
}  // namespace standin
