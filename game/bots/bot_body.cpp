#include "game/bots/bot_body.h"

#include <algorithm>
#include <array>

#include "engine/base/text.h"
#include "engine/scene/graphics.h"
#include "game/content/assets.h"
#include "game/core/tables/weapon_data.h"
#include "game/player/body/pose_modifier.h"
#include "game/player/body/ragdoll.h"
#include "game/player/body/rifle_rig.h"
#include "game/player/body/skin_model.h"
#include "game/weapons/hit_effects.h"

namespace game {
namespace {

constexpr std::string_view DIR8[] = {"F", "FL", "L", "BL", "B", "BR", "R", "FR"};
constexpr std::string_view kCrouched[] = {"F", "L", "L", "B", "B", "B", "R", "R"};
constexpr float kBackward = radians(110);  // from here on a run is played backward

constexpr Vec3 HAND_GUN_ROTATION{-kPi / 2, kPi, 0}, HAND_GUN_OFFSET{0, 0.08f, 0.03f};
constexpr float kGunLength = 1.25f;  // of the nominal one

std::string joined(std::string_view a, std::string_view b) { return std::string(a) + std::string(b); }

std::string right_hand(const Skeleton& skeleton) {
    for (const Bone& bone : skeleton.data().bones) {
        const std::string low = to_lower(bone.name);
        if (low.find("hand") != std::string::npos &&
            (low.ends_with("r") || low.find("right") != std::string::npos))
            return bone.name;
    }
    return {};
}

}  // namespace

float movement_angle(Vec3 velocity) { return glm::length(flat(velocity)) < 0.1f ? 0 : yaw_forward(velocity); }

int direction8(float angle) { return pos_mod(round_i(angle / (kPi / 4)), 8); }

// --- putting it together -----------------------------------------------------------------------------------

void BotBody::dress(std::string_view skin, std::string_view outfit, Color team) {
    set_blended(true);
    soldier = &add(SkinModel::create(skin, team, outfit));
    soldier->set_scale(MODEL_SCALE);
    skeleton_ = soldier->find<Skeleton>();
    if (skeleton_) hips_ = skeleton_->find_bone("Hips");
    _rifle_anims = soldier->has_rifle_anims();
    _play("Idle", 0);
}

void BotBody::hold(const WeaponDef& def, std::string_view optic, std::string_view gun_skin) {
    if (_gun_holder) _gun_holder->free();
    if (_rig) let_go_of_gun();
    _rig = nullptr;
    // Without a display only its muzzle matters, which the plain gun has too; that one is built during the load.
    hang_gun(Graphics::has_display() ? gun_of(def, optic, gun_skin) : gun_of(def, "", ""));
    set_gun_shown(gun_shown_ && !knife_shown_);
}

void BotBody::let_go_of_gun() {
    _rig->let_go();
    _rig->set_frames(false);
}

std::unique_ptr<GunModel> BotBody::gun_of(const WeaponDef& def, std::string_view optic,
                                          std::string_view skin) {
    return Assets::gun(def, def.length * kGunLength, optic, skin);
}

void BotBody::hang_gun(std::unique_ptr<GunModel> made) {
    const Vec3 muzzle = made->info.muzzle;
    GunModel* gun = made.get();
    const std::string hand = skeleton_ ? right_hand(*skeleton_) : "";
    if (!hand.empty() && skeleton_->find_bone("LeftForeArm") >= 0) {
        _rig = &RifleRig::attach(*this, skeleton_, std::move(made));
        _gun_holder = _rig;
        if (!Graphics::has_display()) let_go_of_gun();  // nobody sees where the hands are
    } else if (!hand.empty()) {
        _gun_holder = &skeleton_->add<BoneMount>(hand);
        gun->set_rotation(HAND_GUN_ROTATION);
        gun->set_position(HAND_GUN_OFFSET);
        _gun_holder->add(std::move(made));
    } else {
        gun->set_yaw(-kPi / 2);
        gun->set_position({0.22f, 1.15f, -0.35f});
        _gun_holder = &add(std::move(made));
    }
    _muzzle = &gun->add<Placed>();
    _muzzle->set_position(muzzle);
    _flash = &_muzzle->add<MeshObject>(HitEffects::flash_mesh());
    _flash->change().shadow = Shadow::off;
    _flash->set_scale(1.4f);
    _flash->set_visible(false);
}

void BotBody::set_gun_shown(bool on) {
    gun_shown_ = on;
    const bool shown = on && !knife_shown_;
    if (_rig)
        _rig->set_enabled(shown);
    else if (_gun_holder)
        _gun_holder->set_visible(shown);
}

void BotBody::_show_knife(bool on) {
    knife_shown_ = on;
    set_gun_shown(gun_shown_);
    if (!knife_) {
        if (!on || !skeleton_ || skeleton_->find_bone("RightHand") < 0) return;
        const WeaponDef& def = WeaponData::get_def("faca");
        auto knife = Assets::instance(def.mesh);
        const float height = Assets::bounds(*knife).size().y;
        if (height > 0) knife->set_scale(knife->scale() * (1.2f * def.length / height));
        knife_ = &skeleton_->add<BoneMount>("RightHand");
        knife_->add(std::move(knife));
    }
    knife_->set_visible(on);
}

bool BotBody::can_crouch() const { return soldier && soldier->pose && soldier->pose->has_legs(); }

void BotBody::set_throws_shadow(bool on) {
    if (on == shadow_) return;
    shadow_ = on;
    for (Drawable* part : find_all<Drawable>())
        if (part != _flash) part->change().shadow = on ? Shadow::on : Shadow::off;
}

// --- shots -------------------------------------------------------------------------------------------------

void BotBody::shot(float recoil, std::string_view look, float roll) {
    constexpr float kMostKick = 0.09f;
    if (_rig) _rig->kick = std::min(_rig->kick + 0.03f + 0.6f * recoil, kMostKick);
    if (!_flash) return;
    _flash->change().material = HitEffects::flash_mat(look);
    _flash->set_rotation({0, kPi / 2, roll});
    _flash->set_visible(true);
}

void BotBody::hide_flash() {
    if (_flash && _flash->visible()) _flash->set_visible(false);
}

Vec3 BotBody::muzzle() const {
    constexpr float kInHead = 0.6f;  // [m]
    const Ref<Camera>& camera = Graphics::of_current().camera;
    if (camera && !(camera->sees & draw_layers::not_for_spectators) &&
        glm::distance(camera->world_position(), head().value_or(world_position())) < kInHead)
        // where a gun is seen by whoever looks through the bot's eyes
        return camera->world()({0.03f, -0.06f, -0.9f});
    return _muzzle ? _muzzle->world_position() : world()({0.15f, 1.1f, -0.6f});
}

// --- clips -------------------------------------------------------------------------------------------------

void BotBody::_play(std::string_view clip, float blend, float speed) {
    if (soldier) soldier->play(clip, blend, speed);
}

void BotBody::_animate(const Motion& it, float dt) {
    if (!soldier) return;
    hold_itself(it, dt);
    const Shape shape = shape_of(it.posture);
    crouch_ = toward(crouch_, shape.eyes < shape_of(Posture::stands).eyes && it.alive ? 1 : 0, 5 * dt);
    if (!it.alive) return;
    if (PoseModifier* pose = soldier->pose) {
        pose->fall = toward(pose->fall, it.posture == Posture::falls ? 1 : 0, 3 * dt);
        pose->hang = toward(pose->hang, it.under_chute ? 1 : 0, 3 * dt);
    }
    if (it.posture == Posture::sits) return;
    const bool armed = holds_gun(it.posture) && gun_shown_ && !knife_shown_;
    if (_rig && _rig->visible() != armed) _rig->set_enabled(armed);
    const float speed = glm::length(flat(it.velocity));
    if (!shape.clip.empty())
        own_clip(it, dt);
    else
        _rifle_anims ? rifle_clip(it, speed, dt) : simple_clip(it, speed, dt);
    follow_rig(it, speed);
}

// The clips of a posture run with the way that is covered: hands and feet take hold, the more the faster it goes.
void BotBody::own_clip(const Motion& it, float dt) {
    constexpr float kStill = 0.15f, kAtRest = 0.5f;  // [m/s], [clips a second]
    if (PoseModifier* pose = soldier->pose) {
        pose->crouch = pose->leg_yaw = 0;
        pose->aim_pitch *= 1 - ease(10, dt);
    }
    const float speed = glm::length(it.velocity);
    const bool floats = never_rests(it.posture);
    const bool back = it.velocity.y < -kStill || it.velocity.z > kStill;
    const float pace = speed < kStill ? (floats ? kAtRest : 0.0f) : std::clamp(speed / 1.3f, 0.4f, 1.6f);
    _play(shape_of(it.posture).clip, 0.25f, back && !floats ? -pace : pace);
}

// The head is where the eyes are, whatever the clip does with the body below it.
void BotBody::hold_itself(const Motion& it, float dt) {
    constexpr float kFall = 1.25f, kRoll = 0.14f, kBend = 0.45f;  // [rad]
    knife_t_ = std::max(knife_t_ - dt, 0.0f);
    const float stroke = it.knife ? 0.32f * std::sin(kPi * std::min(knife_t_ / KNIFE_TIME, 1.0f)) : 0;
    tilt_ += ((it.posture == Posture::falls && it.alive ? kFall : 0) - tilt_) * ease(6, dt);
    if (std::abs(tilt_) < 0.002f) tilt_ = 0;
    const Vec3 turned{-tilt_ - stroke, 0, -kRoll * it.lean};
    if (rotation() != turned) set_rotation(turned);
    if (soldier->pose) soldier->pose->lean = kBend * it.lean;

    const Shape shape = shape_of(it.posture);
    eyes_ += (shape.leaning(it.lean) - eyes_) * ease(10, dt);
    Vec3 wanted(0);
    if (it.alive && it.posture != Posture::sits) wanted = soldier->off_eyes(*this, shape.leaning(it.lean));
    if (it.posture != Posture::falls) wanted.y = 0;  // the clips know how high they are
    shift_ += (wanted - shift_) * ease(10, dt);
    if (wanted == Vec3(0) && glm::length(shift_) < 0.002f) shift_ = Vec3(0);
    place();
}

void BotBody::place() {
    const Vec3 at = shift_ + glide_;
    if (position() != at) set_position(at);
}

void BotBody::glide(Vec3 ahead) {
    glide_ = ahead;
    place();
}

void BotBody::stand_up_at_once() {
    set_rotation(Vec3(0));
    knife_t_ = crouch_ = tilt_ = 0;
    shift_ = Vec3(0);
    glide(Vec3(0));
    Ragdoll::stop(skeleton_);
    let_live(true);
    if (PoseModifier* pose = soldier ? soldier->pose : nullptr)
        pose->crouch = pose->leg_yaw = pose->lean = pose->fall = pose->hang = 0;
}

void BotBody::rifle_clip(const Motion& it, float speed, float dt) {
    constexpr float kStill = 0.45f, kMoving = 0.13f;  // [rad]: bent further, the head would leave the eyes
    const bool crouches = it.posture == Posture::crouches;
    if (PoseModifier* pose = soldier->pose) {  // these clips crouch and turn by themselves
        pose->crouch = pose->leg_yaw = 0;
        const float most = speed < 0.5f ? kStill : kMoving;
        pose->aim_pitch += (std::clamp(it.aim_pitch, -most, most) - pose->aim_pitch) * ease(10, dt);
    }
    // At the border between two clips the one that plays goes on, or the legs would flutter.
    const float angle = movement_angle(it.velocity);
    if (std::abs(angle_difference(float(way_) * kPi / 4, angle)) > radians(30)) way_ = direction8(angle);
    runs_ = speed > (runs_ ? 2.4f : 2.7f);
    const size_t way = size_t(way_);
    if (it.busy) return _play("Reload_Crouch", 0.15f);
    if (it.reloading && speed < 1) return _play(crouches ? "Reload_Crouch" : "Reload", 0.15f);
    if (crouches) {
        if (speed < 0.5f) return _play(it.aims || it.firing ? "Crouch_Aim" : "Crouch_Idle", 0.15f);
        return _play(joined("Crouch_", kCrouched[way]), 0.2f, std::clamp(speed / 1.6f, 0.6f, 1.5f));
    }
    if (speed < 0.5f) return _play(it.firing ? "Fire" : it.aims ? "Idle_Aim" : "Idle", 0.15f);
    if (speed > 5.6f && way == 0 && !it.aims)
        return _play("Sprint_F", 0.2f, std::clamp(speed / 6.2f, 0.7f, 1.4f));
    if (runs_) return _play(joined("Run_", DIR8[way]), 0.2f, std::clamp(speed / 3.9f, 0.6f, 1.5f));
    _play(joined("Walk_", DIR8[way]), 0.2f, std::clamp(speed / 1.6f, 0.6f, 1.6f));
}

void BotBody::simple_clip(const Motion& it, float speed, float dt) {
    const bool crouches = it.posture == Posture::crouches;
    const float angle = movement_angle(it.velocity);
    const bool backward = std::abs(angle) > kBackward;
    if (crouches && speed < 0.6f)
        _play(it.firing || it.aims ? "Idle_Shoot" : "Idle", 0.15f);
    else if ((it.firing && speed < 1.2f) || (it.aims && speed < 0.6f))
        _play("Idle_Shoot", 0.12f);
    else if (speed > 0.6f)
        _play("Run_Gun", 0.2f, std::clamp(speed / 5, 0.6f, 1.4f) * (backward ? -0.85f : 1));
    else
        _play("Idle", 0.25f);

    PoseModifier* pose = soldier->pose;
    if (!pose) return;
    pose->crouch = crouch_;
    float legs = speed > 0.6f ? angle : 0;
    if (backward) legs -= std::copysign(kPi, angle);
    legs = std::clamp(legs, -radians(80), radians(80));
    pose->leg_yaw = angle_blend(pose->leg_yaw, legs, ease(10, dt));
}

void BotBody::follow_rig(const Motion& it, float speed) {
    if (!_rig) return;
    _rig->away = eyes_ - shape_of(Posture::stands).leaning(0) - shift_;
    _rig->low = speed > 3.2f && !it.aims && !it.firing ? 1 : 0;
    _rig->raise = it.firing ? 1 : 0;
    _rig->pitch = it.aim_pitch;
}

void BotBody::let_live(bool on) {
    if (soldier && soldier->pose) soldier->pose->active = on;
    if (soldier && soldier->anim) soldier->anim->pause(!on);
    // The dark spot under the feet would stay where the soldier stood while the body falls elsewhere.
    if (Decal* spot = soldier ? soldier->find<Decal>() : nullptr) spot->set_visible(on);
}

bool BotBody::collapse(Vec3 push, std::optional<Vec3> hit, Vec3 speed) {
    if (!Ragdoll::start(skeleton_, push, hit, speed)) return false;
    let_live(false);
    if (_rig) _rig->set_enabled(false);
    hide_flash();
    return true;
}

void BotBody::fall(bool crouching, bool headshot, int any) {
    constexpr std::string_view kFalls[] = {"Death_Front", "Death_Back", "Death_Right"};
    if (_rig) _rig->set_enabled(false);
    hide_flash();
    stand_up_at_once();
    if (!_rifle_anims) return _play("Death", 0.1f);
    _play(crouching ? "Death_Crouch" : headshot ? "Death_Head" : kFalls[any % 3], 0.1f);
}

void BotBody::set_sitting(bool on) {
    set_gun_shown(!on);
    if (soldier && soldier->pose) soldier->pose->sit = on ? 1 : 0;
    if (on) _play("Idle", 0.1f);
}

// --- far away ----------------------------------------------------------------------------------------------

void BotBody::set_thinned(bool on, bool modifiers) {
    thinned_ = on;
    if (soldier && soldier->anim) soldier->anim->manual = on;
    if (skeleton_) skeleton_->modifiers_on = modifiers;
}

void BotBody::advance(float dt) {
    // The dead are hidden after a moment, and nothing hits them.
    if (visible() && soldier && soldier->anim) soldier->anim->advance(dt);
}

// --- what hits go by ---------------------------------------------------------------------------------------

std::optional<Vec3> BotBody::head() const { return soldier->head(); }

std::optional<float> BotBody::hips() const {
    if (hips_ < 0) return {};
    return skeleton_->world()(skeleton_->in_skeleton(hips_).origin).y - 0.08f;
}

BotBody::Phase BotBody::phase() {
    if (!soldier || !soldier->anim || !soldier->anim->playing()) return {};
    const ClipPlayer& anim = *soldier->anim;
    if (asked_ != anim.current()) asked_ = anim.current(), played_ = anim.find(asked_);
    if (!played_) return {};
    return {played_->short_name(), anim.position() / std::max(played_->length, 0.01f)};
}

}  // namespace game
