// Houses of every size as soldiers find them: a capsule walks in by the door, up to the top and out again, and no
// corner in which it could stand is shut off. HOUSES=10000 tries so many.
#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/nav/nav.h"
#include "game/worldkit/builder/building.h"
#include "tools/gallery/walker.h"

namespace game {
namespace {

using gallery::Walker;

struct House {
    explicit House(uint64_t seed) : b(seed) {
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
        if (rng.real() < 0.5) options.pitched = rng.real() < 0.4;
        place = {from_yaw(float(yaw)), Vec3(0)};
        building(b, Vec3(0), size, MapBuilder::WALL_A, yaw, Pattern::PLASTER, options);

        world.add<StaticBody>().add_shape(box_shape({80, 1, 80}), {Mat3(1), {0, -0.5f, 0}});
        for (const MapBody& from : b.bodies) {
            auto body = make<StaticBody>();
            for (const MapBody::Piece& piece : from.shapes)
                body->add_shape(box_shape(piece.form.size), piece.at);
            body->set_local(from.at);
            world.add(std::move(body));
        }
        for (const MapProp& prop : b.props) {
            const Aabb box = b.prop_box(prop.id);
            if (!prop.collide || box.empty()) continue;
            auto body = make<StaticBody>();
            body->add_shape(box_shape(box.size() * prop.scale), {Mat3(1), box.center() * prop.scale});
            body->set_local(prop.at);
            world.add(std::move(body));
        }
        constexpr float cell = nav::TILE / 213;  // fine enough for ways hardly wider than he is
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
    Vec3 outside() const { return place(Vec3(0, 0, size.z / 2 + 4)); }

    // How near it comes, on its own feet.
    float walk(Vec3 from, Vec3 to) {
        const std::vector<Vec3> way = mesh->path(from, to);
        if (way.empty()) return kInfinity;
        Walker& walker = world.add<Walker>();
        walker.set_position(way.front() + Vec3(0, 0.1f, 0));
        size_t next = 0;
        for (int step = 0; step < 60 * 90 && next < way.size(); ++step) {
            const Vec3 ahead = way[next] - walker.world_position();
            if (glm::length(flat(ahead)) < 0.2f) {
                ++next;
                continue;
            }
            walker.direction = normalise(flat(ahead));
            game.turn(kStep);
        }
        const float left = glm::distance(walker.world_position(), to);
        walker.free_now();
        return left;
    }

    // Both sides of every doorway, and the chests.
    struct Goal {
        const char* what;
        Vec3 at;
        float reach;  // [m]
    };
    std::vector<Goal> goals() const {
        std::vector<Goal> all;
        for (const NavLink& link : b.nav_links)
            for (Vec3 end : {link.from, link.to}) all.push_back({"doorway or stairs", end, 0.6f});
        for (const ChestSpot& chest : b.spots->chest_spots)
            if (!chest.on_roof || top()) all.push_back({"chest", chest.pos, 2});  // ladders are no ways
        return all;
    }
    bool reaches(const Goal& goal) const {
        const std::vector<Vec3> way = mesh->path(outside(), goal.at);
        return !way.empty() && glm::distance(way.back(), goal.at) < goal.reach;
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
    const char* asked = std::getenv("HOUSES");
    const int count = asked ? std::atoi(asked) : 110;
    int with_stairs = 0;
    for (int seed = 0; seed < count; ++seed) {
        House house{uint64_t(seed)};
        SCOPED_TRACE(testing::Message() << "house " << seed << ", " << house.size.x << " x " << house.size.y
                                        << " x " << house.size.z);
        if (const std::optional<Vec3> top = house.top()) {
            ++with_stairs;
            EXPECT_LT(house.walk(house.outside(), *top), 0.7f) << "up";
            EXPECT_LT(house.walk(*top, house.outside()), 0.7f) << "down";
        }
        for (const House::Goal& goal : house.goals()) {
            const Vec3 at = house.place.inverse()(goal.at);
            EXPECT_TRUE(house.reaches(goal)) << goal.what << " at " << at.x << ' ' << at.y << ' ' << at.z;
        }
    }
    EXPECT_GT(with_stairs, count / 3);
}

}  // namespace
}  // namespace game
