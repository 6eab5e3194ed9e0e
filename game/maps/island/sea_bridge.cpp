// The long bridge between London and the mainland.
#include "engine/base/exact.h"
#include "game/maps/island/outback.h"
#include "game/worldkit/builder/props.h"

namespace game {

using Map = MapBuilder;
using P = Pattern;

constexpr const char* PONTE_MAR = "assets/realistic/props/mapas/ponte_mar.glb";
constexpr float kSeen = 1650;  // [m] from its middle

// Lays ramps, deck, model, piers, lamps and wrecks along one axis, way, with distances counted
// from London's middle. The ground must exist by now, as the mainland foot and the wrecks that
// guard the ends take their heights from it.
void sea_bridge(LandBuild& v, const Island& island) {
    Map& b = v.b;
    const SeaBridge& it = island.bridge;
    const Vec3 way = island.bridge_dir(), right = glm::cross(way, kUp);
    const float yaw = yaw_front(way);
    const double top = Island::BRIDGE_Y + Island::ISLAND_Y;
    auto at = [&](double along, double height) {
        return island.island_c + way * float(along) + Vec3(0, height, 0);
    };
    const Vec3 p0 = at(it.start, top), p1 = at(it.end(), top), a = at(it.start - it.ramp, Island::ISLAND_Y);
    Vec3 z = at(it.end() + it.ramp, 0);
    // London's foot, a, lies at ISLAND_Y; this one meets whatever height the mainland has there.
    z.y = float(b.terrain_height(z));

    for (const auto& [from, to] : {std::pair(a, p0), std::pair(p1, z)}) {
        const Vec3 slope = to - from, middle = (from + to) * 0.5f;
        const double length = glm::length(slope);
        // A climb gives a negative pitch: 5 m up over 50 m on the flat is about -0.1 rad.
        const Vec3 turn(-exact::atan2(slope.y, glm::length(flat(slope))), yaw, 0);
        const Mat3 basis = from_euler(turn);
        // 2 m more than the ramp on either side and 3 m more at either end. The footprint is
        // turned by yaw alone, without the slope.
        const Vec3 reach(it.width / 2 + 2, 0, length / 2 + 3);
        b._mark_footprint(middle, from_yaw(yaw), -reach, reach);  // no tree grows through it
        auto lifted = [&](double side, double up) { return middle + basis * Vec3(side, up, 0); };
        // The centre is half the thickness under the line from foot to deck, so the slab's top
        // lies on that line and the asphalt rests on it.
        b.box(lifted(0, -0.35), Vec3(it.width, 0.7, length + 0.4), Map::CONCRETE, turn, P::CONCRETE);
        b.visual_box(lifted(0, 0.02), Vec3(it.width - 2.4, 0.04, length), Map::ASPHALT, turn, P::ASPHALT);
        for (double side : {-1.0, 1.0})
            b.box(lifted(side * (it.width / 2 - 0.2), 0.55), Vec3(0.35, 1.1, length + 0.3),
                  Map::CONCRETE.darkened(0.08f), turn, P::CONCRETE);
    }

    const Vec3 middle = (p0 + p1) * 0.5f, turn(0, yaw, 0);
    b.scenery.push_back({PONTE_MAR, {from_yaw(yaw) * Mat3(float(it.scale)), middle}, kSeen});
    // One walks on a deck and between walls of our own: each strut of the model would be one more thing to hang in.
    b.box(middle - Vec3(0, 0.3, 0), Vec3(it.width, 0.6, it.length + 0.4), Map::CONCRETE, turn, P::CONCRETE,
          false)
        .surface = "metal";
    // With their centres 0.55 m up, walls of 1.1 m stand right on the deck's top.
    for (double side : {-1.0, 1.0})
        b.box(middle + right * float(side * (it.width / 2 - 0.15)) + Vec3(0, 0.55, 0),
              Vec3(0.3, 1.1, it.length), {0.2f, 0.2f, 0.21f}, turn, P::METAL);
    constexpr int kPiers = 9;
    constexpr double kFirst = 1.8, kAside = 3.3, kLeg = 1.24, kDeep = 8;  // [m] in the model, as it is drawn
    for (int i = 0; i < kPiers; ++i)
        for (double side : {-kAside, kAside}) {
            // i / 4.0 - 1 runs from -1 to 1 over the nine piers, with i = 4 in the middle; another
            // kPiers needs another divisor. The length is that of a default SeaBridge, because
            // offsets are in the model's measure until scale is applied.
            const double along = (SeaBridge().length / 2 - kFirst) * (i / 4.0 - 1) * it.scale;
            // Piers reach from the deck's level down, hence a centre at half their depth.
            b.box(middle + way * float(along) + right * float(side * it.scale) -
                      Vec3(0, kDeep * it.scale / 2, 0),
                  Vec3(kLeg, kDeep, kLeg) * float(it.scale), Map::CONCRETE, turn, P::CONCRETE, false);
        }

    // This counts gaps: 260 m at scale 1 gives 10 gaps and so 11 lamps, which change sides from
    // one to the next.
    const int lamps = trunc_i(it.length / (26 * it.scale));
    for (int i = 0; i <= lamps; ++i)
        b.spots->light_spots.push_back(
            {lerp(p0, p1, float(i) / float(lamps)) +
                 right * float((i % 2 ? 1 : -1) * (it.width / 2 - 1.2 * it.scale)) +
                 Vec3(0, 7.5 * it.scale, 0),
             "poste"});
    struct Wreck {
        std::string_view name;
        double share, side, turn;
    };
    // share runs from 0 at p0 to 1 at p1. turn is added to the bridge's yaw, so 2.9 rad stands
    // nearly back to front.
    for (const Wreck& wreck : {Wreck{"broken_car", 0.1, 2.4, 0.25},
                               {"broken_car", 0.34, -2.4, -0.35},
                               {"broken_car", 0.82, 2.4, 2.9},
                               {"onibus_destruido", 0.58, 3.3, 0.05}})
        prop(b, wreck.name, lerp(p0, p1, float(wreck.share)) + right * float(wreck.side), yaw + wreck.turn);

    // An armoured wreck guards each end, on the side where no road passes.
    constexpr double kOffRoad = 3;  // [m]
    // ahead leads away from the bridge at either end. The right side is tried first and the first
    // free one is used; if neither is free, that end has no wreck.
    for (const auto& [end, ahead] : {std::pair(z, way), std::pair(a, -way)})
        for (double side : {1.0, -1.0}) {
            const Vec3 p = end + ahead * 6.0f + right * float(side * (it.width / 2 + 2.1));
            if (!v.room._clear_of_features(p, -4) || v.m.roads.road_dist(p) < kOffRoad || b.in_footprint(p))
                continue;
            prop(b, "blindado", Vec3(p.x, b.terrain_height(p), p.z), yaw + 0.4);
            break;
        }
}

}  // namespace game
