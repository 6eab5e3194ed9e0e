// The arenas of deathmatch and the valley: from the height of the eyes, by day and by night, and from above.
#include <cstdlib>

#include "engine/scene/resources.h"
#include "game/maps/played/imported_map.h"
#include "game/maps/played/island_map.h"
#include "game/maps/played/vale_map.h"
#include "tools/gallery/reach_trial.h"
#include "tools/gallery/road_trial.h"
#include "tools/gallery/tour.h"

using namespace gallery;

namespace {

using Look = std::function<void(Placed& root, game::BuiltMap& map, const game::GameMap& arena)>;

// Builds a map as a match does, and then shows it.
class Shown : public Placed {
public:
    Shown(std::unique_ptr<game::GameMap> arena, Look look)
        : arena_(std::move(arena)), look_(std::move(look)) {}
    void enter() override { run(*this, build()); }

private:
    Sequence build() {
        map_.emplace(*this, builder_);
        map_->defer_parts = true;
        map_->setup_environment();
        co_await arena_->build(builder_);
        map_->flush();
        map_->merge_static_at_once();
        look_(*this, *map_, *arena_);
    }
    std::unique_ptr<game::GameMap> arena_;
    Look look_;
    game::MapBuilder builder_{4242};
    std::optional<game::BuiltMap> map_;
};

// Read before the clock runs: a snapshot waits for nobody.
void read_ahead(std::string_view id = {}) {
    if (!id.empty()) load_model(std::string(game::TdmImportado::DIR) + std::string(id) + ".glb");
}

template <class Map>
void tour(Placed& root, bool night, std::vector<float> above, Vec2 half, auto... id) {
    read_ahead(id...);
    root.add<Shown>(std::make_unique<Map>(id...), [=](Placed& to, game::BuiltMap& map, const game::GameMap&) {
        if (night) make_night(to, map);
        to.add<Tour>(look_from(to, {0, 2, 0}, {0, 2, -1}, 75), half, above);
    });
}

template <class Map>
void look_at(Placed& root, Vec3 eye, Vec3 at, auto... id) {
    read_ahead(id...);
    root.add<Shown>(std::make_unique<Map>(id...),
                    [=](Placed& to, game::BuiltMap&, const game::GameMap&) { look_from(to, eye, at, 65); });
}

}  // namespace

GALLERY("vila_tour", "The village, place by place") { tour<game::TdmMap>(root, false, {2.5f}, {33, 33}); }
GALLERY("vila_noite", "The village by night") { tour<game::TdmMap>(root, true, {2.5f}, {33, 33}); }
GALLERY("vila_above", "The village from above") { look_at<game::TdmMap>(root, {0, 62, 42}, {0, 0, 3}); }
GALLERY("galpao_tour", "The warehouse, place by place") {
    tour<game::TdmGalpao>(root, false, {2.5f, 5.5f}, {31, 23});
}
GALLERY("industrial_tour", "The steelworks, place by place") {
    tour<game::TdmImportado>(root, false, {2.5f, 2.5f, 6}, {49, 46}, "industrial");
}
GALLERY("industrial_noite", "The steelworks by night") {
    tour<game::TdmImportado>(root, true, {2.5f, 2.5f, 6}, {49, 46}, "industrial");
}
GALLERY("industrial_above", "The steelworks from above") {
    look_at<game::TdmImportado>(root, {0, 85, 60}, {0, 0, 3}, "industrial");
}
GALLERY("vale_tour", "The valley of zone control, place by place") {
    tour<game::ValeMap>(root, false, {12}, {95, 95});
}
GALLERY("vale_above", "The valley from above") { look_at<game::ValeMap>(root, {0, 190, 130}, {0, 0, 3}); }
GALLERY("ilha", "The island of battle royale from the air; EYE, AT and WEATHER as for worlds") {
    root.add<Shown>(std::make_unique<game::IslandMap>(),
                    [](Placed& to, game::BuiltMap& map, const game::GameMap&) {
                        look_round(to, map, {0, 900, 700}, {0, 0, 40});
                        Graphics::of_current().camera->far = 5000;
                        map.environment->fog_density = 0.0003f;  // as one would see it on a clear day
                    });
}
GALLERY("ilha_roads",
        "A car on every road of the island; WALK=1 sends somebody on foot. `motion` needs no pictures") {
    root.add<Shown>(std::make_unique<game::IslandMap>(),
                    [](Placed& to, game::BuiltMap&, const game::GameMap& island) {
                        look_from(to, {0, 900, 700}, {0, 0, 40}, 65);
                        to.add<RoadTrial>(island, std::getenv("WALK") != nullptr);
                    });
}
GALLERY("ilha_reach", "Says which chests of the island bots cannot walk to; for `motion`") {
    root.add<Shown>(std::make_unique<game::IslandMap>(),
                    [](Placed& to, game::BuiltMap& map, const game::GameMap& island) {
                        look_from(to, {0, 900, 700}, {0, 0, 40}, 65);
                        try_reach(to, map.b, island);
                    });
}
GALLERY("vila_room", "A house of the village from inside") {
    look_at<game::TdmMap>(root, {17, 1.7f, -21.5f}, {24, 1.3f, -27});
}
GALLERY("vila_upstairs", "Its upper storey") {
    look_at<game::TdmMap>(root, {17, 4.7f, -21.5f}, {24, 4.2f, -27});
}
