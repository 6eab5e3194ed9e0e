// The animals of the small island, with a pen more of each kind. After four seconds somebody shoots beside them, and after
// six the bear falls. EYE, AT and WEATHER as for worlds.
#include "game/wildlife/wildlife.h"

#include "game/battle_royale/ball.h"
#include "game/battle_royale/br_mode.h"
#include "game/bots/bot.h"
#include "game/player/player.h"
#include "game/shared/events.h"
#include "game/shared/match_options.h"
#include "game/shared/mode.h"
#include "game/weapons/weapon.h"
#include "game/wildlife/bear.h"
#include "game/worldkit/scene/built_map.h"
#include "tools/gallery/gallery.h"
#include "tools/worlds/played/small_island_map.h"

using namespace gallery;
using namespace game;

namespace {

// Scene node and mode in one, which makes itself current on entering. The builder lives here
// because `map.b` points to it for as long as the scene is shown.
struct Farm : Placed, Mode {
    SmallIslandMap map;
    MapBuilder b{20261019};
    SmallIsland island;
    void enter() override { make_current(); }
};

}  // namespace

GALLERY("wildlife", "Cows, pigs and hens in their pens, a bear that hunts, a football") {
    Farm& match = root.add<Farm>();
    BuiltMap built(match, match.b);
    built.defer_parts = true;
    built.setup_environment();
    match.map.b = &match.b;
    Found& found = match.map.found;
    match.island.build(match.b, found);
    built.flush();
    built.merge_static_at_once();

    // A copy, not a reference: the push_back calls below may move the pens in memory.
    const AnimalPen cows = found.animal_pens.at(0);
    // The further pens and the cat's spot are added before the animals are created from the map.
    found.animal_pens.push_back({.center = cows.center + Vec3(0, 0, 14), .half = {4, 3}, .kind = "porco"});
    found.animal_pens.push_back({.center = cows.center + Vec3(9, 0, 14), .half = {3, 3}, .kind = "galinha"});
    match.b.cat_spots.push_back(cows.center + Vec3(1, match.map.terrain_height(cows.center), 10.5f));
    Wildlife::create(match, match.map);
    Wildlife::add_critters(match, match.map);
    const float floor = match.map.terrain_height(cows.center);
    auto ball = make<Ball>();
    // `at` throws if the island was built without a ball, and likewise for the pens above and the
    // lair below.
    ball->set_position(found.balls.at(0));
    match.add(std::move(ball));
    // The place is captured by value, as the shot falls long after this function has returned.
    after(match, 4, [eye = cows.center + Vec3(-10, 0, 18)] { Events::current().noise({eye}); });

    const Vec3 lair = found.bear_lairs.at(0);
    Bear& bear = Bear::spawn(match, lair);
    // The blow takes the bear's full health. It is captured by reference, so the bear has to be in
    // the scene until then.
    after(match, 6, [&bear] { bear.take_damage(Bear::MAX_HEALTH, bear.lair, nullptr, {}); });
    auto prey = make<Bot>();
    prey->set_position(lair + Vec3(9, 2, 0));
    // The scene takes the bot over, and `combatants` gets a reference to the same one.
    match.combatants.emplace_back(&match.add(std::move(prey)));
    match.freeze_bots = true;
    look_round(root, built, cows.center + Vec3(-9, floor + 1.7f, 13), cows.center + Vec3(2, floor + 0.6f, 3));
}

namespace {

// Puts the player before the lair as soon as the match runs, and keeps the view on the bear. The trigger is the player's:
// a script's "do fire 1".
class Hunt : public Placed {
public:
    // Does nothing until the match runs and a bear exists, since the local fighter and the first
    // bear are used without a further check.
    void frame(float) override {
        if (Mode::current().state != Mode::State::PLAYING || Bear::all().empty()) return;
        auto& me = dynamic_cast<Player&>(*Fighter::local());
        const Bear& bear = *Bear::all()[0];
        // Once only: about 35 m from the lair, at the height of the terrain there and not of the
        // lair, so that the player does not start within a slope.
        if (!std::exchange(there_, true)) {
            const Vec3 place = bear.lair + Vec3(34, 0, 8);
            me.respawn_at({place.x, GameMap::current().terrain_height(place) + 0.1f, place.z});
            me.weapon->give_weapon("m4a1");
            me.armor = 150;
        }
        if (!bear.alive || !me.alive) return;
        // Turns by the difference from the present yaw and pitch, so the view lands on the bear
        // each frame instead of adding up. A target 35 m away and 1 m lower gives a pitch of about
        // -0.03. With either of them dead this is not reached.
        const Vec3 way = *bear.get_aim_point() - *me.get_head_point();
        me.turn(angle_difference(me.rotation().y, yaw_forward(way)),
                std::atan2(way.y, glm::length(flat(way))) - me.aim_pitch);
    }

private:
    bool there_ = false;
};

}  // namespace

GALLERY("bear_hunt", "A match, in which one stands before the lair with a rifle: do fire 1") {
    MatchOptions::current().bot_count = 5;
    root.add<BRMode>();
    root.add<Hunt>();
}
