// The arenas.
#include "game/maps/arena.h"
#include "game/maps/bomb/bomb_arena.h"
#include "game/maps/vale/vale_build.h"
#include "game/worldkit/builder/grass.h"
#include "tools/worlds/world.h"

namespace {
// The steps share one arena and run in the order of the span, with a call of stage after each.
// What a stage tells thus covers all steps so far, and the first that differs names the step to
// look at.
void build(game::MapBuilder& b, const WorldStage& stage, std::span<const game::ArenaStep> steps) {
    game::Arena arena(b);
    for (const game::ArenaStep& step : steps) {
        step.build(arena);
        stage(step.text);
    }
}

// The lambda ignores the name it is asked about, so models turns all of them on or off together.
void build(game::MapBuilder& b, const WorldStage& stage, std::string_view look, bool models) {
    const game::BombLayout layout(look, game::BombLayout::built_in());
    game::BombArena arena(b, layout, [=](std::string_view) { return models; });
    for (const game::BombStep& step : game::BOMB_STEPS) {
        step.build(arena);
        stage(step.text);
    }
}
}  // namespace

WORLD("vila", "The village", 4242) { build(b, stage, game::VILLAGE); }
WORLD("vale", "The valley of zone control", 77) {
    game::Vale vale;
    game::ValeBuild build(b, vale);
    for (const game::ValeStep& step : game::VALE_STEPS) {
        step.build(build);
        stage(step.text);
    }
    game::grow_fields(b);
}
WORLD("galpao", "The warehouse", 4242) { build(b, stage, game::WAREHOUSE); }
WORLD("deserto", "Bomb rounds in an old town", 5151) { build(b, stage, "deserto", false); }
WORLD("colonia", "Bomb rounds between factories", 5151) { build(b, stage, "colonia", false); }
// Seed and layout are those of colonia; only the answer about models differs.
WORLD("colonia_models", "The same with models of buildings", 5151) { build(b, stage, "colonia", true); }
