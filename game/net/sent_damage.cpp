/*
 * Carries a hit's damage between machines and settles how much of it this one accepts. fields
 * handles the message and refuses negative damage. believed looks the weapon up by name and
 * answers with damage built from the local tables, borrowing a few flags from the sender, or else
 * checks whether the hit came from a car. known_cause holds a told cause of death against the
 * local lists of names.
 */
#include "game/net/sent_damage.h"

#include <algorithm>

#include "game/core/tables/weapon_data.h"
#include "game/shared/causes.h"
#include "game/shared/fighter.h"
#include "game/shared/loot_item.h"
#include "game/shared/mode.h"
#include "game/vehicles/vehicle.h"

namespace game {
namespace {

constexpr float kBlow = 10000;  // of a stroke from behind, or of a car
constexpr float kCrash = 5000;  // of a car against a wall
constexpr float kRounding = 1.01f;

}  // namespace

void SentDamage::fields(Fields& f) {
    constexpr double kMost = 1e5;
    f(name, 60);
    f(force_zone, Zone::pernas);
    bool by_zone = dmg.has_value();
    f(by_zone);
    // On reading, dmg must exist before the loop below takes the addresses of its zones.
    if (f.reading()) dmg = by_zone ? std::optional(ZoneDamage()) : std::nullopt;
    if (dmg)
        for (float* it : {&dmg->cabeca, &dmg->peito, &dmg->bracos, &dmg->pernas}) {
            f(*it, kMost);
            if (*it < 0) f.refuse();  // a hit never heals
        }
    f(model, 24);
    f(head_mult, 100);
    if (head_mult < 0) f.refuse();
    f(head_kill);
    f(ignore_armor);
    f(non_lethal);
    f(storm);
    f(sniper_bomb);
    f(blast);
}

std::optional<Damage> believed(const SentDamage& sent, float amount, int peer) {
    // Put this way round, the test also turns NaN down, since comparing it gives false.
    if (!(amount >= 0)) return {};
    const Mode& mode = Mode::current();
    const auto weapon = std::ranges::find(WeaponData::DEFS, sent.name, &WeaponDef::name);
    if (weapon != WeaponData::DEFS.end() && !weapon->grenade && !weapon->rocket) {
        Damage it = damage_of(*weapon);
        const float most = it.melee ? kBlow : it.dmg ? it.dmg->peito : it.damage;
        // For a base of 30, a mode scale of 1 and a best rarity factor of 1.2, up to 30 * 1.2 *
        // 1.01 = 36.36 passes.
        if (amount > most * mode.damage_scale * std::ranges::max(RARITY_DAMAGE) * kRounding) return {};
        it.force_zone = sent.force_zone;
        it.non_lethal = sent.non_lethal;
        // The sender can drop a head kill but not claim one that the weapon does not have.
        it.head_kill &= sent.head_kill;
        it.sniper_bomb = sent.sniper_bomb && mode.sniper_bomb && it.model == "sniper";
        return it;
    }
    // The driver's machine decides who is run over, and how hard the car hits a wall.
    const bool drives = std::ranges::any_of(VehicleBody::all(), [&](const VehicleBody* car) {
        return car->net_owner == peer && (sent.name == car->display_name() || sent.name == cause::crash);
    });
    if (!drives || amount > (sent.name == cause::crash ? kCrash : kBlow)) return {};
    Damage it;
    it.name = sent.name;
    it.ignore_armor = true;
    it.force_zone = Zone::peito;
    return it;
}

std::string_view known_cause(std::string_view told) {
    const bool known = std::ranges::count(cause::ALL, told) ||
                       std::ranges::count(WeaponData::GRENADES, told, &GrenadeKind::name) ||
                       std::ranges::count(WeaponData::DEFS, told, &WeaponDef::name) ||
                       std::ranges::count(Vehicle::DEFS, told, &VehicleDef::name);
    // The result is a view of the caller's own text, so it lives no longer than that.
    return known ? told : "";
}

}  // namespace game
