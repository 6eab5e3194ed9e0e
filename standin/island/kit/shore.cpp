/*
 * Draws the island once and answers questions about any point of it. The constructor rounds the
 * outline into a closed curve, asks land() on which side of the coast each pixel lies, and has
 * measure() turn that into true distances in coast_. The terrain methods don't look the distance
 * up: the caller passes it in, with the point in metres, and they mix it with noise and fixed
 * places. They lean on one another, as rock needs cliff, cliff needs sand, and dirt needs forest.
 * Throughout, distances are negative inside a shape and on land.
 */
#include "standin/island/kit/shore.h"

#include <cmath>
#include <limits>

#include "engine/base/exact.h"
#include "engine/base/math.h"
#include "standin/textures/sheet.h"

namespace standin {
namespace {

struct Spot {
    double x, z, r;
};

// The mainland, from its north-west corner round with the sun.
constexpr double kOutline[][2] = {
    {-652, -478}, {-622, -548}, {-548, -604}, {-462, -642}, {-372, -668}, {-296, -640}, {-244, -584},
    {-176, -562}, {-112, -590}, {-40, -584},  {16, -612},   {74, -606},   {112, -574},  {140, -530},
    {176, -484},  {211, -452},  {241, -404},  {268, -348},  {302, -293},  {348, -258},  {398, -232},
    {452, -206},  {504, -170},  {528, -116},  {566, -78},   {582, -26},   {628, 8},     {676, 26},
    {690, 60},    {690, 240},   {690, 430},   {662, 462},   {642, 508},   {628, 566},   {586, 612},
    {552, 664},   {500, 688},   {446, 664},   {402, 632},   {352, 610},   {322, 566},   {268, 534},
    {206, 512},   {142, 500},   {92, 494},    {60, 506},    {44, 538},    {14, 546},    {-12, 528},
    {-24, 508},   {-62, 490},   {-104, 488},  {-152, 500},  {-206, 530},  {-216, 592},  {-206, 656},
    {-226, 722},  {-288, 764},  {-366, 754},  {-448, 784},  {-534, 768},  {-612, 792},  {-690, 806},
    {-768, 816},  {-812, 776},  {-796, 716},  {-742, 668},  {-716, 608},  {-700, 540},  {-722, 470},
    {-694, 398},  {-712, 322},  {-762, 262},  {-800, 206},  {-806, 100},  {-800, -40},  {-806, -180},
    {-800, -280}, {-762, -348}, {-712, -396}};

// Small islands before the coast. Their outlines are as ragged as the mainland's.
constexpr Spot kIslets[] = {{-866, 640, 17}, {-838, 590, 9}, {-552, -704, 19}, {-590, -676, 9},
                            {-60, -692, 15}, {586, 748, 21}, {624, 716, 9},    {-350, 852, 16},
                            {842, -60, 18},  {812, -92, 8},  {-884, -330, 15}, {380, 778, 10}};

// What stands on the map and must be dry, with some room round it.
constexpr Spot kPlaces[] = {
    {-155, 253, 22},  {-237, 203, 22},   {271, 202, 35},   {17, -355, 22},   {-274, -77, 22},
    {296, -76, 22},   {-388, 401, 78},   {424, 401, 74},   {174, 404, 36},   {-168, 410, 30},
    {-510, 67, 112},  {494, 76, 34},     {-186, -485, 34}, {-32, -504, 30},  {-456, -473, 42},
    {110, -270, 38},  {-491, -101, 34},  {614, 101, 32},   {511, 236, 66},   {364, 236, 30},
    {186, -441, 25},  {-343, 299, 16},   {-250, 393, 16},  {218, 480, 16},   {17, 0, 90},
    {168, 31, 20},    {-262, -240, 110}, {-748, 754, 36},  {235, -190, 44},  {320, -190, 40},
    {-564, -454, 15}, {-538, -506, 15},  {-449, -558, 15}, {-361, -610, 15}, {-296, -548, 15},
    {18, 506, 32},    {-427, -278, 32},  {440, -127, 32},  {-348, -449, 11}, {-136, -396, 11},
    {-185, -235, 11}, {253, -289, 11},   {345, 125, 11},   {-77, 302, 11},   {162, 278, 11},
    {-363, 547, 11},  {-571, 708, 11},   {-338, -384, 20}, {-58, -307, 20},  {64, -459, 9},
    {77, -428, 9},    {91, -398, 9},     {105, -367, 9},   {609, -529, 27},  {725, -913, 13},
    {782, -885, 13},  {861, -775, 13},   {916, -770, 14},  {849, -704, 13},  {918, -708, 14},
    {518, -647, 11},  {634, -492, 4}};

// A rectangle along the axes, with x0 < x1 and z0 < z1.
struct Box {
    double x0, z0, x1, z1;
    // Outside, the distance to the nearest edge or corner; inside, minus the distance to the
    // nearest edge. For the airfield below, (-700, 0) gives -58, and (-620, 184) is 3 and 4 beyond
    // a corner, which gives 5.
    double distance(double x, double z) const {
        const double dx = std::max({x0 - x, x - x1, 0.0}), dz = std::max({z0 - z, z - z1, 0.0});
        const double in = std::max(std::max(x0 - x, x - x1), std::max(z0 - z, z - z1));
        return in < 0 ? in : std::sqrt(dx * dx + dz * dz);
    }
};
constexpr Box kAirfield{-758, -250, -623, 180};
// Quays stand on firm ground; the sea begins a few metres within their edges.
constexpr Box kQuays[] = {{600, 48, 692, 438},
                          {680, 116, 796, 198},
                          {680, 360, 796, 438},
                          {680, 48, 742, 100},
                          {680, 190, 708, 366}};

constexpr Spot kLondon{700, -680, 198};

double length(double x, double z) { return std::sqrt(x * x + z * z); }
// Negative within the circle; with a radius of 0 it is the plain distance to a point.
double away(double x, double z, const Spot& from) { return length(x - from.x, z - from.z) - from.r; }

// [m] to a winding line.
template <size_t N>
double line(double x, double z, const double (&points)[N][2]) {
    double least = 1e9;
    for (size_t i = 1; i < N; ++i) {
        const double ax = points[i - 1][0], az = points[i - 1][1], dx = points[i][0] - ax,
                     dz = points[i][1] - az;
        // How far along the piece the nearest point lies, held to its ends. Two equal points in a
        // row would divide 0 by 0.
        const double t = std::clamp(((x - ax) * dx + (z - az) * dz) / (dx * dx + dz * dz), 0.0, 1.0);
        least = std::min(least, length(x - ax - t * dx, z - az - t * dz));
    }
    return least;
}

constexpr double kInlet[][2] = {{-760, 566}, {-690, 552}, {-640, 520}, {-590, 524}, {-548, 496}, {-520, 470}};
constexpr double kLake[][2] = {{398, -50}, {432, -34}, {470, -44}};
// A bar of sand on which the ship ran aground.
constexpr double kSpit[][2] = {{372, 600}, {322, 640}, {262, 666}, {190, 676}, {118, 666}};
constexpr Spot kHummocks[] = {
    {-130, 529, 8}, {-28, 499, 9}, {127, 666, 11}};  // where planks begin: over the lagoon, up the wreck
constexpr double kLagoon[][2] = {{-120, 600}, {-60, 590}, {20, 610}, {60, 590}};

// The least of several distances joins the shapes into one: a band 92 to each side of the line,
// and three circles.
double to_lagoon(double x, double z) {  // [m], negative in it
    return std::min({line(x, z, kLagoon) - 92, away(x, z, {-10, 660, 86}), away(x, z, {-100, 660, 70}),
                     away(x, z, {128, 628, 70})});
}

// The fields come in pairs that differ only in their first number, so that x and z are shifted
// alike but independently. They are globals of this file, so a Shore asked for while another
// file's globals are being set up could come before them.
const SimplexNoise kBends{41, 1 / 150.0, 2, 0.5}, kBendsZ{42, 1 / 150.0, 2, 0.5}, kJags{43, 1 / 38.0, 2, 0.5},
    kJagsZ{44, 1 / 38.0, 2, 0.5}, kPatches{45, 1 / 170.0, 3, 0.5}, kShreds{46, 1 / 34.0, 2, 0.5},
    kStretches{47, 1 / 210.0, 2, 0.5};

// The plain minimum when a and b differ by width or more. Closer together it dips below both, by
// width / 4 at most, which fills the corner where two shapes meet: 5 and 5 with a width of 14 give
// 1.5.
double smooth_min(double a, double b, double width) {
    const double h = std::max(width - std::abs(a - b), 0.0) / width;
    return std::min(a, b) - h * h * width / 4;
}

}  // namespace

Shore::Shore() {
    // A curve through the points of the outline.
    const int count = int(std::size(kOutline));
    for (int i = 0; i < count; ++i) {
        // The outline is a ring, so neighbours wrap round at both ends; i - 1 is -1 at first,
        // hence pos_mod.
        const auto &p0 = kOutline[pos_mod(i - 1, count)], &p1 = kOutline[i], &p2 = kOutline[(i + 1) % count],
                   &p3 = kOutline[(i + 2) % count];
        // At t = 0 the blend gives p1 itself, so the curve passes through the points of the
        // outline. It stops short of t = 1, where the next piece begins, since a doubled point
        // would make a piece of no length, and land() divides by the length.
        for (int k = 0; k < 6; ++k) {
            const double t = k / 6.0;
            auto blend = [&](int c) {
                return 0.5 * (2 * p1[c] + (p2[c] - p0[c]) * t +
                              (2 * p0[c] - 5 * p1[c] + 4 * p2[c] - p3[c]) * t * t +
                              (3 * p1[c] - p0[c] - 3 * p2[c] + p3[c]) * t * t * t);
            };
            outline_.push_back({blend(0), blend(1)});
        }
    }
    // land() reads outline_, so the curve must be complete by now.
    std::vector<float> land_of(size_t(kSide) * kSide);
    each_row(kSide, [&](int y) {
        for (int x = 0; x < kSide; ++x) land_of[at(x, y)] = float(land(metres(x), metres(y)));
    });
    measure(land_of);
    each_row(kSide, [&](int y) {
        for (int x = 0; x < kSide; ++x) {
            float& coast = coast_[at(x, y)];
            // Water in the lagoon is held close to the coast, however wide it is: at most 2 from
            // 10 m inside its edge, and 12 at the edge. Land is negative and stays as it is. This
            // must follow measure(), which fills coast_.
            const double shallow = 2 + std::max(to_lagoon(metres(x), metres(y)) + 10, 0.0);
            coast = std::min(coast, float(shallow));
        }
    });
}

const Shore& Shore::get() {
    // Made on the first call and shared from then on, as drawing it is slow work.
    static const Shore shore;
    return shore;
}

double Shore::land(double x, double z) const {
    // The coast bends and frays, but not where bridges land and quays stand.
    double free = std::min({smoothstep(20.0, 90.0, away(x, z, {302, -293, 0})),
                            smoothstep(20.0, 90.0, away(x, z, {211, -452, 0})),
                            smoothstep(10.0, 60.0, Box{600, 20, 810, 450}.distance(x, z))});
    // Near the edge of the lagoon the bending falls to 0.3 of its strength, and is back in full 60
    // m away.
    free *= smoothstep(0.0, 60.0, std::abs(to_lagoon(x, z))) * 0.7 + 0.3;
    // The point is shifted, not the coast. Shapes asked about px and pz come out ragged, while
    // those asked about x and z keep their exact place.
    const double px = x + free * (17 * kBends.at(x, z) + 6 * kJags.at(x, z)),
                 pz = z + free * (17 * kBendsZ.at(x, z) + 6 * kJagsZ.at(x, z));

    double least = 1e18;
    bool inside = false;
    // Starts with the piece from the last point to the first, which closes the ring.
    for (size_t i = 0, before = outline_.size() - 1; i < outline_.size(); before = i++) {
        const Point a = outline_[before], b = outline_[i];
        const double dx = b.x - a.x, dz = b.z - a.z;
        const double t = std::clamp(((px - a.x) * dx + (pz - a.z) * dz) / (dx * dx + dz * dz), 0.0, 1.0);
        const double ox = px - a.x - t * dx, oz = pz - a.z - t * dz;
        least = std::min(least, ox * ox + oz * oz);
        // Counts the pieces that a ray toward +x crosses; an odd count means inside. Taking one
        // end as open counts a shared corner once, and skips level pieces, for which dz would be
        // 0.
        if ((a.z > pz) != (b.z > pz) && px < a.x + (pz - a.z) / dz * dx) inside = !inside;
    }
    double land = inside ? -std::sqrt(least) : std::sqrt(least);

    // Half the width of the inlet: 19 in the east, widening to 37 west of x = -720. At x = -650 it
    // is 28.
    const double inlet = line(px, pz, kInlet) - (19 + 18 * smoothstep(-580.0, -720.0, x));
    const double lake = line(px, pz, kLake) - 21;
    // The greater of land and a negated shape cuts that shape out: 30 m inland, in the middle of
    // the lake, max(-30, 21) makes water. The cuts come before all that is added below, or they
    // would flood the places that must stay dry.
    land = std::max({land, -inlet, -lake});

    for (const Spot& islet : kIslets) land = std::min(land, away(px, pz, islet));
    land = smooth_min(land, line(px, pz, kSpit) - 11, 14);
    for (const Spot& hummock : kHummocks) land = smooth_min(land, away(x, z, hummock), 6);
    for (const Box& quay : kQuays) land = std::min(land, quay.distance(x, z));
    // A margin of 14 m beyond each place: a radius of 22 keeps 36 m dry.
    for (const Spot& place : kPlaces) land = std::min(land, away(x, z, place) - 14);
    land = std::min(land, kAirfield.distance(x, z) - 26);

    // The island of its own: round toward the bridge, wider and ragged behind.
    const double from_bridge = std::abs(
        std::remainder(exact::atan2(z - kLondon.z, x - kLondon.x) - exact::atan2(-kLondon.z, -kLondon.x),
                       2 * 3.14159265358979));
    // The angle, seen from the middle of this island, between the point and the middle of the map,
    // wrapped so that it is at most half a turn. Up to 0.5 the coast is a plain circle; from 1.9
    // on the radius is larger by about 47, and ragged.
    const double grown = smoothstep(0.5, 1.9, from_bridge);
    return std::min(
        land, away(x, z, kLondon) - grown * (47 + 13 * kBends.at(0.7 * x, 0.7 * z) + 6 * kJags.at(x, z)));
}

// Distances to the line where `land` passes through 0: each pixel knows the nearest point of it, and asks its
// neighbours whether they know a nearer one.
void Shore::measure(const std::vector<float>& land) {
    // Farther than any point in the picture, so the first real offer wins. Offering a neighbour
    // that knows nothing yet changes nothing.
    constexpr float kNone = 1e6f;
    struct Near {
        float x = kNone, y = kNone;
    };
    std::vector<Near> near(land.size());
    auto squared = [](const Near& to, int x, int y) {
        const float dx = to.x - float(x), dy = to.y - float(y);
        return dx * dx + dy * dy;
    };
    auto offer = [&](int x, int y, Near point) {
        if (x < 0 || y < 0 || x >= kSide || y >= kSide) return;
        if (squared(point, x, y) < squared(near[at(x, y)], x, y)) near[at(x, y)] = point;
    };
    for (int y = 0; y + 1 < kSide; ++y)
        for (int x = 0; x + 1 < kSide; ++x) {
            // The line crosses a square of four pixels from one edge to another: points along it.
            const float a = land[at(x, y)], b = land[at(x + 1, y)], c = land[at(x, y + 1)],
                        d = land[at(x + 1, y + 1)];
            std::vector<Near> ends;
            auto cross = [&](float from, float to, Near start, Near way) {
                // Exactly 0 counts as water, here as in the sign given at the end. Past this test
                // the two values differ, so the division is sound: -3 and 1 cross at 0.75 of the
                // way.
                if ((from < 0) == (to < 0)) return;
                const float t = from / (from - to);
                ends.push_back({start.x + way.x * t, start.y + way.y * t});
            };
            const float fx = float(x), fy = float(y);
            cross(a, b, {fx, fy}, {1, 0}), cross(c, d, {fx, fy + 1}, {1, 0});
            cross(a, c, {fx, fy}, {0, 1}), cross(b, d, {fx + 1, fy}, {0, 1});
            // Going round a square the side changes an even number of times, so the ends pair up
            // with none left over.
            for (size_t i = 0; i + 1 < ends.size(); i += 2)
                for (int k = 0; k <= 4; ++k) {
                    const float t = float(k) / 4;
                    const Near p{lerp(ends[i].x, ends[i + 1].x, t), lerp(ends[i].y, ends[i + 1].y, t)};
                    for (int dy = 0; dy < 2; ++dy)
                        for (int dx = 0; dx < 2; ++dx) offer(x + dx, y + dy, p);
                }
        }
    // Points spread through the picture in place: even passes run from the top left, odd ones from
    // the bottom right. Each pixel asks neighbours that the same pass has already dealt with, so a
    // point can travel far in one pass. Rows therefore can't be worked on independently here.
    for (int pass = 0; pass < 4; ++pass) {
        const bool back = pass % 2;
        for (int j = 0; j < kSide; ++j)
            for (int i = 0; i < kSide; ++i) {
                const int x = back ? kSide - 1 - i : i, y = back ? kSide - 1 - j : j, s = back ? 1 : -1;
                for (const auto& [dx, dy] : {std::pair{s, 0}, {0, s}, {s, s}, {-s, s}})
                    if (x + dx >= 0 && x + dx < kSide && y + dy >= 0 && y + dy < kSide)
                        offer(x, y, near[at(x + dx, y + dy)]);
            }
        // The sweep above carries points only one way within a row; this one takes them back. It
        // starts at 1, as the first pixel has no neighbour on that side.
        for (int j = 0; j < kSide; ++j)  // the other way along the rows
            for (int i = 1; i < kSide; ++i) {
                const int x = back ? i : kSide - 1 - i;
                offer(x, j, near[at(x + (back ? -1 : 1), j)]);
            }
    }
    coast_.resize(land.size());
    for (int y = 0; y < kSide; ++y)
        for (int x = 0; x < kSide; ++x) {
            // From pixels to metres, about 1.9 each.
            const float metres = std::sqrt(squared(near[at(x, y)], x, y)) * float(kWorld / kSide);
            // Held to 500 m either way, which fits the steps that the coast picture stores: (500 +
            // 512) * 64 = 64768. The sign comes from land, as the distance itself has none.
            coast_[at(x, y)] = std::min(metres, 500.0f) * (land[at(x, y)] < 0 ? -1.0f : 1.0f);
        }
}

// The harbour counts as one rectangle here, and places have no margin; callers choose their own by
// the range they fade over.
double Shore::built(double x, double z) const {
    double least = std::min(kAirfield.distance(x, z), Box{612, 40, 804, 446}.distance(x, z));
    for (const Spot& place : kPlaces) least = std::min(least, away(x, z, place));
    return least;
}

double Shore::marsh(double x, double z, double coast) const {
    const double dry = smoothstep(6.0, 20.0, built(x, z));
    const double reeds = 0.5 + 0.5 * kShreds.at(x, z);
    // The lagoon is marshy up to 0.34, reached 14 m inside its edge, and only on the water side of
    // the coast.
    double wet = 0.34 * smoothstep(0.0, -14.0, to_lagoon(x, z)) * smoothstep(-1.0, 1.0, coast);
    // Wet meadows round the lake and at the end of the inlet.
    for (const Spot& meadow :
         {Spot{452, -22, 42}, Spot{392, -66, 24}, Spot{-500, 448, 34}, Spot{-560, 512, 30}})
        wet = std::max(wet, smoothstep(6.0, -16.0, away(x, z, meadow)) * smoothstep(0.25, 0.65, reeds));
    // Places dry the ground round them, but not the water.
    return wet * std::max(dry, coast > 0 ? 1.0 : 0.0);
}

double Shore::sand(double x, double z, double coast) const {
    // The bay before the other island, three more beaches, and coves. Wide beaches are low: the bar keeps none.
    double beach = smoothstep(70.0, 40.0, Box{130, -590, 330, -262}.distance(x, z));
    beach = std::max(beach, smoothstep(60.0, 20.0, Box{400, 600, 590, 760}.distance(x, z)));
    beach = std::max(beach, smoothstep(70.0, 30.0, Box{-470, 730, -260, 860}.distance(x, z)));
    beach = std::max(beach, smoothstep(60.0, 20.0, Box{-780, 220, -640, 400}.distance(x, z)));
    beach = std::max(beach, smoothstep(0.12, 0.4, kStretches.at(x, z)));
    const bool bay = x > 60 && x < 330 && z < -250 && z > -620;
    // How far inland the sand reaches before it fades over 14 m more. In the bay it is full to 58
    // m and gone at 72.
    const double deep = bay ? 58 : 26 + 10 * kShreds.at(x, z);
    beach *= smoothstep(20.0, 40.0, line(x, z, kSpit));
    return beach * smoothstep(-deep - 14, -deep, coast) *
           smoothstep(4.0, 16.0, Box{612, 40, 804, 446}.distance(x, z));
}

double Shore::cliff(double x, double z, double coast) const {
    // High coasts, with a foot that one can stand on, and ways up between.
    const double wanted = std::max({smoothstep(80.0, 20.0, Box{-600, -720, -270, -560}.distance(x, z)),
                                    smoothstep(60.0, 10.0, Box{-130, -640, 90, -560}.distance(x, z)),
                                    smoothstep(70.0, 20.0, Box{-860, 600, -640, 860}.distance(x, z)),
                                    smoothstep(60.0, 10.0, Box{540, -130, 640, 10}.distance(x, z)),
                                    smoothstep(60.0, 10.0, Box{-820, -420, -640, -290}.distance(x, z)),
                                    smoothstep(50.0, 10.0, Box{-730, 400, -640, 500}.distance(x, z))});
    // Where the noise is low the cliff drops to nothing, which leaves the ways up. The smaller
    // scale of x and z makes these gaps broader than the noise itself.
    const double ways = smoothstep(-0.38, -0.12, kShreds.at(0.45 * x, 0.45 * z));
    const double height = 13 + 6 * kPatches.at(x, z);
    // Rises between 5 and 13 m from the coast, stays full to 20 m and sinks away by 95 m. At 9 m
    // it is half up.
    const double rise = smoothstep(-5.0, -13.0, coast) * smoothstep(-95.0, -20.0, coast);
    // A product, so each factor alone can take the cliff away: full sand does, and so does a place
    // nearer than 4 m.
    return wanted * ways * height * rise * (1 - sand(x, z, coast)) * smoothstep(4.0, 34.0, built(x, z));
}

double Shore::rock(double x, double z, double coast) const {
    // Asks for the cliff 5 m further inland, and at least 9 m in, so the foot and the shore before
    // it are rock where the cliff has not yet risen.
    const double foot =
        smoothstep(1.0, 6.0, cliff(x, z, std::min(coast - 5, -9.0))) * smoothstep(-26.0, -12.0, coast);
    // Bare rock inland, 0.6 at most. The shift of x reads a distant part of the noise, so that it
    // doesn't follow the pattern of the woods.
    return std::max(foot,
                    0.6 * smoothstep(0.45, 0.7, kPatches.at(x + 3000, z)) * smoothstep(-20.0, -50.0, coast));
}

double Shore::forest(double x, double z, double coast) const {
    const double v = kPatches.at(x, z) + 0.35 * kShreds.at(x, z);
    // Woods begin 16 m from the coast, are full from 34 m, and keep 4 m clear of places.
    return smoothstep(-0.2, 0.1, v) * smoothstep(-16.0, -34.0, coast) * smoothstep(4.0, 16.0, built(x, z));
}

double Shore::dirt(double x, double z, double coast) const {
    const double v = kPatches.at(x, z - 4000) + 0.5 * kShreds.at(x, z - 4000);
    // Full forest leaves no bare earth, and elsewhere it stays at 0.75 or less.
    return 0.75 * smoothstep(0.35, 0.7, v) * smoothstep(-10.0, -30.0, coast) * (1 - forest(x, z, coast));
}

}  // namespace standin
