#pragma once
// Nobody who plays should search the island for minutes: when he has met nobody for a while, those who are nearest come
// by. They know no more than where he is heard.
#include <optional>
#include <span>

#include "game/battle_royale/storm.h"
#include "game/shared/bot.h"

namespace game {

struct Visit {
    Vec3 place{0};
    bool at_sea = false;    // he swims, and nobody swims after him
    bool in_haste = false;  // before the last circles, where all are near
};
Vec3 near_by(Rng& rng, Vec3 place, double reach);  // [m]
std::optional<Visit> who_is_alone(const BotSoldier& bot, std::span<const Ref<Fighter>> all,
                                  const Storm& storm, Rng& rng);

}  // namespace game
