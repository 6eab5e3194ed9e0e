// A small world of its own that uses all that maps are made with. Many draws hang on comparisons of computed
// numbers, so that a single other bit sooner or later shifts everything that follows.
#include <algorithm>
#include <vector>

#include "engine/base/exact.h"
#include "engine/base/hash.h"
#include "engine/base/math.h"
#include "engine/base/noise.h"
#include "tools/worlds/world.h"

using namespace engine;

namespace {

constexpr int kSide = 160;     // heights a side
// The grid has its middle at index 80 and so runs from -280 m to 276.5 m.
constexpr double kStep = 3.5;  // metres
constexpr double kTurn = 6.283185307179586;

struct Box {
    Transform place;
    Vec3 size;
    Color color;
};

// State that all the steps share. Every step draws from the one generator and adds to the one
// hash, so their order is part of the result.
struct Land {
    Rng rng{20261019};
    StableHash records;
    std::vector<float> heights;
    std::vector<Box> boxes;

    // Needs the heights filled in first. x = 8.75 gives u = 82.5, halfway between columns 82 and
    // 83. The upper limit of 158.999 keeps the neighbour at index 159 at most, so places off the
    // grid take the height of its edge.
    double height(double x, double z) const {  // between the four heights around
        double u = std::clamp(x / kStep + kSide / 2.0, 0.0, kSide - 1.001),
               v = std::clamp(z / kStep + kSide / 2.0, 0.0, kSide - 1.001);
        int i = floor_i(u), j = floor_i(v);
        auto at = [&](int di, int dj) {
            return double{heights[static_cast<size_t>((j + dj) * kSide + i + di)]};
        };
        return lerp(lerp(at(0, 0), at(1, 0), u - i), lerp(at(0, 1), at(1, 1), u - i), v - j);
    }
};

void make_heights(Land& w) {
    SimplexNoise hills{7, 0.013, 3, 0.42}, rough{11, 0.045};
    CellularNoise cracks{3, 0.09};
    double coast_phase = w.rng.real(0, kTurn);
    for (int j = 0; j < kSide; ++j) {
        for (int i = 0; i < kSide; ++i) {
            double x = (i - kSide / 2) * kStep, z = (j - kSide / 2) * kStep;
            // The shore's radius swings between 205 and 255 m in three lobes. The whole factor 3
            // makes the curve meet itself where atan2 jumps from pi to -pi.
            double coast = 230 + 25 * exact::sin(3 * exact::atan2(z, x) + coast_phase);
            // The edges are given in falling order: 0 at the shore and beyond, 1 from 60 m further
            // in. The sea floor thus lies at -6.
            double inland = smoothstep(coast, coast - 60, exact::hypot(x, z));
            // The power has a fractional exponent and would give NaN for a negative base, hence
            // the limit at zero.
            double h = exact::pow(std::max(hills.at(x, z) + 0.4, 0.0), 1.7) * 30 + rough.at(x, z) * 1.5;
            h -= exact::exp(-3 * cracks.at(x, z)) * 0.8;
            w.records.add(h).add(coast);
            w.heights.push_back(static_cast<float>(lerp(-6.0, h, inland)));
        }
    }
    // Added again after rounding to float, besides the doubles recorded on the way.
    w.records.add(w.heights);
}

void scatter_boxes(Land& w) {
    for (int tries = 0; tries < 20000; ++tries) {
        double angle = w.rng.real(0, kTurn);
        // The square root spreads points evenly over the disc: a draw of 0.5 gives about 184 m, a
        // circle with half the area of the one of 260 m.
        double far = exact::pow(w.rng.real(), 0.5) * 260;
        double x = far * exact::cos(angle), z = far * exact::sin(angle);
        double here = w.height(x, z);
        w.records.add(x).add(z).add(here);
        if (here < 0.5) continue;
        // Rises over 2 m along x and z joined into one steepness: 0.6 and 0.8 m give 1.0 / 2 =
        // 0.5.
        double slope = exact::hypot(w.height(x + 2, z) - here, w.height(x, z + 2) - here) / 2;
        // A drawn limit, reached only by spots above 0.5 m. Whether this draw happens therefore
        // depends on a computed height, and a different outcome shifts all later draws.
        if (slope > w.rng.real(0.1, 0.6)) continue;
        Vec3 at(x, here, z);
        bool crowded = std::any_of(w.boxes.begin(), w.boxes.end(), [&](const Box& b) {
            // Only the standing box's size counts, because the new one's has not been drawn yet.
            return flat_distance(at, b.place.origin) < glm::length(b.size) * 0.6f + 1;
        });
        if (crowded) continue;
        float yaw = static_cast<float>(w.rng.real(0, kTurn));
        if (std::abs(angle_difference(yaw, yaw_front(at))) > 2.2f)
            continue;  // doors look away from the middle
        float lean = static_cast<float>(w.rng.normal() * 0.05);
        float width = static_cast<float>(w.rng.real(2, 9));
        float height = static_cast<float>(w.rng.whole(1, 4) * 2.8);
        float hue = static_cast<float>(w.rng.real());
        w.boxes.push_back(
            {{from_euler({lean, yaw, 0}), at}, {width, height, width * 0.7f}, hsv(hue, 0.4f, 0.8f)});
    }
    for (const Box& b : w.boxes) w.records.add(b.place).add(b.size).add(b.color);
}

// Parts placed in the frames of the boxes, chosen by the hash of the place and by a shuffled list.
void dress_boxes(Land& w) {
    // Heights are whole multiples of 2.8, so many boxes tie. A plain sort may order ties
    // differently in each standard library, and the shuffle would carry that into everything after
    // it.
    std::stable_sort(w.boxes.begin(), w.boxes.end(),
                     [](const Box& a, const Box& b) { return a.size.y < b.size.y; });
    w.rng.shuffle(w.boxes);
    for (const Box& b : w.boxes) {
        Vec3 p = b.place.origin;
        int64_t look = stable_hash(IVec3(round_i(p.x), round_i(p.y), round_i(p.z)));
        // Each box has a generator of its own, seeded from its rounded position, so the window
        // draws leave the shared one alone.
        Rng own(static_cast<uint64_t>(look) + 313);
        for (int side = 0; side < 4; ++side) {
            Transform wall = b.place * Transform{from_yaw(static_cast<float>(side * kTurn / 4)), Vec3(0)};
            Vec3 window = wall({static_cast<float>(own.real(-0.4, 0.4)) * b.size.x, 1.2f, b.size.z / 2});
            if (window.y > w.height(window.x, window.z) + 0.3)
                w.records.add(window).add(look / 10 % 4);
            else
                w.rng.u32();
        }
        Aabb around = Aabb{-b.size / 2.0f, b.size / 2.0f}.moved_by(b.place);
        w.records.add(around.min).add(around.max).add(to_euler(b.place.basis)).add(own.state());
    }
}

void lay_roads(Land& w) {
    for (int road = 0; road < 40; ++road) {
        Vec3 at(w.rng.real(-150, 150), 0, 0);
        float heading = static_cast<float>(w.rng.real(0, kTurn));
        double length = 0;
        // Ends after 300 m or at the first point below zero. Each step is 6 m on the flat, so a
        // road has at most 50.
        while (length < 300) {
            double bend = w.rng.normal() * 0.2;
            // acos is defined only from -1 to 1; the clamp turns every negative bend into acos(0).
            w.records.add(bend).add(exact::tan(bend)).add(exact::acos(clamp01(bend)));
            // Only 0.7 of the bend is taken: a bend of 0.2 turns the road by 0.14.
            heading = angle_blend(heading, heading + static_cast<float>(bend), 0.7f);
            Vec3 next = at + from_yaw_forward(heading) * 6.0f;
            next.y = static_cast<float>(w.height(next.x, next.z));
            if (next.y < 0) break;
            length += glm::length(next - at);
            at = next;
            w.records.add(at);
        }
        // The 1 keeps the logarithm finite for a road that meets water on its first step and has
        // length 0.
        w.records.add(length).add(exact::log(1 + length));
    }
}

}  // namespace

// Leaves the builder and its seed alone and works on its own Land.
WORLD("recipe", "Nothing: numbers alone", 0) {
    Land w;
    auto reached = [&](const char* name) {
        // Calls the report directly, since stage(name) would pass the builder's generator and hash
        // instead of those of Land. The check is needed because calling an empty std::function
        // throws.
        if (stage.report) stage.report(name, w.rng, w.records.value());
    };
    make_heights(w);
    reached("heights");
    scatter_boxes(w);
    reached("boxes");
    dress_boxes(w);
    reached("windows");
    lay_roads(w);
    reached("roads");
}
