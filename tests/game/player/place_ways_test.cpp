// The ways of the named places: bots find one to every chest that stands within reach, and the player's own keys lead
// along it, through gaps, doors and up the stairs.
#include "engine/base/printf_text.h"
#include "engine/nav/nav.h"
#include "game/maps/places/places.h"
#include "tests/game/player/player_test.h"

namespace game {
namespace {

// Builds a named place as solid bodies, bakes a navigation mesh from them and walks the player
// along the ways it finds. Each visit gives the starting points, the part of the place to build
// and how many spots must be reached. Everything is shifted so that the middle of the visit lies
// at the origin, so bodies, links, starts and targets must all have it subtracted, and it is added
// again for messages. A spot counts only if the mesh leads to it and the player really arrives by
// key.
struct Visit {
    std::string_view kind;
    std::vector<Vec3> from;  // where the player may set out
    int spots;               // that the player reaches at least: chests, and what is named here
    std::vector<Vec3> besides = {};
    float ground = 0;  // [m] level ground under all of it
    Vec3 middle{0};    // of what is walked through,
    float reach = 45;  // [m] so far round it
};

void PrintTo(const Visit& it, std::ostream* out) { *out << it.kind; }

class PlaceWays : public PlayerTest, public testing::WithParamInterface<Visit> {
protected:
    void build(const MapBuilder& b, Vec3 middle, float reach) {
        for (const MapBody& from : b.bodies) {
            if (!(from.layer & MapBuilder::SOLID_LAYER)) continue;
            auto body = make<StaticBody>();
            for (const MapBody::Piece& piece : from.shapes) {
                // The length of the piece is added to the reach, so that a long wall whose centre
                // lies outside but which extends inwards is kept: with a reach of 45 m and a
                // length of 30 it counts up to 75 m.
                if (flat_distance(from.at(piece.at.origin), middle) > reach + glm::length(piece.form.size))
                    continue;
                const bool round = piece.form.kind == MapForm::Kind::cylinder;
                if (!round && piece.form.kind != MapForm::Kind::box) continue;
                const Vec3 size = piece.form.size;
                // Cylinders become square boxes with sides of 1.8 times size.x.
                body->add_shape(box_shape(round ? Vec3(1.8f * size.x, size.y, 1.8f * size.x) : size),
                                piece.at);
            }
            body->set_local({from.at.basis, from.at.origin - middle});
            world.add(std::move(body));
        }
    }
    // Along the corners of a way; false when the player gets stuck.
    bool walk(std::span<const Vec3> way) {
        hold("move_forward");
        for (const Vec3 corner : way) {
            constexpr float kNear = 0.35f, kSlowest = 1.5f;  // [m], [m/s]
            // Time allowed for this corner: at the slowest pace plus one second, so 6 m give 5 s.
            // Whoever needs longer is stuck.
            float left = flat_distance(feet(), corner) / kSlowest + 1;
            while (flat_distance(feet(), corner) > kNear) {
                // Turned anew at each step, so that a player who slides along a wall still heads
                // for the corner.
                player->set_yaw(yaw_forward(corner - feet()));
                steps(1);
                // The key is let go on this way out too, or the next attempt would start with the
                // player already walking.
                if ((left -= kStep) < 0) return let_go("move_forward"), false;
            }
        }
        let_go("move_forward");
        return true;
    }
};

TEST_P(PlaceWays, LeadToTheChests) {
    const Visit visit = GetParam();
    MapBuilder b(20261019);
    // Must be set before the place is built, as the builder asks for the ground while it works.
    b.ground_height = [&](Vec3) { return visit.ground; };
    struct Shore : Land {
        Shore() { drawn_coast = true; }
        double coast_dist(Vec3) const override { return -20; }
    } const land;
    Found found;
    Places(b, land, found).build(visit.kind, Vec3(0), 36);
    world.find<StaticBody>()->free();  // the floor of all these tests may lie higher
    steps(1);
    // The block is 1 m thick and placed by its underside, so its top is level with the ground: for
    // -1.8 it reaches from -2.8 to -1.8.
    block({3 * visit.reach, 1, 3 * visit.reach}, {0, visit.ground - 1, 0});
    build(b, visit.middle, visit.reach);
    steps(2);
    NavMesh mesh(bake_tiles(nav_geometry(world), nav::FINE_CELL), nav::FINE_CELL);
    std::vector<NavMesh::Link> links;
    // The links come in the coordinates of the place and are shifted like the bodies from which
    // the mesh was baked.
    for (const NavLink& it : b.nav_links) links.push_back({it.from - visit.middle, it.to - visit.middle});
    mesh.add_links(links);

    std::vector<Vec3> spots = visit.besides;
    for (const ChestSpot& chest : b.spots->chest_spots)
        if (flat_distance(chest.pos, visit.middle) < visit.reach)
            spots.push_back(chest.pos + from_yaw_front(chest.yaw) * 0.9f);
    int reached = 0;
    std::string missed;
    for (const Vec3 spot : spots) {
        const Vec3 target = spot - visit.middle;
        // Holds the reason of the latest failure and is emptied on arrival, so an empty text means
        // reached. The starts are tried in turn until one succeeds.
        std::string why = "no way to";
        for (const Vec3 from : visit.from) {
            const std::vector<Vec3> way = mesh.path(from - visit.middle, target);
            // The mesh may return a way that stops short of the target; one that ends more than
            // 1.2 m off counts as none.
            if (way.empty() || glm::distance(way.back(), target) > 1.2f) {
                const Vec3 end = way.empty() ? Vec3(0) : way.back() + visit.middle;
                why = printf_text("a way ends at %.1f %.1f %.1f before", end.x, end.y, end.z);
                continue;
            }
            place(way.front() + Vec3(0, 0.1f, 0));
            // The first corner is where the player was just placed and is left out. walk()
            // measures only flat distance, so the height is compared here: otherwise standing one
            // floor below the chest would count.
            const bool arrived = walk(std::span(way).subspan(1)) && std::abs(feet().y - target.y) < 0.8f;
            const Vec3 end = feet() + visit.middle;
            why = arrived ? "" : printf_text("stuck at %.1f %.1f %.1f on the way to", end.x, end.y, end.z);
            player->free();
            steps(1);
            if (arrived) break;
        }
        reached += why.empty();
        if (!why.empty()) missed += printf_text("%s %.1f %.1f %.1f\n", why, spot.x, spot.y, spot.z);
    }
    // Not every spot has to be reached, only the number named in the visit; the missed ones are
    // listed with their reasons.
    EXPECT_GE(reached, visit.spots) << missed;
}
// The number covers chests and named places together: the zoo names four and asks for six, so at
// least two chests must be among them.
INSTANTIATE_TEST_SUITE_P(
    All, PlaceWays,
    testing::Values(
        Visit{"zoologico", {{0, 0, 40}}, 6, {{-16, 0, -17}, {16, 0, -17}, {-16, 0, 1}, {16, 0, 1}}},
        Visit{"cemiterio", {{-34, 0, 0}}, 4}, Visit{"castelo", {{-19, 0, 0}}, 12},
        Visit{.kind = "parque_eolico", .from = {{0, 0, 0}}, .spots = 4, .middle = {0, 0, 10}},
        Visit{.kind = "estacao_radar",
              .from = {{-289, 0, -200}},
              .spots = 6,
              .middle = {-270, 0, -240},
              .reach = 90},
        Visit{.kind = "aldeia_alagada",
              .from = {{-28, 0.7f, 503},
                       {-127, 0.7f, 527},
                       {-40, -1.8f, 590},
                       {-170, -1.8f, 600}},  // wading below the walkways
              .spots = 14,
              .ground = -1.8f,
              .middle = {-40, 0, 610},
              .reach = 160}));

}  // namespace
}  // namespace game
