#pragma once
// Bots open chests and take what makes them better as they pass by. A few are looked at in each step.
#include <vector>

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
    void swap_gun(BotSoldier& bot, WorldItem& thing, LootKeeper& ground);
    size_t slice_ = 0;
    bool swapped_ = false;  // in this step: a gun costs more than all the rest
};

}  // namespace game
