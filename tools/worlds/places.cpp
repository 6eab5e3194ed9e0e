// Each named place as a world of its own, on a meadow or on the ground that it is made for. To look at one:
//
//     EYE=40,2,30 AT=0,6,0 WEATHER=noite snapshot world_cidade out.png
#include "game/maps/places/places.h"

#include "engine/base/exact.h"
#include "game/maps/places/castle.h"
#include "game/maps/places/favela_ground.h"
#include "game/worldkit/builder/terrain.h"
#include "tools/worlds/world.h"

namespace {

using namespace game;

// The square of ground handed to terrain, which is given no centre. A place far from the origin
// therefore needs a larger half: for London at x 700 it is 960.
struct Ground {
    double half = 120, step = 3;              // [m]
    std::function<double(Vec3)> height = {};  // none: flat
};

// Lays one square of water, 2 * half on a side, at River::WATER_Y round the origin. Pass the same
// half as for the ground, so that the two end together.
void sea(MapBuilder& b, double half) {
    MapMaterial water{.program = "water"};
    water.parameters = {{"sea", 1.0f}};
    water.transparent = true;
    b._add_part(MapForm::plane(2 * half, 2 * half), {Mat3(1), Vec3(0, River::WATER_Y, 0)},
                b.material_of(water))
        .shadow = false;
}

// Lays the ground first and then builds the place on it, calling stage after each. The land is
// held by reference only; a temporary such as DrawnBeach() lives until the call returns, longer
// than the Places object that uses it.
void build_place(MapBuilder& b, const WorldStage& stage, std::string_view kind, Vec3 c, double r,
                 const Ground& ground = {}, const Land& land = {}) {
    terrain(
        b, ground.half, ground.step, ground.half - ground.step,
        ground.height ? ground.height : [](Vec3) { return 0.0; },
        [](Vec3, Vec3 normal) {
            // The first channel grows with the slope: it is 0 while normal.y is 0.96 or more, 0.6
            // at 0.86, and full from about 0.79 down.
            return Color{clamp01((0.96f - normal.y) * 6), 0.2f, 0, 1};
        });
    stage("ground");
    Found found;
    Places(b, land, found).build(kind, c, r);
    stage(kind);
}

}  // namespace

WORLD("cidade", "A city of nine blocks", 20261019) { build_place(b, stage, "cidade", Vec3(0), 78); }
WORLD("destruida", "A city in ruins", 20261019) { build_place(b, stage, "destruida", Vec3(0), 60); }
WORLD("favela", "The favela on its terraces", 20261019) {
    build_place(b, stage, "favela", Vec3(0), 105,
                {.half = 150, .step = 1.7, .height = [](Vec3 p) {
                     // The third argument climbs from 0 at z = -90 to 18 at z = 90, with 9 in the
                     // middle.
                     return favela_ground(p, Vec3(0), 18 * smoothstep(-90.0, 90.0, double(p.z)));
                 }});
}
WORLD("estadio", "The stadium", 20261019) { build_place(b, stage, "estadio", Vec3(0), 58, {.half = 150}); }
WORLD("zoologico", "The zoo", 20261019) { build_place(b, stage, "zoologico", Vec3(0), 36); }
WORLD("cemiterio", "The cemetery", 20261019) {
    build_place(b, stage, "cemiterio", Vec3(0), 30, {.half = 120, .step = 2});
}
WORLD("castelo", "The castle on its hill", 20261019) {
    build_place(b, stage, "castelo", Vec3(0), 30, {.half = 120, .step = 2, .height = castle_hill});
}

// --- places that stand at points of their own ---------------------------------------------------------------

namespace {
// A sheer step at x = 611. The port's middle at x = 720 lies on the low side, over ground at -6.
double dry_until_the_port(Vec3 p) { return p.x < 611 ? 0.2 : -6; }

// Falls from 0.5 to -1.95 within 12 m: at z = 506 it is halfway, at about -0.73. The village round
// z = 600 stands wholly on the low part.
double marsh_behind_a_shore(Vec3 p) { return lerp(0.5, -1.95, smoothstep(500.0, 512.0, double(p.z))); }

// The sea lies to the south-east of a straight coast.
struct DrawnBeach : Land {
    DrawnBeach() { drawn_coast = true; }
    LondonIsle london() const override { return {.center = Vec3(700, 0, -680)}; }
    // Signed distance from a line through (200, 0, -420), positive towards London's centre. The
    // point (150, 0, -440) gives about -39, so it is still inland.
    double coast_dist(Vec3 p) const override {
        return glm::dot(p - Vec3(200, 0, -420), normalise(london().center - Vec3(80, 0, -440)));
    }
    // Sand starts 45 m inland of the line, just where the slope below reaches its full height of
    // 1.2.
    double coast_sand(Vec3 p) const override { return coast_dist(p) > -45 ? 1 : 0; }
};
// The edges are given in falling order, so the height sinks as the distance grows: 1.2 at -45 and
// further inland, -7 from 60 on.
double slope_of_the_drawn_beach(Vec3 p) {
    return lerp(-7.0, 1.2, smoothstep(60.0, -45.0, DrawnBeach().coast_dist(p)));
}

struct Bay : Land {
    LondonIsle london() const override { return {.center = Vec3(0, 0, -515), .sea = 480}; }
};
// Rises with the distance from the bay's centre, from -4.2 at 424 m to 0 at 524 m. The origin is
// 515 m away and so lies about 0.1 below 0.
double slope_of_the_bay(Vec3 p) {
    const LondonIsle bay = Bay().london();
    return lerp(-4.2, 0.0, smoothstep(bay.sea - 56, bay.sea + 44, double(flat_distance(p, bay.center))));
}

struct WithCave : Land {  // as on the island: bends of sine waves
    std::vector<Vec3> path;
    // Spreads the points evenly over x and bends them in z; turns counts half waves. At least two
    // points are needed, as points - 1 is the divisor. With (9, -26, -2, 4, 1, 0) they are 3 m
    // apart, and the middle one is at x = -14, z = 4.
    WithCave(int points, double from, double to, double bend, double turns, double shift) {
        for (int i = 0; i < points; ++i) {
            const double t = double(i) / (points - 1);
            path.push_back(Vec3(lerp(from, to, t), 0, bend * exact::sin(turns * kTurn / 2 * t) + shift));
        }
    }
    // The same path whatever position is asked for. The reference is good only as long as this
    // object lives.
    const std::vector<Vec3>& cave_path(Vec3) const override { return path; }
};
}  // namespace

// The place gets Vec3(0) but stands round the point in its description, so the ground has to reach
// that far: half 800 takes in x = -700.
WORLD("aeroporto", "The airport, round (-700, 0, -40)", 20261019) {
    build_place(b, stage, "aeroporto", Vec3(0), 30, {.half = 800, .step = 8});
}
WORLD("estacao_radar", "The radar station, round (-265, 0, -240)", 20261019) {
    build_place(b, stage, "estacao_radar", Vec3(-262, 0, -240), 40, {.half = 420, .step = 6});
}
WORLD("porto", "The port, round (720, 0, 280)", 20261019) {
    build_place(b, stage, "porto", Vec3(0), 30, {.half = 960, .step = 8, .height = dry_until_the_port});
}
WORLD("navio_encalhado", "The wreck, round (128, 0, 628)", 20261019) {
    build_place(b, stage, "navio_encalhado", Vec3(0), 20,
                {.half = 800, .step = 8, .height = [](Vec3) { return -3.0; }});
}
WORLD("aldeia_alagada", "The flooded village, round (-40, 0, 600)", 20261019) {
    build_place(b, stage, "aldeia_alagada", Vec3(0), 20,
                {.half = 800, .step = 8, .height = marsh_behind_a_shore});
    sea(b, 800);
}
WORLD("praia", "The beach of the drawn coast, round (150, 0, -440)", 20261019) {
    build_place(b, stage, "praia", Vec3(0), 25, {.half = 700, .step = 5, .height = slope_of_the_drawn_beach},
                DrawnBeach());
    sea(b, 700);
}
WORLD("praia_cidade", "The beach along the bay, whose middle is at (0, 0, 0)", 20261019) {
    // A half of 210 holds both ends of the slope: at z = -210 the bay's centre is 305 m away,
    // which is on the bottom at -4.2.
    build_place(b, stage, "praia", Vec3(0), 25, {.half = 210, .step = 3, .height = slope_of_the_bay}, Bay());
    sea(b, 210);
}
WORLD("farol", "The lighthouse, at (-748, 0, 754)", 20261019) {
    build_place(b, stage, "farol", Vec3(0), 18, {.half = 820, .step = 8});
}
WORLD("parque_eolico", "The wind farm, round (-430, 0, -560)", 20261019) {
    build_place(b, stage, "parque_eolico", Vec3(-430, 0, -560), 24, {.half = 660, .step = 6});
}
WORLD("canteiro_obras", "The building site, round (230, 0, -190)", 20261019) {
    build_place(b, stage, "canteiro_obras", Vec3(0), 30, {.half = 420, .step = 6});
}
WORLD("posto_militar", "The military post, round (0, 0, 0)", 20261019) {
    build_place(b, stage, "posto_militar", Vec3(168, 0, 31), 20, {.half = 220, .step = 4});
}
WORLD("ponto", "A small place by the road", 20261019) { build_place(b, stage, "ponto", Vec3(40, 0, 30), 16); }

// 1.3 half waves: the path starts at z = -4 and ends near z = -11.
WORLD("cavernas", "The cave with lamps", 20261019) {
    build_place(b, stage, "cavernas", Vec3(0), 34, {}, WithCave(19, -27, 27, 9, 1.3, -4));
}
// Three whole half waves without a shift, so both ends lie on z = 0.
WORLD("caverna_escura", "The dark cave", 20261019) {
    build_place(b, stage, "caverna_escura", Vec3(0), 34, {}, WithCave(24, -30, 30, 10, 3, 0));
}
WORLD("caverna_urso", "The bear's cave", 20261019) {
    build_place(b, stage, "caverna_urso", Vec3(0), 32, {}, WithCave(9, -26, -2, 4, 1, 0));
}
WORLD("pedreira", "The quarry", 20261019) {
    build_place(b, stage, "pedreira", Vec3(0), 34,
                {.step = 2, .height = [](Vec3 p) {
                     // The 34 in kEdge is the radius passed above; change both together. The rim
                     // is at 25.5 m.
                     constexpr double kTerrace = 5.5, kDrop = 3, kEdge = 0.75 * 34;  // [m]
                     const double in = kEdge - exact::hypot(p.x, p.z);
                     // Each terrace begun counts in full, up to four. At 20 m from the middle, in
                     // is 5.5 and the floor is at -3; at 14 m it is 11.5, the third terrace, at
                     // -9. Nearer than 9 m it stays at -12.
                     return in > 0 ? -kDrop * std::min(std::ceil(in / kTerrace), 4.0) : 0.0;
                 }});
}
WORLD("mosteiro", "The monastery", 20261019) { build_place(b, stage, "mosteiro", Vec3(0), 30); }
WORLD("vinhedo", "The vineyard", 20261019) { build_place(b, stage, "vinhedo", Vec3(0), 30); }

WORLD("vila_antiga", "The old village", 20261019) { build_place(b, stage, "vila_antiga", Vec3(0), 42); }
WORLD("fazenda_grande", "The big farm", 20261019) { build_place(b, stage, "fazenda_grande", Vec3(0), 38); }

namespace {
struct WithLondon : Land {
    LondonIsle isle;
    // way points from the island's centre to the origin, and the last value of isle lies on that
    // line: 137 m out with a drawn coast, 164.3 m without one.
    explicit WithLondon(bool drawn) {
        const Vec3 center(700, 0, -680), way = normalise(-center);
        drawn_coast = drawn;
        isle = {center, way, 236, center + way * (drawn ? 137.0f : 164.3f)};
    }
    LondonIsle london() const override { return isle; }
};
// Height 1 on the island's side of a slanting line through (634, 0, -492), falling to -3 between 4
// m before that line and 6 m past it.
double london_ground(Vec3 p) {
    const Vec3 pier = p - Vec3(634, 0, -492);
    return 1 - 4 * smoothstep(-4.0, 6.0, 0.85 * pier.z - 0.52 * pier.x);
}
}  // namespace
WORLD("londres", "London, round (700, 0, -680)", 20261019) {
    build_place(b, stage, "londres", Vec3(700, 0, -680), 60,
                {.half = 960, .step = 6, .height = london_ground}, WithLondon(true));
}
WORLD("londres_plana", "London where no picture draws the coast", 20261019) {
    build_place(b, stage, "londres", Vec3(700, 0, -680), 200,
                {.half = 960, .step = 8, .height = [](Vec3) { return 1.0; }}, WithLondon(false));
}
