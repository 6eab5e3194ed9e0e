// What a quarter or a bay is known by: the clock tower, the gothic fountain, the long bridge over the sea.
#include "engine/base/exact.h"
#include "standin/houses/kit/rooms.h"

namespace standin {
namespace {

// Takes the name as it stands, where Rooms::look would put mundo_ before it.
MaterialPtr named(const char* name, Vec3 color, float roughness = 0.85f, float metallic = 0) {
    return plain_material(name, color, roughness, metallic);
}

// The game gives its stones the surfaces of the map, by these very names; its way round lies at +x.
Bytes make_clock_tower() {
    // These sizes are in metres, while the shapes below count in centimetres: the rod on the spire
    // ends at y = 8400, hence 84.
    Thing it("ld_big_ben", {10.4f, 84, 10.4f});
    it.most = 20000;
    Rooms r(it);
    const MaterialPtr stone = named("Pedra", {0.55f, 0.48f, 0.36f}),
                      pale = named("PedraClara", {0.72f, 0.66f, 0.53f}),
                      slate = named("Ardosia", {0.2f, 0.22f, 0.25f}),
                      concrete = named("Concreto", {0.5f, 0.48f, 0.44f}),
                      gold = named("dourado", {0.75f, 0.55f, 0.2f}, 0.35f, 0.8f),
                      black = named("ponteiros", {0.03f, 0.03f, 0.035f}, 0.5f);
    MaterialPtr dial = named("mostrador", {0.92f, 0.9f, 0.8f}, 0.5f);
    dial->set("emission_color", Color{1, 0.93f, 0.72f});
    dial->set("emission_energy", 0.55);
    // Half widths and heights. The shaft itself keeps 18 inside half, so that the ribs and bands
    // can start at its face and stand out from it, by 20 and by 26.
    constexpr float half = 450, shaft = 4800, clock_half = 480, belfry = 6200;
    r.box({-510, 0, -510}, {510, 60, 510}, concrete), r.box({-485, 60, -485}, {485, 260, 485}, stone);
    r.box({-half + 18, 260, -half + 18}, {half - 18, shaft, half - 18}, stone);
    // draw describes only the side that faces +z; the turns carry it round, and a corner piece
    // drawn once per turn ends up at all four corners. place is overwritten, not combined, and
    // reset at the end, so these calls cannot be nested.
    auto each_side = [&](const std::function<void(const Transform&)>& draw) {
        for (int i = 0; i < 4; ++i) {
            r.place = at({}, 90.0f * float(i));
            draw(r.place);
        }
        r.place = {};
    };
    each_side([&](const Transform&) {
        // Ribs rise between long windows; bands tie them every seven metres.
        for (int i = 0; i <= 6; ++i) {
            const float x = -half + 26 + (2 * half - 52) * float(i) / 6;
            r.box({x - 20, 260, half - 18}, {x + 20, shaft, half + 2}, pale, Rooms::back);
        }
        for (float y : {800.0f, 1500.0f, 2200.0f, 2900.0f, 3600.0f, 4300.0f})
            r.box({-half, y, half - 18}, {half, y + 46, half + 8}, pale, Rooms::back);
        for (int i = 0; i < 6; ++i)
            for (int k = 0; k < 6; ++k) {
                // The ribs stand 141 apart, from -424 to 424; half a step more puts the windows
                // between them. The outermost fields stay blank, which leaves four windows in a
                // row.
                const float x = -half + 26 + (2 * half - 52) * (float(i) + 0.5f) / 6,
                            y = 320 + 700.0f * float(k);
                if (i == 0 || i == 5) continue;
                // Lies 1 in front of the shaft's face at half - 18, or the two would flicker. From
                // the second row on, windows end 40 below the next band: at 1460 under the one at
                // 1500.
                r.quad({x - 22, y + (k ? 60.0f : 0.0f), half - 17}, {44, 0, 0}, {0, k ? 380.0f : 300.0f, 0},
                       {0, 0, 1}, black);
            }
        // Corner turrets.
        r.box({half - 62, 60, half - 62}, {half + 14, shaft + 20, half + 14}, pale, Rooms::below);
    });
    // The clock's storey leans out over the shaft.
    r.box({-clock_half - 12, shaft - 60, -clock_half - 12}, {clock_half + 12, shaft, clock_half + 12}, pale);
    r.box({-clock_half + 14, shaft, -clock_half + 14}, {clock_half - 14, 5700, clock_half - 14}, stone);
    each_side([&](const Transform&) {
        const float z = clock_half - 14;
        constexpr float y = 5230, radius = 340;
        r.box({-clock_half, shaft, clock_half - 60}, {-clock_half + 66, 5760, clock_half + 6}, pale);
        r.box({-clock_half, 5640, z}, {clock_half, 5700, z + 26}, pale, Rooms::back),
            r.box({-400, 4830, z}, {400, 4870, z + 20}, gold, Rooms::back);
        auto ring = [&](float from, float to, float out, const MaterialPtr& look) {
            constexpr int kParts = 36;
            for (int i = 0; i < kParts; ++i) {
                // b of one part is worked out just as a of the next, so neighbours share their
                // points and no cracks open.
                const double a = 2 * kPi * i / kParts, b = 2 * kPi * (i + 1) / kParts;
                auto p = [&](double t, float d) {
                    // Sine for x and cosine for y make t start at the top and run clockwise for
                    // whoever faces the dial.
                    return Vec3(float(exact::sin(t)) * d, y + float(exact::cos(t)) * d, z + out);
                };
                // At the centre, two corners of a four-cornered piece would coincide; its first
                // edge would have no length, and polygon could not tell which way it faces. Hence
                // the triangle.
                if (from > 0)
                    r.polygon({p(a, from), p(b, from), p(b, to), p(a, to)}, {0, 0, 1}, look);
                else
                    r.polygon({p(a, 0), p(b, to), p(a, to)}, {0, 0, 1}, look);
            }
        };
        // Each layer has a depth of its own, or they would flicker through one another: dial 6,
        // black rings 8, marks 9, hands 12, gold rim 14.
        ring(0, radius, 6, dial), ring(radius, radius + 34, 14, gold),
            ring(radius * 0.66f, radius * 0.68f, 8, black), ring(radius * 0.95f, radius * 0.97f, 8, black);
        for (int i = 0; i < 12; ++i) {
            const Transform turn{about_axis({0, 0, 1}, radians(30.0f * float(i))), {0, y, z + 9}};
            const float wide = i % 3 ? 7.0f : 13.0f;
            r.polygon({turn({-wide, radius * 0.7f, 0}), turn({wide, radius * 0.7f, 0}),
                       turn({wide, radius * 0.93f, 0}), turn({-wide, radius * 0.93f, 0})},
                      {0, 0, 1}, black);
        }
        auto hand = [&](float degrees, float length, float wide) {
            // A positive turn about +z runs anticlockwise for the viewer, hence the minus. The
            // hand starts 40 behind the centre and narrows to 35 per cent at its tip.
            const Transform turn{about_axis({0, 0, 1}, radians(-degrees)), {0, y, z + 12}};
            r.polygon({turn({-wide, -40, 0}), turn({wide, -40, 0}), turn({wide * 0.35f, length, 0}),
                       turn({-wide * 0.35f, length, 0})},
                      {0, 0, 1}, black);
        };
        // The hour hand stands at 10 * 30 + 10 * 0.5 = 305 degrees and the minute hand at 10 * 6 =
        // 60, so another time needs both changed.
        hand(305, radius * 0.62f, 17), hand(60, radius * 0.92f, 11);  // ten past ten
    });
    // The belfry is open: columns carry the roof.
    r.box({-clock_half - 6, 5700, -clock_half - 6}, {clock_half + 6, 5760, clock_half + 6}, pale);
    r.box({-260, 5760, -260}, {260, belfry, 260}, black);
    each_side([&](const Transform&) {
        for (int i = 0; i < 7; ++i) {
            const float x = -clock_half + 40 + (2 * clock_half - 80) * float(i) / 6;
            r.box({x - 26, 5760, clock_half - 66}, {x + 26, belfry - 40, clock_half - 14}, pale);
        }
    });
    r.box({-clock_half - 12, belfry - 60, -clock_half - 12}, {clock_half + 12, belfry, clock_half + 12},
          pale);
    // A steep roof, a lantern, the spire.
    auto taper = [&](float y0, float w0, float y1, float w1, const MaterialPtr& look) {
        each_side([&](const Transform&) {
            // w0 and w1 are half widths, so the four turned faces meet along the edges. The vector
            // leans out as the roof narrows and only tells polygon the facing. No lid is added:
            // what stands below and above has to cover the ends.
            r.polygon({{-w0, y0, w0}, {w0, y0, w0}, {w1, y1, w1}, {-w1, y1, w1}},
                      normalise(Vec3(0, w0 - w1 + 1, y1 - y0)), look);
        });
    };
    taper(belfry, 470, 7080, 215, slate);
    each_side([&](const Transform&) {
        for (float x : {-170.0f, 0.0f, 170.0f}) {
            // The slate's half width 26 per cent of the way up: about 404, at 229 above its foot.
            // That puts the dormers on the slope.
            const float z = lerp(470.0f, 215.0f, 0.26f);
            r.box({x - 34, belfry + 150, z - 60}, {x + 34, belfry + 270, z + 8}, gold, Rooms::back),
                r.quad({x - 22, belfry + 170, z + 9}, {44, 0, 0}, {0, 80, 0}, {0, 0, 1}, black);
        }
        for (int i = 0; i < 4; ++i)
            r.box({-215 + 130.0f * float(i), 7080, 185}, {-175 + 130.0f * float(i), 7330, 215}, gold);
    });
    r.box({-225, 7050, -225}, {225, 7084, 225}, gold), r.box({-140, 7084, -140}, {140, 7330, 140}, black),
        r.box({-228, 7330, -228}, {228, 7366, 228}, gold);
    taper(7366, 220, 8150, 18, slate);
    r.add(ball({0, 8180, 0}, {34, 34, 34}, 8), gold), r.box({-6, 8200, -6}, {6, 8400, 6}, gold),
        r.box({-44, 8310, -5}, {44, 8322, 5}, gold);
    for (float x : {-1.0f, 1.0f})
        for (float z : {-1.0f, 1.0f}) {
            r.box({x * 452 - 40, belfry, z * 452 - 40}, {x * 452 + 40, belfry + 90, z * 452 + 40}, pale);
            for (int side = 0; side < 4; ++side) {
                // Turns each face about the pinnacle's own middle, which each_side cannot do, as
                // it turns about the tower's axis. The four triangles meet 250 above the block.
                r.place = Transform{from_yaw(radians(90.0f * float(side))), {x * 452, belfry + 90, z * 452}};
                r.polygon({{-40, 0, 40}, {40, 0, 40}, {0, 250, 0}}, {0, 0.2f, 1}, pale);
            }
            r.place = {};
        }
    // The gathered parts reach the Thing only here, so file has to come after it.
    r.finish();
    return it.file();
}
const Asset clock_tower(prop("mapas/ld_big_ben"), make_clock_tower);

Bytes make_gothic_fountain() {
    Thing it("fonte_gotica", {12, 15, 12});
    Rooms r(it);
    const MaterialPtr stone = r.look("pedra", {0.62f, 0.58f, 0.5f}),
                      pale = r.look("pedra", {0.74f, 0.7f, 0.6f}),
                      concrete = r.look("concreto", {0.6f, 0.57f, 0.5f});
    MaterialPtr water = plain_material("agua", {0.06f, 0.16f, 0.17f}, 0.05f, 0, 0.8f);
    // Steps all round, of eight sides.
    auto octagon = [&](float y0, float r0, float y1, float r1, const MaterialPtr& look, bool lid = false) {
        std::vector<Vec3> top;
        for (int i = 0; i < 8; ++i) {
            const double a = kPi / 4 * (i - 0.5), b = kPi / 4 * (i + 0.5);
            auto p = [](double t, float d, float y) {
                return Vec3(float(exact::sin(t)) * d, y, float(exact::cos(t)) * d);
            };
            const double middle = kPi / 4 * i;
            // The outward direction tips up by run over rise where the shape narrows: from 74 to 8
            // over 320 that is 66 / 320, about 0.21. Where it widens or stands upright, a level
            // direction is enough.
            r.polygon({p(a, r0, y0), p(b, r0, y0), p(b, r1, y1), p(a, r1, y1)},
                      p(middle, 1, r0 - r1 > 1 ? (r0 - r1) / std::max(y1 - y0, 1.0f) : 0), look);
            top.push_back(p(a, r1, y1));
        }
        if (lid) r.polygon(top, kUp, look);
    };
    // Radii go to the corners. Dividing by the cosine of 22.5 degrees gives about 649, which puts
    // the flat sides at 600 and makes the whole 12 m wide.
    const float out = 600 / float(exact::cos(kPi / 8));
    for (int i = 0; i < 4; ++i)
        octagon(22.0f * float(i), out - 46.0f * float(i), 22.0f * float(i + 1), out - 46.0f * float(i),
                concrete, true);
    // The height of the four steps, 4 * 22; a change to them has to be made here too.
    constexpr float foot = 88;
    // The basin.
    octagon(foot, 440, foot + 78, 440, stone);
    auto rim = [&](float y, float r0, float r1, const MaterialPtr& look) {
        for (int i = 0; i < 8; ++i) {
            const double a = kPi / 4 * (i - 0.5), b = kPi / 4 * (i + 0.5);
            auto p = [&](double t, float d) {
                return Vec3(float(exact::sin(t)) * d, y, float(exact::cos(t)) * d);
            };
            r.polygon({p(a, r0), p(b, r0), p(b, r1), p(a, r1)}, kUp, look);
        }
    };
    rim(foot + 78, 440, 400, pale);
    for (int i = 0; i < 8; ++i) {
        const double a = kPi / 4 * (i - 0.5), b = kPi / 4 * (i + 0.5);
        auto p = [](double t, float d, float y) {
            return Vec3(float(exact::sin(t)) * d, y, float(exact::cos(t)) * d);
        };
        r.polygon({p(a, 400, foot), p(b, 400, foot), p(b, 400, foot + 78), p(a, 400, foot + 78)},
                  -p(kPi / 4 * i, 1, 0), stone);
    }
    std::vector<Vec3> pool;
    // A radius of 401 sinks the water's edge into the basin's inner wall at 400, so that no slit
    // shows. The surface lies 23 below the rim.
    for (int i = 0; i < 8; ++i)
        pool.push_back({float(exact::sin(kPi / 4 * (i - 0.5))) * 401, foot + 55,
                        float(exact::cos(kPi / 4 * (i - 0.5))) * 401});
    Solid surface;
    surface.points = pool;
    for (uint32_t i = 2; i < 8; ++i) surface.faces.push_back({0, i - 1, i});
    // This goes straight to the Thing, so polygon does not check its facing. The corners run from
    // +z towards +x, which already makes it face up.
    it.plain(surface, water);
    // Three storeys that grow slimmer: a core with buttresses, arches between them, pinnacles.
    struct Storey {
        float low, high, half;
    };
    // Each storey starts where the one below it ends, and the spire at the last one's 1110, so
    // heights have to change together. half is the radius to the corners.
    for (const Storey& s : {Storey{foot, 520, 150}, Storey{520, 860, 100}, Storey{860, 1110, 62}}) {
        octagon(s.low, s.half, s.high, s.half, stone);
        octagon(s.high - 26, s.half + 30, s.high, s.half + 38, pale, true);
        for (int i = 0; i < 8; ++i) {
            r.place = at({}, 45.0f * float(i));
            const float wide = s.half * 0.13f, away = s.half + s.half * 0.42f;
            // The slim top storey, with a half of 62, has buttresses only at every other turn; the
            // two below it have all eight.
            if (i % 2 == 0 || s.half > 90) {
                r.box({-wide, s.low, s.half - 8}, {wide, s.high - 26, away}, pale, Rooms::back);
                const float top = s.high + s.half * 0.75f;
                r.box({-wide - 3, s.high - 26, away - wide * 2 - 6}, {wide + 3, s.high + 14, away + 3}, pale);
                for (int side = 0; side < 4; ++side) {
                    const Transform before = r.place;
                    // Multiplied on the right, the quarter turn goes about the pinnacle's own axis
                    // within the buttress's frame. before is put back after each side, or the
                    // turns would add up.
                    r.place = before * Transform{from_yaw(radians(90.0f * float(side))),
                                                 {0, s.high + 14, away - wide - 2}};
                    r.polygon({{-wide, 0, wide}, {wide, 0, wide}, {0, top - s.high - 14, 0}}, {0, 0.2f, 1},
                              pale);
                    r.place = before;
                }
            }
            // A pointed window in each field.
            r.place = at({}, 45.0f * float(i) + 22.5f);
            const float w = s.half * 0.2f, in = s.half * float(exact::cos(kPi / 8)) + 1,
                        y0 = s.low + (s.high - s.low) * 0.3f, y1 = s.low + (s.high - s.low) * 0.66f;
            r.polygon({{-w, y0, in}, {w, y0, in}, {w, y1, in}, {0, y1 + w * 1.9f, in}, {-w, y1, in}},
                      {0, 0, 1}, concrete);
            r.place = {};
        }
    }
    octagon(1110, 74, 1430, 8, pale, true);
    r.box({-5, 1425, -5}, {5, 1500, 5}, pale), r.box({-24, 1462, -4}, {24, 1471, 4}, pale);
    // Basins from which the water falls.
    octagon(330, 160, 372, 246, pale), rim(372, 246, 224, pale), octagon(350, 150, 351, 225, stone);
    r.finish();
    return it.file();
}
const Asset gothic_fountain(prop("pacote2/fonte_gotica"), make_gothic_fountain);

// Its deck lies at height 0. The game shows it nearly twice as large and adds the walls at its edges.
Bytes make_sea_bridge() {
    constexpr float kPiers = 800, half = 10436, wide = 540;
    // In metres, and bound to the constants: 2 * 540 across, 2 * 10436 along, and 800 below the
    // deck with 1420 above it make 22.2.
    Thing it("ponte_mar", {10.8f, 22.2f, 208.72f});
    it.most = 9000;
    Rooms r(it);
    const MaterialPtr road = r.look("asfalto", {0.26f, 0.26f, 0.27f}),
                      steel = r.look("pintura", {0.42f, 0.16f, 0.11f}),
                      concrete = r.look("concreto", {0.58f, 0.57f, 0.53f}),
                      dark = r.look("pintura", {0.16f, 0.18f, 0.19f}),
                      line = r.look("liso", {0.85f, 0.68f, 0.2f});
    MaterialPtr lamp = plain_material("lampada", {0.95f, 0.86f, 0.66f}, 0.3f);
    r.floor({-wide, -half}, {wide, half}, 0, 40, road, concrete);
    for (int i = 0; i < 34; ++i) {
        const float z = -half + 2 * half * (float(i) + 0.5f) / 34;
        // Raised by 0.8 so that the dashes do not flicker against the road. Each is 320 long, in
        // the middle of a field of about 614.
        r.quad({-6, 0.8f, z - 160}, {12, 0, 0}, {0, 0, 320}, kUp, line);
    }
    for (float s : {-1.0f, 1.0f}) {
        r.box({s * 455 - 22, -150, -half}, {s * 455 + 22, -40, half}, steel);
        // A kerb.
        r.box({s > 0 ? wide - 22 : -wide, 0, -half}, {s > 0 ? wide : -wide + 22, 24, half}, concrete);
    }
    // Trusses stand on both sides over the four middle spans.
    constexpr int kFields = 16;
    // The sixteen fields, each 652.25 long, run from -5218 to 5218, the middle half of the bridge.
    const float from = -half * 0.5f, each = half / kFields;
    auto top = [&](int i) {
        // Rises in a straight line from 330 at either end to 650 at i = 8; i = 4 gives 490.
        return 330 + 320 * (1 - std::abs(float(i) - kFields / 2.0f) / (kFields / 2.0f));
    };
    for (float s : {-1.0f, 1.0f}) {
        const float x = s * (wide - 11);
        for (int i = 0; i <= kFields; ++i) {
            const float z = from + each * float(i);
            r.beam({x, 0, z}, {x, top(i), z}, {16, 16}, steel);
            // There is one upright more than there are fields, and the last has no next one to
            // reach to.
            if (i == kFields) break;
            r.beam({x, top(i), z}, {x, top(i + 1), z + each}, {20, 24}, steel);
            // The diagonals rise towards the middle in both halves, so that the two mirror each
            // other.
            if (i < kFields / 2)
                r.beam({x, 20, z}, {x, top(i + 1), z + each}, {11, 11}, steel);
            else
                r.beam({x, top(i), z}, {x, 20, z + each}, {11, 11}, steel);
        }
    }
    for (int i = 2; i <= kFields - 2; i += 2) {
        const float z = from + each * float(i);
        // Cross beams go only where the truss is high enough: i = 4 to 12 have 490 or more and
        // pass, while 2 and 14 have 410.
        if (top(i) > 480) r.box({-wide, top(i) - 14, z - 10}, {wide, top(i) + 10, z + 10}, steel);
    }
    // Piers down into the sea.
    for (int i = 0; i < 9; ++i) {
        const float z = -half + 180 + (2 * half - 360) * float(i) / 8;
        r.box({-500, -190, z - 70}, {500, -150, z + 70}, concrete);
        for (float x : {-330.0f, 330.0f}) r.box({x - 62, -kPiers, z - 56}, {x + 62, -190, z + 56}, concrete);
        r.box({-420, -kPiers + 0.0f, z - 90}, {420, -kPiers + 130, z + 90}, concrete);
    }
    // Lamps every 26 m, from one end to the other: there the game has its lights.
    for (int i = 0; i < 9; ++i)
        for (float s : {-1.0f, 1.0f}) {
            // i / 4 - 1 runs from -1 to 1, so the lamps stand 2604 apart, from -10416 to 10416.
            const float z = (half - 20) * (float(i) / 4 - 1);
            r.beam({s * 420, 0, z}, {s * 420, 735, z}, {14, 14}, dark),
                r.box({s * 420 - 34, 735, z - 14}, {s * 420 + 34, 751, z + 14}, dark);
            it.plain(block({s * 420, 731, z}, {54, 6, 20}), lamp);
        }
    // The ends of the trusses' portals give its full height.
    r.box({-8, 650, -8}, {8, 651, 8}, steel);
    for (float s : {-1.0f, 1.0f})
        r.beam({s * (wide - 11), 650, 0}, {s * (wide - 11), 1420, 0}, {22, 22}, steel);
    // Stays run from near the portal's top down to the deck at both ends of the trusses.
    for (float s : {-1.0f, 1.0f})
        for (float e : {-1.0f, 1.0f})
            r.beam({s * (wide - 11), 1400, 0}, {s * (wide - 11), 0, e * half * 0.5f}, {9, 9}, dark);
    r.box({-wide, 1380, -12}, {wide, 1420, 12}, steel);
    r.finish();
    Model model = it.model();
    // Positions are in metres here, so the piers' 800 becomes 8. Each node needs a mesh of its
    // own, as one shared by two would be lowered twice.
    for (ModelNode& node : model.nodes) {
        for (Surface& s : node.mesh->surfaces)
            for (Vec3& p : s.positions) p.y -= kPiers / 100;
        // The bounds have to be taken anew, now that the positions have moved.
        node.mesh->update_bounds();
    }
    return write_glb(model);
}
const Asset sea_bridge(prop("mapas/ponte_mar"), make_sea_bridge);

}  // namespace
}  // namespace standin
