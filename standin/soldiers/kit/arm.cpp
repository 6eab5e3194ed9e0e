/*
 * Collects the parts of one left arm and turns them into a skinned pair. finish() and add() only
 * store paints and meshes; build() dresses them, weighs each node by a rule chosen from its name,
 * joins them, moves the result into the model and mirrors it. A watch is kept in a list of its own
 * and joined after the mirroring, so that it appears on one wrist only. The weighing rules use
 * bone indices directly and so depend on the order in left_bones().
 */
#include "standin/soldiers/kit/arm.h"

#include "engine/base/exact.h"
#include "standin/soldiers/kit/cloth.h"
#include "standin/soldiers/kit/rig.h"

namespace standin {
namespace {

constexpr float kBend = 50;                                       // degrees, of the elbow at rest
constexpr float kShoulderHeight = 1.45f, kHalfShoulders = 0.17f;  // metres, in the model

// Indexed by the value of Follow, so the order must match the enum. build() compares these names
// to choose the weights.
const char* const kFollowNames[] = {"hand", "back_of_hand", "sleeve", "forearm", "watch"};

std::vector<BoneAt> left_bones(const ArmBuilder& arm) {
    // The order is part of the contract: 0 is the upper arm, 1 the forearm, 2 the hand, then three
    // bones for each digit. Bone k of digit i is therefore 3 + 3 * i + k.
    std::vector<BoneAt> bones{{"LeftArm", "", arm.shoulder(), -arm.up_the_arm(), {0, 0, 1}},
                              {"LeftForeArm", "LeftArm", arm.elbow(), {0, 1, 0}, {0, 0, 1}},
                              {"LeftHand", "LeftForeArm", {0, 0, 0}, {0, 1, 0}, {1, 0, 0}}};
    for (size_t i = 0; i < kDigits; ++i) {
        const Digit& d = arm.hand().digits()[i];
        for (size_t k = 0; k < 3; ++k) {
            std::string bone = std::string("LeftHand") + kDigitNames[i];
            // Each bone points to the next joint, so a digit needs four joints, the last being its
            // tip.
            bones.push_back({bone + std::to_string(k + 1), k == 0 ? "LeftHand" : bone + std::to_string(k),
                             d.joint[k], d.joint[k + 1] - d.joint[k], d.across});
        }
    }
    return bones;
}

}  // namespace

ArmBuilder::ArmBuilder(const HandStyle& hand) : hand_(hand) {
    double bend = radians(kBend);
    // The forearm runs along -y, so a bend of 0 would give (0, -1, 0), a straight arm. At 50
    // degrees it is about (0.766, -0.643, 0).
    up_ = {static_cast<float>(exact::sin(bend)), -static_cast<float>(exact::cos(bend)), 0};
}

Vec2 ArmBuilder::on_sleeve(Vec3 p) const {
    Vec3 q = p - elbow();
    // Blends from forearm to upper arm across the plane that halves the elbow, over 0.05 to either
    // side, so that patterns don't break at the bend.
    float above = smoothstep(-0.05f, 0.05f, glm::dot(q, normalise(up_ - Vec3(0, 1, 0))));
    float across = lerp(p.x, glm::dot(q, Vec3(-up_.y, up_.x, 0)), above);
    // The height is 0 at the wrist, 0.255 at the elbow and 0.54 at the shoulder.
    return {turns(across, p.z), lerp(-p.y, kForearm + glm::dot(q, up_), above)};
}

int ArmBuilder::finish(Finish finish) {
    // Finishes are only ever appended, so a number once returned stays valid.
    finishes_.push_back(std::move(finish));
    return static_cast<int>(finishes_.size()) - 1;
}

// The shape is meshed at once. Without a relief of its own, the shape itself is used for that
// purpose.
void ArmBuilder::add(Follow follow, const Field& shape, int finish, float cell, size_t triangles,
                     float detail, const Field& relief) {
    (follow == Follow::watch ? worn_left_ : parts_)
        .push_back({kFollowNames[int(follow)],
                    mesh(finished(shape, finish), cell, triangles),
                    {},
                    detail,
                    relief ? relief : shape});
}

void ArmBuilder::add(Follow follow, const Solid& solid, int finish, float detail) {
    (follow == Follow::watch ? worn_left_ : parts_)
        .push_back({kFollowNames[int(follow)], solid.finished(finish), {}, detail, {}});
}

Model ArmBuilder::build(const std::string& name) {
    DressSettings set;
    set.image = 2048;
    set.crease = 70;
    set.bevel = 0.0004f;
    set.wear_width = 0.003f;
    set.shade_reach = 0.03f;
    set.drop_hidden = false;
    set.material = "braco";
    Model dressed = dress("arms_" + name, parts_, finishes_, set);

    std::vector<BoneAt> bones = left_bones(*this);
    // The same plane as in on_sleeve(), so the sleeve bends where its pattern does.
    Vec3 across_elbow = normalise(up_ - Vec3(0, 1, 0));
    auto on_sleeve_of = [&](Vec3 p, Holds& w) {
        float up = smoothstep(-0.05f, 0.05f, glm::dot(p - elbow(), across_elbow));
        // At most 0.3 of the weight goes to the hand. At y = -0.06 it is half of that, so forearm
        // and hand get 0.85 and 0.15.
        float down = 0.3f * smoothstep(-0.085f, -0.035f, p.y);  // the cuff gives way to the hand
        w[0] = up, w[1] = (1 - up) * (1 - down), w[2] = (1 - up) * down;
    };
    auto on_hand = [&](Vec3 p, Holds& w) {
        Hand::Hold hold = hand_.hold(p);
        // The edges are given in falling order, so the forearm's share grows down the wrist: 0 at
        // 0.002, one half at -0.023, 1 from -0.048 on.
        float back = smoothstep(0.002f, -0.048f, p.y);
        w[1] = back;
        // hold lists the hand first and then the digit bones, in the order of left_bones() from
        // index 2.
        for (size_t i = 0; i < hold.size(); ++i) w[2 + i] = hold[i] * (1 - back);
    };
    auto plain = [&](const Surface& from) {  // the game shades arms evenly: they need no roughness
        auto skin = std::make_shared<Material>();
        skin->name = set.material;
        skin->set("albedo_color", Color{});
        skin->set("albedo_tex", from.material->texture("albedo_tex"));
        skin->set("normal_tex", from.material->texture("normal_tex"));
        skin->set("roughness", 0.85f);
        return skin;
    };
    Surface whole;
    for (const ModelNode& node : dressed.nodes) {
        Surface s = node.mesh->surfaces[0];
        if (node.name == "hand")
            weigh_by(s, bones.size(), on_hand, 2, 0.004f);
        else if (node.name == "sleeve")
            weigh_by(s, bones.size(), on_sleeve_of, 2, 0.015f);
        else
            weigh_by(
                s, bones.size(), [&](Vec3, Holds& w) { w[node.name == "back_of_hand" ? 2 : 1] = 1; }, 0);
        append(whole, s);
    }
    whole.material = plain(whole);

    // Into the model: forward along +z, the thumb up.
    Transform place{Mat3({0, 1, 0}, {0, 0, 1}, {1, 0, 0}), {}};
    // Chosen so that the shoulder lands exactly at (0.17, 1.45, 0), whatever the bend.
    place.origin = Vec3(kHalfShoulders, kShoulderHeight, 0) - place.basis * shoulder();
    Surface left;
    append(left, whole, place);
    // Positions take the whole transform, directions only its rotation.
    for (BoneAt& b : bones)
        b.at = place(b.at), b.along = place.basis * b.along, b.across = place.basis * b.across;
    // Counts the left bones alone. That is enough for the watch, because with_right_side() appends
    // the right ones and leaves the left indices as they are.
    size_t all_bones = bones.size();
    SkeletonDataPtr skeleton = make_skeleton(with_right_side(bones));
    Model model = skinned_model("arms_" + name, with_mirror_image(left, *skeleton), skeleton);
    if (!worn_left_.empty()) {
        set.image = 256;
        Model one = dress("arms_" + name + "_left", worn_left_, finishes_, set);
        Surface s = one.nodes[0].mesh->surfaces[0], at_wrist;
        weigh_by(
            s, all_bones, [](Vec3, Holds& w) { w[1] = 1; }, 0);
        append(at_wrist, s, place);
        at_wrist.material = plain(s);
        model.nodes.back().mesh->surfaces.push_back(std::move(at_wrist));
        // The bounds were worked out before the watch was added.
        model.nodes.back().mesh->update_bounds();
    }
    return model;
}

}  // namespace standin
