// Battle royale from where one stands, on the small island or with --map ilha on the great one: air raids, crates from
// the air, what events and seasons do. After "until playing" of a script:
//
//     SHOW=raid,supply SEASON=natal EVENT=eclipse WEATHER=noite STAND=30,60 AT=0,5,0 TIME=265 snapshot royale_events out.png
//
// Without STAND he sits in the plane. Things come down at AT.
#include <cstdio>
#include <cstdlib>

#include "game/battle_royale/air_raid.h"
#include "game/battle_royale/br_mode.h"
#include "game/battle_royale/game_events.h"
#include "game/player/player.h"
#include "game/shared/match_options.h"
#include "game/worldkit/scene/built_map.h"
#include "tools/gallery/gallery.h"
#include "tools/worlds/world.h"

using namespace game;

namespace {

std::string_view wish(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

class Shown : public BRMode {
protected:
    void prepare() override {
        MatchOptions& options = MatchOptions::current();
        options.season = std::string(wish("SEASON"));
        options.event = std::string(wish("EVENT"));
        options.bot_count = 3;
        BRMode::prepare();
        if (!wish("WEATHER").empty()) first_weather = wish("WEATHER");
    }
    void start_match() override {
        BRMode::start_match();
        freeze_bots = true;
        if (!wish("TIME").empty()) match_time = float(std::atof(wish("TIME").data()));
        std::sscanf(wish("AT").data(), "%f,%f,%f", &at_.x, &at_.y, &at_.z);
        if (std::sscanf(wish("STAND").data(), "%f,%f", &stand_.x, &stand_.z) == 2)
            after(*this, 0.1f, [this] { stand(); });
        const Vec3 ground{at_.x, map->terrain_height(at_), at_.z};
        if (wish("SHOW").find("raid") != std::string_view::npos)
            ModeEvents::current().raid_started(
                {.center = ground, .dir = from_yaw_forward(0.5f), .radius = 40, .seed = 5});
        if (wish("SHOW").find("supply") != std::string_view::npos)
            ModeEvents::current().supply_started(
                {{at_.x - 60, SupplyFlights::HEIGHT, at_.z}, {1, 0, 0}, ground});
    }

private:
    void stand() {
        const Vec3 feet{stand_.x, map->terrain_height(stand_) + 0.1f, stand_.z};
        player->respawn_at(feet);
        const Vec3 way = normalise(at_ - feet - Vec3(0, 1.6f, 0));
        player->set_yaw(yaw_forward(way));
        player->_snap_view();
        player->turn(0, std::asin(way.y));
    }
    Vec3 at_{0}, stand_{0};
};

// A place of the island by itself, as GameEvents finds it.
struct OnePlace : Object, GameMap {
    OnePlace(const TestWorld& world, Placed& root) : builder(world.seed), built(root, builder) {
        b = &builder;
        built.setup_environment();
        world.build(builder, {builder, {}});
        built.flush();
        std::sscanf(wish("CENTER").data(), "%f,%f,%f", &island_c.x, &island_c.y, &island_c.z);
        island_r = 120;
        pois = {{.name = world.name, .pos = island_c, .r = 30, .kind = world.name}};
    }
    void enter() override { make_current(); }
    std::vector<MapPlace> all_places() const override { return pois; }
    float terrain_height(Vec3 p) const override { return float(builder.terrain_height(p)); }
    MapBuilder builder;
    BuiltMap built;
};

}  // namespace

GALLERY("seasons",
        "A place in its season: PLACE=londres CENTER=700,0,-680 SEASON=natal EVENT=neve_londres, and "
        "WEATHER, EYE, AT") {
    const std::string_view place = wish("PLACE").empty() ? "castelo" : wish("PLACE");
    const TestWorld* world = TestWorld::first();
    while (world && world->name != place) world = world->next;
    if (!world) return;
    auto& map = root.add<OnePlace>(*world, root);
    gallery::look_round(root, map.built, {24, 6, 24}, {0, 4, 0});
    GameEvents::start(root, map.built.sky_mat, wish("EVENT"), wish("SEASON"));
}
GALLERY("royale_events", "What comes from the sky in battle royale, seen from the ground or from the plane") {
    root.game().register_scene("br", [] { return make<Shown>(); });
    root.game().change_scene("br");
}
