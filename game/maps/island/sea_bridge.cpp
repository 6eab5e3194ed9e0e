// The long bridge between London and the mainland.
#include "engine/base/exact.h"
#include "game/maps/island/outback.h"
#include "game/worldkit/builder/props.h"

namespace game {

using Map = MapBuilder;
using P = Pattern;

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
    z.y = float(b.terrain_height(z));

    for (const auto& [from, to] : {std::pair(a, p0), std::pair(p1, z)}) {
        const Vec3 slope = to - from, middle = (from + to) * 0.5f;
        const double length = glm::length(slope);
        const Vec3 turn(-exact::atan2(slope.y, glm::length(flat(slope))), yaw, 0);
        const Mat3 basis = from_euler(turn);
        const Vec3 reach(it.width / 2 + 2, 0, length / 2 + 3);
        b._mark_footprint(middle, from_yaw(yaw), -reach, reach);  // no tree grows through it
        auto lifted = [&](double side, double up) { return middle + basis * Vec3(side, up, 0); };
        b.box(lifted(0, -0.35), Vec3(it.width, 0.7, length + 0.4), Map::CONCRETE, turn, P::CONCRETE);
        b.visual_box(lifted(0, 0.02), Vec3(it.width - 2.4, 0.04, length), Map::ASPHALT, turn, P::ASPHALT);
        for (double side : {-1.0, 1.0})
            b.box(lifted(side * (it.width / 2 - 0.2), 0.55), Vec3(0.35, 1.1, length + 0.3),
                  Map::CONCRETE.darkened(0.08f), turn, P::CONCRETE);
    }

    const Vec3 middle = (p0 + p1) * 0.5f, turn(0, yaw, 0);
    b.box(middle - Vec3(0, 0.3, 0), Vec3(it.width, 0.6, it.length + 0.4), Map::CONCRETE, turn, P::CONCRETE);
    b.visual_box(middle + Vec3(0, 0.02, 0), Vec3(it.width - 2.4, 0.04, it.length), Map::ASPHALT, turn,
                 P::ASPHALT);
    for (double side : {-1.0, 1.0})
        b.box(middle + right * float(side * (it.width / 2 - 0.15)) + Vec3(0, 0.55, 0),
              Vec3(0.3, 1.1, it.length), {0.2f, 0.2f, 0.21f}, turn, P::METAL);
    // Piers down to the bottom of the sea, towers over the roadway and the cables between them.
    const int piers = std::max(round_i(it.length / 34), 2);
    for (int i = 0; i <= piers; ++i) {
        const Vec3 deck = lerp(p0, p1, float(i) / float(piers));
        const double high = top + 0.6 - Island::SEA_FLOOR;
        b.box(deck - Vec3(0, 0.6 + high / 2, 0), Vec3(0.7 * it.width, high, 2), Map::CONCRETE.darkened(0.15f),
              turn, P::CONCRETE);
    }
    constexpr double kTower = 22, kSag = 18;  // [m]
    for (double side : {-1.0, 1.0}) {
        const Vec3 edge = right * float(side * (it.width / 2 + 0.5));
        for (double share : {0.22, 0.78})
            b.box(lerp(p0, p1, float(share)) + edge + Vec3(0, kTower / 2 - 4, 0), Vec3(1, kTower + 8, 1.6),
                  Map::GRAY.darkened(0.1f), turn, P::METAL);
        constexpr int kPieces = 32;
        auto cable = [&](int i) {  // high over both towers, low between them and at the ends
            const double t = double(i) / kPieces, u = t < 0.22   ? t / 0.22
                                                      : t > 0.78 ? (1 - t) / 0.22
                                                                 : std::abs(t - 0.5) / 0.28;
            return lerp(p0, p1, float(t)) + edge + Vec3(0, kTower - kSag * (1 - u * u), 0);
        };
        for (int i = 0; i < kPieces; ++i) {
            const Vec3 from = cable(i), to = cable(i + 1), run = to - from;
            b.visual_box((from + to) * 0.5f, {0.22f, 0.22f, glm::length(run) + 0.1f}, {0.2f, 0.2f, 0.21f},
                         {-exact::atan2(run.y, glm::length(flat(run))), yaw, 0}, P::METAL);
            const double hangs = from.y - top;
            if (i % 2 == 0 && hangs > 1.2)
                b.visual_box(from - Vec3(0, hangs / 2, 0), Vec3(0.08, hangs, 0.08), {0.3f, 0.3f, 0.31f}, turn,
                             P::METAL);
        }
    }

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
    for (const Wreck& wreck : {Wreck{"broken_car", 0.1, 2.4, 0.25},
                               {"broken_car", 0.34, -2.4, -0.35},
                               {"broken_car", 0.82, 2.4, 2.9},
                               {"onibus_destruido", 0.58, 3.3, 0.05}})
        prop(b, wreck.name, lerp(p0, p1, float(wreck.share)) + right * float(wreck.side), yaw + wreck.turn);

    // An armoured wreck guards each end, on the side where no road passes.
    constexpr double kOffRoad = 3;  // [m]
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
