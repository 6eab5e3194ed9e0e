/*
 * Builds paths below assets/sounds from weapon, surface or material names and loads them through
 * stream(). A weapon can borrow another's recordings by way of sounds_like.
 */
#include "game/core/sound/sfx.h"

#include <fmt/format.h>

#include "engine/scene/resources.h"
#include "game/core/tables/weapon_data.h"

namespace game {
namespace {

std::string_view recorded_as(std::string_view weapon) {
    const WeaponDef* def = WeaponData::DEFS.find(weapon);
    // A weapon that is not in the table, or names no other, keeps its own name.
    return def && !def->sounds_like.empty() ? def->sounds_like : weapon;
}

}  // namespace

SoundPtr Sfx::stream(std::string_view id) { return load_sound(fmt::format("assets/sounds/{}", id)); }

SoundPtr Sfx::pick(std::string_view prefix, int count) {
    int variant = Game::current().fx_rng.whole(0, count - 1);
    SoundPtr sound = stream(fmt::format("{}_{}", prefix, variant));
    // A missing variant falls back to number 0, so one recording is enough for a whole set; if
    // that is missing too, the result is whatever stream() gives for it.
    return sound ? sound : stream(fmt::format("{}_0", prefix));
}

std::string_view Sfx::heard_as(std::string_view weapon, bool silenced) {
    // All silenced weapons share one name.
    return silenced ? "awm_ouro" : weapon;
}
SoundPtr Sfx::gun(std::string_view weapon) { return stream(fmt::format("armas/{}", recorded_as(weapon))); }
SoundPtr Sfx::gun_far(std::string_view weapon) {
    return stream(fmt::format("armas/{}_longe", recorded_as(weapon)));
}

float Sfx::gun_db(std::string_view weapon) {
    const WeaponDef* def = WeaponData::DEFS.find(weapon);
    // An unknown weapon gets 0 dB, which leaves the level as it is.
    return def ? def->sound.louder : 0;
}

SoundPtr Sfx::step(std::string_view surface, bool running) {
    return pick(fmt::format("passos/{}{}", surface, running ? "_corre" : ""), 8);
}
SoundPtr Sfx::impact(std::string_view material) { return pick(fmt::format("impactos/{}", material), 3); }

}  // namespace game
