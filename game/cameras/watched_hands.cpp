#include "game/cameras/watched_hands.h"

#include <fmt/format.h>

#include <algorithm>

#include "game/bots/bot.h"
#include "game/core/settings.h"
#include "game/weapons/viewmodel.h"

namespace game {

float yaw_of(const Placed& who) {
    const Vec3 ahead = who.forward();
    return glm::length(flat(ahead)) < 0.01f ? who.rotation().y : yaw_forward(ahead);
}

float aim_pitch(const Fighter& who) { return std::clamp(who.aim_pitch, -1.5f, 1.5f); }

Doing shown_doing(const Fighter& who) {
    Doing it = who;
    const auto* bot = dynamic_cast<const Bot*>(&who);
    if (bot && !bot->gg_special.empty()) it.weapon_id = bot->gg_special == "faca" ? "faca" : "granada";
    return it;
}

// --- in each frame -----------------------------------------------------------------------------------------

bool WatchedHands::follow(const Fighter& who, const Doing& doing, const Look& look, float dt) {
    if (!proxy_) proxy_ = &parent_.add<SpectatorProxy>();
    proxy_->follow(doing, who.team, look.feet, dt);
    proxy_->vehicle = who.vehicle;
    proxy_->set_yaw(look.yaw);
    proxy_->head().set_pitch(look.pitch);

    take(who, doing);
    gun_->set_visible(true);
    gun_->streak = doing.streak;
    gun_->puppet_ads = look.aims ? 1 : 0;
    const bool fired = doing.last_shot_time > seen_shot_ + 0.001f;
    seen_shot_ = doing.last_shot_time;
    if (fired) gun_->puppet_shot();
    if (doing.reloading != was_reloading_) gun_->puppet_reload(doing.reloading);
    was_reloading_ = doing.reloading;
    return fired;
}

// Builds the gun anew only when the fighter holds another one.
void WatchedHands::take(const Fighter& who, const Doing& doing) {
    const WeaponDef* held = WeaponData::DEFS.find(doing.weapon_id);
    const int hand = !held || held->slot < 2 ? -1 : held->model == "knife" ? Weapon::KNIFE : Weapon::NADES;
    const std::string id(held && hand < 0 ? held->id : "pistola");
    const std::string optic = doing.optic == "?" ? "" : doing.optic;
    const auto* bot = dynamic_cast<const Bot*>(&who);
    const std::string skin = bot ? bot->skin : "", outfit = bot ? bot->outfit : "",
                      whose = fmt::format("{}|{}|{}", who.id(), skin, outfit),
                      key = fmt::format("{}|{}|{}|{}|{}|{}", whose, id, doing.gun_skin, optic, hand,
                                        doing.silenced);
    if (gun_ && key == gun_key_) return;
    const bool draws = gun_ && whose == whose_;  // the same fighter takes another gun
    gun_key_ = key, whose_ = whose;
    if (gun_) gun_->free();

    Weapon& gun = camera_.add<Weapon>(*proxy_, camera_);
    gun_ = &gun;
    gun.arms_skin = skin, gun.arms_outfit = outfit, gun.arms_team = who.team;
    gun.give_weapon(id);
    const int slot = WeaponData::get_def(id).slot;
    GunSlot& record = *gun.slots[size_t(slot)];
    record.skin = doing.gun_skin, record.silencer = doing.silenced;
    if (!optic.empty() && WeaponData::optic_fits(id, optic)) record.optic = optic;
    gun._equip(slot);
    if (hand >= 0) gun._equip(hand);
    if (draws) gun.swap_timer = Weapon::SWAP_TIME;
    if (Graphics::has_display()) gun.add<Viewmodel>(gun);
    seen_shot_ = doing.last_shot_time;
    was_reloading_ = false;
}

void WatchedHands::hide() {
    if (gun_) gun_->set_visible(false);
}

float WatchedHands::fov() const {
    const float wide = GameSettings::cam_fov();
    return gun_ ? lerp(wide, gun_->ads_fov(), gun_->ads) : wide;
}

Vec3 WatchedHands::muzzle() const {
    const std::optional<Vec3> muzzle = gun_ && gun_->model ? gun_->model->muzzle() : std::nullopt;
    return muzzle.value_or(camera_.world_position() - Vec3(0, 0.15f, 0));
}

}  // namespace game
