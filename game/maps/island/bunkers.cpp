// Rooms of concrete under the ground, with a ramp down to them.
#include "game/maps/island/outback.h"
#include "game/worldkit/builder/props.h"

namespace game {
namespace {

using Map = MapBuilder;
using P = Pattern;

// Picks the places for the bunkers and builds each as a set of boxes. _pick_bunkers fills
// island.bunkers with a centre, a quarter turn and the height of the ground; _bunker then works
// from one such entry alone, in a frame whose origin is the middle of the floor. Both draw from
// b.rng, so the number of tries and of bushes affects whatever draws from it later.
constexpr Vec3 FOTO_BUNKERS[] = {{-337, 0, -383}, {-60, 0, -306}};
constexpr double BUNKER_DEPTH = 4.5, BK_CELL = 3.5;  // [m]; the second is a step of the ground's grid too
constexpr Color BUNKER_OLIVE{0.28f, 0.35f, 0.24f};

}  // namespace

void _pick_bunkers(Map& b, Island& island) {
    // Each edge of the pit lies on a line of the ground's grid.
    auto snapped = [&](double v) {
        // The grid's lines start at -ground and are 3.5 m apart: a value 10 m from the start
        // becomes 10.5, and none moves more than 1.75 m.
        return -island.ground + BK_CELL * round_i((v + island.ground) / BK_CELL);
    };
    constexpr double kApart = 150, kOffRoad = 26;  // [m]
    Room room(island, b);
    island.bunkers.clear();
    const size_t wanted = island.has_mask() ? std::size(FOTO_BUNKERS) : 3;
    // After 600 tries it makes do with fewer than three. With a mask no try is refused, so two
    // rounds are enough.
    for (int i = 0; i < 600 && island.bunkers.size() < wanted; ++i) {
        // Drawn even when the mask's fixed places replace them; skipping the draws there would
        // shift all later ones.
        const double x = b.rng.real(-island.half + 40, island.half - 40);
        const double z = b.rng.real(-island.half + 40, island.half - 40);
        Vec3 p(x, 0, z);
        if (island.has_mask()) {
            p = FOTO_BUNKERS[island.bunkers.size()];
        } else if (!room._clear_of_features(p, 30) ||
                   island.river.river_dist(p) < island.river.river_bank + 25 || island.near_sea(p, 30) ||
                   std::ranges::any_of(
                       island.bunkers,
                       [&](const Bunker& it) { return glm::distance(p, it.center) < kApart; }) ||
                   std::ranges::any_of(island.roads._roads(), [&](const Roads::Segment& it) {
                       return nearest_on_segment(p, it.a, it.b).distance < kOffRoad;
                   })) {
            continue;
        }
        p = Vec3(snapped(p.x), 0, snapped(p.z));
        // Read after snapping, so that the height belongs to the final place.
        const double ground = island._height_at(p);
        if (!island.has_mask() && ground < Island::WATER_Y + 3) continue;
        // Quarter turns only, which keeps the walls parallel to the grid.
        const float yaw = float(b.rng.whole(0, 3) * kTurn / 4);
        island.bunkers.push_back({Vec3(p.x, ground, p.z), yaw, float(ground)});
        room.changed();
    }
}

void _bunker(Map& b, const Bunker& bunker) {
    // Here y = 0 is the floor and y = 4.5 the ground outside; place() turns and moves each part
    // from this frame into the world.
    const Vec3 floor(bunker.center.x, bunker.ground - BUNKER_DEPTH, bunker.center.z);
    const Transform place{from_yaw(bunker.yaw), floor};
    const Vec3 turn{0, bunker.yaw, 0};
    const Color dark = Map::CONCRETE.darkened(0.25f);
    auto solid = [&](Vec3 at, Vec3 size) { b.box(place(at), size, dark, turn, P::CONCRETE); };
    solid({0, -0.02f, 0}, {14, 0.2f, 7});
    solid({0, 2.25f, -3.3f}, {14, 4.5f, 0.4f});
    for (float s : {-1.0f, 1.0f}) {
        solid({6.8f * s, 2.25f, 0}, {0.4f, 4.5f, 7});
        // These pieces cover x from 3.5 to 7 on each side, leaving an entrance 7 m wide; the beam
        // over it spans y from 3.5 to 4.5.
        solid({5.25f * s, 2.25f, 3.3f}, {3.5f, 4.5f, 0.4f});
    }
    solid({0, 4, 3.3f}, {7, 1, 0.4f});
    // The roof is six by three grid steps. It reaches 3.5 m past the room at the sides and back
    // but ends flush with the front, where the way down begins.
    solid({0, 4.7f, -1.75f}, {21, 0.4f, 10.5f});
    for (float s : {-1.0f, 1.0f}) solid({8.75f * s, 4.7f, 5.25f}, {3.5f, 0.4f, 3.5f});
    b.visual_box(place({0, 4.92f, -1.75f}), {20.8f, 0.06f, 10.3f}, Map::DIRT, turn, P::DIRT);
    for (int i = 0; i < 10; ++i) {
        const double x = b.rng.real(-7, 7);
        const double z = b.rng.real(-6.5, 3);
        const double width = b.rng.real(0.8, 1.6);
        const double depth = b.rng.real(0.8, 1.6);
        const double yaw = b.rng.real(0, kTurn / 2);
        b.visual_box(place(Vec3(x, 5.1, z)), Vec3(width, 0.3, depth), {0.25f, 0.38f, 0.16f}, Vec3(0, yaw, 0),
                     P::FOLIAGE);
    }
    constexpr float kBunks[] = {-5.6f, -3.8f};
    for (float x : kBunks)
        for (float z : {-3.0f, -1.2f})
            b.visual_box(place({x, 0.85f, z}), {0.06f, 1.7f, 0.06f}, BUNKER_OLIVE, turn, P::METAL);
    // Side walls of the way down, from z = 3.5 to 17.5, in line with the front pieces so that the
    // 7 m opening goes on.
    for (float s : {-1.0f, 1.0f}) solid({5.25f * s, 2.25f, 10.5f}, {3.5f, 4.5f, 14});
    b.box(place({2.625f, 1.3f, 4.1f}), {0.15f, 2.6f, 1.6f}, {0.3f, 0.32f, 0.3f}, {0, bunker.yaw + 1.2f, 0},
          P::METAL);
    for (float x : {-3.5f, 3.5f}) {
        const Vec3 lamp = place({x, 4.2f, -0.5f});
        // The light hangs 0.27 m under its strip, which sits against the ceiling at 4.5.
        b.light(lamp, {0.85f, 0.95f, 1}, 1.6, 7.5, 1);
        b.visual_box(lamp + Vec3(0, 0.27f, 0), {1.2f, 0.08f, 0.2f}, {0.95f, 0.97f, 1}, turn);
    }
    for (float x : kBunks)
        for (float y : {0.55f, 1.6f})
            b.box(place({x, y, -2.1f}), {0.9f, 0.12f, 2}, BUNKER_OLIVE, turn, P::CONCRETE);
    b.box(place({3.5f, 0.4f, -1.4f}), {2.4f, 0.8f, 1.2f}, Map::WOOD, turn, P::WOOD);
    prop(b, "caixa_militar", place({5.8f, 0, 2}), bunker.yaw);
    prop(b, "gerador", place({-5.8f, 0, 2}), bunker.yaw + kTurn / 2);
    for (Vec3 at : {Vec3(-6, 0.05f, 0.4f), Vec3(6, 0.05f, -2.5f)})
        b.spots->chest_spots.push_back({.pos = place(at), .yaw = bunker.yaw, .inside = true});
}

}  // namespace game
