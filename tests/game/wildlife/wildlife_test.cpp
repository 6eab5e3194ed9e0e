// Animals of pens and houses: they stay about their place, flee from what is loud, and fall when they are shot.
#include "game/wildlife/wildlife.h"

#include "game/core/tables/weapon_data.h"
#include "game/vehicles/vehicle.h"
#include "game/weapons/combat.h"
#include "game/weapons/grenade.h"
#include "game/worldkit/builder/map_builder.h"
#include "tests/game/wildlife/yard.h"

namespace game {
namespace {

// Pens are put into the map and cats into the builder, and let_out() then makes the animals from
// both. Whatever a test adds has to be there before that call.
struct WildlifeTest : YardTest {
    Meadow map;
    MapBuilder builder{1};

    Wildlife& let_out() {
        map.b = &builder;
        return Wildlife::create(yard, map);
    }
    void add_pen(std::string_view kind, Vec3 center) {
        // Half sizes: a pen is 16 m by 12 m. The limits of 8 and 6 in the tests below are these.
        map.found.animal_pens.push_back({.center = center, .half = {8, 6}, .kind = kind});
    }
};

TEST_F(WildlifeTest, EachPenHasItsAnimalsAndTheyStayThere) {
    // The last pen ends at x = 28, short of the water at 30.
    for (float x : {-60.0f, 0.0f, 20.0f}) add_pen(x < 0 ? "vaca" : x > 0 ? "galinha" : "porco", {x, 0, 0});
    Wildlife& all = let_out();
    EXPECT_EQ(all.animals.size(), 5u + 6 + 10);
    float walked = 0;
    std::vector<Vec3> before;
    for (const AnimalBody* it : all.animals) before.push_back(it->position());
    for (int i = 0; i < 60; ++i) {
        seconds(1);
        for (const AnimalBody* it : all.animals) {
            const Vec3 off = glm::abs(it->position() - it->pen.center);
            EXPECT_TRUE(off.x < 8 && off.z < 6) << it->kind.id;
        }
    }
    // This is the distance between first and last place, not the path walked, so an animal that
    // came back to its start adds nothing. On average they must have moved more than a metre.
    for (size_t i = 0; i < before.size(); ++i) walked += glm::distance(before[i], all.animals[i]->position());
    EXPECT_GT(walked / float(before.size()), 1);
}

TEST_F(WildlifeTest, AShotSendsThemRunningAndTheyComeBack) {
    add_pen("porco", {0, 0, 0});
    add_pen("vaca", {-100, 0, 0});
    Wildlife& all = let_out();
    BotSoldier& hunter = somebody({5, 0, 30});
    // Fired straight up: it hits nobody, and the noise alone has to frighten them.
    Combat::fire_bullet(hunter, {5, 1.6f, 30}, {0, 1, 0}, damage_of(WeaponData::get_def("ak47")));
    float fled = 0;
    auto far = [](const AnimalBody& it) { return glm::distance(it.position(), {5, 0, 30}); };
    for (const AnimalBody* it : all.animals)
        if (it->kind.id == "porco")
            fled -= far(*it);
        else
            EXPECT_EQ(it->panic, 0) << "too far off to hear it";
    seconds(2);
    for (const AnimalBody* it : all.animals)
        if (it->kind.id == "porco") fled += far(*it);
    EXPECT_GT(fled, 6 * 2) << "as far as their fence lets them";
    seconds(60);
    for (const AnimalBody* it : all.animals)
        EXPECT_LT(flat_distance(it->position(), it->pen.center), 10) << "is back";
}

TEST_F(WildlifeTest, TheirFenceHoldsThemAndItsGateLetsThemThrough) {
    for (float x : {-90.0f, -50.0f, -10.0f})
        add_pen(x < -60 ? "vaca" : x < -20 ? "galinha" : "porco", {x, 0, 0});
    Wildlife& all = let_out();
    // At 14 m behind the back fence, this one has to go round to the gate to get home.
    all.animals[0]->set_position({-90, 0, -20});  // behind it, outside
    auto inside = [](Vec3 p) { return std::abs(p.x) < 8 && std::abs(p.z) < 6; };
    for (int i = 0; i < 220 * 60; ++i) {
        // A noise every 5 s for the first 50 s, each from another side. The remaining 170 s are
        // quiet, so that they can return.
        if (i % 300 == 0 && i < 3000)
            all.noise({-50 + 45 * std::cos(float(i)), 0, 20 * std::sin(float(i))}, 100);
        std::vector<Vec3> before;
        for (const AnimalBody* it : all.animals) before.push_back(it->position() - it->pen.center);
        game.run(kStep);
        for (size_t n = 0; n < before.size(); ++n) {
            const Vec3 at = all.animals[n]->position() - all.animals[n]->pen.center;
            // Whoever changes sides within a step has gone through the fence line. That is allowed
            // just at the gate, within 1.5 m of the middle on the +z side.
            if (inside(at) != inside(before[n])) {
                EXPECT_TRUE(std::abs(at.x) < 1.5f && at.z > 0) << at.x << ' ' << at.z;
            }
        }
    }
    for (const AnimalBody* it : all.animals)
        EXPECT_TRUE(inside(it->position() - it->pen.center)) << it->kind.id << " is home";
}

TEST_F(WildlifeTest, NobodyRunsIntoTheWater) {
    // The pen reaches to x = 30, where the water begins, and the noise comes from the other side,
    // so fleeing straight would lead into it.
    add_pen("vaca", {22, 0, 0});
    Wildlife& all = let_out();
    for (int i = 0; i < 8; ++i) {
        all.noise({10, 0, 0}, 45);
        seconds(2);
        for (const AnimalBody* it : all.animals) EXPECT_LE(it->position().x, 30);
    }
}

TEST_F(WildlifeTest, CatsKeepToTheirFloorEvenInFright) {
    // Seventy spots, ten to a row and 9 m apart, for a limit of sixty cats.
    for (int i = 0; i < 70; ++i)
        builder.cat_spots.emplace_back(float(i % 10) * 9 - 60, 3.1f, float(i / 10) * 9);
    Wildlife& all = let_out();
    ASSERT_EQ(all.animals.size(), 60u);
    for (int i = 0; i < 40; ++i) {
        // Frightened anew every 4 s, from a noise that carries to all of them.
        if (i % 8 == 0) all.noise({-20, 0, 20}, 200);
        seconds(0.5);
        for (const AnimalBody* it : all.animals) {
            // For a cat, pen.center is the spot it was given. The hundredth allows for rounding.
            EXPECT_LE(flat_distance(it->position(), it->pen.center), AnimalBody::CAT_REACH + 0.01f);
            // Compared exactly: no cat may drop to the ground 3.1 m below.
            EXPECT_EQ(it->position().y, 3.1f);
        }
    }
}

TEST_F(WildlifeTest, CatsOfAHouseInAHillDoNotWalkIntoIt) {
    struct Hill : GameMap {
        // Flat up to x = 0, then rising by a metre for each metre, so the hill begins one metre
        // from the cat.
        float terrain_height(Vec3 p) const override { return std::max(p.x, 0.0f); }
    } hill;
    builder.cat_spots = {{-1, 0.1f, 0}};
    hill.b = &builder;
    Wildlife& all = Wildlife::create(yard, hill);
    for (int i = 0; i < 60; ++i) {
        // The noise comes from the open side and drives the cat towards the slope.
        if (i % 8 == 0) all.noise({-20, 0, 0}, 200);
        seconds(0.5);
        const Vec3 at = all.animals[0]->position();
        // The ground may stand at most 0.25 m above its feet. At a height of 0.1 m that lets it go
        // as far as x = 0.35.
        EXPECT_GT(at.y + 0.25f, hill.terrain_height(at));
    }
}

TEST_F(WildlifeTest, NobodyRunsThroughAWallAndAllFindTheirWayHomeRoundIt) {
    // Two kinds share one pen, so that animals of different size have to get round the same barn.
    add_pen("porco", {0, 0, 0});
    add_pen("vaca", {0, 0, 0});
    const Vec3 size(16, 4, 6), middle(0, 0, 18);  // a barn before the gate
    block(size, middle);
    Wildlife& all = let_out();
    // The barn covers z = 15 to 21 and the gate is at z = 6, so from z = 30 it blocks the straight
    // way home.
    for (AnimalBody* it : all.animals) it->set_position({it->position().x, 0, 30});
    for (int i = 0; i < 180 * 60; ++i) {
        // Four noises in the first 30 s come from behind them and drive them against the barn.
        if (i % 600 == 0 && i < 2400) all.noise({0, 0, 60}, 100);
        game.run(kStep);
        for (const AnimalBody* it : all.animals) {
            const Vec3 off = glm::abs(it->position() - middle);
            // Checked at each step, since an animal that passes through quickly would be outside
            // again at the end. An ASSERT stops at the first, as thousands of steps would repeat
            // the message.
            ASSERT_FALSE(off.x < size.x / 2 && off.z < size.z / 2) << it->kind.id << " stands in the barn";
        }
    }
    for (const AnimalBody* it : all.animals)
        EXPECT_TRUE(std::abs(it->position().x) < 8 && std::abs(it->position().z) < 6)
            << it->kind.id << " is at " << it->position().x << ' ' << it->position().z;
}

TEST_F(WildlifeTest, WhomAHerdRunsIntoStaysOnTheGround) {
    add_pen("vaca", {-100, 0, 0});
    Wildlife& all = let_out();
    CharacterBody& ana = yard.add<CharacterBody>();
    ana.set_layers(collision::world, collision::world | collision::doors);
    ana.set_position({-80, 0.1f, 0});
    for (int i = 0; i < 400; ++i) {
        for (AnimalBody* it : all.animals)
            it->panic = 5, it->dir = normalise(flat(ana.position() - it->position()));
        // A bare CharacterBody doesn't move by itself; gravity and movement are applied here.
        if (!ana.is_on_floor()) ana.velocity.y -= 15 * kStep;
        ana.move(kStep);
        game.run(kStep);
        // She may neither be pressed through the floor nor be lifted onto the herd.
        ASSERT_GT(ana.position().y, -0.02f) << i;
        ASSERT_LT(ana.position().y, 2.5f) << i;
    }
}

TEST_F(WildlifeTest, ABulletFellsOneAndABlastOnlyFrightens) {
    add_pen("vaca", {0, 0, 0});
    Wildlife& all = let_out();
    BotSoldier& hunter = somebody({0, 0, 30});
    AnimalBody &cow = *all.animals[0], &other = *all.animals[1];
    // The rest of the herd is moved out of the line of fire.
    for (AnimalBody* it : all.animals) it->set_position({-20, 0, -3});
    cow.set_position({0, 0, 0}), other.set_position({-5, 0, -3});
    // It lies 1.2 m from the other cow, near enough that a blast that hurt animals would show.
    Grenade::throw_from(hunter, "frag", {-5, 0.3f, -1.8f}, Vec3(0), 10);
    seconds(0.2f);
    EXPECT_TRUE(other.alive);
    EXPECT_GT(other.panic, 0);

    cow.panic = 0;
    // The point is fixed before the shot, so that the second shot follows exactly the same line.
    const Vec3 at = cow.position() + Vec3(0, 0.7f, 0), from(0, 1, 30);
    auto shoot = [&] {
        return Combat::fire_bullet(hunter, from, normalise(at - from),
                                   damage_of(WeaponData::get_def("ak47")));
    };
    const ShotResult hit = shoot();
    EXPECT_TRUE(hit.target);
    // The bullet has a target, but the result is empty: the shooter is not credited with damage,
    // though the cow falls.
    EXPECT_FALSE(hit.result);
    EXPECT_FALSE(cow.alive);
    seconds(1);
    // It tips over on its side, a quarter turn, within the second.
    EXPECT_NEAR(cow.rotation().z, kPi / 2, 0.01f);
    const Vec3 lies = cow.position();
    EXPECT_FALSE(shoot().target) << "bullets pass over a dead one";
    seconds(3);
    EXPECT_EQ(cow.position(), lies);
}

TEST_F(WildlifeTest, ACarFellsThemAndHardlySlowsDown) {
    add_pen("porco", {0, 0, 0});
    Wildlife& all = let_out();
    // The other pigs wait 20 m beside the road.
    for (size_t i = 0; i < all.animals.size(); ++i) all.animals[i]->set_position({-20, 0, float(i)});
    AnimalBody& pig = *all.animals[0];
    pig.set_position({0, 0, -25});
    Vehicle& car = Vehicle::spawn(yard, "carro", {0, 0, 0}, 0);
    BotSoldier& driver = somebody({0, 0, 0});
    driver.set_collides(false);
    car.set_driver(&driver);
    seconds(0.5f);
    // Three single steps bring the car up to 15 m/s, which takes it past the pig 25 m ahead within
    // the two seconds of the loop.
    for (float speed : {5.0f, 10.0f, 15.0f}) car.set_velocity({0, 0, -speed}), seconds(0.02f);
    car.throttle = 1;
    float before = 0, least = 99;
    for (int i = 0; i < 120; ++i) {
        seconds(0.02f);
        // Keeps the last speed from before the hit and the lowest one after it. If the pig
        // survived, least would stay at 99, so its death is checked separately.
        if (pig.alive) before = car.forward_speed();
        if (!pig.alive) least = std::min(least, car.forward_speed());
    }
    EXPECT_FALSE(pig.alive);
    EXPECT_GT(least, 0.9f * before);
    EXPECT_EQ(car.health, car.max_health);
    EXPECT_TRUE(all.animals[1]->alive);
}

TEST_F(WildlifeTest, HensRunFromUnderTheFeetOfWhoeverWalks) {
    add_pen("galinha", {0, 0, 0});
    Wildlife& all = let_out();
    BotSoldier& ana = somebody({0, 0.01f, 12});
    ana.set_layers(collision::world, collision::world | collision::doors);
    // In a row a metre apart, almost exactly on her path.
    for (size_t i = 0; i < all.animals.size(); ++i) all.animals[i]->set_position({0.1f, 0, 5 - float(i)});
    float nearest = 9;
    for (int i = 0; i < 240; ++i) {
        // Set anew each step, so that whatever slows her for one step shows as distance lost at
        // the end and not as a lasting stop.
        ana.velocity = {0, 0, -6};
        ana.move(kStep);
        game.run(kStep);
        for (const AnimalBody* it : all.animals)
            nearest = std::min(nearest, glm::distance(it->position(), ana.position()));
    }
    // 240 steps are 4 s, and at 6 m/s that is 24 m, from z = 12 to -12.
    EXPECT_NEAR(ana.position().z, 12 - 6 * 4, 0.2f) << "nothing held her";
    EXPECT_GT(nearest, 0.4f);
}

TEST_F(WildlifeTest, WhoeverIsFarFromTheCameraMovesRarely) {
    add_pen("vaca", {-30, 0, 0});
    add_pen("vaca", {-240, 0, 0});
    Wildlife& all = let_out();
    int moves[2] = {};
    for (int i = 0; i < 600; ++i) {
        std::vector<Vec3> before;
        for (const AnimalBody* it : all.animals) before.push_back(it->position());
        // Panic is renewed so that they keep running; a resting animal would look the same as one
        // that isn't updated.
        for (AnimalBody* it : all.animals) it->panic = 5;
        game.run(kStep);
        // The comparison picks the counter: the first five are the near herd, the next five the
        // far one.
        for (size_t n = 0; n < before.size(); ++n) moves[n >= 5] += all.animals[n]->position() != before[n];
    }
    EXPECT_EQ(moves[0], 600 * 5);
    // The far herd moves in 100 of 600 steps, which is every sixth.
    EXPECT_EQ(moves[1], 100 * 5);
}

}  // namespace
}  // namespace game
