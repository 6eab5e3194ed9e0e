// Pills, plates and injectors; the charge of the bomb rounds is beside (action_hands_charge). All of it stands under
// one root that rises into view.
#include <algorithm>

#include "game/content/assets.h"
#include "game/weapons/action_hands.h"
#include "game/weapons/arms.h"
#include "game/weapons/viewmodel_materials.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

constexpr Vec3 PILL_BOTTLE{-0.1f, -0.16f, -0.36f}, PILL_R_REST{0.16f, -0.27f, -0.32f};
constexpr Vec3 PILL_R_TAKE{-0.07f, -0.09f, -0.35f}, PILL_MOUTH{0, -0.12f, -0.19f};
constexpr Vec3 SYRINGE_SHOW{0.07f, -0.15f, -0.34f}, CHEST{0.02f, -0.42f, -0.05f};
constexpr Vec3 kForwardZ{0, 0, 1};

Placed& empty(Placed& parent, Vec3 at = Vec3(0)) {
    Placed& it = parent.add<Placed>();
    it.set_position(at);
    return it;
}

}  // namespace

void ActionHands::_update_heal_hands(float) {
    const WeaponHolder& holder = weapon_.player;
    const bool alive = holder.fighter().alive, acts = alive && !holder.action_anim.empty();
    const std::string kind = acts ? holder.action_anim : alive && holder.is_healing() ? holder.heal_kind : "";
    if (kind != _heal_mode && !kind.empty()) _build_heal_hands(kind);
    _heal_mode = kind;
    if (heal_root_) heal_root_->set_visible(!kind.empty());
    if (kind.empty()) return;

    const float p =
        clamp01(acts ? holder.action_p : 1 - holder.heal_timer / std::max(holder.heal_total, 0.01f));
    const float shown =
        acts ? smoothstep(0, 0.1f, p) : smoothstep(0, 0.12f, p) * (1 - smoothstep(0.9f, 1, p));
    heal_root_->set_position({0, -0.25f * (1 - shown), 0});
    if (kind == "armar") return arm_charge(p);
    if (kind == "desarmar") return defuse_charge(p);
    if (kind == "plate") return fit_plate(p);
    if (kind == "bandage") return take_pill(p);
    inject(p);
}

void ActionHands::_build_heal_hands(const std::string& kind) {
    if (heal_root_) heal_root_->set_visible(false), heal_root_->free();
    parts_ = {};
    heal_root_ = &weapon_.add<Placed>();
    if (kind == "armar") {
        build_arming();
    } else if (kind == "desarmar") {
        build_defusing();
    } else if (kind == "plate") {
        build_plate();
    } else if (kind == "bandage") {
        build_pills();
    } else {
        build_injector();
    }
    ViewmodelMaterials::put_on(*heal_root_);  // the hands would cover whatever is not on their layer
}

void ActionHands::heal_arms(std::initializer_list<HandPose> poses) {
    if (Arms::_pose_arms(weapon_, *heal_root_, {poses.begin(), poses.size()})) return;
    for (const HandPose& pose : poses) Arms::plain_arm(weapon_, pose, {0.18f, -0.25f, 0.25f});
}

// --- the plate ---------------------------------------------------------------------------------------------

void ActionHands::build_plate() {
    Placed& plate = empty(*heal_root_);
    const Vec3 board{0.085f, 0.3f, 0.022f};
    Arms::_part(plate, board, Vec3(0), Arms::_poly({0.32f, 0.33f, 0.3f}));
    for (float side : {-1.0f, 1.0f})
        Arms::_part(plate, board, {0.083f * side, 0, 0.012f}, Arms::_cloth({0.2f, 0.22f, 0.2f}, 0.8f),
                    {0, -0.25f * side, 0});
    parts_.plate = &plate;
    auto hand = [&](float s) {
        const Vec3 y = normalise(Vec3(-0.35f * s, 0.6f, -0.7f));
        return HandPose{&empty(plate, {0.15f * s, -0.02f, 0.02f}),
                        s > 0,
                        glm::cross(y, Vec3(s, 0, 0)),
                        y,
                        {-55, -60, -35}};
    };
    heal_arms({hand(1), hand(-1)});
}

void ActionHands::fit_plate(float p) {
    const float rise = smoothstep(0, 0.35f, p), fit = smoothstep(0.35f, 0.8f, p),
                snap = smoothstep(0.8f, 0.95f, p);
    parts_.plate->set_position(
        {0, lerp(-0.42f, -0.2f, rise) - 0.12f * fit - 0.25f * snap, lerp(-0.42f, -0.24f, fit)});
    parts_.plate->set_rotation({lerp(0.25f, -0.9f, fit), 0, lerp(0.15f, 0, rise)});
}

// --- pills -------------------------------------------------------------------------------------------------

void ActionHands::build_pills() {
    Placed& bottle = empty(*heal_root_, PILL_BOTTLE);
    Arms::_cyl_y(bottle, 0.021f, 0.075f, Vec3(0), Arms::_glass({0.95f, 0.5f, 0.1f, 0.8f}, 0.25f));
    Arms::_cyl_y(bottle, 0.016f, 0.06f, {0, -0.004f, 0}, Arms::_poly({0.95f, 0.92f, 0.85f}));
    Arms::_cyl_y(bottle, 0.023f, 0.018f, {0, 0.046f, 0}, Arms::_poly({0.96f, 0.96f, 0.95f}));
    Arms::_cyl_y(bottle, 0.0215f, 0.035f, {0, -0.006f, 0}, Arms::_poly({1, 1, 1}));
    Placed& hand = empty(*heal_root_, PILL_R_REST);
    Placed& pill = empty(hand);
    pill.set_rotation({0, 0, kPi / 2});
    Arms::_cyl_y(pill, 0.005f, 0.009f, {0, 0.0045f, 0}, Arms::_poly({0.95f, 0.95f, 0.95f}));
    Arms::_cyl_y(pill, 0.005f, 0.009f, {0, -0.0045f, 0}, Arms::_poly({0.85f, 0.15f, 0.12f}));
    parts_.bottle = &bottle, parts_.pill_hand = &hand, parts_.pill = &pill;

    const Vec3 left = normalise(Vec3(0.75f, 0.1f, -0.6f)), right = normalise(Vec3(-0.35f, 0.75f, -0.55f));
    heal_arms(
        {{&empty(bottle, {0, -0.005f, 0}),
          false,
          {0, -1, 0},
          left,
          {-78, -82, -48},
          {-0.03f, -0.012f, 0.032f}},
         {&hand, true, -glm::cross(right, kForwardZ), right, {-35, -50, -30}, {0.02f, -0.045f, 0.01f}}});
}

void ActionHands::take_pill(float p) {
    const float shake = 0.012f * std::sin(18 * kPi * p) * (1 - smoothstep(0.25f, 0.32f, p));
    const float tip = smoothstep(0.22f, 0.32f, p) * (1 - smoothstep(0.42f, 0.5f, p));
    parts_.bottle->set_position(PILL_BOTTLE + Vec3(shake, -0.18f * smoothstep(0.55f, 0.8f, p), 0));
    parts_.bottle->set_rotation({0, 0, 0.35f * tip});
    Vec3 hand = lerp(PILL_R_REST, PILL_R_TAKE, smoothstep(0.2f, 0.38f, p));
    hand = lerp(hand, PILL_MOUTH, smoothstep(0.45f, 0.68f, p));
    parts_.pill_hand->set_position(lerp(hand, PILL_R_REST + Vec3(0, -0.05f, 0), smoothstep(0.75f, 0.92f, p)));
    parts_.pill->set_visible(p > 0.38f && p < 0.7f);
}

// --- the injector ------------------------------------------------------------------------------------------

void ActionHands::build_injector() {
    Placed& injector = empty(*heal_root_, SYRINGE_SHOW);
    Arms::_cyl(injector, 0.011f, 0.09f, {0, 0, 0.045f}, Arms::_glass({0.85f, 0.9f, 0.95f, 0.45f}, 0.1f));
    Arms::_cyl(injector, 0.008f, 0.07f, {0, 0, 0.04f}, Arms::_poly({0.95f, 0.25f, 0.2f}));
    Arms::_cyl(injector, 0.0012f, 0.035f, {0, 0, -0.017f}, Arms::_metal({0.75f, 0.75f, 0.78f}));
    Placed& plunger = empty(injector, {0, 0, 0.1f});
    const MaterialPtr pale = Arms::_poly({0.9f, 0.9f, 0.9f});
    Arms::_cyl(plunger, 0.003f, 0.03f, Vec3(0), pale);
    Arms::_part(plunger, {0.026f, 0.026f, 0.004f}, {0, 0, 0.016f}, pale);
    parts_.injector = &injector, parts_.plunger = &plunger;
    heal_arms({{&empty(injector, {0, 0, 0.055f}),
                true,
                {0, 1, 0},
                {-1, 0, -0.15f},
                {-78, -82, -48},
                {0, -0.03f, 0}}});
}

void ActionHands::inject(float p) {
    const float come = smoothstep(0.05f, 0.35f, p);
    const float stab = smoothstep(0.35f, 0.5f, p) * (1 - smoothstep(0.82f, 0.95f, p));
    const Vec3 from = SYRINGE_SHOW + Vec3(0.1f, -0.12f, 0.05f) * (1 - come);
    const Vec3 into = CHEST + normalise(SYRINGE_SHOW - CHEST) * 0.27f, at = lerp(from, into, stab);
    parts_.injector->set_local({looking_along(CHEST - at, kUp), at});
    parts_.plunger->set_position({0, 0, lerp(0.1f, 0.06f, smoothstep(0.5f, 0.8f, p))});
}

}  // namespace game
