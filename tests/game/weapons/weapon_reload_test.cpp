/*
 * Measures how long reloads take, what interrupts them and what they tell the gun's model. A
 * Watcher stands in as the model and records its calls, while the tests step the game and compare
 * rounds, reserve and recorded marks. A model has to be attached after arm(), because each arm()
 * makes a new gun. Some tests advance by fixed steps and others by whole frames of varying length,
 * since marks must not depend on the frame rate.
 */
#include "weapon_test.h"

namespace game {
namespace {

// Notes what it is told.
struct Watcher : WeaponModel {
    void rebuild() override { ++rebuilt; }
    void shot() override { ++shots; }
    void mark(HandMark mark) override { marks.push_back(mark); }
    // An empty node is enough for a magazine that can be dropped and counted as a body.
    Magazine copy_magazine() const override { return {make<Placed>(), {}, {}}; }
    int rebuilt = 0, shots = 0;
    std::vector<HandMark> marks;
};

struct ReloadTest : WeaponTest {
    // The gun owns the watcher as a child and also reports to it through model, so the reference
    // holds as long as the gun does.
    Watcher& watch() {
        Watcher& it = gun->add<Watcher>();
        gun->model = &it;
        return it;
    }
    // Gives 0 if the reload doesn't start, and stops after 1000 steps so that an endless reload
    // fails the test instead of hanging it.
    float time_reload() {  // [s] in whole steps
        gun->start_reload();
        int count = 0;
        while (gun->reloading && count < 1000) steps(1), ++count;
        return float(count) / 60;
    }
};

TEST_F(ReloadTest, TakesTheGunsTime) {
    // An empty ak47 takes 3.0 s instead of 2.5 s, and a quick magazine cuts either to 65 %: 2.5 *
    // 0.65 = 1.625. The shotgun loads shell by shell, 0.7 s plus 0.42 s for each: two missing make
    // 1.54 s, six make 3.22 s.
    struct Case {
        const char* id;
        int rounds;
        bool quick;
        float seconds;
    };
    arm();
    for (Case c :
         {Case{"ak47", 1, false, 2.5f}, Case{"ak47", 0, false, 3.0f}, Case{"ak47", 1, true, 1.625f},
          Case{"ak47", 0, true, 1.95f}, Case{"shotgun", 4, false, 1.54f}, Case{"shotgun", 0, false, 3.22f}}) {
        gun->give_weapon(c.id);
        gun->slots[0]->quick = c.quick;
        gun->ammo = c.rounds;
        const int reserve = gun->reserve();
        EXPECT_NEAR(time_reload(), c.seconds, 1 / 60.0f) << c.id << " " << c.rounds;
        EXPECT_EQ(gun->ammo, gun->mag_size());
        // The reserve pays for the missing rounds alone: with one round left in the ak47 it loses
        // 29.
        EXPECT_EQ(gun->reserve(), reserve - gun->mag_size() + c.rounds);
    }
    // Three rounds in reserve can't fill the six of the shotgun, so it ends with 2 + 3 = 5. With
    // nothing in reserve a reload doesn't even begin.
    gun->ammo = 2;
    gun->set_reserve(3);
    time_reload();
    EXPECT_EQ(gun->ammo, 5);
    EXPECT_EQ(gun->reserve(), 0);
    gun->start_reload();
    EXPECT_FALSE(gun->reloading);
}

// Whatever takes the gun out of the hand ends it, with nothing loaded.
TEST_F(ReloadTest, EndsWithASwitch) {
    arm("ak47");
    Watcher& seen = watch();
    gun->ammo = 5;
    const int reserve = gun->reserve();
    // The unary plus turns each lambda into a plain function pointer, which gives the list one
    // element type.
    for (auto leave :
         {+[](Weapon& g) { g.switch_to(1); }, +[](Weapon& g) { g.switch_to(Weapon::KNIFE); },
          +[](Weapon& g) { g.select_grenades(); }, +[](Weapon& g) { g.attach_optic("4x", 0); }}) {
        gun->start_reload();
        // Late enough in the 2.5 s for two marks to have come, but before the rounds are loaded.
        seconds(2.1f);
        ASSERT_TRUE(gun->reloading);
        leave(*gun);
        EXPECT_FALSE(gun->reloading);
        seconds(1);
        gun->switch_to(0);
        seconds(1);
        EXPECT_EQ(gun->ammo, 5);
        EXPECT_EQ(gun->reserve(), reserve);
    }
    EXPECT_EQ(seen.marks.size(), 8u);  // two in each reload, and none after the switch
}

// However long the frames are, each mark comes once.
TEST_F(ReloadTest, MarksComeOnce) {
    using enum HandMark;
    const std::vector<HandMark> all{magazine_falls, magazine_home, action_worked};
    arm("kriss");
    Watcher& seen = watch();
    // A frame of one second can span several marks at once; they must still come singly and in
    // order.
    for (double frame : {1 / 240.0, 1 / 60.0, 8 / 60.0, 1.0}) {
        gun->ammo = 0;
        gun->start_reload();
        while (gun->reloading) game.turn(frame);
        // One more frame shows whether a mark is repeated after the reload has ended.
        game.turn(frame);
        EXPECT_EQ(seen.marks, all) << frame;
        seen.marks.clear();
    }
    EXPECT_EQ(world.find_all<RigidBody>().size(), 4u);  // magazines on the floor
    gun->give_weapon("shotgun");
    gun->ammo = 0;
    time_reload();
    // A gun loaded shell by shell has no magazine to drop or push home, so it gives no marks.
    EXPECT_TRUE(seen.marks.empty());

    tap("inspect");
    for (int i = 0; i < 40; ++i) game.turn(8 / 60.0);
    EXPECT_EQ(seen.marks, std::vector{inspect_check});
    EXPECT_EQ(gun->inspect_t, 0);
}

TEST_F(ReloadTest, MagazinesDontPileUp) {
    arm("kriss");
    watch();
    // Shorter reloads bring the dropped magazines closer together in time. Eleven fall, but no
    // more than eight may lie there at once.
    gun->slots[0]->quick = true;
    for (int i = 0; i < 11; ++i) {
        gun->ammo = 1;
        gun->set_reserve(50);
        time_reload();
        EXPECT_LE(world.find_all<RigidBody>().size(), 8u);
    }
    seconds(12.1f);
    EXPECT_EQ(world.find_all<RigidBody>().size(), 0u);
}

TEST_F(ReloadTest, AWatchedBotsGunFillsUp) {
    arm("awm", true);
    Watcher& seen = watch();
    gun->attach_optic("8x", 0);
    gun->puppet_ads = 1;
    hold("fire");
    seconds(2);
    EXPECT_EQ(gun->ammo, 5);  // it takes no input
    // A puppet aims as far as puppet_ads tells it, yet ads stops at 0.65, which is too little to
    // count as scoped.
    EXPECT_FLOAT_EQ(gun->ads, 0.65f);
    EXPECT_FALSE(gun->is_scoped());
    gun->puppet_shot();
    EXPECT_EQ(gun->ammo, 4);
    EXPECT_EQ(seen.shots, 1);
    EXPECT_GT(gun->kick.value, 0.1f);
    // The gun itself kicks, but its holder gets no recoil, because a watched bot's aim comes from
    // elsewhere.
    EXPECT_EQ(holder->kicks, 0);
    // The argument makes it an empty reload although four rounds are left.
    gun->puppet_reload(true);
    EXPECT_TRUE(gun->_reload_empty);
    seconds(4);
    EXPECT_EQ(gun->ammo, 5);
}

}  // namespace
}  // namespace game
