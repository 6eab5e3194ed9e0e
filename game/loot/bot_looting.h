#pragma once
// Bots open chests and take better equipment as they pass by. A few bots are looked at in each step.
#include <vector>

#include "game/core/tables/weapon_data.h"
#include "game/loot/loot_keeper.h"
#include "game/shared/bot.h"

namespace game {

class BotLooting {
public:
    static constexpr size_t LOOT_SLICES = 18;
    void step(const std::vector<Ref<Fighter>>& combatants, LootKeeper& ground);

private:
    void loot(BotSoldier& bot, LootKeeper& ground);
    void take(BotSoldier& bot, WorldItem& thing, LootKeeper& ground);
    static bool take_grenade(BotSoldier& bot, const GrenadeKind& kind);
    void swap_gun(BotSoldier& bot, WorldItem& thing, LootKeeper& ground);
    size_t slice_ = 0;
    // In this step a bot has taken another gun, which costs more time than everything else.
    bool swapped_ = false;
};

}  // namespace game
