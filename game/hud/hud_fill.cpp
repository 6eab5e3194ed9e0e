#include <cmath>

#include "game/content/weapon_portrait.h"
#include "game/core/accents.h"
#include "game/core/input_setup.h"
#include "game/core/teams.h"
#include "game/hud/hud.h"
#include "game/player/player.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

std::string key_label(std::string_view hint) {
    for (const KeyHint& it : Accents::HINTS)
        if (it.key == hint) return GameInputSounds::key_of(it.action);
    return GameInputSounds::key_of("");
}

void fill_heal(HealView& it, const Player& me) {
    it.on = me.is_healing();
    it.plate = me.heal_kind == "plate";
    it.done = 1 - me.heal_timer / std::max(me.heal_total, 0.01f);
    it.points = int(it.plate ? Player::PLATE_ARMOR : Player::BANDAGE_HEAL);
}

void fill_gadgets(std::vector<GadgetView>& all, const Player& me, const Weapon& weapon) {
    all.clear();
    auto add = [&all](std::string_view item, std::string_view key, int count, bool active) {
        all.push_back({item, key_label(key), count, active});
    };
    if (!weapon.infinite_grenades)
        for (std::string_view kind : WeaponData::GRENADE_ORDER) {
            int count = weapon.inv.count(kind);
            bool always = kind == "frag" || kind == "smoke";
            if (count > 0 || always)
                add(kind, "4", count, weapon.is_holding_grenade() && weapon.grenade_kind == kind);
        }
    add("faca", "3", 1, weapon.is_melee());
    if (Match::mode().mode_id() != "br") return;
    add("bandage", "5", me.bandages(), me.is_healing());
    add("plate", "X", me.plates(), false);
    struct Extra {
        std::string_view item, key;
        bool active;
    };
    for (const Extra& it : {Extra{"medkit", "6", false},
                            {"vant", "7", false},
                            {"lanterna", "L", me.flashlight_on},
                            {"visao_noturna", "V", me.night_vision_on},
                            {"seringa", "", false}})
        if (int count = weapon.inv.count(it.item)) add(it.item, it.key, count, it.active);
}

void fill_weapon(WeaponView& it, const Player& me, const Weapon& weapon) {
    using Hand = WeaponView::Hand;
    it.hand = weapon.is_gun() ? Hand::gun : weapon.is_melee() ? Hand::knife : Hand::grenade;
    it.name = weapon.def.name;
    it.ammo = weapon.ammo;
    it.magazine = weapon.mag_size();
    it.reserve = weapon.reserve();
    it.automatic = weapon.is_auto();
    it.can_be_automatic = weapon.def.automatic;
    it.endless_grenades = weapon.infinite_grenades;
    if (it.hand == Hand::grenade) {
        it.name = WeaponData::GRENADES[weapon.grenade_kind].name;
        it.grenades = weapon.inv.count(weapon.grenade_kind);
    }
    int other = weapon.current == 0 ? 1 : 0;
    it.other = {other + 1, {}, 0, 0};
    if (const auto& slot = weapon.slots[size_t(other)]) {
        const WeaponDef& def = WeaponData::get_def(slot->id);
        it.other = {other + 1, def.name, slot->ammo, def.mag};
    }
    const auto* in_hand = weapon.is_gun() && weapon.slots[size_t(weapon.current)]
                              ? &*weapon.slots[size_t(weapon.current)]
                              : nullptr;
    it.portrait = in_hand ? WeaponPortrait::get_tex(in_hand->id, in_hand->optic, in_hand->skin) : nullptr;
    fill_gadgets(it.gadgets, me, weapon);
    it.reloading = weapon.reloading;
    it.reload_done = weapon.reload_progress();
    it.cook_left = weapon.cook_left();

    it.ads = weapon.ads;
    it.spread = weapon.is_gun() ? weapon.current_spread() : 0;
    it.sprinting = me.is_sprinting;
    it.scoped = weapon.is_scoped();
    it.optic_zoom = weapon.is_gun() ? WeaponData::optic_zoom(weapon.optic) : 0;
    it.adjustable = weapon.optic == "8x";
    it.scope_zoom = weapon.scope_zoom;
    it.kick = me.recoil_offset;
    it.uses_breath = weapon.uses_breath();
    it.holding_breath = weapon.holding_breath;
    it.breath_tired = weapon.breath_tired;
    it.breath = weapon.breath / Weapon::BREATH_HOLD;
}

void fill_objective(ObjectiveView& it, const Player& me) {
    Vec3 zone = Match::mode().zone_pos();
    it.shown = somewhere(zone);
    if (!it.shown) return;
    it.bearing = degrees(compass(zone - me.world_position()));
    int owner = Match::mode().zone_owner();
    it.color = owner >= 0 ? Teams::color(owner) : ObjectiveView{}.color;
}

}  // namespace

void fill_vitals(VitalsView& it, const Player& me) {
    it.alive = me.alive;
    it.health = me.health;
    it.max_health = me.max_health;
    it.armor = me.armor;
    it.armor_bars = Match::mode().mode_id() == "bomba" ? 2 : 3;
    it.tac_sprinting = me.is_tac_sprinting;
    it.tac_sprint = me.tac_sprint_timer / Player::TAC_SPRINT_TIME;
    it.tac_cooldown = me.tac_sprint_cooldown / Player::TAC_SPRINT_COOLDOWN;
    it.speed = glm::length(flat(me.velocity));
    it.state_name = me.get_state_name();
    it.heading = degrees(compass(me.forward()));
    it.clock = me.time;
    it.since_hit = me.time - me.last_hit_time;
    Vec3 attacker = me.world().inverse()(me.last_hit_from);
    it.hit_bearing = yaw_front({attacker.x, 0, -attacker.z});
    it.underwater = me.underwater;
    it.swimming = me.swimming;
    it.has_revida = me.has_revida;
    it.downed = me.downed;
    it.syringe_on = me.syringe_on;
    it.downed_left = me.downed_left;
    it.downed_wait = me.downed_wait;
    it.syringe_time = Player::SYRINGE_TIME;
    it.downed_time = Player::DOWNED_WAIT;
}

void fill_view(HudView& view, const Player& player) {
    fill_vitals(view.vitals, player);
    fill_heal(view.heal, player);
    fill_weapon(view.weapon, player, *player.weapon);
    fill_objective(view.objective, player);
    view.vehicle.driving = bool(player.vehicle);
    view.net.online = Match::net().is_online();
}

}  // namespace game
