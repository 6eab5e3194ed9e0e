// What rounds and deeds earn. Each machine pays its own player, and the host the bots.
#include "engine/base/printf_text.h"
#include "game/core/input_setup.h"
#include "game/match/bomb/bomb_mode.h"
#include "game/player/player.h"
#include "game/shared/hud_calls.h"
#include "game/weapons/weapon.h"

namespace game {

// What each team gets. A lost round pays more after others; a won one takes a single step off that.
std::array<int, 2> BombMode::settle_round(int winning, std::string_view reason) {
    const int losing = 1 - winning;
    std::array<int, 2> reward{};
    reward[winning] = reason == "tempo" ? WIN_TIME : reason == "eliminados" ? WIN_ELIM : WIN_BOMB;
    reward[losing] = LOSS_BONUS[std::min(loss_streak[losing], int(std::size(LOSS_BONUS)) - 1)];
    if (losing == attackers() && _planted_this_round) reward[losing] += PLANT_TEAM_BONUS;
    loss_streak[winning] = std::max(loss_streak[winning] - 1, 0);
    loss_streak[losing] = std::min(loss_streak[losing] + 1, 5);
    for (BotSoldier* bot : own_bots()) {
        const bool waited = reason == "tempo" && bot->alive && is_attacker(*bot);
        if (!waited) pay(bot, reward[side(bot->team)]);
    }
    return reward;
}

void BombMode::pay(Object* who, int amount) {
    auto* bot = dynamic_cast<BotSoldier*>(who);
    if (who && who == player)
        _add_money(amount);
    else if (bot && !bot->puppet)
        purse(*bot).money = std::min(purse(*bot).money + amount, MAX_MONEY);
}

int BombMode::kill_reward(std::string_view weapon_name) {
    return BombGoods::kill_reward(WeaponData::family_named(weapon_name));
}

// --- the rounds of those whom the player killed ------------------------------------------------------------

void BombMode::_note_kill_ammo(const Fighter& victim) {
    const WeaponDef* gun = WeaponData::DEFS.find(victim.weapon_id);
    if (gun && gun->mag > 0)
        _kill_ammo.push_back({victim.world_position(), Inventory::ammo_id(gun->id), gun->mag});
}

void BombMode::_kill_ammo_tick() {
    constexpr float kKillAmmoDist = 1.7f;  // [m]
    Weapon& weapon = *player->weapon;
    if (_kill_ammo.empty() || !player->alive || !weapon.is_gun() || !weapon.slots[size_t(weapon.current)])
        return;
    const std::string rounds = Inventory::ammo_id(weapon.def.id);
    int added = 0;
    std::erase_if(_kill_ammo, [&](const KillAmmo& it) {
        if (it.ammo != rounds || glm::distance(it.pos, player->feet()) > kKillAmmoDist) return false;
        added += weapon.inv.add(it.ammo, it.n);
        return true;
    });
    if (added == 0) return;
    HudCalls::current().pickup_flash(printf_text("%d balas", added), {1, 0.85f, 0.4f});
    GameInputSounds::click();
}

}  // namespace game
