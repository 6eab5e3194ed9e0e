/*
 * Puts modelled arms into a first-person view and keeps their hands on given frames. FPArms::build
 * loads the model, measures its rest pose through Build, scales it to a fixed reach and gives the
 * skeleton one two-bone solver for each hand, followed by the FPArms itself. The solvers bring the
 * wrists to their targets; modify then turns the hands and bends the fingers, so it has to run
 * after them. come_along shifts the root when a hand's goal is out of reach.
 */
#include "game/player/body/fp_arms.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/files/file_tree.h"
#include "engine/scene/drawable.h"
#include "engine/scene/resources.h"
#include "game/player/body/arm_cloth.h"
#include "game/player/body/wrist.h"

namespace game {
namespace {

constexpr const char* kFingers[] = {"Index", "Middle", "Ring", "Pinky"};
constexpr float kStretched = 0.96f;  // of the reach: further away, the shoulders come along

// Climbs from the object towards `above`, putting the transform of each Placed on the way in
// front. That of `above` is left out, so the result is in its space.
Transform relative(const Placed& object, const Object& above) {
    Transform at = object.local();
    for (const Object* o = object.parent(); o && o != &above; o = o->parent())
        if (auto* placed = dynamic_cast<const Placed*>(o)) at = placed->local() * at;
    return at;
}

void turn_bone(Skeleton& skeleton, int bone, Vec3 axis, float angle) {  // degrees
    // Bones that the model lacks have a negative index and are passed over.
    if (bone < 0 || std::abs(angle) < 0.01f) return;
    Transform it = skeleton.in_skeleton(bone);
    it.basis = about_axis(axis, radians(angle)) * it.basis;
    skeleton.set_in_skeleton(bone, it);
}

}  // namespace

std::string FPArms::path_for(std::string_view skin) {
    constexpr std::string_view kPrefix = "skins/";
    // Both "skins/swat" and "swat" lead to swat.glb in DIR.
    if (skin.starts_with(kPrefix)) skin.remove_prefix(kPrefix.size());
    std::string path = fmt::format("{}{}.glb", DIR, skin);
    return Files::exists(path) ? path : std::string();
}

// What is measured on the arms at rest.
struct FPArms::Build {
    Placed& parent;
    Placed& root;
    Skeleton& skeleton;
    std::vector<Transform> rest = skeleton.data().rest_in_skeleton();
    Transform inside = relative(skeleton, root);

    int bone(std::string_view side, std::string_view name) const {
        return skeleton.find_bone(fmt::format("{}{}", side, name));
    }
    bool has(std::string_view side, std::string_view name) const { return bone(side, name) >= 0; }
    Vec3 at(std::string_view side, std::string_view name) const {
        return rest[size_t(bone(side, name))].origin;
    }
    Vec3 in_parent(Vec3 point) const { return root.local()(inside(point)); }

    // Must hold before at() is used, which indexes the rest pose without a check. The right arm
    // and the left upper arm are needed even for a single left hand, because place measures on
    // them.
    bool complete(std::span<const HandFrame> hands) const {
        for (const HandFrame& hand : hands)
            for (const char* name : {"Arm", "ForeArm", "Hand", "HandIndex1", "HandMiddle1", "HandPinky1"})
                if (!has(hand.right ? "Right" : "Left", name)) return false;
        return has("Right", "Arm") && has("Left", "Arm") && has("Right", "ForeArm") && has("Right", "Hand");
    }

    void place(Vec3 shoulders, float yaw) {
        const float arm = glm::distance(at("Right", "Arm"), at("Right", "ForeArm")) +
                          glm::distance(at("Right", "ForeArm"), at("Right", "Hand"));
        // An arm that measures 0.6 m in the file gets 0.54 / 0.6 = 0.9. The lower limit keeps a
        // degenerate model from dividing by zero.
        const float scale = REACH / std::max(arm * glm::length(inside.basis[0]), 0.001f);
        const Mat3 turned = from_yaw(kPi + yaw) * scale;  // the files face the other way
        // The origin is chosen so that the midpoint between the upper arms lands exactly on
        // `shoulders`.
        root.set_local(
            {turned, shoulders - turned * inside((at("Right", "Arm") + at("Left", "Arm")) * 0.5f)});
    }

    Hand hand(const HandFrame& wanted) {
        const std::string_view side = wanted.right ? "Right" : "Left";
        const float unit = glm::length(root.local().basis[0]) * glm::length(inside.basis[0]);
        const Vec3 wrist = at(side, "Hand"), knuckle = at(side, "HandMiddle1");
        const Vec3 y = normalise(knuckle - wrist);
        Vec3 x = at(side, "HandPinky1") - at(side, "HandIndex1");
        // Mirrored for the left hand, so that the cross product below points out of the back of
        // either hand.
        if (!wanted.right) x = -x;
        // Taking away the part along y makes the axes perpendicular; the transposed frame can then
        // serve as its inverse.
        x = normalise(x - y * glm::dot(x, y));
        const Mat3 frame(x, y, glm::cross(x, y));
        // A hand of 0.11 m from wrist to knuckle gets 0.088 / 0.11 = 0.8.
        const float size =
            std::clamp(HAND / std::max(glm::distance(wrist, knuckle) * unit, 0.001f), 0.4f, 1.25f);

        Hand it{};
        it.hand = bone(side, "Hand");
        it.fore_arm = bone(side, "ForeArm");
        it.frame = wanted.frame;
        it.curl = wanted.curl;
        // The bone's rest rotation as seen from the measured hand frame. Multiplied by the wanted
        // frame in modify, it gives the bone's new basis.
        it.turn = glm::transpose(frame) * orthonormalised(rest[size_t(it.hand)].basis) * size;
        for (size_t f = 0; f < 4; ++f)
            for (size_t k = 0; k < 3; ++k)
                it.fingers[f][k] = bone(side, fmt::format("Hand{}{}", kFingers[f], k + 1));
        for (size_t k = 0; k < 3; ++k) it.thumb[k] = bone(side, fmt::format("HandThumb{}", k + 1));

        it.right = wanted.right;
        it.index_tip = index_tip(side, frame, unit * size, wanted.curl);
        it.shoulder = inside(at(side, "Arm"));
        it.target = &wanted.frame->add<Placed>();
        // The frame's origin is the middle of the palm, so the wrist lies half the way from
        // knuckle to wrist behind it.
        it.target->set_position(glm::transpose(frame) * ((wrist - knuckle) * 0.5f) * (unit * size));
        reach(wanted, side, *it.target);
        return it;
    }

    Vec3 index_tip(std::string_view side, const Mat3& frame, float scale, const FingerBend& curl) const {
        const Vec3 palm = (at(side, "Hand") + at(side, "HandMiddle1")) * 0.5f;
        std::array<Vec3, 4> joints;
        for (size_t k = 0; k < 3; ++k) {
            const std::string joint = fmt::format("HandIndex{}", k + 1);
            // Without all three joints, a point one hand length along the fingers has to do.
            if (!has(side, joint)) return Vec3(0, HAND, 0);
            joints[k] = glm::transpose(frame) * (at(side, joint) - palm) * scale;
        }
        // Continues the line from the second joint to the third by the same length again.
        joints[3] = 2.0f * joints[2] - joints[1];  // the last bone has no end of its own
        Vec3 tip = joints[0];
        Mat3 turned = about_axis({0, 0, 1}, radians(curl.spread[0]));
        for (size_t k = 0; k < 3; ++k) {
            // The turns add up, as a bend in one joint carries the rest of the finger along.
            // Spread comes first, in the same order as in modify.
            turned = about_axis({1, 0, 0}, radians(curl.f[0][int(k)])) * turned;
            tip += turned * (joints[k + 1] - joints[k]);
        }
        return tip;
    }

    // The elbows hang from the shoulders, whatever the hands do.
    void reach(const HandFrame& wanted, std::string_view side, Placed& target) {
        const Vec3 shoulder = in_parent(at(side, "Arm")), goal = relative(target, parent).origin;
        Placed& pole = root.add<Placed>();
        // The pole is worked out in the parent's space but hangs below the root, hence the
        // inverse. It lies below the middle of the arm and out to its side.
        pole.set_position(
            root.local().inverse()((shoulder + goal) * 0.5f +
                                   (wanted.right ? Vec3(0.4f, -0.45f, 0.1f) : Vec3(-0.4f, -0.6f, 0.05f))));

        TwoBoneReach& solver = skeleton.add<TwoBoneReach>();
        solver.name = "IKBracos";
        solver.root = bone(side, "Arm"), solver.middle = bone(side, "ForeArm"),
        solver.end = bone(side, "Hand");
        solver.target = &target, solver.pole = &pole;
        // modify turns the hand itself.
        solver.turn_end = false;
    }
};

void FPArms::come_along(Placed& root) const {
    const Placed& parent = *root.nearest_above<Placed>();
    for (const Hand& hand : hands_) {
        if (!hand.target) continue;
        const Vec3 shoulder = root.local()(hand.shoulder), goal = relative(*hand.target, parent).origin;
        // The limit is 0.96 * 0.54 = 0.5184 m. A goal 0.6 m away pulls the root 0.0816 m towards
        // it. The second hand is measured from the root as the first has left it.
        const float over = glm::distance(shoulder, goal) - kStretched * REACH;
        if (over > 0) root.set_position(root.position() + normalise(goal - shoulder) * over);
    }
}

void FPArms::place(Placed& arms, const Transform& at) {
    // Setting the transform afresh drops the shift of the call before, so shifts do not pile up.
    arms.set_local(at);
    if (auto* fingers = arms.find<FPArms>()) fingers->come_along(arms);
}

Vec3 FPArms::index_tip(const Placed& arms, bool right) {
    for (const Hand& hand : arms.find<FPArms>()->hands_)
        if (hand.right == right) return hand.index_tip;
    // That hand was not among the frames given to build.
    return Vec3(0);
}

Placed* FPArms::build(Placed& parent, std::string_view skin, std::span<const HandFrame> hands, Vec3 shoulders,
                      float yaw, Color tint, std::string_view outfit) {
    const std::string path = hands.empty() ? "" : path_for(skin);
    const ModelPtr model = path.empty() ? nullptr : load_model(path);
    if (!model || model->skeletons.empty()) return nullptr;

    auto made = make<Placed>();
    made->name = "BracosFP";
    made->add(build_model(*model));
    Build it{parent, *made, *made->find<Skeleton>()};
    // Nothing hangs below the parent or the frames yet, so giving up here leaves no trace.
    if (!it.complete(hands)) return nullptr;
    it.place(shoulders, yaw);

    auto fingers = make<FPArms>();
    fingers->name = "MaosBracos";
    // Also adds the hand's solver to the skeleton, which is why the FPArms is added after this
    // loop.
    for (const HandFrame& hand : hands) fingers->hands_.push_back(it.hand(hand));
    for (bool right : {true, false})
        if (std::ranges::none_of(hands, [&](const HandFrame& hand) { return hand.right == right; }))
            fingers->hidden_.push_back(it.bone(right ? "Right" : "Left", "Arm"));
    const FPArms& hands_of = it.skeleton.add(std::move(fingers));  // after the solvers

    dress_arms(*made, tint, outfit);
    Placed& arms = parent.add(std::move(made));
    // Needs the arms below their parent, since it looks for the nearest Placed above the root.
    hands_of.come_along(arms);
    return &arms;
}

void FPArms::modify(Skeleton& skeleton, float) {
    for (int arm : hidden_) {
        Transform gone = skeleton.pose(arm);
        // Shrunk to almost nothing rather than to zero, so that the basis can still be inverted.
        gone.basis = orthonormalised(gone.basis) * 0.001f;
        skeleton.set_pose(arm, gone);
    }
    // For a pure rotation the transpose is the inverse; orthonormalising first takes the scale
    // out.
    const Mat3 to_skeleton = glm::transpose(orthonormalised(skeleton.drawn().basis));
    for (const Hand& it : hands_) {
        if (!it.frame) continue;
        const Mat3 f = to_skeleton * orthonormalised(it.frame->drawn().basis);
        // The hand comes before the fingers, which hang from it.
        turn_hand(skeleton, it.fore_arm, it.hand, f * it.turn);
        for (size_t finger = 0; finger < 4; ++finger) {
            turn_bone(skeleton, it.fingers[finger][0], f[2], it.curl.spread[int(finger)]);
            for (size_t k = 0; k < 3; ++k)
                turn_bone(skeleton, it.fingers[finger][k], f[0], it.curl.f[finger][int(k)]);
        }
        // The thumb's first joint turns about y before the bends about x.
        turn_bone(skeleton, it.thumb[0], f[1], it.curl.t[0]);
        for (size_t k = 0; k < 3; ++k) turn_bone(skeleton, it.thumb[k], f[0], it.curl.t[int(k) + 1]);
    }
}

}  // namespace game
