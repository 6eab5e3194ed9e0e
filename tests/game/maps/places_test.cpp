// The named places, each alone on a meadow: what a match finds there, and that one gets in.
#include "game/maps/places/places.h"

#include <gtest/gtest.h>

#include "engine/base/exact.h"

namespace game {
namespace {

struct CaveLand : Land {
    std::vector<Vec3> path;
    const std::vector<Vec3>& cave_path(Vec3) const override { return path; }
};

struct Built {
    MapBuilder b{20261019};
    CaveLand land;
    Found found;
    bool known = false;
    explicit Built(std::string_view kind, std::vector<Vec3> cave = {}) {
        land.path = std::move(cave);
        known = Places(b, land, found).build(kind, Vec3(0), 34);
    }

    int chests(bool rare) const {
        return int(std::ranges::count(b.spots->chest_spots, rare, &ChestSpot::rare));
    }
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
    for (const Case& it : {Case{"estadio", 15, 0}, Case{"castelo", 12, 0}, Case{"posto_militar", 7, 2},
                           Case{"parque_eolico", 9, 0}, Case{"navio_encalhado", 3, 2}}) {
        const Built place(it.kind);
        EXPECT_GE(place.chests(false), it.ordinary) << it.kind;
        EXPECT_GE(place.chests(true), it.rare) << it.kind;
    }
    EXPECT_GE(Built("aeroporto").chests(true), 6);
    EXPECT_GE(Built("porto").chests(true), 4);
    EXPECT_GE(Built("farol").chests(true), 2);
    EXPECT_GE(Built("canteiro_obras").chests(true), 2);
    EXPECT_GE(Built("estacao_radar").chests(true), 2);
}

TEST(Places, LatePlacesShiftNothingBuiltAfterThem) {
    const uint64_t untouched = MapBuilder(20261019).rng.state();
    for (std::string_view kind :
         {"castelo", "ponto", "posto_militar", "parque_eolico", "canteiro_obras", "porto", "navio_encalhado",
          "farol", "aeroporto", "estacao_radar", "estadio"})
        EXPECT_EQ(Built(kind).b.rng.state(), untouched) << kind;
    const Built none("nowhere");
    EXPECT_FALSE(none.known);
    EXPECT_EQ(none.b.rng.state(), untouched);
}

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
    const Built stadium("estadio"), airport("aeroporto"), post("posto_militar");
    EXPECT_TRUE(stadium.is_free({0, 1.5f, 50}, {0, 1.5f, 82})) << "a tunnel from the pitch to the hall";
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
            path.push_back(
                Vec3(lerp(it.from, it.to, t), 0, it.bend * exact::sin(it.turns * kTurn / 2 * t) + it.shift));
        }
        const Built cave(it.kind, path);
        int in_the_way = 0;
        for (size_t i = 1; i < path.size(); ++i)
            for (int k = 0; k < 4; ++k) {
                const Vec3 p = lerp(path[i - 1], path[i], float(k) / 4) + Vec3(0, 1, 0);
                for (const MapProp& rock : cave.b.props) {
                    const Aabb box = cave.b.prop_box(rock.id);
                    const Vec3 local = glm::transpose(rock.at.basis) * (p - rock.at.origin);
                    const Vec3 near = glm::clamp(local, box.min * rock.scale, box.max * rock.scale);
                    in_the_way += glm::distance(local, near) < 0.5f;
                }
            }
        EXPECT_EQ(in_the_way, 0) << it.kind;
    }
}

}  // namespace
}  // namespace game
