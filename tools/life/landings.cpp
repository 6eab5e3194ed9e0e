/*
 * Drops the player over one goal after another within a single running match, and counts the
 * landings that end elsewhere. The goals are the named places and whatever stands clearly above
 * the terrain on a grid. Before the first jump it also tells which of the larger places hold no
 * gun. Both counts decide the result, so one miss or one place without a gun is enough for 1.
 */
#include "tools/life/landings.h"

#include <fmt/core.h>

#include <algorithm>
#include <set>

#include "engine/physics/physics.h"
#include "game/match/game_mode.h"
#include "game/player/player.h"
#include "game/shared/collision.h"
#include "game/shared/match_options.h"
#include "game/shared/world_items.h"
#include "game/start/start.h"

namespace game {
namespace {

constexpr double kFrame = 1.0 / 30;  // [s]

struct Aim {
    std::string name;
    Vec3 at{0};
    float from = 0;  // [m] over it
};

// Uses only x and z of the point: the ray always runs from 250 m down to -30 m. The hit is empty
// where there is nothing.
Hit below(Vec3 p) {
    constexpr float kHigh = 250;  // [m]
    return PhysicsWorld::of_current().ray({p.x, kHigh, p.z}, {p.x, -30, p.z}, {.mask = collision::world});
}

// All named places from as high as a parachute opens, and whatever else is higher than a soldier.
std::vector<Aim> all_aims(const GameMap& map) {
    constexpr float kOpens = 59, kShort = 12, kApart = 15, kOver = 2.5f;  // [m]
    std::vector<Aim> aims;
    std::set<std::string> named;
    // A name that comes up again is passed over, even if the first place of that name had no
    // ground under it.
    for (const MapPlace& place : map.all_places())
        if (named.insert(place.name).second)
            if (const Hit hit = below(place.pos)) aims.push_back({place.name, hit.point, kOpens});
    // Every 15 m, beginning 15 m within the border: with a half of 100 that is -85 to 95. A normal
    // over 0.8 lets slopes up to about 37 degrees count as something to stand on.
    for (float x = -map.half + kApart; x < map.half; x += kApart)
        for (float z = -map.half + kApart; z < map.half; z += kApart)
            if (const Hit hit = below({x, 0, z}))
                if (hit.normal.y > 0.8f && hit.point.y > map.terrain_height(hit.point) + kOver)
                    aims.push_back({"something high", hit.point, kShort});
    return aims;
}

// What a place offers to somebody who lands there. Returns the number of places without a gun.
int tell_finds(const GameMap& map) {
    constexpr float kNamed = 14, kReach = 25;  // [m]: lone houses and shelters are smaller
    int bare = 0;
    for (const MapPlace& place : map.all_places()) {
        if (place.r < kNamed) continue;
        // Small places are searched in a wider circle than their own: a radius of 16 m becomes 25,
        // while one of 60 stays.
        const std::vector<WorldItem*> things =
            WorldItems::current().near(place.pos, std::max(place.r, kReach));
        const auto guns =
            std::ranges::count_if(things, [](const WorldItem* it) { return it->item.type == "weapon"; });
        fmt::print("{}{}: {} things, {} guns\n", guns ? "" : "!! ", place.name, things.size(), guns);
        bare += guns == 0;
    }
    return bare;
}

}  // namespace

int land_everywhere() {
    constexpr int kFighters = 12, kLongest = 1200;  // turns
    constexpr float kBeside = 4;                    // [m] down a roof, or off a tree
    Game game;
    Game::Use use(game);
    register_scenes(game);
    start_services(game);
    MatchOptions::current().bot_count = kFighters - 1;
    game.change_scene("br");
    // Asked anew each turn, because the scene becomes a match only some time after change_scene.
    auto match = [&] { return dynamic_cast<GameMode*>(game.scene()); };
    while (!match() || match()->state == Mode::State::LOADING) game.finish_jobs(), game.turn(kFrame);
    // Both references hold for all landings, as the scene is not changed again.
    GameMode& it = *match();
    Player& me = *it.player;
    int missed = 0, tried = 0;
    const int bare = tell_finds(*it.map);
    for (const Aim& aim : all_aims(*it.map)) {
        me.respawn_at(aim.at + Vec3(0, aim.from, 0));
        me.drop_from_sky();
        // 1200 turns are 40 s. Whoever is still in the air after that counts as a miss.
        for (int i = 0; i < kLongest && me.is_skydiving() && it.state == Mode::State::PLAYING; ++i) {
            game.finish_jobs(), game.turn(kFrame);
            for (const Ref<Fighter>& one : it.combatants)  // or the match would end
                if (one && one->alive) one->health = one->max_health;
        }
        if (it.state != Mode::State::PLAYING) break;
        if (++tried % 100 == 0) fmt::print("{} landings\n", tried);
        // Measured flat, so somebody who slid off a roof and lies right below its edge still
        // counts as there.
        const bool there = !me.is_skydiving() && flat_distance(me.feet(), aim.at) < kBeside;
        missed += !there;
        // Good landings on unnamed heights stay silent. Named places are printed either way, and
        // misses are marked.
        if (there && aim.name == "something high") continue;
        fmt::print("{}{} at {:.0f}, {:.1f}, {:.0f}: comes down at {:.0f}, {:.1f}, {:.0f}\n",
                   there ? "" : "!! ", aim.name, aim.at.x, aim.at.y, aim.at.z, me.feet().x, me.feet().y,
                   me.feet().z);
    }
    fmt::print("{} landings, {} of them beside the goal\n", tried, missed);
    return missed + bare > 0;
}

}  // namespace game
