// The arenas of deathmatch and the valley: from the height of the eyes, by day and by night, and from above.
#include <cstdlib>

#include "engine/base/log.h"
#include "engine/scene/resources.h"
#include "game/battle_royale/br_mode.h"
#include "game/maps/played/bomb_map.h"
#include "game/maps/played/imported_map.h"
#include "game/maps/played/island_map.h"
#include "game/maps/played/vale_map.h"
#include "game/shared/bodies.h"
#include "game/worldkit/door.h"
#include "tools/gallery/push_trial.h"
#include "tools/gallery/reach_trial.h"
#include "tools/gallery/road_trial.h"
#include "tools/gallery/shore_trial.h"
#include "tools/gallery/tour.h"
#include "tools/gallery/use_trial.h"
#include "tools/gallery/wander.h"
#include "tools/gallery/ways_trial.h"
#include "tools/worlds/faults.h"

using namespace gallery;

namespace {

using Look = std::function<void(Placed& root, game::BuiltMap& map, game::GameMap& arena)>;

// Builds a map as a match does, and then shows it.
class Shown : public Placed {
public:
    Shown(std::unique_ptr<game::GameMap> arena, Look look)
        : arena_(std::move(arena)), look_(std::move(look)) {}
    void enter() override { run(*this, build()); }

private:
    bool is_island() const { return dynamic_cast<game::IslandMap*>(arena_.get()); }
    Sequence build() {
        arena_->make_current();
        map_.emplace(*this, builder_);
        map_->defer_parts = true;
        map_->setup_environment();
        co_await arena_->build(builder_);
        map_->flush();
        map_->merge_static_at_once(is_island() ? game::BRMode::MERGE_CELL : 64);
        look_(*this, *map_, *arena_);
    }
    std::unique_ptr<game::GameMap> arena_;
    Look look_;
    game::MapBuilder builder_{is_island() ? game::BRMode::MAP_SEED : 4242};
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

// EYE, AT and WEATHER as for worlds.
template <class Map>
void look_at(Placed& root, Vec3 eye, Vec3 at, auto... id) {
    read_ahead(id...);
    root.add<Shown>(std::make_unique<Map>(id...), [=](Placed& to, game::BuiltMap& map, const game::GameMap&) {
        look_round(to, map, eye, at);
    });
}

game::Player& player_at(Placed& root, Vec3 feet) {
    put_player(root, feet, feet + Vec3(0, 0, -1));
    return *dynamic_cast<game::Player*>(game::Fighter::local());
}

Vec3 on_ground(const game::MapBuilder& b, Vec3 p) { return {p.x, float(b.terrain_height(p)) + 0.1f, p.z}; }

// For WANDER=600 seconds of the game's time. Doors are out of their frames.
Wander& wander(Placed& root, game::BuiltMap& map, std::vector<Vec3> homes) {
    const char* seconds = std::getenv("WANDER");
    for (game::Door* door : root.find_all<game::Door>()) door->free();
    const game::MapBuilder& b = map.b;
    game::Player& player = player_at(root, homes.front());
    std::erase_if(homes, [&player](Vec3 at) {  // a fountain may stand in the middle of a place
        return !player.fits(at + 0.05f * kUp, game::Player::STAND_HEIGHT);
    });
    return root.add<Wander>(
        player, std::move(homes), [&b](Vec3 p) { return b.terrain_height(p); },
        seconds ? std::stof(seconds) : 600.0f);
}

// Roofs, rocks and whatever else one comes down on from the air.
std::vector<Vec3> landings(const game::MapBuilder& b, const game::GameMap& island) {
    constexpr float kApart = 4, kHigh = 300, kOver = 2.5f;  // [m]
    std::vector<Vec3> all;
    for (const game::MapPlace& place : island.all_places())
        for (float x = -1.2f * place.r; x <= 1.2f * place.r; x += kApart)
            for (float z = -1.2f * place.r; z <= 1.2f * place.r; z += kApart) {
                const Vec3 p = place.pos + Vec3(x, 0, z);
                const Hit hit = PhysicsWorld::of_current().ray({p.x, kHigh, p.z}, {p.x, -5, p.z},
                                                               {.mask = game::collision::world});
                if (hit && hit.normal.y > 0.7f && hit.point.y > b.terrain_height(p) + kOver)
                    all.push_back(hit.point);
            }
    return all;
}

template <class Map>
void wander_arena(Placed& root, auto... id) {
    read_ahead(id...);
    root.add<Shown>(std::make_unique<Map>(id...),
                    [](Placed& to, game::BuiltMap& map, const game::GameMap& arena) {
                        std::vector<Vec3> homes;
                        for (const game::MapPlace& place : arena.all_places())
                            homes.push_back(on_ground(map.b, place.pos));
                        wander(to, map, std::move(homes));
                    });
}

// Over the parapets of its upper floors nobody has any business.
void wander_town(Placed& root, std::string_view id) {
    root.add<Shown>(std::make_unique<game::BombMap>(id),
                    [](Placed& to, game::BuiltMap& map, const game::GameMap& town) {
                        std::vector<Vec3> homes;
                        for (const game::MapPlace& place : town.all_places())
                            homes.push_back(place.pos + Vec3(0, 0.1f, 0));
                        wander(to, map, std::move(homes)).too_high = 4.5;
                        for (const Fault& it : map_faults(map.b))
                            say("{} at {:.1f}, {:.1f}, {:.1f}", it.what, it.at.x, it.at.y, it.at.z);
                    });
}

// PUSHES=1000 of them.
template <class Map>
void push(Placed& root, float spread, bool climbs, auto... id) {
    read_ahead(id...);
    root.add<Shown>(std::make_unique<Map>(id...),
                    [=](Placed& to, game::BuiltMap& map, const game::GameMap& arena) {
                        const char* count = std::getenv("PUSHES");
                        std::vector<Vec3> homes;
                        for (const game::MapPlace& place : arena.all_places()) homes.push_back(place.pos);
                        game::Player& player = player_at(to, on_ground(map.b, homes.front()));
                        const game::MapBuilder& b = map.b;
                        to.add<PushTrial>(player,
                                          push_starts(
                                              homes, [&b](Vec3 p) { return b.terrain_height(p); }, spread,
                                              climbs, count ? std::atoi(count) : 300),
                                          climbs);
                    });
}

void see_route(Placed& root, const game::MapBuilder& b, const game::GameMap& island,
               const std::vector<Vec3>& past) {
    constexpr float kEvery = 90, kAhead = 25;  // [m]
    game::RoadLine way;
    for (size_t i = 1; i < past.size(); ++i) {
        const std::vector<Vec3> leg = island.road_route(past[i - 1], past[i], 200);
        way.pts.insert(way.pts.end(), leg.begin(), leg.end());
    }
    float length = 0;
    for (size_t i = 1; i < way.pts.size(); ++i) length += glm::distance(way.pts[i - 1], way.pts[i]);
    std::vector<Vec3> eyes, aims;
    auto eye_at = [&](float s) {
        const Vec3 p = island.line_sample(way, s).point;
        return Vec3(p.x, float(b.terrain_height(p)) + 1.7f, p.z);
    };
    for (float s = 0; s < length; s += kEvery) {
        eyes.push_back(eye_at(s)), aims.push_back(eye_at(s + kAhead));
        say("{}: {:.0f}, {:.0f}", eyes.size(), eyes.back().x, eyes.back().z);
    }
    if (!eyes.empty()) look_from_each(root, std::move(eyes), std::move(aims));
}

// From there the player sees furthest.
Vec3 widest_view(Vec3 eye) {
    constexpr int kWays = 32;
    constexpr float kFar = 60;  // [m]
    float most = 0;
    Vec3 best(0, 0, -1);
    for (int i = 0; i < kWays; ++i) {
        const Vec3 way = from_yaw_forward(float(i) * 2 * kPi / kWays);
        const Hit hit =
            PhysicsWorld::of_current().ray(eye, eye + way * kFar, {.mask = game::collision::world});
        if (const float far = hit ? hit.distance : kFar; far > most) most = far, best = way;
    }
    return eye + best * 10.0f;
}

// Where somebody stands who comes down the road, in the middle, and in the largest room.
void see_places(Placed& root, const game::MapBuilder& b, const game::GameMap& island) {
    constexpr float kEyes = 1.65f;
    static const ShapePtr body = capsule_shape(0.4f, 1.7f);
    const char* wanted = std::getenv("PLACES");
    std::vector<Vec3> eyes, aims;
    for (const game::MapPlace& place : island.all_places()) {
        if (place.name == "Casinha" || place.name == "Abrigo" || place.name == "Bunker") continue;
        if (wanted && std::string_view(wanted).find(place.name) == std::string_view::npos) continue;
        say("{}: {}", eyes.size() + 1, place.name);
        const Vec3 middle = on_ground(b, place.pos);
        Vec3 gate(0);
        float least = kInfinity;
        for (const game::RoadLine& road : island.road_lines())
            for (const Vec3 p : road.pts)
                if (const float off = std::abs(flat_distance(p, place.pos) - 1.1f * place.r); off < least)
                    least = off, gate = on_ground(b, p);
        eyes.push_back(gate + kEyes * kUp), aims.push_back(middle + 3.0f * kUp);

        Vec3 stands = middle;
        for (int i = 0; i < 60; ++i) {
            const Vec3 p = on_ground(b, place.pos + 0.4f * float(i) * from_yaw_forward(2.4f * float(i)));
            if (PhysicsWorld::of_current().overlaps(*body, {Mat3(1), p + 1.05f * kUp},
                                                    {.mask = game::collision::world}))
                continue;
            stands = p;
            break;
        }
        eyes.push_back(stands + kEyes * kUp), aims.push_back(widest_view(eyes.back()));

        const game::RoomSpot* largest = nullptr;
        for (const game::RoomSpot& room : b.room_spots)
            if (flat_distance(room.floor, place.pos) < 1.4f * place.r &&
                (!largest || room.width * room.depth > largest->width * largest->depth))
                largest = &room;
        if (!largest) continue;
        eyes.push_back(largest->floor + kEyes * kUp), aims.push_back(widest_view(eyes.back()));
    }
    look_from_each(root, std::move(eyes), std::move(aims));
}

void see_island(Placed& root, std::unique_ptr<game::IslandMap> island) {
    root.add<Shown>(std::move(island), [](Placed& to, game::BuiltMap& map, const game::GameMap&) {
        look_round(to, map, {0, 900, 700}, {0, 0, 40});
        if (std::getenv("WEATHER")) return;  // as a match shows it
        Graphics::of_current().camera->far = 5000;
        map.environment->fog_density = 0.0003f;  // as one would see it on a clear day
    });
}

template <class Map>
void ways(Placed& root, auto... id) {
    read_ahead(id...);
    root.add<Shown>(std::make_unique<Map>(id...), [](Placed& to, game::BuiltMap& map, const game::GameMap&) {
        look_from(to, {0, 60, 60}, {0, 0, 0}, 65);
        to.add<WaysTrial>(to, map.b,
                          std::is_same_v<Map, game::IslandMap> ? nav::COARSE_CELL : nav::FINE_CELL);
    });
}

}  // namespace

GALLERY("vila_wander", "The player with random keys all over the village; for `motion`") {
    wander_arena<game::TdmMap>(root);
}
GALLERY("vale_wander", "The same in the valley") { wander_arena<game::ValeMap>(root); }
GALLERY("galpao_wander", "The same in the warehouse") { wander_arena<game::TdmGalpao>(root); }
GALLERY("industrial_wander", "The same in the steelworks") {
    wander_arena<game::TdmImportado>(root, "industrial");
}
GALLERY("deserto_wander", "The same in the old town, and what is wrong with its things") {
    wander_town(root, "deserto");
}
GALLERY("colonia_wander", "The same between the factories") { wander_town(root, "colonia"); }
GALLERY("vila_push",
        "The player runs into what stands in the village: where does the view tremble? For `motion`") {
    push<game::TdmMap>(root, 15, false);
}
GALLERY("vale_push", "The same in the valley") { push<game::ValeMap>(root, 30, false); }
GALLERY("ilha_push", "The same on the island") { push<game::IslandMap>(root, 60, false); }
GALLERY("ilha_climb",
        "The player climbs rock faces of the island: where does the view tremble? For `motion`") {
    push<game::IslandMap>(root, 120, true);
}
GALLERY("vila_tour", "The village, place by place") { tour<game::TdmMap>(root, false, {2.5f}, {33, 33}); }
GALLERY("vila_noite", "The village by night") { tour<game::TdmMap>(root, true, {2.5f}, {33, 33}); }
GALLERY("vila_above", "The village from above") { look_at<game::TdmMap>(root, {0, 62, 42}, {0, 0, 3}); }
GALLERY("galpao_tour", "The warehouse, place by place") {
    tour<game::TdmGalpao>(root, false, {2.5f, 5.5f}, {31, 23});
}
GALLERY("galpao_above", "The warehouse from its offices; EYE and AT as for worlds") {
    look_at<game::TdmGalpao>(root, {-18.5f, 1.7f, 0}, {0, 1.5f, 2});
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
    see_island(root, std::make_unique<game::IslandMap>());
}
GALLERY("ilha_plana", "The same without pictures of its coast: London is a quarter of its own then") {
    see_island(root, std::make_unique<game::IslandMap>(game::IslandImages()));
}
GALLERY("ilha_route",
        "What somebody sees who runs along the island's roads past all points of ROUTE=x,0,z x,0,z, a "
        "picture each 90 m; for `snapshot --each`") {
    root.add<Shown>(std::make_unique<game::IslandMap>(),
                    [](Placed& to, game::BuiltMap& map, const game::GameMap& island) {
                        see_route(to, map.b, island, points_of("ROUTE", map.b));
                    });
}
GALLERY(
    "ilha_places",
    "Each place of the island from its road, from its middle and from its largest room; PLACES=Porto,Favela "
    "shows only those. For `snapshot --each 30 --rate 8`, the first ten are black while it is built") {
    root.add<Shown>(
        std::make_unique<game::IslandMap>(),
        [](Placed& to, game::BuiltMap& map, const game::GameMap& island) { see_places(to, map.b, island); });
}
GALLERY("ilha_roads",
        "A car on every road of the island; WALK=1 sends somebody on foot. `motion` needs no pictures") {
    root.add<Shown>(std::make_unique<game::IslandMap>(),
                    [](Placed& to, game::BuiltMap&, const game::GameMap& island) {
                        look_from(to, {0, 900, 700}, {0, 0, 40}, 65);
                        // Over the long bridge into London, and up the hill beside the favela.
                        std::vector<game::RoadLine> lines = island.road_lines();
                        lines.push_back({{{243, 0, -232}, {256, 0, -249}, {600, 0, -583}, {619, 0, -604}}});
                        lines.push_back({{{-408, 0, -6}, {-408, 0, 134}}});
                        to.add<RoadTrial>(island, std::move(lines), std::getenv("WALK") != nullptr);
                    });
}
GALLERY("londres_streets",
        "A car comes over the bridge to the London of `ilha_plana`, others drive through its streets; WALK=1 "
        "sends somebody "
        "on foot. `motion` needs no pictures") {
    root.add<Shown>(std::make_unique<game::IslandMap>(game::IslandImages()), [](Placed& to, game::BuiltMap&,
                                                                                const game::GameMap& island) {
        const std::vector<Vec3> ways[] = {{{241, 0, -234},
                                           {548, 0, -532},
                                           {657, 0, -638},
                                           {686, 0, -666},
                                           {694, 0, -670},
                                           {728, 0, -685},
                                           {769, 0, -704},
                                           {772, 0, -699},
                                           {788, 0, -665},
                                           {776, 0, -657},
                                           {761, 0, -651},
                                           {748, 0, -646},
                                           {735, 0, -642},
                                           {654, 0, -605}},
                                          {{629, 0, -655},
                                           {616, 0, -684},
                                           {622, 0, -700},
                                           {721, 0, -744},
                                           {726, 0, -758},
                                           {741, 0, -765},
                                           {744, 0, -763},
                                           {786, 0, -669}},
                                          {{744, 0, -650}, {707, 0, -733}},
                                          {{666, 0, -673}, {650, 0, -709}},
                                          {{713, 0, -713}, {661, 0, -690}},
                                          {{630, 0, -658}, {655, 0, -669}, {658, 0, -668}, {665, 0, -651}},
                                          {{769, 0, -713},
                                           {807, 0, -730},
                                           {812, 0, -728},
                                           {817, 0, -717},
                                           {818, 0, -698},
                                           {814, 0, -680},
                                           {805, 0, -670},
                                           {792, 0, -665}},
                                          {{742, 0, -767},
                                           {737, 0, -779},
                                           {738, 0, -788},
                                           {749, 0, -786},
                                           {766, 0, -777},
                                           {783, 0, -763},
                                           {793, 0, -753},
                                           {804, 0, -740},
                                           {809, 0, -733}}};
        look_from(to, {560, 130, -520}, {700, 0, -680}, 65);
        std::vector<game::RoadLine> lines;
        for (const std::vector<Vec3>& way : ways) lines.push_back({way});
        to.add<RoadTrial>(island, std::move(lines), std::getenv("WALK") != nullptr);
    });
}
GALLERY("ilha_wander",
        "The player with random keys all over the island: finds traps, holes and roofs; for `motion`") {
    root.add<Shown>(std::make_unique<game::IslandMap>(),
                    [](Placed& to, game::BuiltMap& map, const game::GameMap& island) {
                        std::vector<Vec3> homes;
                        for (const game::RoadLine& road : island.road_lines())
                            for (size_t i = 0; i < road.pts.size(); i += 3)
                                homes.push_back(on_ground(map.b, road.pts[i]));
                        Wander& he = wander(to, map, std::move(homes));
                        for (Vec3 roof : landings(map.b, island)) he.begin_at_too(roof);
                    });
}
GALLERY("ilha_ropes", "The player takes every rope of the island up and down; for `motion`") {
    root.add<Shown>(std::make_unique<game::IslandMap>(),
                    [](Placed& to, game::BuiltMap&, const game::GameMap&) {
                        to.add<RopeTrial>(player_at(to, {0, 2, 0}), to);
                    });
}
GALLERY("ilha_doors", "The player goes through every door of the island from both sides; for `motion`") {
    root.add<Shown>(std::make_unique<game::IslandMap>(),
                    [](Placed& to, game::BuiltMap&, const game::GameMap&) {
                        to.add<DoorTrial>(player_at(to, {0, 2, 0}), to);
                    });
}
GALLERY("ilha_ladders", "The player climbs every ladder of the island, up and down; for `motion`") {
    root.add<Shown>(std::make_unique<game::IslandMap>(),
                    [](Placed& to, game::BuiltMap&, const game::GameMap&) {
                        to.add<LadderTrial>(player_at(to, {0, 2, 0}), to);
                    });
}
GALLERY("ilha_swim",
        "The player swims to land all round the island, and says where that fails; for `motion`") {
    root.add<Shown>(std::make_unique<game::IslandMap>(),
                    [](Placed& to, game::BuiltMap&, const game::GameMap& island) {
                        to.add<ShoreTrial>(player_at(to, {0, 2, 0}), island);
                    });
}
GALLERY("ilha_ice", "The sea is frozen, and a car drives over it to London and back; for `motion`") {
    root.add<Shown>(std::make_unique<game::IslandMap>(),
                    [](Placed& to, game::BuiltMap&, game::GameMap& island) {
                        look_from(to, {350, 60, -250}, {450, 0, -450}, 65);
                        island.freeze_water();
                        to.add<RoadTrial>(island,
                                          std::vector<game::RoadLine>{{{{230, 0, -400}, {560, 0, -600}}},
                                                                      {{{560, 0, -570}, {300, 0, -330}}}},
                                          std::getenv("WALK") != nullptr);
                    });
}
GALLERY("ilha_reach", "Says which chests of the island bots cannot walk to; for `motion`") {
    root.add<Shown>(std::make_unique<game::IslandMap>(),
                    [](Placed& to, game::BuiltMap& map, const game::GameMap& island) {
                        look_from(to, {0, 900, 700}, {0, 0, 40}, 65);
                        try_reach(to, map.b, island);
                    });
}
GALLERY("ilha_ways", "Where bots' ways on the island lead over an edge that nobody steps up; for `motion`") {
    ways<game::IslandMap>(root);
}
GALLERY("vila_ways", "The same in the village") { ways<game::TdmMap>(root); }
GALLERY("vale_ways", "The same in the valley") { ways<game::ValeMap>(root); }
GALLERY("galpao_ways", "The same in the warehouse") { ways<game::TdmGalpao>(root); }
GALLERY("industrial_ways", "The same in the steelworks") { ways<game::TdmImportado>(root, "industrial"); }
GALLERY("deserto_ways", "The same in the old town") { ways<game::BombMap>(root, "deserto"); }
GALLERY("colonia_ways", "The same between the factories") { ways<game::BombMap>(root, "colonia"); }
GALLERY("vila_room", "A house of the village from inside") {
    look_at<game::TdmMap>(root, {17, 1.7f, -21.5f}, {24, 1.3f, -27});
}
GALLERY("vila_upstairs", "Its upper storey") {
    look_at<game::TdmMap>(root, {17, 4.7f, -21.5f}, {24, 4.2f, -27});
}
