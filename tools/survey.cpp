// survey ilha|ilha_plana|vale [X Z RADIUS]...: builds the island, the island without pictures of its coast or the valley
// as a match does, but only the records, which takes seconds. Says what is wrong with it (worlds/faults.h), how far one
// runs to cover and to a chest, and then what stands so near to each point.
// survey --sight MAP: makes the objects too, of these or any world of `world_hash`, and says where one sees somebody whom
// no bullet reaches, or sees out of the inside of something (worlds/played/sight_faults.h).
#include <fmt/format.h>

#include <cstdlib>
#include <iostream>

#include "engine/base/jobs.h"
#include "engine/files/file_tree.h"
#include "game/content/prop_sizes.h"
#include "game/maps/island/steps.h"
#include "game/maps/played/island_images.h"
#include "game/maps/vale/vale_build.h"
#include "game/worldkit/scene/built_map.h"
#include "tools/worlds/faults.h"
#include "tools/worlds/played/sight_faults.h"
#include "tools/worlds/world.h"

namespace {

using namespace game;

void tell(std::string_view what, const Transform& at, Vec3 size) {
    fmt::print("  {:<22} {:8.2f} {:6.2f} {:8.2f}  yaw {:5.2f}  {:.2f} x {:.2f} x {:.2f}\n", what, at.origin.x,
               at.origin.y, at.origin.z, yaw_front(at.basis * Vec3(0, 0, 1)), size.x, size.y, size.z);
}

void tell_near(const MapBuilder& b, Vec3 p, float reach) {
    fmt::print("{:.1f}, {:.1f}: ground {:.2f}\n", p.x, p.z, b.terrain_height(p));
    for (const BuiltHouse& it : b.built)
        if (flat_distance(it.base, p) < reach + std::max(it.size.x, it.size.z) / 2)
            tell("a house", {from_yaw(it.yaw), it.base}, it.size);
    for (const MapProp& it : b.props)
        if (flat_distance(it.at.origin, p) < reach) tell(it.id, it.at, b.prop_box(it.id).size() * it.scale);
    for (const MapBody& body : b.bodies)
        for (const MapBody::Piece& it : body.shapes)
            if (const Transform at = body.at * it.at; flat_distance(at.origin, p) < reach)
                tell("a wall", at, it.form.size);
    for (const NavLink& it : b.nav_links)
        if (flat_distance(it.from, p) < reach) tell("a doorway", {Mat3(1), it.from}, it.to - it.from);
}

// From where on land one has farthest to run to any of these.
void tell_farthest(std::string_view what, const std::vector<Vec3>& all, const MapBuilder& b,
                   const Land& land) {
    constexpr double kApart = 10, kFarthest = 250, kInland = 12;  // [m]; so not from rocks in the sea
    SegmentGrid grid(50);
    for (int i = 0; i < std::ssize(all); ++i) grid.add(i, all[size_t(i)], all[size_t(i)], kFarthest);
    struct Spot {
        double away;
        Vec3 at;
    };
    std::vector<Spot> spots;
    for (double x = -land.half; x < land.half; x += kApart)
        for (double z = -land.half; z < land.half; z += kApart) {
            const Vec3 p(x, River::WATER_Y - 0.4, z);
            if (b.terrain_height(p) < River::WATER_Y || land.coast_dist(p) > -kInland || land.is_water(p))
                continue;
            double least = kFarthest;
            for (int i : grid.near(p)) least = std::min(least, double(flat_distance(p, all[size_t(i)])));
            spots.push_back({least, p});
        }
    std::ranges::sort(spots, std::greater(), &Spot::away);
    auto from = [&](double share) { return spots[size_t(share * double(spots.size() - 1))].away; };
    fmt::print(
        "{} m to {} from half of the ground, {} m from a tenth, {} m from a hundredth, {} m at most: {}, "
        "{}\n",
        round_i(from(0.5)), what, round_i(from(0.1)), round_i(from(0.01)), round_i(spots[0].away),
        spots[0].at.x, spots[0].at.z);
}

std::vector<Vec3> covers(const MapBuilder& b) {     // what stops a bullet and hides who crouches
    constexpr double kLeast = 0.8, kLargest = 100;  // [m]
    std::vector<Vec3> all;
    auto add = [&](Vec3 middle, double high) {
        if (middle.y + high / 2 > b.terrain_height(middle) + kLeast) all.push_back(middle);
    };
    for (const MapProp& it : b.props)
        if (it.collide) add(it.at.origin, 2 * b.prop_box(it.id).size().y * it.scale);
    for (const MapBody& body : b.bodies)
        for (const MapBody::Piece& it : body.shapes)
            if (it.form.kind != MapForm::Kind::mesh && std::max(it.form.size.x, it.form.size.z) < kLargest)
                add((body.at * it.at).origin, it.form.size.y);
    return all;
}

template <class Build, class Map>
void build_all(MapBuilder& b, Map& map, const auto& steps) {
    Build build(b, map);
    for (const auto& step : steps) step.build(build);
}

int tell(const std::vector<Fault>& faults) {
    for (const Fault& it : faults)
        fmt::print("{} at {:.1f}, {:.1f}, {:.1f}\n", it.what, it.at.x, it.at.y, it.at.z);
    return faults.empty() ? 0 : 1;
}

int look_through(std::string_view map) {
    constexpr float kApart = 2;  // [m] between the places from which somebody looks round
    const TestWorld* world = map.starts_with("ilha") ? nullptr : TestWorld::first();
    while (world && world->name != map) world = world->next;
    Game game;
    const Game::Use use(game);
    Placed& root = game.root().add<Placed>();
    MapBuilder b(world ? world->seed : map == "vale" ? 4242 : 20261019);
    BuiltMap built(root, b);
    built.setup_environment();
    Island island(map == "ilha" ? read_island_images() : IslandImages());
    if (world)
        world->build(b, {b, {}});
    else
        build_all<IslandBuild>(b, island, island_steps(island));
    built.flush();
    return tell(sight_faults(root, b, kApart));
}

}  // namespace

int main(int count, char** words) {
    const bool sight = count == 3 && std::string_view(words[1]) == "--sight";
    const std::string_view map = count > 1 ? words[1 + sight] : "";
    if (!sight && map != "ilha" && map != "ilha_plana" && map != "vale")
        return std::cerr << "survey ilha|ilha_plana|vale [X Z RADIUS]...\nsurvey --sight MAP\n", 2;
    Files::mount("build/pack");
    if (sight) return look_through(map);
    MapBuilder b(map == "vale" ? 4242 : 20261019);
    b.each = Jobs::each;
    b.measured = measured_props();
    b.grass_setting = 0;
    Island island(map == "ilha" ? read_island_images() : IslandImages());
    Vale vale;
    if (map != "vale")
        build_all<IslandBuild>(b, island, island_steps(island));
    else
        build_all<ValeBuild>(b, vale, VALE_STEPS);
    const int wrong = tell(map_faults(b));
    const Land& land = map == "vale" ? static_cast<const Land&>(vale) : island;
    tell_farthest("cover", covers(b), b, land);
    std::vector<Vec3> chests;
    for (const ChestSpot& it : b.spots->chest_spots) chests.push_back(it.pos);
    tell_farthest("a chest", chests, b, land);
    for (int i = 2; i + 2 < count; i += 3)
        tell_near(b, Vec3(std::atof(words[i]), 0, std::atof(words[i + 1])), float(std::atof(words[i + 2])));
    return wrong;
}
