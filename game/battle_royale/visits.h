#pragma once
// No player should search the island for minutes: when a player has met nobody for a while, the nearest bots come
// by. They know no more than where the player is heard.
#include <optional>
#include <span>

#include "game/battle_royale/storm.h"
#include "game/shared/bot.h"

namespace game {

bool is_at_sea(const Fighter& who);  // swims, or rides there: bots come to the shore instead

struct Visit {
    Vec3 place{0};
    bool at_sea = false;
    bool in_haste = false;  // before the last circles, where everybody is near
};
Vec3 near_by(Rng& rng, Vec3 place, double reach);  // a random place at most `reach` metres away
std::optional<Visit> who_is_alone(const BotSoldier& bot, std::span<const Ref<Fighter>> all,
                                  const Storm& storm, Rng& rng);

}  // namespace game
