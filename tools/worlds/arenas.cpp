// The arenas of deathmatch.
#include "game/maps/arena.h"
#include "tools/worlds/world.h"

namespace {
void build(game::MapBuilder& b, const WorldStage& stage, std::span<const game::ArenaStep> steps) {
    game::Arena arena(b);
    for (const game::ArenaStep& step : steps) {
        step.build(arena);
        stage(step.text);
    }
}
}  // namespace

WORLD("vila", "The village", 4242) { build(b, stage, game::VILLAGE); }
WORLD("galpao", "The warehouse", 4242) { build(b, stage, game::WAREHOUSE); }
