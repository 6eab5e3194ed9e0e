// Battle royale from where one stands, on the small island or with --map ilha on the great one: air raids, crates from
// the air, what events and seasons do. After "until playing" of a script:
//
//     SHOW=raid,supply SEASON=natal EVENT=eclipse WEATHER=noite STAND=30,60 AT=0,5,0 TIME=265 snapshot royale_events out.png
//
// Without STAND the player sits in the plane. Things come down at AT, whose height is that over the ground. Both may be lists
// ("30,60;0,-40"): each second the player stands at the next point. SHOW=chest opens the one nearest to AT before the player. With
// SHOW=wall the player waits until the fire moves, and then sees it from within and from outside, a second each.
#include <cstdio>
#include <cstdlib>

#include "engine/base/text.h"
#include "game/battle_royale/air_raid.h"
#include "game/battle_royale/br_mode.h"
#include "game/battle_royale/game_events.h"
#include "game/loot/chest.h"
#include "game/player/player.h"
#include "game/shared/match_options.h"
#include "game/shared/weather.h"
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
        const std::vector<Vec3> places = list_of(wish("STAND"), false);
        views_ = list_of(wish("AT"), true);
        if (views_.empty()) views_.emplace_back(0);
        at_ = views_[0];
        for (size_t i = 0; i < places.size(); ++i)
            after(*this, 0.1f + float(i),
                  [this, at = places[i], sees = views_[std::min(i, views_.size() - 1)]] { stand(at, sees); });
        if (wish("SHOW").find("wall") != std::string_view::npos) {
            auto& weather = dynamic_cast<Object&>(WeatherView::current());
            weather.set_frames(false);  // or the night would be over
            after(*this, kWallMoves, [this] { see_wall(0); });
        }
        if (wish("SHOW").find("chest") != std::string_view::npos)
            after(*this, 0.1f, [this] { stand_before_chest(); });
        const Vec3 ground{at_.x, map->terrain_height(at_), at_.z};
        if (wish("SHOW").find("raid") != std::string_view::npos)
            ModeEvents::current().raid_started(
                {.center = ground, .dir = from_yaw_forward(0.5f), .radius = 40, .seed = 5});
        if (wish("SHOW").find("supply") != std::string_view::npos)
            ModeEvents::current().supply_started(
                {{at_.x - 60, SupplyFlights::HEIGHT, at_.z}, {1, 0, 0}, ground});
    }

private:
    static constexpr float kWallMoves = 330;  // [s]

    static std::vector<Vec3> list_of(std::string_view text, bool heights) {
        std::vector<Vec3> points;
        for (const std::string& part : split(text, ";", false)) {
            Vec3 p(0);
            if (heights)
                std::sscanf(part.c_str(), "%f,%f,%f", &p.x, &p.y, &p.z);
            else
                std::sscanf(part.c_str(), "%f,%f", &p.x, &p.z);
            points.push_back(p);
        }
        return points;
    }
    void stand(Vec3 place, Vec3 sees) {
        const Vec3 feet{place.x, map->terrain_height(place) + 0.1f, place.z};
        player->respawn_at(feet);
        sees.y += map->terrain_height(sees);
        const Vec3 way = normalise(sees - feet - Vec3(0, 1.6f, 0));
        player->set_yaw(yaw_forward(way));
        player->_snap_view();
        player->turn(0, std::asin(way.y));
    }
    void stand_before_chest() {
        constexpr float kBefore = 1.5f, kOpens = 2.4f;  // [m, s]
        const std::vector<Chest*>& all = Chest::closed();
        const Chest& chest = **std::ranges::min_element(
            all, {}, [this](const Chest* it) { return flat_distance(it->world_position(), at_); });
        const Vec3 at = chest.world_position(), front = from_yaw(chest.rotation().y) * Vec3(0, 0, 1);
        stand(at + kBefore * front, at - map->terrain_height(at) * kUp);
        player->set_position(at + kBefore * front + 0.1f * kUp);
        after(*this, kOpens,
              [this, it = Ref<Chest>(const_cast<Chest*>(&chest))] { want_chest(*player, *it); });
    }
    // From 150 and 25 m within, and from as far outside, where there is land.
    void see_wall(int view) {
        constexpr float kOff[] = {-150, -25, 40, 150};  // [m]
        const Storm::Circle& fire = this->fire().now;
        Vec3 out(1, 0, 0);
        for (int i = 0; i < 32; ++i) {
            const Vec3 way = from_yaw_forward(float(i) * kPi / 16);
            const Vec3 wall = fire.center + way * fire.radius;
            if (map->coast_dist(wall + way * 60.0f) < 0 && map->coast_dist(wall - way * 150.0f) < 0)
                out = way;
        }
        const Vec3 wall = fire.center + out * fire.radius;
        player->health = player->max_health;
        stand(wall + out * kOff[view], wall + Vec3(0, 25, 0));
        if (view < 3) after(*this, 1, [this, view] { see_wall(view + 1); });
    }
    std::vector<Vec3> views_;
    Vec3 at_{0};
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
