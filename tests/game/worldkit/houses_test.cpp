// Houses of every size as soldiers find them: a capsule walks in by the door, up to the top and out again, and no
// corner in which it could stand is shut off. HOUSES=200-299 tries those.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>

#include "game/worldkit/builder/building.h"
#include "game/worldkit/builder/rooms.h"
#include "tests/support/on_foot.h"

namespace game {
namespace {

struct House {
    // Everything about a house comes from its seed, so a failing number can be built again. The
    // draws are taken in a fixed order; adding or moving one changes the houses that the seeds
    // stand for.
    explicit House(uint64_t seed, double damage = 0) : b(seed) {
        Rng rng(seed * 7919 + 1);
        const int storeys = rng.whole(1, 5);
        size.x = float(rng.real(5, 18));
        size.z = float(rng.real(5, 18));
        size.y = float(storeys * rng.real(2.8, 3.6));
        const double yaw = rng.real(-kPi, kPi);
        BuildingOptions options;
        options.favela = rng.real() < 0.2;
        options.escada_x = rng.real() < 0.3;
        options.doors = rng.whole(1, 2);
        options.damage = damage;
        // Half of the houses leave `pitched` unset, and for those the second number is not drawn.
        if (rng.real() < 0.5) options.pitched = rng.real() < 0.4;
        place = {from_yaw(float(yaw)), Vec3(0)};
        building(b, Vec3(0), size, MapBuilder::WALL_A, yaw, Pattern::PLASTER, options);

        // The upper side of this slab is at y = 0, the level on which the house is built.
        world.add<StaticBody>().add_shape(box_shape({80, 1, 80}), {Mat3(1), {0, -0.5f, 0}});
        // Copies the builder's bodies into the world as plain static boxes, so that the walker and
        // the mesh meet the same shapes.
        for (const MapBody& from : b.bodies) {
            auto body = make<StaticBody>();
            for (const MapBody::Piece& piece : from.shapes)
                body->add_shape(box_shape(piece.form.size), piece.at);
            body->set_local(from.at);
            world.add(std::move(body));
        }
        for (const MapProp& prop : b.props) {
            // The box is in the prop's own measure: size and centre are scaled here, while
            // `prop.at` places it.
            Aabb box = b.prop_box(prop.id);
            if (!prop.collide || box.empty()) continue;
            box.max.y = std::max(box.max.y, 1.0f);  // the walker goes round low tables too
            auto body = make<StaticBody>();
            body->add_shape(box_shape(box.size() * prop.scale), {Mat3(1), box.center() * prop.scale});
            body->set_local(prop.at);
            world.add(std::move(body));
        }
        // Must come last, since the mesh is baked from the bodies that are in the world by now.
        look_for_ways(nav::FINE_CELL);
    }

    // Bakes anew and replaces the earlier mesh, so it can be called again with another cell size.
    // The builder's links are not part of the geometry and have to be added each time.
    void look_for_ways(float cell) {
        mesh = std::make_unique<NavMesh>(bake_tiles(nav_geometry(world), cell), cell);
        std::vector<NavMesh::Link> links;
        for (const NavLink& link : b.nav_links) links.push_back({link.from, link.to});
        mesh->add_links(links);
    }

    // Where the highest flight ends; none without stairs.
    std::optional<Vec3> top() const {
        std::optional<Vec3> best;
        for (const NavLink& link : b.nav_links)
            if (link.to.y - link.from.y > 1.5f && (!best || link.to.y > best->y)) best = link.to;
        return best;
    }
    // Four metres in front of the house's +z side, turned with the house.
    Vec3 outside() const { return place(Vec3(0, 0, size.z / 2 + 4)); }

    float walk(Vec3 from, Vec3 to) { return left_on_foot(world, *mesh, from, to); }
    // Asks the mesh alone, without moving anybody. No way at all, a way that stops short of `to`,
    // or one longer than `longest` counts as not reached.
    bool reaches(Vec3 from, Vec3 to, float reach, float longest = kInfinity) const {
        const std::vector<Vec3> way = mesh->path(from, to);
        float length = 0;
        for (size_t i = 1; i < way.size(); ++i) length += glm::distance(way[i - 1], way[i]);
        return !way.empty() && glm::distance(way.back(), to) < reach && length < longest;
    }

    // What is out of reach: the top and the way back, the rooms by the front door, both sides of every doorway, the
    // chests.
    std::string faults() {
        std::string all;
        auto expect = [&](bool reached, const char* what, Vec3 at) {
            // Reported in the house's own frame, so the numbers can be compared with its plan
            // whatever its yaw.
            at = place.inverse()(at);
            if (!reached) all += fmt::format("\n{} at {:.2f} {:.2f} {:.2f}", what, at.x, at.y, at.z);
        };
        if (const std::optional<Vec3> highest = top()) {
            // The stairs are really walked, up and down, as a way on the mesh does not prove that
            // a capsule gets through.
            expect(walk(outside(), *highest) < 0.7f, "the top", *highest);
            expect(walk(*highest, outside()) < 0.7f, "the way down", *highest);
        }
        const Vec3 hall = place(Vec3(_door_u(size.x), 0.04f, size.z / 2 - 1.3f));
        // The hall is 1.3 m inside the front, 5.3 m deeper than the start. The limit of 8 m
        // rejects a way that goes round and enters by another door.
        expect(reaches(outside(), hall, 0.6f, 8), "by the front door", hall);
        for (const NavLink& link : b.nav_links)
            for (Vec3 end : {link.from, link.to})
                expect(reaches(outside(), end, 0.6f), "doorway or stairs", end);
        for (const ChestSpot& chest : b.spots->chest_spots)
            if (!chest.on_roof || top())  // ladders are no ways
                expect(reaches(outside(), chest.pos, 2), "chest", chest.pos);
        return all;
    }

    Game game;
    Game::Use use{game};
    MapBuilder b;
    Vec3 size{0};
    Transform place;
    Placed& world = game.root().add<Placed>();
    std::unique_ptr<NavMesh> mesh;
};

TEST(Houses, CanBeEnteredAndClimbedAndLeft) {
    int first = 0, last = 109, with_stairs = 0;
    // A lone number replaces only `first`; the end of the range then stays at 109.
    if (const char* asked = std::getenv("HOUSES")) std::sscanf(asked, "%d-%d", &first, &last);
    for (int seed = first; seed <= last; ++seed) {
        House house{uint64_t(seed)};
        with_stairs += house.top().has_value();
        std::string faults = house.faults();
        if (!faults.empty()) {  // a way hardly wider than a soldier may be lost between coarse cells
            house.look_for_ways(nav::TILE / 355);
            faults = house.faults();
        }
        EXPECT_EQ(faults, "") << "house " << seed << ", " << house.size.x << " x " << house.size.y << " x "
                              << house.size.z;
    }
    // Guards the test itself: if `top()` found hardly any stairs, the climbs would be skipped
    // without a word. By default more than 36 of 110 houses need them.
    EXPECT_GT(with_stairs, (last - first) / 3);
}

TEST(Houses, ChestsInRuinsLieWhereTheFloorsStillLead) {
    int chests = 0, upstairs = 0;
    for (int seed = 0; seed < 40; ++seed) {
        // Damage runs from 0.3 to 1.0 in eight steps, five seeds for each.
        House ruin{uint64_t(seed), 0.3 + 0.1 * (seed % 8)};
        ruin.look_for_ways(nav::TILE / 355);
        for (const ChestSpot& chest : ruin.b.spots->chest_spots) {
            EXPECT_TRUE(ruin.reaches(ruin.outside(), chest.pos, 2))
                << "house " << seed << ", " << chest.pos.x << " " << chest.pos.y << " " << chest.pos.z;
            ++chests, upstairs += chest.pos.y > 1;
        }
    }
    // Without these totals the test would also pass if ruins had no chests, or none above the
    // ground floor.
    EXPECT_GT(chests, 60);
    EXPECT_GT(upstairs, 10);
}

}  // namespace
}  // namespace game
