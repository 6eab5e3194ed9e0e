// Pills, plates and medical kits take their time and are spent at its end; the drone works at once.
#include <algorithm>

#include "game/core/sound/sfx.h"
#include "game/player/player.h"
#include "game/shared/mode.h"
#include "game/weapons/weapon.h"

namespace game {

namespace {

struct Remedy {
    std::string_view item, action, sound;
    float seconds, volume_db;
};
constexpr Remedy kRemedies[] = {
    {"bandage", "heal", "curas/pilula", PlayerRules::BANDAGE_TIME, -8},
    {"plate", "plate", "eventos/colete_placa", PlayerRules::PLATE_TIME, -3},
    {"medkit", "medkit", "curas/kit", PlayerRules::MEDKIT_TIME, -8},
};

}  // namespace

int Player::bandages() const { return weapon->inv.count("bandage"); }
int Player::plates() const { return weapon->inv.count("plate"); }
void Player::set_plates(int count) { weapon->inv.set_count("plate", count); }

bool Player::car_still() const { return state == MoveState::VEHICLE && vehicle && vehicle->speed() < 1; }

bool Player::start_heal(std::string_view kind) {
    const Remedy* remedy = std::ranges::find(kRemedies, kind, &Remedy::item);
    if (remedy == std::end(kRemedies) || is_healing() || !alive || downed || is_skydiving()) return false;
    if (weapon->inv.count(kind) == 0 || (state == MoveState::VEHICLE && !car_still())) return false;
    if (kind == "plate" ? armor >= MAX_ARMOR : health >= max_health) return false;
    heal_kind = kind;
    heal_total = heal_timer = remedy->seconds;
    ground_.walks_to_heal = true;
    heal_sound(remedy->sound, remedy->volume_db);
    return true;
}

void Player::heal_sound(std::string_view id, float volume_db) {
    if (!heal_audio_) heal_audio_ = &add<SoundPlayer>();
    heal_audio_->sound = Sfx::stream(id);
    heal_audio_->volume_db = volume_db;
    heal_audio_->play();
}

void Player::cancel_heal() {
    heal_timer = 0;
    if (heal_audio_) heal_audio_->stop();
}

void Player::update_heal(float dt) {
    const Remedy* asked = std::ranges::find_if(kRemedies, [&](const Remedy& r) { return _just(r.action); });
    const bool any = asked != std::end(kRemedies);
    if (is_healing()) {
        if (any || _pressed("fire") || _pressed("ads") || is_sprinting ||
            (state != MoveState::NORMAL && !car_still())) {
            cancel_heal();
            return;
        }
        if (countdown(heal_timer, dt)) finish_heal();
    } else if (any) {
        start_heal(asked->item);
    }
    if (_just("uav")) use_uav();
}

void Player::finish_heal() {
    if (!weapon->inv.remove(heal_kind, 1)) return;  // dropped it meanwhile
    if (heal_kind == "plate")
        armor = std::min(armor + PLATE_ARMOR, MAX_ARMOR);
    else
        health = heal_kind == "medkit" ? max_health : std::min(health + BANDAGE_HEAL, max_health);
}

bool Player::use_uav() {
    return alive && weapon->inv.count("vant") > 0 && Mode::current().start_uav(*this) &&
           weapon->inv.remove("vant", 1);
}

}  // namespace game
