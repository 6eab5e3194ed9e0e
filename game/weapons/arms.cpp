#include "game/weapons/arms.h"

#include <algorithm>

#include "game/core/teams.h"
#include "game/player/body/skins.h"
#include "game/weapons/viewmodel_materials.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

constexpr Vec3 kGripX{0, -0.94f, 0.34f}, kGripY{0, -0.34f, -0.94f};
constexpr Vec3 kGripAt{0.026f, 0, 0.004f}, kGripShift{0, 0.045f, 0.022f};
constexpr Vec3 kGuardX{0, 0, -1}, kGuardY{1, 0, 0}, kGuardAt{0.028f, -0.008f, 0}, kGuardShift{0, 0.072f, 0};

FingerBend on_trigger(FingerBend hand) {
    hand.f[0] = {-28, -40, -22};
    return hand;
}

const Grip kGrips[] = {
    {"grip",
     kGripX,
     kGripY,
     kGripAt,
     on_trigger(FingerBend::all({-72, -78, -45})),
     kGripShift,
     {0, 0.046f, 0.005f}},
    {"guard", kGuardX, kGuardY, kGuardAt, FingerBend::all({-62, -70, -40}), kGuardShift, kGuardShift},
    {"support",
     {0, 0.94f, -0.34f},
     {0, -0.34f, -0.94f},
     {-0.03f, -0.004f, 0.004f},
     FingerBend::all({-75, -70, -40}),
     {0, 0.04f, 0},
     {0, 0.046f, 0}},
    {"knife",
     {0, -0.8f, 0.6f},
     {0, -0.6f, -0.8f},
     {0.024f, -0.012f, 0.02f},
     FingerBend::all({-80, -85, -50})},
    {"nade", {-1, 0, 0}, {0, 0, -1}, {0, -0.01f, 0}, FingerBend::all({-38, -50, -30})},
    {"grip_m4",  // the index finger lies along the trigger
     kGripX,
     kGripY,
     kGripAt,
     {{Vec3(-28, -40, -22), Vec3(-76, -82, -48), Vec3(-80, -84, -50), Vec3(-84, -86, -52)},
      {-4, 0, 3, 7},
      {0, 0, -30, -25}},
     kGripShift,
     kGripShift},
    {"guard_m4",
     kGuardX,
     kGuardY,
     kGuardAt,
     {{Vec3(-48, -62, -38), Vec3(-62, -74, -46), Vec3(-68, -78, -48), Vec3(-74, -80, -50)},
      {-5, -1, 2, 6},
      {-25, -12, -10, -8}},
     kGuardShift,
     kGuardShift},
};

struct Finger {  // of the right hand, m
    float x;
    Vec3 segments;
    float radius;
};
constexpr Finger FINGERS[] = {{-0.026f, {0.03f, 0.021f, 0.018f}, 0.0098f},
                              {-0.009f, {0.033f, 0.023f, 0.019f}, 0.0102f},
                              {0.009f, {0.031f, 0.021f, 0.018f}, 0.0098f},
                              {0.025f, {0.024f, 0.017f, 0.015f}, 0.0088f}};
constexpr Color kGlove{0.13f, 0.13f, 0.12f}, kPad{0.07f, 0.07f, 0.07f}, kOlive{0.32f, 0.35f, 0.28f};

Mat3 axes(Vec3 x, Vec3 y) {
    y = normalise(y);
    x = normalise(x - y * glm::dot(x, y));
    return {x, y, glm::cross(x, y)};
}

int team_of(const Weapon& weapon) {
    return weapon.arms_team >= 0 ? weapon.arms_team : weapon.player.fighter().team;
}

// Joint by joint; returns the last joint's object.
Placed& bent(Placed& parent, Vec3 at, Vec3 degrees) {
    Placed& joint = parent.add<Placed>();
    joint.set_local({from_euler(Vec3(radians(degrees.x), radians(degrees.y), radians(degrees.z))), at});
    return joint;
}

}  // namespace

const Grip& Arms::grip(std::string_view name) {
    const Grip* it = std::ranges::find(kGrips, name, &Grip::name);
    assert(it != std::end(kGrips));
    return *it;
}

// --- whose -------------------------------------------------------------------------------------------------

std::string Arms::skin_of(const Weapon& weapon) {
    return Skins::has(weapon.arms_skin) ? weapon.arms_skin : Skins::player_skin();
}

std::string Arms::outfit_of(const Weapon& weapon) {
    return weapon.arms_outfit != "?" ? weapon.arms_outfit : Skins::player_outfit();
}

Color Arms::team_color(const Weapon& weapon) {
    const int team = team_of(weapon);
    return team >= 0 ? Teams::color(team) : FPArms::NO_TEAM;
}

Color Arms::sleeve_color(const Weapon& weapon) {
    const int team = weapon.player.fighter().team;
    return team >= 0 ? lerp(Teams::color(team).darkened(0.55f), kOlive, 0.6f) : kOlive;
}

// --- skinned -----------------------------------------------------------------------------------------------

Placed& Arms::hand_frame(Placed& on, bool right, Vec3 x, Vec3 y, Vec3 at) {
    Placed& frame = on.add<Placed>();
    frame.name = right ? "MaoRight" : "MaoLeft";
    frame.set_local({axes(x, y), at});
    return frame;
}

bool Arms::_pose_arms(const Weapon& weapon, Placed& parent, std::span<const HandPose> poses,
                      float shoulder_lift) {
    const std::string skin = skin_of(weapon);
    if (!parent.inside() || FPArms::path_for(skin).empty()) return false;
    std::vector<HandFrame> hands;
    for (const HandPose& pose : poses)
        hands.push_back({pose.right, &hand_frame(*pose.on, pose.right, pose.x, pose.y, pose.at),
                         pose.fingers.value_or(FingerBend::all(pose.curl))});
    const Vec3 shoulders = weapon.camera.world()(SHOULDERS + Vec3(0, shoulder_lift, 0));
    Placed* arms = FPArms::build(parent, skin, hands, parent.world().inverse()(shoulders), 0,
                                 team_color(weapon), outfit_of(weapon));
    if (arms) ViewmodelMaterials::put_on(*arms);
    return arms;
}

// --- made of simple forms ----------------------------------------------------------------------------------

void Arms::plain_arm(const Weapon& weapon, const HandPose& pose, Vec3 elbow) {
    const Vec3 curl = pose.fingers ? pose.fingers->f[1] : pose.curl;
    const Vec3 wrist = _glove_axes(*pose.on, pose.at, pose.x, pose.y, curl, !pose.right);
    _forearm(*pose.on, wrist, wrist + Vec3(pose.right ? elbow.x : -elbow.x, elbow.y, elbow.z),
             sleeve_color(weapon));
}

Vec3 Arms::_glove_axes(Placed& parent, Vec3 at, Vec3 x, Vec3 y, Vec3 curl, bool mirrored) {
    const MaterialPtr glove = _cloth(kGlove, 0.85f), pad = _poly(kPad);
    const float s = mirrored ? -1.0f : 1.0f;
    Placed& hand = parent.add<Placed>();
    hand.set_local({axes(x, y), at});
    ball(hand, {0.084f, 0.092f, 0.03f}, Vec3(0), glove);
    _part(hand, {0.068f, 0.02f, 0.01f}, {0, 0.032f, 0.014f}, pad);

    for (const Finger& finger : FINGERS) {
        Placed* joint = &bent(hand, {finger.x * s, 0.04f, -0.002f}, {curl.x, 0, 0});
        for (int k = 0; k < 3; ++k) {
            const Vec3 end(0, finger.segments[k], 0);
            _seg(*joint, Vec3(0), end, finger.radius * (1 - 0.07f * float(k)), glove);
            if (k < 2) joint = &bent(*joint, end, {curl[k + 1], 0, 0});
        }
    }
    Placed& thumb = bent(hand, {-0.034f * s, -0.012f, -0.012f}, {0.45f * curl.x, 0, 38 * s});
    _seg(thumb, Vec3(0), {0, 0.032f, 0}, 0.0115f, glove);
    _seg(bent(thumb, {0, 0.032f, 0}, {0.35f * curl.y, 0, 0}), Vec3(0), {0, 0.026f, 0}, 0.0105f, glove);

    _seg(hand, {0, -0.04f, 0.003f}, {0, -0.075f, 0.004f}, 0.031f, glove, 0.033f);
    _seg(hand, {0, -0.058f, 0.004f}, {0, -0.07f, 0.004f}, 0.034f, pad, 0.034f);
    return hand.local()(Vec3(0, -0.072f, 0.004f));
}

void Arms::_forearm(Placed& parent, Vec3 wrist, Vec3 elbow, Color sleeve) {
    const Vec3 along = normalise(elbow - wrist);
    _seg(parent, wrist + along * 0.004f, elbow, 0.036f, _cloth(sleeve), 0.052f);
    _seg(parent, wrist + along * 0.006f, wrist + along * 0.03f, 0.039f, _cloth(sleeve.darkened(0.18f)),
         0.04f);
}

}  // namespace game
