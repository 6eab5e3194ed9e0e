// Where roads cross water.
#include <algorithm>
#include <optional>

#include "game/maps/land/land_build.h"

namespace game {

using Map = MapBuilder;
using P = Pattern;

// Walks each road and meets each of its pieces with each piece of the river. A span reaches 4 m
// past both banks and grows with the slant: with a bank of 10 m a square crossing gives 28 m, and
// the limit of 0.45 on the sine stops it at about 62 m. Maps with a drawn coast go by what is wet
// instead.
void LandBuild::bridges() {
    if (m.drawn_coast) return wet_bridges();
    constexpr double kShore = 4, kDryBetween = 6;  // [m]
    const std::vector<Vec3>& river = m.river.river();
    for (const RoadLine& line : m.roads.road_lines()) {
        struct Span {
            double from, to;  // [m] along the road
        };
        std::vector<Span> spans;
        double along = 0;
        for (size_t i = 1; i < line.pts.size(); ++i) {
            const Vec3 a = line.pts[i - 1], z = line.pts[i];
            for (size_t k = 1; k < river.size(); ++k) {
                const auto it = crossing(a, z, river[k - 1], river[k]);
                if (!it) continue;
                const double at = along + double(glm::distance(a, it->at)),
                             half = (m.river.river_bank + kShore) / std::max(it->sine, 0.45);
                // Spans with at most 6 m of dry road between them become one bridge. This also
                // joins the two hits that a road gets where it passes exactly through a point of
                // the river.
                if (!spans.empty() && at - half <= spans.back().to + kDryBetween)
                    spans.back().to = std::max(spans.back().to, at + half);
                else
                    spans.push_back({at - half, at + half});
            }
            along += double(glm::distance(a, z));
        }
        for (const Span& span : spans) {
            const auto [point, way] = Roads::line_sample(line, (span.from + span.to) / 2);
            bridge(point, way, span.to - span.from, line.w + 2);
        }
    }
}

// Over inlets, lakes and marshes.
void LandBuild::wet_bridges() {
    constexpr double kStep = 2, kJoined = 14, kShore = 8;  // [m]
    for (const RoadLine& line : m.roads.road_lines()) {
        struct Span {
            double from, to;  // [m] along the road
        };
        std::vector<Span> spans;
        std::optional<double> began;
        // Closes the wet stretch that began at `began`, which must be set. With the last span
        // ending at 40 m, a stretch from 52 m extends it, as 12 m of dry road is less than
        // kJoined; one from 54 m starts a new span.
        auto end = [&](double s) {
            if (!spans.empty() && *began - spans.back().to < kJoined)
                spans.back().to = s;
            else
                spans.push_back({*began, s});
            began.reset();
        };
        for (double s = 0; s < line.len; s += kStep) {
            const Vec3 p = Roads::line_sample(line, s).point;
            // Ground less than 3 m inland counts as wet too.
            const bool wet = m.coast_dist(p) > -3 || m.swamp_at(p) > 0.3;
            if (wet && !began) began = s;
            if (!wet && began) end(s);
        }
        // A road that ends in the wet never meets a dry sample, so its last stretch is closed
        // here.
        if (began) end(line.len);
        for (const Span& span : spans) {
            // A wet stretch from 20 to 40 m gets a deck from 12 to 48 m, but no deck reaches past
            // the ends of its road.
            const double from = std::max(span.from - kShore, 0.0),
                         to = std::min(span.to + kShore, double(line.len));
            const auto [point, way] = Roads::line_sample(line, (from + to) / 2);
            bridge(point, way, to - from, line.w + 2);
            bridge_spans.push_back({point, way, to - from});
        }
    }
}

void LandBuild::bridge(Vec3 c, Vec3 way, double length, double width) {
    constexpr double kThick = 0.6, kProud = 0.02;  // [m] above the ground, or both would flicker
    const float yaw = yaw_front(way);
    const Vec3 turn{0, yaw, 0}, right = glm::cross(way, kUp);
    b.box(c + Vec3(0, kProud - kThick / 2, 0), Vec3(width, kThick, length), Map::CONCRETE, turn, P::CONCRETE);
    for (double side : {-1.0, 1.0}) {
        const Vec3 rim = c + right * float(side * (width / 2 - 0.15)), half = way * float(length / 2);
        b.wall_line(rim - half, rim + half, 1, 0.25, Map::CONCRETE, P::CONCRETE);
    }
    // With the floor at -3.6 m and c at height 0, the piers go from -0.3 m, inside the deck, down
    // to -3.9 m, a little into the river bed.
    const double deep = -m.river.river_floor;
    for (double pier : {-0.25, 0.25})
        b.box(c + way * float(pier * length) + Vec3(0, -0.3 - deep / 2, 0), Vec3(0.7 * width, deep, 1.2),
              Map::CONCRETE.darkened(0.15f), turn, P::CONCRETE);

    // Where the shore lies lower than the deck, a ramp leads up to it.
    constexpr double kStep = 0.25, kSlope = 0.22;
    for (float side : {-1.0f, 1.0f}) {
        const Vec3 end = c + way * (side * float(length / 2));
        const double lower = kProud - b.terrain_height(end);
        if (lower < kStep || !m.drawn_coast) continue;
        // The ground may go on falling beyond the deck, so the length is guessed from the height
        // at the deck's end and corrected once from the height at the foot. 1.1 m lower gives 5 m;
        // if the foot there is at -1.3 m, the ramp becomes 6 m long.
        double run = lower / kSlope;
        Vec3 foot = on_ground(end + way * (side * float(run)), 0.05);
        run = std::max((kProud - foot.y) / kSlope, 2.0);
        foot = on_ground(end + way * (side * float(run)), 0.05);
        if (kProud - foot.y > 0.05)
            b.ramp(foot, width, kProud - foot.y, run, Map::CONCRETE, yaw_forward(way * -side));
    }
}

}  // namespace game
