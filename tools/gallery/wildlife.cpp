// The animals of the small island, with a pen more of each kind. After four seconds somebody shoots beside them. EYE, AT and
// WEATHER as for worlds.
#include "game/wildlife/wildlife.h"

#include "game/battle_royale/ball.h"
#include "game/bots/bot.h"
#include "game/shared/events.h"
#include "game/shared/mode.h"
#include "game/wildlife/bear.h"
#include "game/worldkit/scene/built_map.h"
#include "tools/gallery/gallery.h"
#include "tools/worlds/played/small_island_map.h"

using namespace gallery;
using namespace game;

namespace {

struct Match : Placed, Mode {
    SmallIslandMap map;
    MapBuilder b{20261019};
    SmallIsland island;
    void enter() override { make_current(); }
};

}  // namespace

GALLERY("wildlife", "Cows, pigs and hens in their pens, a bear that hunts, a football") {
    Match& match = root.add<Match>();
    BuiltMap built(match, match.b);
    built.defer_parts = true;
    built.setup_environment();
    match.map.b = &match.b;
    Found& found = match.map.found;
    match.island.build(match.b, found);
    built.flush();
    built.merge_static_at_once();

    const AnimalPen cows = found.animal_pens.at(0);
    found.animal_pens.push_back({.center = cows.center + Vec3(0, 0, 14), .half = {4, 3}, .kind = "porco"});
    found.animal_pens.push_back({.center = cows.center + Vec3(9, 0, 14), .half = {3, 3}, .kind = "galinha"});
    Wildlife::create(match, match.map);
    const float floor = match.map.terrain_height(cows.center);
    auto ball = make<Ball>();
    ball->set_position(cows.center + Vec3(3, floor + 0.6f, 10));
    match.add(std::move(ball));
    after(match, 4, [eye = cows.center + Vec3(-10, 0, 18)] { Events::current().noise({eye}); });

    const Vec3 lair = found.bear_lairs.at(0);
    Bear::spawn(match, lair);
    auto prey = make<Bot>();
    prey->set_position(lair + Vec3(9, 2, 0));
    match.combatants.emplace_back(&match.add(std::move(prey)));
    match.freeze_bots = true;
    look_round(root, built, cows.center + Vec3(-9, floor + 1.7f, 13), cows.center + Vec3(2, floor + 0.6f, 3));
}
