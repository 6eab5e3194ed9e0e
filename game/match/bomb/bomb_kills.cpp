// Deaths, and the guns that they leave on the ground.
#include "engine/base/printf_text.h"
#include "game/core/sound/sfx.h"
#include "game/loot/kit.h"
#include "game/loot/reach.h"
#include "game/match/bomb/bomb_mode.h"
#include "game/player/player.h"
#include "game/shared/cameras.h"
#include "game/shared/hud_calls.h"
#include "game/shared/luck.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

constexpr float kReach = 2.3f, kBotReach = 1.8f;  // [m]

bool is_own(const Fighter& who) {
    const auto* bot = dynamic_cast<const BotSoldier*>(&who);
    return !bot || !bot->puppet;
}

}  // namespace

// --- a death -----------------------------------------------------------------------------------------------

void BombMode::_feed_kill(const Kill& kill) {
    ArenaMode::_feed_kill(kill);
    plays_.count(kill);
    auto* killer = dynamic_cast<Fighter*>(kill.killer);
    if (!killer || killer == &kill.victim || is_ally(*killer, kill.victim)) return;
    pay(killer, kill_reward(kill.weapon));
    if (killer == player) _note_kill_ammo(kill.victim);
}

std::vector<LootItem> BombMode::drops_of(Fighter& who) {
    if (&who == player) {
        Weapon& weapon = *player->weapon;
        weapon._store_current();
        for (const auto& gun : weapon.slots)
            if (gun) {
                LootItem item = as_item(*gun);
                item.reserve = weapon.inv.count(Inventory::ammo_id(gun->id));
                return {item};
            }
        return {};
    }
    const WeaponDef* gun = WeaponData::DEFS.find(who.weapon_id);
    if (!gun) return {};
    return {{.type = "weapon",
             .id = who.weapon_id,
             .ammo = gun->mag,
             .reserve = 2 * gun->mag,
             .optic = std::string(WeaponData::usual_optic(gun->id)),
             .skin = who.gun_skin}};
}

void BombMode::judge(const Kill& kill) {
    const Vec3 place = kill.victim.world_position();
    if (is_own(kill.victim))  // of others their machine has told already
        for (const LootItem& item : drops_of(kill.victim)) _drop(item, place + Vec3(0.3f, 0, 0.3f));
    tactics_._team_learns(kill);
    if (carrier() == &kill.victim) _drop_bomb(place);
    _check_elimination();
}

void BombMode::_my_death() {
    ++player_deaths;
    view_.has_kit = false;
    player->move_frozen = false;
    stop_hold();
    ShopScreen::current().close();
    after(*this, LOOKS_ON, [this, death = player_deaths] {
        Cameras::current().after_kill_cam([me = Ref<BombMode>(this), death] {
            if (me && me->player_deaths == death && me->state == Mode::State::PLAYING && !me->player->alive &&
                !Cameras::current().watched())
                Cameras::current().spectate();
        });
    });
}

// --- guns on the ground ------------------------------------------------------------------------------------

static WorldItem* first_gun(Vec3 feet, float reach, bool nearest, auto&& fits) {
    WorldItem* best = nullptr;
    for (WorldItem* it : WorldItems::current().near(feet, reach)) {
        if (it->item.type != "weapon" || !fits(WeaponData::get_def(it->item.id))) continue;
        if (!best || (nearest && glm::distance(it->world_position(), feet) <
                                     glm::distance(best->world_position(), feet)))
            best = it;
    }
    return best;
}

void BombMode::_player_pickup_tick() {
    // At the charge the key belongs to it.
    if (!player->alive || !view_.action_kind.empty() || can_plant(*player) || can_defuse(*player)) return;
    WorldItem* gun = first_gun(player->feet(), kReach, true, [](const WeaponDef&) { return true; });
    if (!gun || !can_touch(*player, *gun)) return;
    const WeaponDef& def = WeaponData::get_def(gun->item.id);
    const auto& old = player->weapon->slots[size_t(def.slot)];
    HudCalls::current().interact_text =
        printf_text("[F] Pegar %s%s", def.name,
                    old ? printf_text(" (larga a %s)", WeaponData::get_def(old->id).name) : "");
    if (player->_just("interact") && player->can_act()) Host::current().want_loot(*player, *gun);
}

void BombMode::want_loot(Fighter& who, WorldItem& it) {
    const float reach = &who == player ? kReach : kReach + AHEAD;
    if (!who.alive || it.freed() || glm::distance(who.world_position(), it.world_position()) > reach) return;
    const LootItem item = it.item;
    if (&who != player) --let_go_[{Ref<Fighter>(&who), item.type}];  // it may be put down again
    remove_loot(it);
    ModeEvents::current().loot_given(who, item);
}

// Only their own machines know what players buy. Allowed are as many guns as a rich player may buy for a team, and
// only those that the shop sells.
bool BombMode::lets_go(Fighter& who, const LootItem& item) {
    constexpr int kGuns = 10, kOthers = 20;
    int most = item.type == "weapon" ? kGuns : kOthers;
    if (const GrenadeKind* grenade = WeaponData::GRENADES.find(item.type)) most = 2 * grenade->max;
    if (item.type == "weapon" && item.id != "pistola" && WeaponData::get_def(item.id).price == 0)
        return false;
    return ++let_go_[{Ref<Fighter>(&who), item.type}] <= most;
}

void BombMode::remove_loot(WorldItem& item) {
    ModeEvents::current().loot_removed(item);
    item.free();
}

LootItem BombMode::net_apply_item(const LootItem& item) {
    if (!player->alive || item.type != "weapon" || !WeaponData::DEFS.has(item.id)) return item;
    const GunSlot gun = as_gun(item);
    const LootItem old = player->weapon->take_into_slot(gun.id, gun.ammo, item.reserve, gun.optic, gun.skin);
    const Vec3 feet = player->feet();
    if (old) Host::current().drop_item(*player, old, feet + 0.6f * player->right() + 0.5f * player->ahead());
    HudCalls::current().pickup_flash(printf_text("Pegou %s", WeaponData::get_def(item.id).name),
                                     {0.9f, 0.9f, 0.85f});
    Sfx::play_at(this, feet + Vec3(0, 1, 0), Sfx::stream(pickup_sound(item)), -3, luck(0.97f, 1.03f), 18);
    return {};
}

void BombMode::_bot_pickups() {
    for (BotSoldier* bot : own_bots()) {
        if (!bot->alive || bot->has_primary()) continue;
        WorldItem* gun = first_gun(bot->world_position(), kBotReach, false,
                                   [](const WeaponDef& def) { return def.slot == 0; });
        if (!gun) continue;
        bot->set_weapon(gun->item.id, gun->item.optic, gun->item.skin);
        remove_loot(*gun);
    }
}

void BombMode::_clear_drops() {
    for (Object* child : std::vector(children()))
        if (dynamic_cast<WorldItem*>(child)) child->free();
}

}  // namespace game
