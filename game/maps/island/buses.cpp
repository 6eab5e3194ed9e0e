// Buses, stops and stations along the roads. They draw from a generator of their own.
#include "game/maps/island/outback.h"
#include "game/worldkit/builder/props.h"

namespace game {

// Walks along every road line but the first and tries a spot at the roadside every 32 to 70 m. A
// spot that passes all tests becomes a station, a bus or a stop, and the counts of the three are
// returned. The list of used spots is shared by all roads, which keeps places 28 m apart even
// where two roads meet.
Traffic _bus_network(LandBuild& v) {
    constexpr double kApart = 28, kStopLength = 6, kStopLevel = 0.7, kOffBase = 26, kHalfWide = 2;  // [m]
    constexpr int kStations = 2;
    Rng g(2207);
    Traffic now;
    // These names refer to the fields of now, so counting them up fills the result.
    auto& [buses, stops, stations] = now;
    std::vector<Vec3> used;
    MapBuilder& b = v.b;
    auto on_ground = [&](Vec3 p) { return Vec3(p.x, b.terrain_height(p), p.z); };
    const std::vector<RoadLine>& lines = v.m.roads.road_lines();
    for (int number = 1; number < std::ssize(lines); ++number) {
        const RoadLine& line = lines[size_t(number)];
        double s = g.real(25, 70);
        // The first spot is at least 25 m in and the last 15 m from the end, so a road of 40 m or
        // less gets nothing.
        while (s < line.len - 15) {
            const GameMap::OnLine on = Roads::line_sample(line, s);
            const Vec3 middle = on.point, way = on.direction;
            const float sign = g.real() < 0.5 ? 1 : -1, yaw = yaw_front(way);
            const Vec3 side = glm::cross(way, kUp) * sign;
            // Moved on before the tests, since a refused spot uses continue and would otherwise be
            // tried forever.
            s += g.real(32, 70);
            const double roll = g.real();
            const bool bus = roll < 0.45;
            const Vec3 p = on_ground(middle + side * (line.w / 2 + (bus ? 1.8f : 3.4f)));
            if (std::ranges::any_of(used, [&](Vec3 it) { return glm::distance(it, p) < kApart; }) ||
                v.m.roads.road_dist(p, number) < 8 || v.m.river.river_dist(p) < v.m.river.river_bank + 8 ||
                v.m.near_sea(p, 24) || !v.room._clear_of_features(p, -8) || b.in_footprint(p))
                continue;
            auto fits = [&](double along) {
                const Vec3 end = p + way * float(along);
                return !b.in_footprint(end) && !v.room.is_taken(on_ground(end), kHalfWide) &&
                       std::abs(b.terrain_height(end) - p.y) <= kStopLevel;
            };
            // Tested at the middle and 6 m either way along the road, so that a whole bus finds
            // room and nearly level ground.
            if (!fits(-kStopLength) || !fits(0) || !fits(kStopLength) || v.room.in_a_tree(p, 3.5) ||
                std::ranges::any_of(v.m.bases, [&](Vec3 it) { return flat_distance(it, p) < kOffBase; }))
                continue;
            used.push_back(p);
            const Vec3 behind = p + side * 9.0f;
            // A station takes the place of whatever was rolled. The first needs no buses, the
            // second at least three.
            if (stations < kStations && line.asphalt && buses >= 3 * stations &&
                std::abs(b.terrain_height(behind) - p.y) < 1.5 && !b.in_footprint(behind)) {
                const Vec3 at = middle + side * (line.w / 2 + 6.5f);
                prop(b, "rodoviaria", Vec3(at.x, p.y, at.z), yaw);
                ++stations;
            } else if (bus) {
                const bool wreck = g.real() < 0.35;
                const bool turned = g.real() < 0.5;
                const double askew = g.real(-0.04, 0.04);
                prop(b,
                     wreck          ? "onibus_destruido"
                     : line.asphalt ? "onibus_cidade"
                                    : "onibus_escolar",
                     p - Vec3(0, 0.03f, 0), yaw + (turned ? kTurn / 2 : 0) + askew);
                ++buses;
            } else {
                constexpr std::string_view kStops[] = {"parada_moderna", "parada_russa", "ponto_onibus"};
                prop(b, kStops[stops % 3], p, yaw + sign * kTurn / 4);
                // Every second stop gets one, 5 m along the road and so within the 6 m already
                // tested.
                if (++stops % 2 == 0) prop(b, "cabine_tel", on_ground(p + way * 5.0f), yaw);
            }
        }
    }
    return now;
}

}  // namespace game
