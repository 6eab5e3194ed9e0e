// Knife, grenades, scopes and breath.
#include "game/core/tables/weapon_data.h"
#include "game/shared/events.h"
#include "game/weapons/grenade.h"
#include "weapon_test.h"

namespace game {
namespace {

struct HandsTest : WeaponTest {
    struct Thrown {
        std::string kind;
        Vec3 velocity;
        float burnt;
    };
    std::vector<Thrown> thrown;
    HandsTest() {
        Events::current().thrown.connect(world, [this](const Throw& it) {
            thrown.push_back({std::string(it.kind), it.velocity, it.cook});
        });
    }

    void ready(int position) {
        gun->switch_to(position);
        seconds(0.4f);
    }
};

TEST_F(HandsTest, TheKnifeStrikesAtItsOwnPace) {
    arm();
    victim({0, 0, -1.5f}, 1).health = 1e6f;
    std::vector<int> strikes;
    int step = 0;
    gun->hit_confirmed.connect(world, [&](bool, bool) { strikes.push_back(step); });
    ready(Weapon::KNIFE);
    for (bool heavy : {false, true}) {
        strikes.clear();
        hold(heavy ? "ads" : "fire");
        for (step = 0; step < 150; ++step) steps(1);
        let_go(heavy ? "ads" : "fire");
        seconds(1);
        // 0.135 s into each 0.45 s; 0.4275 s into each 0.95 s
        EXPECT_EQ(strikes, heavy ? (std::vector{26, 83, 140}) : (std::vector{9, 36, 63, 90, 117, 144}));
    }
}

TEST_F(HandsTest, ASwitchStopsTheBlade) {
    arm();
    Victim& target = victim({0, 0, -1.5f}, 1);
    ready(Weapon::KNIFE);
    hold("ads");
    steps(10);
    gun->switch_to(1);
    let_go("ads");
    seconds(1);
    EXPECT_EQ(target.health, 100);
    EXPECT_EQ(gun->_melee_t, 0);
}

TEST_F(HandsTest, AStrokeStaysTheKnifesWhenItsKillBringsAGun) {
    arm();
    Victim& target = victim({0, 0, -1.5f}, 1);
    target.health = 10;
    target.on_hit = [&] { gun->give_weapon("awm"); };
    ready(Weapon::KNIFE);
    tap("fire");
    seconds(0.3f);
    EXPECT_EQ(target.last_weapon, "Faca");
    EXPECT_EQ(gun->def.id, "awm");
}

TEST_F(HandsTest, AHeldGrenadeBurnsInTheHand) {
    arm();
    gun->set_grenades({{"frag", 2}, {"smoke", 1}});
    ready(Weapon::NADES);
    hold("fire");
    steps(1);
    EXPECT_NEAR(gun->cook_left(), 3, 0.001f);
    seconds(2);
    EXPECT_NEAR(gun->cook_left(), 1, 0.001f);
    gun->switch_to(1);  // not with the pin out
    EXPECT_TRUE(gun->is_holding_grenade());
    gun->select_grenades();  // nor after the throw: the player thinks better of it
    let_go("fire");
    seconds(0.7f);
    ASSERT_EQ(thrown.size(), 1u);
    EXPECT_NEAR(thrown[0].burnt, 2.224f, 0.02f);
    EXPECT_NEAR(thrown[0].velocity.z, -17, 0.1f);
    EXPECT_NEAR(thrown[0].velocity.y, 3, 0.3f);
    EXPECT_EQ(gun->grenades()["frag"], 1);

    seconds(0.4f);
    hold("fire");  // and never let go
    seconds(3.1f);
    ASSERT_EQ(thrown.size(), 2u);
    EXPECT_EQ(thrown[1].burnt, 3);
    EXPECT_EQ(thrown[1].velocity, Vec3(0));
    EXPECT_EQ(gun->grenade_kind, "smoke");
    EXPECT_TRUE(gun->is_holding_grenade());
    let_go("fire");
    seconds(0.4f);

    hold("ads");  // smoke waits as long as one likes, and goes a short way
    seconds(5);
    EXPECT_EQ(gun->cook_left(), -1);
    let_go("ads");
    seconds(0.3f);
    ASSERT_EQ(thrown.size(), 3u);
    EXPECT_EQ(thrown[2].burnt, 0);
    EXPECT_NEAR(thrown[2].velocity.z, -17 * 0.45f, 0.1f);
    seconds(0.5f);
    EXPECT_EQ(gun->current, 1);  // none left: back to the gun
}

TEST_F(HandsTest, WhoCannotHoldItAnyMoreThrowsIt) {
    arm();
    gun->set_grenades({{"frag", 3}});
    struct Case {
        const char* what;
        std::function<void()> happens;
    };
    for (const Case& c : {Case{"backpack", [&] { holder->acts = false; }},
                          Case{"takes a gun", [&] { gun->take_weapon({.type = "weapon", .id = "ak47"}); }},
                          Case{"dies", [&] { holder->alive = false; }}}) {
        gun->switch_to(Weapon::NADES);
        seconds(0.4f);
        const size_t before = thrown.size();
        hold("fire");
        seconds(1);
        c.happens();
        seconds(1);
        let_go("fire");
        ASSERT_EQ(thrown.size(), before + 1) << c.what;
        EXPECT_NEAR(thrown.back().burnt, 1.224f, 0.04f) << c.what;
        holder->acts = true;
        gun->switch_to(1);  // the hands are free again
        EXPECT_EQ(gun->current, 1) << c.what;
    }
}

TEST_F(HandsTest, NothingIsThrownThroughAWallNearBy) {
    arm("rpg");
    block({6, 4, 0.1f}, {0, 2, -0.42f});
    Vec3 from{0};
    Events::current().thrown.connect(*gun, [&](const Throw& it) { from = it.from; });
    tap("fire");
    steps(2);
    EXPECT_LT(from.z, -0.1f);
    EXPECT_GT(from.z, -0.37f) << "the rocket";
    ready(Weapon::NADES);
    tap("fire");
    seconds(0.5f);
    EXPECT_GT(from.z, -0.37f) << "the grenade";
}

TEST_F(HandsTest, GrenadesTakeTurns) {
    arm();
    gun->set_grenades({{"frag", 0}, {"smoke", 1}, {"flash", 1}});
    gun->select_grenades();
    EXPECT_EQ(gun->grenade_kind, "smoke");
    gun->select_grenades();
    EXPECT_EQ(gun->grenade_kind, "flash");
    EXPECT_NEAR(gun->swap_timer, 0.21f, 1e-5);
    gun->select_grenades();
    EXPECT_EQ(gun->grenade_kind, "smoke");
    gun->infinite_grenades = true;
    gun->select_grenades();
    EXPECT_EQ(gun->grenade_kind, "molotov");
}

TEST_F(HandsTest, EmptyHandsWhenNothingElseMayBeDrawn) {
    arm();
    gun->take_gun(1);
    gun->set_grenades({{"frag", 1}, {"smoke", 0}});
    ready(Weapon::NADES);
    gun->no_knife = true;
    tap("fire");
    seconds(1);
    EXPECT_TRUE(gun->is_holding_grenade());
    EXPECT_TRUE(gun->hand_empty);
}

TEST_F(HandsTest, ScopesTakeTheirTimeAndBringThingsNear) {
    struct Case {
        const char *gun, *optic;
        float seconds, fov;  // degrees, at the default setting
    };
    arm();
    for (Case c :
         {Case{"ak47", "", 0.2f, 55}, Case{"ak47", "1x", 0.2f, 55}, Case{"ak47", "2x", 0.208f, 38.59f},
          Case{"ak47", "4x", 0.224f, 19.86f}, Case{"awm", "8x", 0.4352f, 10}, Case{"awm", "", 0.34f, 55}}) {
        gun->give_weapon(c.gun);
        gun->attach_optic(c.optic, 0);
        EXPECT_NEAR(gun->ads_time(), c.seconds, 1e-4) << c.gun << c.optic;
        EXPECT_NEAR(gun->ads_fov(), c.fov, 0.01f) << c.gun << c.optic;
    }
    gun->attach_optic("8x", 0);
    EXPECT_FALSE(gun->can_scope_zoom());
    hold("ads");
    seconds(0.5f);
    EXPECT_TRUE(gun->can_scope_zoom() && gun->is_scoped());
    for (int i = 0; i < 9; ++i) gun->scope_zoom_step(-1);
    EXPECT_EQ(gun->scope_zoom, 2);
    EXPECT_NEAR(gun->ads_fov(), 38.59f, 0.01f);
    gun->switch_to(1);
    gun->switch_to(0);
    EXPECT_EQ(gun->scope_zoom, 8);
    gun->scope_zoom_step(1, true);
    EXPECT_EQ(gun->scope_zoom, 2) << "a pad has one button for it";
}

TEST_F(HandsTest, BreathMovesTheAimUntilItIsHeld) {
    arm("awm");
    gun->attach_optic("8x", 0);
    hold("ads");
    seconds(1);
    auto wander = [&](float time) {  // [rad] that the view covers
        Vec2 least(9), most(-9);
        for (int i = 0; i < round_i(time * 60); ++i) {
            steps(1);
            const Vec2 view{holder->rotation().y, holder->head().rotation().x};
            least = glm::min(least, view), most = glm::max(most, view);
        }
        return glm::length(most - least);
    };
    EXPECT_GT(wander(3), 0.01f);
    hold("sprint");
    wander(1);
    EXPECT_TRUE(gun->holding_breath);
    EXPECT_LT(wander(1), 0.0005f);
    seconds(2.1f);
    EXPECT_TRUE(gun->breath_tired);
    EXPECT_FALSE(gun->holding_breath);
    seconds(4.2f);
    EXPECT_TRUE(gun->breath_tired);  // as long as the key is down
    let_go("sprint");
    steps(2);
    EXPECT_FALSE(gun->breath_tired);
    let_go("ads");
    seconds(3);
    EXPECT_EQ(wander(1), 0);
    EXPECT_NEAR(holder->head().rotation().x, 0, 1e-4);  // it gives back what it took
}

}  // namespace
}  // namespace game
