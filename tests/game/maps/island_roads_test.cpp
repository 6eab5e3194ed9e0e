// The island's roads lead everywhere, past what stands beside them, and bots find the shortest way along them.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <queue>

#include "engine/base/rng.h"
#include "game/maps/island/island.h"
#include "tests/game/maps/packed_island.h"

namespace game {
namespace {

// An empty way or a single point comes to 0, for the sum starts at the second point.
double length_of(const std::vector<Vec3>& way) {
    double sum = 0;
    for (size_t i = 1; i < way.size(); ++i) sum += glm::distance(way[i - 1], way[i]);
    return sum;
}

// Every point of every road, joined to the next and to those of other roads beside it.
class AllPoints {
public:
    // points, line_of and ways grow in step, so one index names the same point in all three.
    // Neighbours along a road are joined while it is read.
    explicit AllPoints(const Roads& roads) {
        for (const RoadLine& line : roads.road_lines())
            for (size_t i = 0; i < line.pts.size(); ++i) {
                points.push_back(line.pts[i]), line_of.push_back(&line);
                ways.emplace_back();
                if (i) join(points.size() - 2, points.size() - 1);
            }
        // Joining across roads waits until all are read. Points of two roads count as one junction
        // below 6.5 apart, since they need not coincide. Within one road only points under 0.01
        // apart are joined: that closes a ring whose last point repeats its first, without cutting
        // corners in tight bends.
        for (size_t a = 0; a < points.size(); ++a)
            for (size_t b = a + 1; b < points.size(); ++b)
                if (glm::distance(points[a], points[b]) < (line_of[a] == line_of[b] ? 0.01f : 6.5f))
                    join(a, b);
    }
    // Dijkstra's search: the length of the shortest way from start to each point, indexed like
    // points, with kInfinity left where none leads.
    std::vector<double> from(size_t start) const {
        std::vector<double> far(points.size(), kInfinity);
        std::priority_queue<std::pair<double, size_t>, std::vector<std::pair<double, size_t>>, std::greater<>>
            open;
        open.push({far[start] = 0, start});
        while (!open.empty()) {
            const auto [length, here] = open.top();
            open.pop();
            // A point is pushed again whenever a shorter way to it turns up. Its older, longer
            // entries stay in the queue and are skipped here.
            if (length > far[here]) continue;
            for (size_t to : ways[here])
                if (const double sum = length + glm::distance(points[here], points[to]); sum < far[to])
                    open.push({far[to] = sum, to});
        }
        return far;
    }
    std::vector<Vec3> points;

private:
    void join(size_t a, size_t b) { ways[a].push_back(b), ways[b].push_back(a); }
    // Compared by address alone, to tell whether two points belong to one road.
    std::vector<const RoadLine*> line_of;
    std::vector<std::vector<size_t>> ways;
};

TEST(IslandRoads, AllAreOneNetAndTheWayAlongItIsTheShortest) {
    const Roads& roads = packed_island().roads;
    ASSERT_EQ(roads.road_lines().size(), 34u);
    const AllPoints all(roads);
    // The seed is fixed. One search from each of 60 starts serves ten goals, so 600 pairs are
    // compared.
    Rng rng(3);
    for (int i = 0; i < 60; ++i) {
        const size_t start = rng.next() % all.points.size();
        const std::vector<double> far = all.from(start);
        for (int k = 0; k < 10; ++k) {
            const size_t goal = rng.next() % all.points.size();
            // A goal out of reach must stop the test here, for kInfinity as a bound below would
            // let any route pass.
            ASSERT_LT(far[goal], 1e6)
                << fmt::format("no way from {:.0f}, {:.0f} to {:.0f}, {:.0f}", all.points[start].x,
                               all.points[start].z, all.points[goal].x, all.points[goal].z);
            const auto route = roads.road_route(all.points[start], all.points[goal], 80);
            // One per cent and 0.1 of slack: where the shortest way is 500, the route may measure
            // 505.1.
            EXPECT_LE(length_of(route), far[goal] * 1.01 + 0.1)
                << fmt::format("from {:.0f}, {:.0f} to {:.0f}, {:.0f}", all.points[start].x,
                               all.points[start].z, all.points[goal].x, all.points[goal].z);
        }
    }
}

TEST(IslandRoads, RoundTheRingTheWayCrossesWhereItCloses) {
    const Roads& roads = packed_island().roads;
    const Vec3 c = packed_island().stadium_c;
    // Both ends lie about 146 from c and 40 from each other. A full circle there is some 920 long,
    // so 40 within 2 leaves no room for going the other way round.
    const auto route = roads.road_route(c + Vec3(145, 0, -20), c + Vec3(145, 0, 20), 80);
    EXPECT_NEAR(length_of(route), 40, 2);
}

TEST(IslandRoads, NoRoadLeadsThroughAPlaceThatStandsClosed) {
    // What a car cannot cross: castle hill, favela, army fence, quarry, both other bases' yards.
    struct Closed {
        const char* name;
        Vec3 at;
        double radius;
    };
    // Each radius must be free of roads, less 1 of slack: at the favela's middle, 95 asks for a
    // road_dist above 94.
    for (const Closed& it : {Closed{"castle hill", {511, 0, 236}, 66},
                             {"favela", {-510, 0, 67}, 95},
                             {"radar", {-262, 0, -240}, 110},
                             {"quarry", {-186, 0, -485}, 34},
                             {"Base Oeste", {-427, 0, -278}, 14},
                             {"Base Leste", {440, 0, -127}, 14},
                             {"zoo", {174, 0, 404}, 28},
                             {"cemetery", {364, 0, 236}, 22},
                             {"ruins", {17, 0, -355}, 18}})
        EXPECT_GT(packed_island().roads.road_dist(it.at), it.radius - 1) << it.name;
}

}  // namespace
}  // namespace game
