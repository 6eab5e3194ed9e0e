// First-person arms. One arm is modelled as a left one with the wrist at the origin (see soldier_hand.h), its
// forearm along -y and the elbow half bent; the other is its mirror image.
#include <algorithm>

#include "engine/base/exact.h"
#include "standin/kit/assets.h"
#include "standin/kit/grain.h"
#include "standin/soldier_cloth.h"
#include "standin/soldier_hand.h"
#include "standin/soldier_rig.h"

namespace standin {
namespace {

constexpr float kForearm = 0.255f, kUpperArm = 0.285f;  // metres; 0.54 in all
constexpr float kBend = 50;                             // degrees, of the elbow at rest

struct Arm {
    Hand hand;
    Vec3 elbow{0, -kForearm, 0};
    Vec3 up_the_arm{static_cast<float>(exact::sin(radians(kBend))),
                    -static_cast<float>(exact::cos(radians(kBend))), 0};
    Vec3 shoulder = elbow + up_the_arm * kUpperArm;

    // Metres up the sleeve from the wrist, and turns round it.
    Vec2 on_sleeve(Vec3 p) const {
        Vec3 q = p - elbow, fold = normalise(up_the_arm - Vec3(0, 1, 0));
        float past = glm::dot(q, fold);
        Vec3 side{-up_the_arm.y, up_the_arm.x, 0};
        float k = smoothstep(-0.05f, 0.05f, past);
        float across = lerp(p.x, glm::dot(q, side), k);
        return {turns(across, p.z), lerp(-p.y, kForearm + glm::dot(q, up_the_arm), k)};
    }
};

enum Look { kGlove, kRubber, kStrap, kSleeve, kCuff, kLooks };

Field half_space(Vec3 at, Vec3 out, const Aabb& box) {  // what lies behind the plane
    Vec3 n = normalise(out);
    return Field([=](Vec3 p) { return glm::dot(p - at, n); }, box);
}

Paint glove_paint(const Hand& hand, const Spot& spot) {
    Hand::Place at = hand.locate(spot.position);
    float leather, along = at.along, round;
    if (at.digit < 0) {
        leather = -0.002f - at.up;
        leather = std::max(
            leather, std::min(at.across - 0.0215f, at.along - 0.028f) * 0.8f);  // over the web of the thumb
        round = at.across;
    } else {
        leather = -0.0022f - at.up;
        leather = std::max(leather, at.along - (at.length - 0.0175f));
        if (at.digit == 4) leather = std::max(leather, std::abs(at.across) - 0.0085f);
        round = at.across;
    }
    Seam seam;
    seam.add(leather, along + round * 0.3f);
    Paint out;
    if (leather > 0) {
        out = leather_paint(spot, tone::brown_leather, 0.8f);
    } else {
        out = cloth_paint(spot, round, along, tone::dark_cloth);
        float v = knit(round, along);
        out.color *= 0.8f + 0.35f * v;
        out.height += v * 0.0002f;
    }
    out.color = lerp(out.color, Vec3(0.09f, 0.085f, 0.075f), seam.thread * 0.7f);
    if (seam.height < -0.0002f) out.color *= 0.6f;
    out.height += seam.height;
    return out;
}

Model make_arms(const std::string& name) {
    Arm arm;
    const Hand& hand = arm.hand;

    // --- glove
    Field glove = hand.whole();
    Aabb around = glove.box().grown(0.02f);
    std::vector<Field> domes, plates;
    for (int i = 0; i < 4; ++i) {
        const Digit& d = hand.digits()[size_t(i)];
        Vec3 way = normalise(d.joint[1] - d.joint[0]);
        Vec3 top = d.joint[0] + Vec3(0, -0.003f, 0.0085f);
        domes.push_back(egg_field(top, {0.0098f, 0.0125f, 0.0065f}));
        Vec3 from = lerp(d.joint[0], d.joint[1], 0.42f), to = lerp(d.joint[0], d.joint[1], 0.80f),
             out{0, 0, d.radius[0]};
        plates.push_back(
            common(hand.digit(i, 0.0022f), capsule_field(from + out, to + out, 0.0062f, 0.0056f), 0.001f));
        (void)way;
    }
    Field guard = common(join(domes, 0.006f), half_space({0, 0, 0.004f}, {0, 0, -1}, around), 0.001f);
    Field strap = common(grown(hand.palm(), 0.0022f),
                         box_field({0, -0.014f, 0}, {0.1f, 0.021f, 0.1f}, 0.001f), 0.0012f);
    Field tab = common(grown(hand.palm(), 0.0042f),
                       box_field({-0.006f, -0.014f, 0.02f}, {0.026f, 0.016f, 0.03f}, 0.003f), 0.0015f);

    // --- sleeve: its cuff is a thick band of its own, the rest a plain body whose folds are mostly drawn
    Vec3 side{-arm.up_the_arm.y, arm.up_the_arm.x, 0};
    auto on = [&](float up, Vec2 radii, Vec3 off = {}) {
        return Ring{arm.elbow + arm.up_the_arm * up + off, radii, 2};
    };
    std::vector<Ring> rings{{{0, -0.036f, 0}, {0.0290f, 0.0345f}, 2.2f},
                            {{0, -0.055f, 0}, {0.0335f, 0.0375f}, 2.1f},
                            {{0, -0.085f, 0}, {0.0390f, 0.0410f}, 2},
                            {{0, -0.135f, 0}, {0.0430f, 0.0440f}, 2},
                            {{0, -0.190f, 0}, {0.0475f, 0.0480f}, 2},
                            {{-0.004f, -0.238f, 0}, {0.0480f, 0.0490f}, 2},
                            on(0.03f, {0.0490f, 0.0500f}, -side * 0.002f),
                            on(0.09f, {0.0520f, 0.0530f}),
                            on(0.17f, {0.0570f, 0.0600f}),
                            on(0.25f, {0.0600f, 0.0640f}),
                            on(0.285f, {0.0560f, 0.0600f})};
    auto fold = [&](std::vector<std::vector<Folds::Fold>> heaps) {
        std::vector<Folds::Fold> list;
        for (auto& heap : heaps) list.insert(list.end(), heap.begin(), heap.end());
        Folds folds(list, 0.28f);
        return [arm, folds](Vec3 p) {
            Vec2 at = arm.on_sleeve(p);
            return folds(at.x, at.y) * smoothstep(0.045f, 0.065f, at.y);
        };
    };
    auto large = fold({Folds::strewn(5, 0.06f, 0.20f, 0.4f, 0.018f, 0.0045f, 12),
                       Folds::strewn(6, 0.20f, 0.31f, 0.1f, 0.017f, 0.0050f, 13),
                       Folds::strewn(4, 0.31f, 0.52f, 0.4f, 0.020f, 0.0045f, 14)});
    auto small = fold({Folds::strewn(5, 0.055f, 0.09f, 0.05f, 0.0075f, 0.0022f, 21),
                       Folds::strewn(9, 0.08f, 0.21f, 0.45f, 0.0090f, 0.0022f, 22),
                       Folds::strewn(12, 0.20f, 0.31f, 0.1f, 0.0085f, 0.0026f, 23),
                       Folds::strewn(9, 0.31f, 0.52f, 0.4f, 0.0110f, 0.0026f, 24)});
    Field sleeve = raised(limb_field(rings, {0, 0, 1}), large, 0.005f);
    Field creased = raised(sleeve, small, 0.003f);
    Field cuff = limb_field({{{0, -0.022f, 0}, {0.0320f, 0.0375f}, 2.2f},
                             {{0, -0.040f, 0}, {0.0335f, 0.0385f}, 2.2f},
                             {{0, -0.058f, 0}, {0.0350f, 0.0392f}, 2.1f}},
                            {0, 0, 1});
    cuff = common(cuff, box_field({0, -0.0405f, 0}, {0.2f, 0.037f, 0.2f}, 0.002f), 0.002f);
    cuff = cut(
        cuff,
        limb_field({{{0, 0.02f, 0}, {0.0265f, 0.0320f}, 2.2f}, {{0, -0.08f, 0}, {0.0290f, 0.0335f}, 2.1f}},
                   {0, 0, 1}),
        0.002f);

    std::vector<Part> parts;
    auto add = [&](const char* node, const Field& field, int look, float cell, size_t triangles,
                   float detail) {
        parts.push_back({node, mesh(finished(field, look), cell, triangles), {}, detail, field});
    };
    add("glove", glove, kGlove, 0.0031f, 6200, 1);
    add("guard", guard, kRubber, 0.0022f, 700, 1);
    add("plates", join(plates), kRubber, 0.0019f, 480, 1);
    add("strap", strap, kStrap, 0.0030f, 360, 1);
    add("strap", tab, kRubber, 0.0024f, 160, 1);
    add("sleeve", cuff, kCuff, 0.0028f, 1100, 0.8f);
    parts.push_back({"sleeve", mesh(finished(sleeve, kSleeve), 0.0105f), {}, 0.62f, creased});

    std::vector<Finish> finishes(kLooks);
    finishes[kGlove] = [&hand](const Spot& spot) { return glove_paint(hand, spot); };
    finishes[kRubber] = [](const Spot& spot) { return rubber_paint(spot, tone::rubber); };
    finishes[kStrap] = [](const Spot& spot) {
        Paint out =
            cloth_paint(spot, spot.position.x + spot.position.z, spot.position.y, tone::dark_cloth * 0.6f, 7);
        Seam edge;
        edge.add(std::abs(spot.position.y + 0.014f) - 0.0082f, spot.position.x + spot.position.z, -0.001f);
        out.height += edge.height;
        out.color = lerp(out.color, Vec3(0.1f), edge.thread * 0.6f);
        return out;
    };
    finishes[kSleeve] = [&arm](const Spot& spot) {
        Vec2 at = arm.on_sleeve(spot.position);
        Paint out = cloth_paint(spot, at.x * 0.28f, at.y, tone::cloth);
        Seam seam;
        float under = (at.x - 0.5f) * 0.28f;  // along the inside of the arm
        seam.add(under, at.y, 0.002f);
        seam.add(under, at.y, 0.0052f, 0.0032f, 0);
        out.height += seam.height;
        out.color = lerp(out.color, out.color * 1.5f, seam.thread * 0.6f);
        if (seam.height < -0.0002f) out.color *= 0.7f;
        return out;
    };
    finishes[kCuff] = [&arm](const Spot& spot) {
        Vec2 at = arm.on_sleeve(spot.position);
        Paint out = cloth_paint(spot, at.x * 0.28f, at.y, tone::cloth * 0.92f);
        Seam seam;
        seam.add(at.y - 0.0275f, at.x * 0.28f, 0, 0.0032f, 0);
        seam.add(at.y - 0.0535f, at.x * 0.28f, 0, 0.0032f, 0);
        out.height += seam.height;
        out.color = lerp(out.color, out.color * 1.5f, seam.thread * 0.6f);
        return out;
    };
    DressSettings set;
    set.image = 1024;
    set.crease = 70;
    set.bevel = 0.0004f;
    set.wear_width = 0.003f;
    set.shade_reach = 0.03f;
    set.drop_hidden = false;
    set.material = "braco";
    Model dressed = dress("arms_" + name, parts, finishes, set);

    // --- bones, in the same space
    std::vector<BoneAt> bones{{"LeftArm", "", arm.shoulder, -arm.up_the_arm, {0, 0, 1}},
                              {"LeftForeArm", "LeftArm", arm.elbow, {0, 1, 0}, {0, 0, 1}},
                              {"LeftHand", "LeftForeArm", {0, 0, 0}, {0, 1, 0}, {1, 0, 0}}};
    for (size_t i = 0; i < kDigits; ++i) {
        const Digit& d = hand.digits()[i];
        for (size_t k = 0; k < 3; ++k) {
            std::string bone = std::string("LeftHand") + kDigitNames[i];
            bones.push_back({bone + std::to_string(k + 1), k == 0 ? "LeftHand" : bone + std::to_string(k),
                             d.joint[k], d.joint[k + 1] - d.joint[k], d.across});
        }
    }
    size_t count = bones.size();

    Surface whole;
    for (const ModelNode& node : dressed.nodes) {
        Surface s = node.mesh->surfaces[0];
        bool stiff = node.name == "guard", sleeve_part = node.name == "sleeve";
        weigh_by(
            s, count,
            [&](Vec3 p, Holds& w) {
                if (stiff) {
                    w[2] = 1;
                } else if (sleeve_part) {
                    float up = smoothstep(-0.05f, 0.05f,
                                          glm::dot(p - arm.elbow, normalise(arm.up_the_arm - Vec3(0, 1, 0))));
                    float down = 0.35f * smoothstep(-0.06f, -0.015f, p.y);
                    w[0] = up, w[1] = (1 - up) * (1 - down), w[2] = (1 - up) * down;
                } else {
                    Hand::Hold hold = hand.hold(p);
                    float back = smoothstep(-0.006f, -0.036f, p.y);
                    w[1] = back;
                    for (size_t i = 0; i < hold.size(); ++i) w[2 + i] = hold[i] * (1 - back);
                }
            },
            stiff ? 0 : 2, sleeve_part ? 0.015f : 0.004f);
        append(whole, s);
    }

    // Into the model: forward along +z, the thumb up, shoulders 0.34 m apart.
    Transform place{Mat3({0, 1, 0}, {0, 0, 1}, {1, 0, 0}), {}};
    place.origin = Vec3(0.17f, 1.45f, 0) - place.basis * arm.shoulder;
    Surface left;
    append(left, whole, place);
    std::vector<BoneAt> all;
    for (BoneAt b : bones) {
        b.at = place(b.at), b.along = place.basis * b.along, b.across = place.basis * b.across;
        all.push_back(b);
    }
    for (BoneAt b : bones) {
        b.at = place(b.at), b.along = place.basis * b.along, b.across = place.basis * b.across;
        for (Vec3* v : {&b.at, &b.along, &b.across}) v->x = -v->x;
        b.across = -b.across;
        b.name.replace(0, 4, "Right");
        if (!b.parent.empty()) b.parent.replace(0, 4, "Right");
        all.push_back(b);
    }
    SkeletonDataPtr skeleton = make_skeleton(all);
    return skinned_model("arms_" + name, with_mirror_image(left, *skeleton), skeleton);
}

const Asset swat("assets/custom/bracos/swat.glb", [] { return write_glb(make_arms("swat")); });

}  // namespace
}  // namespace standin
