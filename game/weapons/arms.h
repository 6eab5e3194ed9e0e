#pragma once
// Hands in first person, for everything that they do: the soldier's own skinned arms where the skin has them, else
// gloves and sleeves made of simple forms.
//
// Hand frames: origin in the middle of the palm, y along the fingers, z out of the back of the hand; x runs
// from the index to the little finger on the right hand and the other way on the left.
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "game/player/body/fp_arms.h"
#include "game/weapons/arms_kit.h"

namespace game {

class Weapon;

struct Grip {  // how a hand holds something: axes and place in the space of the thing
    std::string_view name;
    Vec3 x, y, offset;
    FingerBend curl;
    Vec3 shift{0};         // for skinned hands
    Vec3 pistol_shift{0};  // where the grip sits on a pistol
};

struct HandPose {
    Placed* on;  // the hand follows it
    bool right;
    Vec3 x, y;
    Vec3 curl;  // degrees at the three joints of all fingers
    Vec3 at{0};
    std::optional<FingerBend> fingers = {};  // in place of `curl`, where they bend differently
};

class Arms : public ArmsKit {
public:
    static constexpr Vec3 SHOULDERS{0, -0.34f, 0.06f};  // midway between them, in view
    static const Grip& grip(std::string_view name);     // one of GRIPS

    // The skin of the arms: the weapon's, if it names one, else the local player's.
    static std::string skin_of(const Weapon& weapon);
    static std::string outfit_of(const Weapon& weapon);
    static Color team_color(const Weapon& weapon);
    static Color sleeve_color(const Weapon& weapon);

    static Placed& hand_frame(Placed& on, bool right, Vec3 x, Vec3 y, Vec3 at);
    // Skinned arms for hands that do something other than hold a weapon. False: there are none for this skin.
    static bool _pose_arms(const Weapon& weapon, Placed& parent, std::span<const HandPose> poses,
                           float shoulder_lift = 0);
    // The same in simple forms. `elbow`: from the wrist, for the right hand.
    static void plain_arm(const Weapon& weapon, const HandPose& pose, Vec3 elbow);

    // A glove; returns its wrist in the parent's space.
    static Vec3 _glove_axes(Placed& parent, Vec3 at, Vec3 x, Vec3 y, Vec3 curl, bool mirrored);
    static void _forearm(Placed& parent, Vec3 wrist, Vec3 elbow, Color sleeve);
};

}  // namespace game
