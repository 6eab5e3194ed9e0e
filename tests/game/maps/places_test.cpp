// The named places, each alone on a meadow: what a match finds there, and that one gets in.
#include "game/maps/places/places.h"

#include <gtest/gtest.h>

#include "engine/base/exact.h"
#include "game/maps/places/wear.h"

namespace game {
namespace {

// A land whose caves follow the path a test hands over, whatever point the builder asks about. It
// answers for London too, so Built can use it for londres as well as for the caves.
struct CaveLand : Land {
    std::vector<Vec3> path;
    LondonIsle london() const override {
        // The way points from the isle's center back to the origin, and the last value lies 137
        // along it: the center is about 976 from the origin, so that point is still some 839 away.
        const Vec3 center(700, 0, -680), way = normalise(-center);
        return {center, way, 236, center + way * 137.0f};
    }
    const std::vector<Vec3>& cave_path(Vec3) const override { return path; }
};
struct Shore : Land {  // a beach as far as one can see
    Shore() { drawn_coast = true; }
    // The point is ignored, so a place built here gets the same coast distance and full sand
    // wherever it asks.
    double coast_dist(Vec3) const override { return -20; }
    double coast_sand(Vec3) const override { return 1; }
};

// Builds one place around the origin with a builder of its own and keeps the results for the
// questions below. The land is not kept: in the second constructor it is a temporary, gone once
// the delegated constructor returns.
struct Built {
    MapBuilder b;
    Found found;
    bool known = false;
    // The default seed is also the one LatePlacesShiftNothingBuiltAfterThem gives its untouched
    // builder. Change both together, or the generator states there no longer match.
    Built(const Land& land, std::string_view kind, double r = 34, uint64_t seed = 20261019) : b(seed) {
        known = Places(b, land, found).build(kind, Vec3(0), r);
    }
    explicit Built(std::string_view kind, std::vector<Vec3> cave = {}, double r = 34)
        : Built(with_cave(std::move(cave)), kind, r) {}
    static CaveLand with_cave(std::vector<Vec3> cave) {
        CaveLand land;
        land.path = std::move(cave);
        land.drawn_coast = true;
        return land;
    }

    int chests(bool rare) const {
        return int(std::ranges::count(b.spots->chest_spots, rare, &ChestSpot::rare));
    }
    // Takes the point into the frame of a box, where the transposed basis undoes the turn, and
    // compares it with half the size. Pieces of another kind than box are passed over. The
    // comparison is strict: for a box 2 wide, a point 1 from its middle lies on the surface and
    // counts as free.
    bool is_solid(Vec3 p) const {
        auto holds = [&](const Transform& at, Vec3 half) {
            const Vec3 local = glm::abs(glm::transpose(at.basis) * (p - at.origin));
            return local.x < half.x && local.y < half.y && local.z < half.z;
        };
        return std::ranges::any_of(b.bodies, [&](const MapBody& body) {
            return std::ranges::any_of(body.shapes, [&](const MapBody::Piece& it) {
                return it.form.kind == MapForm::Kind::box && holds(body.at * it.at, it.form.size * 0.5f);
            });
        });
    }
    bool is_free(Vec3 from, Vec3 to) const {  // every 20 cm
        // The extra step keeps the spacing within 20 cm and prevents a division by zero when both
        // ends are the same point. A way of 0.5 gives 2 + 1 = 3 steps, thus four points about 17
        // cm apart. The row has no width, and a box thinner than the spacing can slip between two
        // points.
        const int steps = int(glm::distance(from, to) / 0.2f) + 1;
        for (int i = 0; i <= steps; ++i)
            if (is_solid(lerp(from, to, float(i) / float(steps)))) return false;
        return true;
    }
};

TEST(Places, ChestsAreWhereTheMatchCountsOnThem) {
    struct Case {
        std::string_view kind;
        int ordinary, rare;
    };
    // The numbers are lower bounds: a place may gain chests without a change here. A 0 asks for
    // nothing.
    for (const Case& it : {Case{"estadio", 15, 0}, Case{"castelo", 12, 0}, Case{"posto_militar", 7, 2},
                           Case{"parque_eolico", 9, 0}, Case{"navio_encalhado", 3, 2}, Case{"londres", 22, 0},
                           Case{"vila_antiga", 3, 0}, Case{"fazenda_grande", 2, 0}, Case{"zoologico", 2, 0},
                           Case{"cemiterio", 4, 0}, Case{"aldeia_alagada", 14, 0}}) {
        const Built place(it.kind);
        EXPECT_GE(place.chests(false), it.ordinary) << it.kind;
        EXPECT_GE(place.chests(true), it.rare) << it.kind;
    }
    EXPECT_GE(Built("aeroporto").chests(true), 6);
    EXPECT_GE(Built("porto").chests(true), 4);
    EXPECT_GE(Built("farol").chests(true), 2);
    EXPECT_GE(Built("canteiro_obras").chests(true), 2);
    EXPECT_GE(Built("estacao_radar").chests(true), 2);
    EXPECT_GE(Built(Shore(), "praia").chests(false), 2);
    // Exact, unlike the bounds above: one spot more fails as well.
    EXPECT_EQ(Built("aldeia_alagada").b.spots->ground_loot_spots.size(), 30u);
}

TEST(Places, LatePlacesShiftNothingBuiltAfterThem) {
    // The state of a builder that has built nothing. A place that leaves the generator in this
    // state has used up none of its numbers, so whatever is built afterwards draws the same ones
    // with or without it.
    const uint64_t untouched = MapBuilder(20261019).rng.state();
    for (std::string_view kind : {"castelo", "cemiterio", "aldeia_alagada", "ponto", "posto_militar",
                                  "parque_eolico", "canteiro_obras", "porto", "navio_encalhado", "farol",
                                  "aeroporto", "estacao_radar", "estadio", "londres"})
        EXPECT_EQ(Built(kind).b.rng.state(), untouched) << kind;
    EXPECT_EQ(Built(Shore(), "praia").b.rng.state(), untouched);
    // An unknown kind makes build return false, and it has to leave the generator alone too.
    const Built none("nowhere");
    EXPECT_FALSE(none.known);
    EXPECT_EQ(none.b.rng.state(), untouched);
}

// Checks the 14 segments of a ring of radius 3.4 around the middle of each tower, once at the
// height of the doors and once at that of the walks. It works both ways: a listed segment that is
// closed fails, and so does an open one that is not listed.
TEST(Places, CastleTowersOpenToTheYardAndToBothWalls) {
    struct Tower {
        float x, z;
        std::vector<int> doors, walks;
    };
    const Built castle("castelo");
    for (const Tower& it :
         {Tower{-15, -15, {1, 2}, {0, 3, 6, 13}}, Tower{-15, 15, {11, 12}, {0, 3, 7, 10, 13}},
          Tower{15, -15, {4, 5}, {0, 3, 6, 7, 10}}, Tower{15, 15, {8, 9}, {6, 7, 10, 13}}})
        for (int k = 0; k < 14; ++k) {
            // For the tower at (-15, -15), segment 1 lies at 1.5 / 14 of a turn, about 39 degrees.
            // That is toward +x and +z, and so toward the yard.
            const double angle = kTurn * (k + 0.5) / 14;
            auto wall = [&](double y) {  // in the middle of a segment
                return castle.is_solid(
                    Vec3(it.x + 3.4 * exact::cos(angle), y, it.z + 3.4 * exact::sin(angle)));
            };
            auto among = [&](const std::vector<int>& list) {
                return std::ranges::find(list, k) != list.end();
            };
            EXPECT_EQ(!wall(2.6), among(it.doors)) << it.x << " " << it.z << " segment " << k;
            EXPECT_EQ(!wall(11.5), among(it.walks)) << it.x << " " << it.z << " segment " << k;
        }
    EXPECT_TRUE(castle.is_free({-20, 1.5f, 0}, {-10, 1.5f, 0})) << "the gate";
}

TEST(Places, GatesAreOpen) {
    // Hangars and tent are looked for at fixed coordinates far from the origin, although Built
    // passes the origin as the center of both places.
    const Built stadium("estadio"), airport("aeroporto"), post("posto_militar");
    EXPECT_TRUE(stadium.is_free({0, 1.5f, 50}, {0, 1.5f, 82})) << "a tunnel from the pitch to the hall";
    // One solid point on the line is enough. It also shows that the stadium has boxes for is_solid
    // to find, without which the free tunnel would prove little.
    EXPECT_FALSE(stadium.is_free({30, 1.5f, 0}, {60, 1.5f, 0})) << "the stands";
    for (Vec3 hangar : {Vec3(-657, 1.5f, -171), Vec3(-650, 1.5f, -106)})
        EXPECT_TRUE(airport.is_free(hangar, hangar - Vec3(30, 0, 0))) << "toward the runway";
    EXPECT_TRUE(post.is_free({-9, 1.5f, -123}, {-9 + 0.6f, 1.5f, -115})) << "a tent toward the stadium";
}

TEST(Places, CavesLeaveRoomForWhoeverWalksThere) {
    struct Cave {
        std::string_view kind;
        int points;
        double from, to, bend, turns, shift;
    };
    for (const Cave& it :
         {Cave{"cavernas", 19, -27, 27, 9, 1.3, -4}, Cave{"caverna_escura", 24, -30, 30, 10, 3, 0},
          Cave{"caverna_urso", 9, -26, -2, 4, 1, 0}}) {
        std::vector<Vec3> path;
        for (int i = 0; i < it.points; ++i) {
            const double t = double(i) / (it.points - 1);
            // x runs evenly from one end to the other while z swings as a sine, with turns
            // counting half waves. In cavernas, point 0 is at x -27, z -4, and point 9, halfway,
            // at x 0 and z = 9 * sin(117 degrees) - 4, about 4.
            path.push_back(
                Vec3(lerp(it.from, it.to, t), 0, it.bend * exact::sin(it.turns * kTurn / 2 * t) + it.shift));
        }
        const Built cave(it.kind, path);
        int in_the_way = 0;
        for (size_t i = 1; i < path.size(); ++i)
            for (int k = 0; k < 4; ++k) {
                // Four points from each path point toward the next, a metre above the ground,
                // stand for whoever walks there.
                const Vec3 p = lerp(path[i - 1], path[i], float(k) / 4) + Vec3(0, 1, 0);
                for (const MapProp& rock : cave.b.props) {
                    const Aabb box = cave.b.prop_box(rock.id);
                    const Vec3 local = glm::transpose(rock.at.basis) * (p - rock.at.origin);
                    // Clamping gives the point of the rock's box nearest to the walker, or the
                    // walker's own point if it is inside, where the distance is 0. The bounds of
                    // prop_box still need the rock's scale. With a face at 1.0 and the walker at
                    // 1.4, the distance of 0.4 is below 0.5 and counts.
                    const Vec3 near = glm::clamp(local, box.min * rock.scale, box.max * rock.scale);
                    in_the_way += glm::distance(local, near) < 0.5f;
                }
            }
        EXPECT_EQ(in_the_way, 0) << it.kind;
    }
}

struct Rect {  // on the ground
    Vec3 at{0};
    // y is the half size along the rectangle's own z axis.
    Vec2 half{0};
    float yaw = 0;
    bool holds(Vec3 p) const {
        // Turning the point into the rectangle's axes makes a plain comparison enough for turned
        // houses too. The bounds are strict, so two houses that merely touch count as apart.
        const Vec3 local = glm::abs(glm::transpose(from_yaw(yaw)) * flat(p - at));
        return local.x < half.x && local.z < half.y;
    }
};
// Joins the builder's own houses with those props whose id is in models; the default empty list
// takes no prop. The yaw of a prop is read from the direction of its z axis.
std::vector<Rect> houses_of(const MapBuilder& b, std::span<const std::string_view> models = {}) {
    std::vector<Rect> all;
    for (const BuiltHouse& it : b.built) all.push_back({it.base, Vec2(it.size.x, it.size.z) * 0.5f, it.yaw});
    for (const MapProp& it : b.props) {
        const Vec3 size = b.prop_box(it.id).size() * it.scale;
        if (std::ranges::find(models, it.id) != models.end())
            all.push_back({it.at.origin, Vec2(size.x, size.z) * 0.5f, yaw_front(it.at.basis[2])});
    }
    return all;
}
// Tests points spread over one rectangle against another, in both orders of a pair: a large house
// can hold a small one between its points, and then the small one's points reveal it. A rectangle
// is told from itself by address, so two equal entries still collide. ASSERT leaves this function,
// not the calling test.
void expect_apart(const std::vector<Rect>& houses) {
    for (const Rect& a : houses)
        for (const Rect& z : houses)
            for (int i = 0; &a != &z && i <= 100; ++i) {
                // The remainder picks the column and the whole quotient the row: i = 0 is the
                // corner at minus half the size both ways, and i = 60 gives column 5 and row 5,
                // the middle.
                const Vec3 local(a.half.x * float(i % 11 / 5.0 - 1), 0, a.half.y * float(i / 11 / 5.0 - 1));
                const Vec3 p = a.at + from_yaw(a.yaw) * local;
                ASSERT_FALSE(z.holds(p))
                    << a.at.x << ", " << a.at.z << " stands in " << z.at.x << ", " << z.at.z;
            }
}

TEST(Places, TheOldVillageHasRoomForItsChurch) {
    constexpr std::string_view models[] = {"casa_velha", "ruina_pedra"};
    const Built village("vila_antiga", {}, 42);
    const std::vector<Rect> houses = houses_of(village.b, models);
    EXPECT_EQ(houses.size(), 10u + 2);
    expect_apart(houses);
    // 42 is the radius given to Built above and has to stay equal to it. The door comes out at
    // -34.44 + 7.5 = -26.94, so the line runs from z -21.94 to -28.94.
    const float door = -0.82f * 42 + 7.5f;
    EXPECT_TRUE(village.is_free({0, 1.2f, door + 5}, {0, 1.2f, door - 2})) << "into the church";
}

TEST(Places, PensHaveAGate) {
    const Built farm("fazenda_grande", {}, 38);
    ASSERT_EQ(farm.found.animal_pens.size(), 3u);
    for (const AnimalPen& pen : farm.found.animal_pens) {
        const Vec3 in = pen.center + Vec3(0, 0.5f, 0);
        // The gate is expected on the +z side: the line starts in the middle of the pen and ends 2
        // m beyond that edge.
        EXPECT_TRUE(farm.is_free(in, in + Vec3(0, 0, pen.half.y + 2))) << pen.kind;
        // The +x side has to be closed, or a pen without a fence would pass as well.
        EXPECT_TRUE(farm.is_solid(pen.center + Vec3(pen.half.x, 0.95f, 0.3f))) << pen.kind;
    }
}

TEST(Places, LondonsStreetsLeadBetweenItsHouses) {
    const Built london("londres");
    const std::vector<Rect> houses = houses_of(london.b);
    EXPECT_EQ(houses.size(), 15u + 5 + 1);
    expect_apart(houses);
    int points = 0;
    for (const MapPart& part : london.b.parts) {
        if (part.form.kind != MapForm::Kind::mesh) continue;
        for (Vec3 p : london.b.meshes[size_t(part.form.number)].positions) {
            const Vec3 at = part.at(p);
            // Height picks out the points of the streets: within 5 cm of 1.07 once the part's
            // placement is applied.
            if (std::abs(at.y - 1.07f) > 0.05f) continue;
            ++points;
            for (const Rect& house : houses) EXPECT_FALSE(house.holds(at)) << at.x << ", " << at.z;
        }
    }
    // Without this the test would also pass if no point had been checked, for instance with the
    // streets at another height.
    EXPECT_GT(points, 200);
}

TEST(Places, OneGetsOntoTheClockTowersBalconyByRope) {
    const Built london("londres");
    // Has to stop the test, since front() on an empty vector is undefined.
    ASSERT_EQ(london.b.ropes.size(), 1u);
    const MapRope& rope = london.b.ropes.front();
    EXPECT_TRUE(london.is_solid(rope.roof - Vec3(0, 0.2f, 0))) << "the floor where it arrives";
    EXPECT_TRUE(london.is_free(rope.roof + kUp, rope.tip - kUp)) << "the gap in the railing";
    const auto& chests = london.b.spots->chest_spots;
    EXPECT_TRUE(std::ranges::any_of(chests, [&](const ChestSpot& it) {
        return std::abs(it.pos.y - rope.roof.y) < 0.2f &&
               london.is_free(rope.roof + kUp * 0.5f, it.pos + kUp * 0.5f);
    }));
}

TEST(Places, EachPenOfTheZooHasOneGapToWalkThrough) {
    const Built zoo("zoologico");
    // 34 is the default radius of Built, which makes hx 29.92 and hz 26.52. Both have to change
    // together.
    constexpr float hx = 0.88f * 34, hz = 0.78f * 34;
    for (Vec2 pen : {Vec2(-0.5f, -0.45f), Vec2(0.5f, -0.45f), Vec2(-0.5f, 0.2f), Vec2(0.5f, 0.2f)}) {
        const Vec3 middle(pen.x * hx, 1.5f, pen.y * hz), half(0.31f * hx, 0, 0.25f * hz);
        int gaps = 0;
        for (Vec3 out : {Vec3(1, 0, 0), Vec3(-1, 0, 0), Vec3(0, 0, 1), Vec3(0, 0, -1)}) {
            // At right angles to out, so the loop below follows the side that out points to.
            // Facing +x, that side is twice half.z long, 13.26.
            const Vec3 along(out.z, 0, -out.x);
            const float length = 2 * std::abs(glm::dot(half, along));
            int open = 0;  // steps of 10 cm
            for (float t = 0.2f; t < length - 0.2f; t += 0.1f)
                open += !zoo.is_solid(middle + half * out + along * (t - length / 2));
            if (open == 0) continue;
            ++gaps;
            // 35 open steps of 10 cm make a gap of 3.5 m. The open steps of a side are added up,
            // so two holes in one side count as a single gap of their joint length.
            EXPECT_NEAR(open, 35, 2);
        }
        EXPECT_EQ(gaps, 1) << pen.x << " " << pen.y;
    }
}

TEST(Places, TheCemeteryIsTheSameWhateverWasDrawnBefore) {
    const Land meadow;
    // Land and radius are the same and the seeds differ, so a part placed with the builder's
    // generator would show up as a differing origin.
    const Built one(meadow, "cemiterio", 30, 1), other(meadow, "cemiterio", 30, 2);
    ASSERT_EQ(one.b.parts.size(), other.b.parts.size());
    for (size_t i = 0; i < one.b.parts.size(); ++i)
        EXPECT_EQ(one.b.parts[i].at.origin, other.b.parts[i].at.origin) << i;
}

TEST(Places, TheCemeterysFenceIsSolidWhereItHasBarsAndOpenAtItsGates) {
    const Built cemetery("cemiterio");
    for (float side : {-28.0f, 28.0f}) {
        EXPECT_TRUE(cemetery.is_free({side - 2, 1, 0}, {side + 2, 1, 0})) << "the gate";
        for (float z : {-21.0f, -3.0f, 3.0f, 21.0f})
            EXPECT_TRUE(cemetery.is_solid({side, 1, z})) << side << " " << z;
    }
    EXPECT_TRUE(std::ranges::any_of(cemetery.b.bodies, [](const MapBody& it) {
        return it.see_through && it.soft == 0.95f && it.shapes.size() > 60;
    })) << "one looks and shoots through it";
}

TEST(Places, WalkwaysOfTheFloodedVillageAreFreeAndItsHousesOpen) {
    const Built village("aldeia_alagada");
    constexpr float kHigh = 1.7f;  // [m] a metre over the planks
    const std::pair<Vec2, Vec2> walkways[] = {{{-147, 558}, {-37, 667}},
                                              {{-37, 567}, {-137, 662}},
                                              {{-28, 500}, {-37, 567}},
                                              {{15, 596}, {91, 539}}};
    for (const auto& [from, to] : walkways)
        EXPECT_TRUE(village.is_free({from.x, kHigh, from.y}, {to.x, kHigh, to.y})) << from.x << " " << from.y;
    for (const ChestSpot& chest : village.b.spots->chest_spots) {
        // Turned by the chest's yaw, this point lies 1.8 to one side and 7.7 along z from the
        // chest, so the line back to it runs at a slant.
        const Vec3 before_the_door = chest.pos + from_yaw(chest.yaw) * Vec3(-1.8f, 0, 2.7f + 5);
        EXPECT_TRUE(village.is_free(before_the_door + Vec3(0, 1, 0), chest.pos + Vec3(0, 1, 0)))
            << chest.pos.x << " " << chest.pos.z;
    }
}

TEST(Places, LifeguardsLeaveTheirDoorOpen) {
    const Built beach(Shore(), "praia");
    ASSERT_EQ(beach.b.ladders.size(), 2u);
    for (const MapLadder& ladder : beach.b.ladders) {
        const auto chest = std::ranges::find_if(beach.b.spots->chest_spots, [&](const ChestSpot& it) {
            return flat_distance(it.pos, ladder.foot) < 3;
        });
        // Guards the dereference below: without a chest within 3 m of the ladder, the search
        // returns the end iterator.
        ASSERT_NE(chest, beach.b.spots->chest_spots.end());
        EXPECT_TRUE(beach.is_free(ladder.foot + Vec3(0, 4, 0), chest->pos + Vec3(0, 0.8f, 0)));
    }
}

// On a quay it would hang over the sea.
TEST(Wear, LiesOnThePavement) {
    MapBuilder b(1);
    const Vec2 half(8, 73);
    PavedField quay;
    quay.size = 2.0f * half;
    wear(b, quay);
    ASSERT_FALSE(b.parts.empty());
    for (const MapPart& it : b.parts)
        for (Vec2 corner : {Vec2(-1, -1), Vec2(-1, 1), Vec2(1, -1), Vec2(1, 1)}) {
            // The absolute value folds the corners into one quadrant, so one comparison covers the
            // four edges. This takes the field as lying around the origin: 16 by 146 reaches 8 and
            // 73 to each side.
            const Vec3 p = glm::abs(it.at(it.form.size * Vec3(corner.x / 2, 0, corner.y / 2)));
            EXPECT_TRUE(p.x <= half.x && p.z <= half.y) << p.x << ", " << p.z;
        }
}

}  // namespace
}  // namespace game
