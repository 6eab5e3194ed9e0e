#pragma once
// A soldier's own arms, as the player sees them: shoulders at a point, each hand where its frame is, fingers bent
// round what they hold. An arm without a hand frame is not shown.
//
//     HandFrame hand{.right = true, .frame = &palm, .curl = FingerBend::all({-72, -78, -45})};
//     Placed* arms = FPArms::build(gun, "skins/swat", {&hand, 1}, shoulders);   // null: no arms
#include <array>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/anim/anim.h"

namespace game {
using namespace engine;

// Degrees; negative ones close the hand.
struct FingerBend {
    std::array<Vec3, 4> f{};  // index to little finger: the three joints, about the hand frame's x
    Vec4 spread{0};           // of each finger, about z
    Vec4 t{0};                // the thumb: about y, then its joints about x
    static FingerBend all(Vec3 joints) {
        return {{joints, joints, joints, joints}, Vec4(0), {0, 0, 0.35f * joints.y, 0.35f * joints.z}};
    }
};

struct HandFrame {
    bool right = true;
    // Its origin is the middle of the palm, its y points along the fingers, its z out of the back of the
    // hand. So x runs from the index to the little finger on the right hand, and the other way on the left.
    Ref<Placed> frame;
    FingerBend curl;
};

class FPArms : public Modifier {  // "MaosBracos", below the skeleton
public:
    static constexpr std::string_view DIR = "assets/custom/bracos/";
    static constexpr float REACH = 0.54f;  // [m] shoulder to wrist
    static constexpr float HAND = 0.088f;  // [m] wrist to the first knuckle of the middle finger
    static constexpr Color NO_TEAM{1.0f, 0.55f, 0.15f};

    static std::string path_for(std::string_view skin);  // "" when there are no such arms for this soldier
    // The root of the arms, below `parent`. `shoulders` is the point midway between both, in the parent's
    // space.
    static Placed* build(Placed& parent, std::string_view skin, std::span<const HandFrame> hands,
                         Vec3 shoulders, float yaw = 0, Color tint = NO_TEAM, std::string_view outfit = {});

    // For arms that `build` has made: moves their root within its parent. Shoulders that are too far from what the
    // hands hold come along.
    static void place(Placed& arms, const Transform& at);

    // The tip of the index finger, as the frame of that hand sees it: gloves differ.
    static Vec3 index_tip(const Placed& arms, bool right);

    void modify(Skeleton& skeleton, float dt) override;

private:
    struct Hand {
        int fore_arm, hand;
        Ref<Placed> frame;
        Mat3 turn;  // from the frame to the bone, with the hand's scale
        std::array<std::array<int, 3>, 4> fingers;
        std::array<int, 3> thumb;
        Vec3 shoulder;       // in the root's space
        Ref<Placed> target;  // of the wrist
        FingerBend curl;
        bool right;
        Vec3 index_tip;
    };
    struct Build;
    void come_along(Placed& root) const;
    std::vector<Hand> hands_;
    std::vector<int> hidden_;  // upper arms
};

}  // namespace game
