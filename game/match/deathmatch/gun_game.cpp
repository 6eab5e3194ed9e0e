#include "game/match/deathmatch/gun_game.h"

#include "game/player/player.h"
#include "game/weapons/weapon.h"

namespace game {

std::string_view GunGame::gg_weapon_name(std::string_view id) {
    const std::string_view grenade = grenade_of(id);
    return grenade.empty() ? WeaponData::get_def(id).name : WeaponData::GRENADES[grenade].name;
}

// Bots throw and stab by a special order; meanwhile they carry a pistol.
std::string_view GunGame::_gg_bot_weapon(int lvl) {
    const std::string_view id = weapon_of({lvl});
    return grenade_of(id).empty() && id != "faca" ? id : "pistola";
}

std::string_view GunGame::_gg_optic(std::string_view id) {
    if (!WeaponData::DEFS.has(id)) return "";
    const std::string_view usual = WeaponData::usual_optic(id);
    return !usual.empty() ? usual : WeaponData::optic_fits(id, "1x") ? "1x" : "";
}

std::string_view GunGame::grenade_of(std::string_view id) {
    return id == "molotov" ? "molotov" : id == "granada" ? "frag" : "";
}

bool GunGame::_gg_kill(Object* killer, const Fighter& victim, std::string_view weapon) {
    auto* who = dynamic_cast<Fighter*>(killer);
    if (!who || who == &victim) return false;
    Rung rung = gg_of(*who);
    // People only climb by the weapon of their present step; a bot's grenade may still burn when the bot is further.
    const auto* bot = dynamic_cast<const BotSoldier*>(who);
    if ((!bot || bot->puppet) && weapon != gg_weapon_name(weapon_of(rung))) return false;
    if (++rung.n >= GG_KILLS) rung = {rung.lvl + 1, 0};
    if (rung.lvl >= STEPS) {
        gg_of(*who) = rung;
        return true;
    }
    ModeEvents::current().gg_level({*who, rung.lvl, rung.n});
    return false;
}

bool GunGame::take(const GunGameLevel& level) {
    Rung& rung = gg_of(level.who);
    const bool other = rung.lvl != level.lvl;
    rung = {level.lvl, level.n};
    return other;
}

void GunGame::_gg_arm_bot(BotSoldier& bot) {
    const std::string_view id = weapon_of(gg_of(bot)), gun = _gg_bot_weapon(gg_of(bot).lvl);
    bot.set_weapon(gun, _gg_optic(gun));
    bot.set_special(gun == id ? "" : id);
    bot.frags = bot.smokes = bot.molotovs = 0;
}

void GunGame::_gg_equip_me(Player& me) {
    Weapon& weapon = *me.weapon;
    const std::string_view id = weapon_of(gg_of(me));
    weapon.reset_loadout();
    weapon.slots = {};
    weapon.inv.clear();
    if (id == "faca") return weapon._equip(Weapon::KNIFE);
    if (const std::string_view kind = grenade_of(id); !kind.empty()) {
        weapon.inv.add(kind, 1);
        weapon.grenade_kind = kind;
        return weapon._equip(Weapon::NADES);
    }
    weapon.give_weapon(id);
    const WeaponDef& def = WeaponData::get_def(id);
    if (const std::string_view optic = _gg_optic(id); !optic.empty() && def.fixed_optic.empty())
        weapon.attach_optic(optic, def.slot);
    _gg_refill_ammo(me);
}

void GunGame::_gg_refill_ammo(Player& me) {
    Weapon& weapon = *me.weapon;
    if (!weapon.is_gun() || !weapon.slots[size_t(weapon.current)]) return;
    const WeaponDef& def = WeaponData::get_def(weapon.slots[size_t(weapon.current)]->id);
    const std::string rounds = Inventory::ammo_id(def.id);
    if (weapon.inv.count(rounds) < def.mag) weapon.inv.set_count(rounds, 3 * def.mag);
}

void GunGame::_gg_tick(Player& me, float dt) {
    if (!me.alive) return;
    _gg_refill_ammo(me);
    const std::string_view id = weapon_of(gg_of(me)), kind = grenade_of(id);
    Weapon& weapon = *me.weapon;
    if (kind.empty()) {  // a player who dropped the gun out of the backpack gets it back: there is no other
        if (id != "faca" && !weapon.has_weapon(id)) _gg_equip_me(me);
        return;
    }
    if (weapon.inv.count(kind) > 0) {
        _gg_refill = GG_NADE_REFILL;
    } else if (countdown(_gg_refill, dt)) {
        weapon.inv.add(kind, 1);
        weapon.grenade_kind = kind;
        weapon._equip(Weapon::NADES);
    }
}

}  // namespace game
