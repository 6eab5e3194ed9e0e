// The old village: stone houses in a ring round a fire, a church with its tower, a barn.
#include "engine/base/exact.h"
#include "game/maps/places/belfry.h"

namespace game {
namespace {

using P = Pattern;
using Map = MapBuilder;

// Lays out a village in its own frame round a fire, with houses fitted in where there is room. The
// list of lots is the shared state: it starts with the ground of the church, the way to its door,
// the barn and the lookout, and ring_of_houses adds the lot of each house it sets. free_lot tests
// candidates against that list and the roads, with apart judging the overlap. Places::vila_antiga
// creates the Village and calls its builders in turn. Houses and carts draw from one generator, so
// the order and number of draws shape the result.
struct Lot {  // what a house takes of the ground
    Vec3 at{0};
    Vec2 half{0};  // across and along
    double yaw = 0;
};

// Two turned rectangles are apart if their shadows on one of the four side directions leave more
// than the gap between them. With yaw 0, halves of 3 and a gap of 1.6, the centres must lie over
// 7.6 apart along x or z. Near corners the test is strict: it can refuse lots whose true distance
// exceeds the gap.
bool apart(const Lot& a, const Lot& z, double gap) {
    for (double yaw : {a.yaw, a.yaw + kTurn / 4, z.yaw, z.yaw + kTurn / 4}) {
        const Vec3 axis = from_yaw_front(float(yaw));
        auto reach = [&](const Lot& it) {
            const Mat3 own = from_yaw(float(it.yaw));
            return it.half.x * std::abs(glm::dot(own[0], axis)) +
                   it.half.y * std::abs(glm::dot(own[2], axis));
        };
        if (std::abs(glm::dot(a.at - z.at, axis)) > reach(a) + reach(z) + gap) return true;
    }
    return false;
}

struct Village {
    Site s;
    double r;
    MapBuilder& b = s.b;
    // These initialisers read r and one another, so the fields must stay in this order. The tower
    // is 3.6 wide, so the offset 9.3 puts its back at 7.5, flush with the front of the nave.
    Vec3 church = Vec3(0, 0, -0.82 * r), tower = church + Vec3(2.7f, 0, 9.3f),
         barn = Vec3(0.85 * r, 0, 0.2 * r), lookout = Vec3(-0.85 * r, 0, -0.35 * r);
    // Halves and yaw repeat the sizes given in build_church and build_barn; change them together,
    // or houses will be fitted round the wrong ground.
    std::vector<Lot> lots = {{church, {4.5f, 7.5f}},
                             {church + Vec3(0, 0, 11), {4.5f, 4}},  // the way to its door
                             {barn, {5, 4}, -kTurn / 4},
                             {lookout, {2.5f, 3.5f}}};

    double luck(double from, double to) { return b.rng.real(from, to); }
    void fire();
    void ring_of_houses();
    Lot free_lot(double angle, double away, Vec2 half);
    void build_church();
    void build_barn();
    void well();
    void carts();
    void fences();
};

void Village::fire() {
    s.cylinder(Vec3(0), 1.4, 0.35, Map::STONE, 10, P::STONE);
    s.seen_cylinder({0, 2.6f, 0}, 0.14, 5.2, Map::WOOD, P::WOOD, 6);
    for (int i = 0; i < 6; ++i)
        s.seen({0, 0.45f, 0}, {0.18f, 0.18f, 2.2f}, Map::WOOD.darkened(0.3f), P::WOOD,
               {0.3f, kTurn / 6 * i, 0});
    s.lamp({0, 1, 0});
}

// As drawn, or as near to it as there is room.
Lot Village::free_lot(double angle, double away, Vec2 half) {
    constexpr double kGap = 1.6, kNearest = 0.5, kFarthest = 0.78;  // [m]; shares of the radius
    constexpr int kSteps = 8;
    auto lot = [&](double a, double d) {
        const Vec3 out(exact::cos(a), 0, exact::sin(a));
        return Lot{out * float(d), half, yaw_front(-out)};
    };
    // Samples nine points, the corners, the middles of the sides and the centre, since a road can
    // cross a side while missing the corners.
    auto off_roads = [&](const Lot& it) {
        for (float x : {-1.0f, 0.0f, 1.0f})
            for (float z : {-1.0f, 0.0f, 1.0f})
                if (s.places.m.roads.road_dist(
                        s(it.at + from_yaw(float(it.yaw)) * Vec3(x * it.half.x, 0, z * it.half.y))) < kGap)
                    return false;
        return true;
    };
    auto is_free = [&](const Lot& it) {
        return off_roads(it) &&
               std::ranges::all_of(lots, [&](const Lot& other) { return apart(it, other, kGap); });
    };
    // Distance varies before angle, so a house keeps its drawn direction if any distance there
    // fits. Step -1 is the drawn distance, then steps 0 to 8 go from 0.5 to 0.78 of r. Turns give
    // offsets 0, +0.06, -0.06, +0.12 and so on to -0.48. No random numbers are drawn, so the
    // search leaves later draws alone.
    for (int turn = 0; turn <= 2 * kSteps; ++turn)
        for (int step = -1; step <= kSteps; ++step) {
            const double a = angle + (turn % 2 ? 0.06 : -0.06) * ((turn + 1) / 2);
            const Lot it = lot(a, step < 0 ? away : r * lerp(kNearest, kFarthest, double(step) / kSteps));
            if (is_free(it)) return it;
        }
    // With no free place the drawn lot is returned even though it overlaps something.
    return lot(angle, away);
}

void Village::ring_of_houses() {
    constexpr double kAngles[] = {0, 0.7, 1.3, 2, 2.6, 3.3, 3.9, 4.6, 5.2, 5.8};
    constexpr double kOldHouse = 0.85;  // of its size
    for (int i = 0; i < 10; ++i) {
        const double angle = kAngles[i] + luck(-0.1, 0.1);
        const double away = r * luck(0.5, 0.78);
        // Width, height, depth and tint are drawn even for the houses that use a model and ignore
        // them, so swapping a model in or out leaves the later draws in this loop as they were.
        const double width = luck(6, 9);
        const double height = Map::FLOOR_H * b.rng.whole(1, 2);
        const double depth = luck(6, 8);
        const double tint = luck(0, 0.15);
        const std::string_view model = i == 5 ? "casa_velha" : i == 3 || i == 7 ? "ruina_pedra" : "";
        const double scale = i == 5 ? kOldHouse : 1;
        const Vec3 size =
            model.empty() ? Vec3(width, height, depth) : b.prop_box(model).size() * float(scale);
        const Lot lot = free_lot(angle, away, Vec2(size.x, size.z) * 0.5f);
        // Added before the next turn of the loop, so that later houses keep clear of this one.
        lots.push_back(lot);
        const Site at = s.within(lot.at, lot.yaw);
        if (model.empty())
            at.house(Vec3(0), size, Map::STONE.lightened(float(tint)), 0, P::STONE,
                     {.pitched = height == Map::FLOOR_H});
        else
            at.prop(model, Vec3(0), 0, scale);
    }
}

void Village::build_church() {
    constexpr double kTower = 12, kWide = 3.6;  // [m]
    const SiteHouse nave = s.house(church, {9, 6, 15}, Map::STONE.lightened(0.1f), 0, P::STONE,
                                   {.pitched = true, .doors = 1, .sem_moveis = true});
    s.places._church_inside(nave, nave.in.center, nave.in.yaw, nave.width, nave.depth);

    // Beside the door. A ladder leads up to the bell, under which one stands.
    const Site it = s.within(tower);
    it.box(Vec3(0, kTower / 2, 0), Vec3(kWide, kTower, kWide), Map::STONE, P::STONE);
    belfry(it.within(Vec3(0, kTower, 0)), 1.6, Map::STONE.darkened(0.1f));
    // The tower's face is at 1.8, so the ladder stands 0.15 before it and ends 0.2 above the top.
    it.ladder({0, 0, 1.95f}, kTower + 0.2);
}

void Village::build_barn() {
    const SiteHouse it =
        s.house(barn, {10, 5, 8}, Map::WOOD, -kTurn / 4, P::WOOD, {.pitched = true, .sem_moveis = true});
    constexpr std::string_view stored[] = {"fardo_feno", "barril_vinho", "caixote"};
    s.places._storage_inside(it, it.in.center, it.in.yaw, it.width, it.depth, stored);
}

void Village::well() {
    const Site it = s.within({6, 0, 5});
    it.cylinder(Vec3(0), 1, 0.9, Map::STONE, 10, P::STONE);
    for (float x : {-0.8f, 0.8f}) it.seen({x, 1.6f, 0}, {0.12f, 1.6f, 0.12f}, Map::WOOD, P::WOOD);
    // Tilted by 0.7, each board reaches about 0.35 to either side of its middle, so the two meet
    // over the centre.
    for (float side : {-1.0f, 1.0f})
        it.seen({0, 2.1f, 0.35f * side}, {2, 0.08f, 0.92f}, Map::ROOF, P::ROOF, {0.7f * side, 0, 0});
}

void Village::carts() {
    for (int i = 0; i < 3; ++i) {
        const double angle = 2.1 * i + 0.4;
        const Vec3 p(8.5 * exact::cos(angle), 0, 8.5 * exact::sin(angle));
        const Site cart = s.within(p, 1.1 * i);
        cart.box({0, 0.75f, 0}, {1.4f, 0.5f, 2.6f}, Map::WOOD, P::WOOD);
        cart.seen({0, 0.5f, 0.5f}, {1.7f, 0.1f, 0.1f}, Map::WOOD.darkened(0.3f), P::WOOD);  // its axle
        // The quarter turn lays the cylinder along the axle; radius and height are both 0.5, so
        // the wheel touches the ground.
        for (float x : {-0.8f, 0.8f})
            cart.seen_cylinder({x, 0.5f, 0.5f}, 0.5, 0.08, Map::WOOD.darkened(0.3f), P::WOOD, 10,
                               {0, 0, kTurn / 4});
        const double turn = b.rng.real() * kTurn;
        s.prop("fardo_feno", p + Vec3(2.5f, 0, 0), turn);
    }
}

void Village::fences() {
    for (int i = 0; i < 4; ++i) {
        // The half step puts the fences on the diagonals, between the axes on which church and
        // barn lie.
        const double angle = (i + 0.5) * kTurn / 4;
        const Site it =
            s.within(Vec3(exact::cos(angle), 0, exact::sin(angle)) * float(0.95 * r), kTurn / 4 - angle);
        for (int k = 0; k < 5; ++k)  // across the way out, leaning this way and that
            it.box({(2 - k) * 1.2f, 0.9f, 0}, {0.18f, 1.8f, 0.18f}, Map::WOOD.darkened(0.2f), P::WOOD,
                   {k % 2 ? 0.15f : -0.15f, 0, 0});
        it.seen({0, 1.3f, 0}, {6, 0.2f, 0.12f}, Map::WOOD, P::WOOD);
    }
}

}  // namespace

void Places::vila_antiga(Vec3 c, double r) {
    // Filling in s and r sets up the fixed lots too, which is why the houses can be placed before
    // the church and barn are built.
    Village it{Site(*this, c), r};
    it.s.plane(Vec3(0), Vec2(22), Map::DIRT, 0.02, P::DIRT);
    it.fire();
    it.ring_of_houses();
    it.build_church();
    it.build_barn();
    _watchtower(it.s(it.lookout));
    it.well();
    it.carts();
    it.fences();
}

}  // namespace game
