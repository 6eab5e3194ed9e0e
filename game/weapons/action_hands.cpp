#include "game/weapons/action_hands.h"

#include <algorithm>

#include "engine/input/input.h"
#include "game/weapons/arms.h"
#include "game/weapons/viewmodel_materials.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

constexpr float MANTLE_HAND_X = 0.2f;
constexpr Vec3 FALL_R{0.29f, -0.17f, -0.33f}, CHUTE_R{0.2f, 0, -0.36f};

struct SwimKey {  // of the right hand
    float time;
    Vec3 at;
    float roll;
};
constexpr SwimKey SWIM_KEYS[] = {{0, {0.08f, -0.1f, -0.3f}, 0},
                                 {0.35f, {0.06f, -0.06f, -0.62f}, 0},
                                 {0.7f, {0.36f, -0.08f, -0.46f}, 0.9f},
                                 {1, {0.08f, -0.1f, -0.3f}, 0}};

constexpr int kSides[] = {1, -1};  // right, left
Vec3 mirrored(Vec3 v, int side) { return {v.x * float(side), v.y, v.z}; }

}  // namespace

void ActionHands::Set::drop() {
    if (root) root->set_visible(false), root->free();
    *this = {};
}

ActionHands::Set ActionHands::make_set(Placed& parent, Vec3 right) const {
    Set set{&parent.add<Placed>()};
    set.right = &set.root->add<Placed>(), set.left = &set.root->add<Placed>();
    set.right->set_position(right), set.left->set_position(mirrored(right, -1));
    return set;
}

void ActionHands::update(float dt) {
    _update_sky_hands(dt);
    _update_heal_hands(dt);
    _update_mantle_hands();
    _update_swim_hands(dt);
}

bool ActionHands::busy() const {
    const WeaponHolder& holder = weapon_.player;
    const Fighter& f = holder.fighter();
    return holder.is_healing() || f.swimming || !holder.action_anim.empty() || f.state == MoveState::MANTLING;
}

// --- over a ledge ------------------------------------------------------------------------------------------

void ActionHands::_build_mantle_hands() {
    mantle_ = make_set(weapon_, {0.24f, -0.3f, -0.42f});
    std::vector<HandPose> poses;
    for (int side : kSides) {
        const Vec3 y = normalise(Vec3(-0.18f * float(side), -0.25f, -0.95f));
        poses.push_back({mantle_.hand(side), side > 0, normalise(glm::cross(y, kUp)), y, {-28, -40, -30}});
    }
    if (Arms::_pose_arms(weapon_, *mantle_.root, poses)) return;
    for (const HandPose& pose : poses) Arms::plain_arm(weapon_, pose, {0.18f, -0.25f, 0.25f});
}

void ActionHands::_update_mantle_hands() {
    const WeaponHolder& holder = weapon_.player;
    const bool shown = holder.fighter().state == MoveState::MANTLING && !weapon_.puppet;
    if (shown && !mantle_.root) _build_mantle_hands();
    mantle_.show(shown);
    if (!shown) return;
    const float grab = smoothstep(0, 0.1f, holder.mantle_t), gone = smoothstep(0.8f, 1, holder.mantle_t);
    const Mat3 body = orthonormalised(holder.fighter().world().basis);
    const Transform to_view = weapon_.camera.world().inverse();
    for (int side : kSides) {
        const Vec3 ledge = holder.mantle_ledge + body * Vec3(MANTLE_HAND_X * float(side), 0.03f, 0.03f);
        const Vec3 hold = glm::clamp(to_view(ledge), Vec3(-0.3f, -0.235f, -0.56f), Vec3(0.3f, 0.12f, -0.32f));
        const Vec3 rest = mirrored({0.24f, -0.52f, -0.3f}, side);
        mantle_.hand(side)->set_position(lerp(lerp(rest, hold, grab), rest, gone));
    }
}

// --- in the sky --------------------------------------------------------------------------------------------

void ActionHands::_build_sky_hands(std::string_view mode) {
    sky_.drop();
    const bool chute = mode == "chute";
    sky_ = make_set(held_, chute ? CHUTE_R : FALL_R);
    std::vector<HandPose> poses;
    for (int side : kSides) {
        const float s = float(side);
        if (chute) {
            poses.push_back({sky_.hand(side),
                             side > 0,
                             {0, -s, 0},
                             {-0.25f * s, 0, -1},
                             {-82, -88, -52},
                             {0.035f * s, 0.02f, 0.012f}});
        } else {
            const Vec3 y{-0.45f * s, 0.85f, -0.25f};
            poses.push_back({sky_.hand(side), side > 0, glm::cross(y, Vec3(0, 0, 1)), y, {-6, -8, -5}});
        }
    }
    const bool skinned = Arms::_pose_arms(weapon_, *sky_.root, poses, chute ? 0.12f : 0);
    for (HandPose& pose : poses) {
        if (!skinned) {
            pose.at = Vec3(0);
            Arms::plain_arm(weapon_, pose, chute ? Vec3(0.2f, -0.32f, 0.22f) : Vec3(0.3f, -0.16f, 0.26f));
        }
        if (!chute) continue;
        const int side = pose.right ? 1 : -1;
        const MaterialPtr line = Arms::_poly({0.85f, 0.85f, 0.8f});
        const Vec3 top{0, 0.07f, 0};
        Arms::_seg(*pose.on, {0, 0, 0.02f}, top, 0.012f, Arms::_poly({0.95f, 0.45f, 0.1f}));
        Arms::_seg(*pose.on, top, mirrored({1.5f, 4.5f, -1}, side), 0.0035f, line, 0.0035f);
        Arms::_seg(*pose.on, top, mirrored({0.7f, 2.5f, -0.6f}, side), 0.003f, line, 0.003f);
    }
    ViewmodelMaterials::put_on(*sky_.root);
}

void ActionHands::_update_sky_hands(float dt) {
    const Fighter& f = weapon_.player.fighter();
    const std::string_view mode = !f.alive                            ? ""
                                  : f.sky_state == SkyState::FREEFALL ? "fall"
                                  : f.sky_state == SkyState::CHUTE    ? "chute"
                                                                      : "";
    if (mode != _sky_mode && !mode.empty()) _build_sky_hands(mode);
    _sky_mode = mode;
    sky_.show(!mode.empty());
    if (mode.empty()) return;

    _sky_t += dt;
    const bool steers = !weapon_.puppet && weapon_.player.can_act();
    const float steer =
        steers ? Input::of_current().stick("move_left", "move_right", "move_forward", "move_back").x : 0;
    if (mode == "fall") {
        const Vec3 move =
            Vec3(std::sin(23 * _sky_t), std::sin(31 * _sky_t + 1), 0) * 0.006f + Vec3(0, 0.05f * steer, 0);
        for (int side : kSides) {
            sky_.hand(side)->set_position(mirrored(FALL_R, side) + move * float(side));
            sky_.hand(side)->set_rotation({0, 0, -0.25f * steer});
        }
        return;
    }
    const float sway = 0.012f * std::sin(1.7f * _sky_t);
    for (int side : kSides) {
        const float pull = 0.16f * std::max(steer * float(side), 0.0f);
        const Vec3 to = mirrored(CHUTE_R, side) + Vec3(0, sway * float(side) - pull, 0.3f * pull);
        Placed& hand = *sky_.hand(side);
        hand.set_position(lerp(hand.position(), to, ease(10, dt)));
    }
}

// --- in the water ------------------------------------------------------------------------------------------

void ActionHands::build_swim_hands() {
    swim_ = make_set(weapon_, SWIM_KEYS[0].at);
    std::vector<HandPose> poses;
    for (int side : kSides) {
        const Vec3 y = normalise(Vec3(0.1f * float(side), 0, -1));
        poses.push_back({swim_.hand(side), side > 0, glm::cross(y, kUp), y, {-10, -12, -8}});
    }
    if (Arms::_pose_arms(weapon_, *swim_.root, poses)) return;
    for (const HandPose& pose : poses) Arms::plain_arm(weapon_, pose, {0.12f, -0.07f, 0.3f});
}

void ActionHands::_update_swim_hands(float dt) {
    const Fighter& f = weapon_.player.fighter();
    // The hands are busy with only one thing.
    const bool shown = f.alive && f.swimming && !weapon_.player.is_healing();
    if (shown && !swim_.root) build_swim_hands();
    swim_.show(shown);
    if (!shown) return;
    _swim_t += dt * (0.45f + 0.12f * glm::length(flat(f.velocity)));
    _swim_t -= std::floor(_swim_t);
    const SwimKey* next = std::begin(SWIM_KEYS) + 1;
    while (next->time < _swim_t) ++next;
    const SwimKey& last = next[-1];
    const float k = smoothstep(last.time, next->time, _swim_t);
    const Vec3 at = lerp(last.at, next->at, k);
    const float roll = lerp(last.roll, next->roll, k);
    for (int side : kSides) {
        swim_.hand(side)->set_position(mirrored(at, side));
        swim_.hand(side)->set_rotation({0, 0, -roll * float(side)});
    }
}

}  // namespace game
