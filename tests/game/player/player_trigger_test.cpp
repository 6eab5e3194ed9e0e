// A pull of the trigger counts, whatever the gun is still busy with, and never fires what nobody meant to fire.
#include <fmt/format.h>

#include "game/shared/events.h"
#include "tests/game/player/player_test.h"

namespace game {
namespace {

struct TriggerTest : PlayerTest {
    Weapon& gun() const { return *player->weapon; }
    // Tactical means a tap and then a hold two steps later, the double tap. The assertions leave
    // only this function, and they need it to return nothing.
    void run(bool tactical) {
        hold("move_forward");
        if (tactical) tap("sprint"), steps(2);
        hold("sprint");
        seconds(0.5f);
        ASSERT_EQ(player->is_tac_sprinting, tactical);
        ASSERT_TRUE(player->is_sprinting);
    }
    // Clicks of 50 ms. How many shots they fired.
    int shots_of(int clicks, float apart) {
        int shots = 0;
        for (int i = 0; i < clicks; ++i) {
            float seen = player->last_shot_time;
            // One round for each step between two clicks. `apart` has to be longer than three
            // steps, or the button would never come up: 12 clicks a second still leave 5.
            for (int step = 0; step < round_i(apart * 60); ++step) {
                if (step == 0) hold("fire");
                if (step == 3) let_go("fire");
                steps(1);
                // A new time of the last shot is the sign of a shot, whichever step it comes in.
                if (player->last_shot_time > seen) ++shots, seen = player->last_shot_time;
            }
            // Filled up after each click, so that no reload gets between the shots.
            gun().ammo = gun().mag_size();
        }
        return shots;
    }
};

TEST_F(TriggerTest, EveryClickFiresAlsoOnTheRun) {
    place();
    for (const char* id : {"pistola", "magnum", "shotgun", "benelli", "awm", "ak47"})
        for (const char* pace : {"stands", "runs", "runs fast"}) {
            SCOPED_TRACE(std::string(id) + " " + pace);
            again();
            gun().give_weapon(id);
            if (pace != std::string_view("stands")) run(pace == std::string_view("runs fast"));
            // The first click comes while the gun may still be lowered for running. It has 0.4 s
            // to turn into exactly one shot.
            EXPECT_EQ(shots_of(1, 0.4f), 1);
            // Seconds between two shots, but at least 0.34: a gun of 100 rounds a minute waits 0.6
            // s, one of 600 would wait only 0.1 and gets 0.34.
            const float interval = std::max(60 / gun().def.rpm, 0.34f);
            seconds(interval);
            EXPECT_EQ(shots_of(3, interval + 0.05f), 3);
        }
}

// Who clicks faster than the gun fires gets nearly all that it can give.
TEST_F(TriggerTest, ClicksJustBeforeTheGunIsReadyCount) {
    struct Case {
        const char* id;
        float clicks;  // a second
        bool runs;
        float share;  // of what it could give
    };
    place();
    for (Case it :
         {Case{"pistola", 8, false, 0.95f}, Case{"pistola", 12, true, 0.9f}, Case{"mark23", 8, true, 0.9f},
          Case{"magnum", 3, false, 0.85f}, Case{"magnum", 4, true, 0.85f}, Case{"barrett", 2, false, 0.8f},
          Case{"barrett", 2, true, 0.7f}}) {
        SCOPED_TRACE(fmt::format("{} {} {}", it.id, it.clicks, it.runs));
        again();
        gun().give_weapon(it.id);
        if (it.runs) run(false);
        // What six seconds can give at best, limited by the finger or by the gun. With 3 clicks a
        // second and a gun of 120 rounds a minute that is 2 * 6 = 12 shots, and a share of 0.85
        // asks for more than 10.2.
        const float could = std::min(it.clicks, gun().def.rpm / 60) * 6;
        EXPECT_GT(float(shots_of(round_i(6 * it.clicks), 1 / it.clicks)), it.share * could);
    }
}

// Whenever the button is pressed after the key, and however long it is held.
TEST_F(TriggerTest, WhatComesIntoTheHandIsUsedByTheNextClick) {
    place();
    int thrown = 0;
    // Connected once for the whole test; again() changes the player but not the world, so the
    // counter goes on and is set back by hand.
    Events::current().thrown.connect(world, [&](const Throw&) { ++thrown; });
    for (const char* button : {"fire", "ads"})
        for (int after = 0; after <= 20; after += 4)
            for (int held : {1, 5, 40}) {
                SCOPED_TRACE(fmt::format("{} {} steps after the key, held for {}", button, after, held));
                again();
                thrown = 0;
                // From here the button comes 0 to 20 steps later and stays down for 1, 5 or 40, so
                // it may fall before, during or after the change of what is in the hand.
                tap("grenade");
                steps(after);
                hold(button);
                steps(held);
                // While the button is down nothing may fly yet: it is the release that throws.
                EXPECT_EQ(thrown, 0);
                let_go(button);
                seconds(1);
                EXPECT_EQ(thrown, 1);

                again();
                tap("weapon_3");
                steps(after);
                hold(button);
                steps(held);
                let_go(button);
                bool stabs = false;
                // The stab lasts only a moment, so it is looked for before each of the steps and
                // remembered.
                for (int i = 0; i < 30; ++i) stabs |= gun()._melee_t > 0, steps(1);
                EXPECT_TRUE(stabs);
            }
}

TEST_F(TriggerTest, TheNextGrenadeIsAskedForWhileTheLastOneFlies) {
    place();
    int thrown = 0;
    Events::current().thrown.connect(world, [&](const Throw&) { ++thrown; });
    // Two clicks with a given pause after the grenade is in the hand; returns how many were
    // thrown. The 3 s at the end leave time for a second one to be drawn and thrown.
    auto clicks = [&](float apart, std::map<std::string, int> has) {
        again();
        gun().set_grenades(has);
        thrown = 0;
        tap("grenade");
        seconds(0.5f);
        tap("fire");
        seconds(apart);
        tap("fire");
        seconds(3);
        return thrown;
    };
    // 0.4 s apart the second click counts as a wish for another, 0.1 s apart it doesn't. It never
    // reaches for another kind, even if one is left.
    EXPECT_EQ(clicks(0.4f, {{"frag", 2}, {"smoke", 0}}), 2);
    EXPECT_EQ(clicks(0.1f, {{"frag", 2}, {"smoke", 0}}), 1) << "a double click";
    EXPECT_EQ(clicks(0.4f, {{"frag", 1}, {"smoke", 1}}), 1) << "it was not meant for another kind";
    // The click left over must not go to the gun that comes back into the hand either.
    EXPECT_EQ(gun().ammo, gun().mag_size());
}

// What is held until it goes off leaves no next one without its pin.
TEST_F(TriggerTest, AGunAskedForDuringAThrowComesAfterIt) {
    place();
    gun().give_weapon("ak47"), gun().give_weapon("pistola");
    for (float held : {0.05f, 0.6f})
        for (float after : {0.0f, 0.3f, 0.6f}) {
            SCOPED_TRACE(fmt::format("held for {}, key after {}", held, after));
            // The same player goes through all the cases, so the stock is filled up for each.
            gun().inv.set_count("frag", 2);
            tap("grenade"), seconds(0.5f);
            hold("fire"), seconds(held);
            // With 0 the key comes while the button is still down and the grenade isn't thrown
            // yet; otherwise it comes after the release.
            if (after == 0) tap("weapon_1"), steps(1);
            let_go("fire"), seconds(after);
            if (after > 0) tap("weapon_1");
            seconds(1);
            // Both wishes are kept in their order: one grenade is gone, and then the gun is in the
            // hand.
            EXPECT_EQ(gun().current, 0);
            EXPECT_EQ(gun().inv.count("frag"), 1);
        }
}

TEST_F(TriggerTest, NoSecondPinIsDrawnByAButtonThatIsStillDown) {
    place();
    gun().set_grenades({{"frag", 2}});
    // The grenade goes off in the hand. With the usual health the player would die, and the test
    // would say nothing about the next pin.
    player->health = player->max_health = 10000;
    tap("grenade");
    steps(5);
    hold("fire");
    seconds(4.5f);
    // Just one is used up. The button never came up, so the second must stay as it is until a new
    // press.
    EXPECT_EQ(gun().inv.count("frag"), 1);
    EXPECT_FALSE(gun()._cook_on);
}

TEST_F(TriggerTest, AClickForOneThingFiresNoOther) {
    VehicleBody& car = world.add<VehicleBody>();
    // Held still, as it serves only as something to sit in.
    car.set_frozen(true);
    struct Case {
        const char* what;
        std::function<void()> come, go;
    };
    OpenScreen menu{Screen::pause}, bag{Screen::bag};
    // Makes the function for a case from a key: tap it and give it two steps.
    auto both = [this](const char* action) { return [this, action] { tap(action), steps(2); }; };
    // `come` interrupts the waiting click, `go` brings back the state from before. What is tested
    // is that the click doesn't outlive the way there and back.
    const Case cases[] = {
        {"the other gun", both("weapon_2"), [] {}},
        {"the other gun and back", both("weapon_2"), both("weapon_1")},
        {"the knife and back", both("weapon_3"), both("weapon_1")},
        {"a grenade and back", both("grenade"), both("weapon_1")},
        {"a reload", both("reload"), [this] { seconds(4); }},
        {"a pause", [this] { game.paused = true, steps(2); }, [this] { game.paused = false; }},
        {"a menu", [&] { menu.open(); }, [&] { menu.close(); }},
        {"the backpack", [&] { bag.open(); }, [&] { bag.close(); }},
        {"the charge", [this] { player->move_frozen = true; }, [this] { player->move_frozen = false; }},
        {"a car", [&] { player->vehicle = &car; }, [this] { player->vehicle = nullptr; }},
        {"a death", [this] { player->set_inactive(); }, [this] { player->respawn(); }},
    };
    place();
    for (const char* id : {"awm", "ak47"})
        for (const Case& it : cases) {
            SCOPED_TRACE(std::string(id) + ", " + it.what);
            again();
            gun().give_weapon("pistola");
            // Given last, this is the gun in the hand, with the pistol as the other one.
            gun().give_weapon(id);
            // Not full, so that the reload case has something to do.
            gun().ammo = 3;
            run(false);
            // Clicked on the run, where the gun has to come up first. The click is waiting when
            // the interruption comes.
            tap("fire");
            steps(3);  // the gun is not up yet
            // -10 is the value of a player who hasn't fired yet. Had the shot gone off already,
            // the case would prove nothing.
            ASSERT_EQ(player->last_shot_time, -10);
            it.come();
            steps(2);
            it.go();
            seconds(1);
            EXPECT_EQ(player->last_shot_time, -10);
        }
}

TEST_F(TriggerTest, WhatIsDrawnFiresAtOnceAndTheOldGunKeepsItsPause) {
    place();
    for (const char* id : {"awm", "rpg", "shotgun"}) {
        SCOPED_TRACE(id);
        again();
        gun().give_weapon("pistola");
        gun().give_weapon(id);
        // Seconds the gun needs between two shots.
        const float pause = 60 / gun().def.rpm;
        tap("fire");
        steps(1);
        const float shot = player->last_shot_time;
        // One round is left for the way back, so that no reload delays the second shot.
        gun().ammo = 1;
        ASSERT_GT(shot, 0);
        tap("weapon_2");
        steps(2);
        tap("fire");  // while it still comes up
        seconds(0.4f);
        // The pistol owes nothing to the other gun's pause: its shot comes as soon as it is up.
        EXPECT_NEAR(player->last_shot_time - shot, Weapon::SWAP_TIME, 0.06f);

        tap("weapon_1");
        steps(2);
        // The pistol's shot, so that the loop below waits for one after it.
        const float second = player->last_shot_time;
        while (player->last_shot_time == second && player->time < shot + 4) tap("fire"), steps(1);
        // Measured from its own first shot: putting a gun away doesn't shorten its pause. For a
        // quick gun the two changes take longer than that, hence at least 0.8 s.
        EXPECT_NEAR(player->last_shot_time - shot, std::max(pause, 0.8f), 0.05f);
    }
}

TEST_F(TriggerTest, AReloadAskedForWhileTheGunComesUpFollows) {
    place();
    gun().give_weapon("ak47"), gun().give_weapon("pistola");
    gun().slots[0]->ammo = 5;
    tap("weapon_1"), steps(3);
    tap("reload"), steps(1);
    // Not begun yet, but not forgotten: it starts when the gun is up.
    EXPECT_FALSE(gun().reloading);
    seconds(Weapon::SWAP_TIME);
    EXPECT_TRUE(gun().reloading);

    tap("weapon_2"), steps(3);
    tap("reload"), steps(3);
    // The change comes before the pistol is up, so the waiting reload has to be dropped and not
    // passed on to the rifle, though that has only 5 rounds.
    tap("weapon_1");  // that was meant for the other
    seconds(1);
    EXPECT_FALSE(gun().reloading);
}

TEST_F(TriggerTest, AGunFromTheGroundIsNoQuickerThanTheOneThatItReplaces) {
    place();
    again();
    gun().give_weapon("pistola");
    gun().give_weapon("awm");
    tap("fire");
    steps(1);
    const float shot = player->last_shot_time;
    ASSERT_GT(shot, 0);
    // Takes up the very gun that is in the hand, as if it had lain on the ground. The new one has
    // to inherit the pause, or swapping would be a way to fire faster.
    gun().take_weapon(as_item(*gun().slots[size_t(gun().current)]));
    // Loaded for one shot, so that it is the pause that is measured and not a reload.
    gun().ammo = 1;
    while (player->last_shot_time == shot && player->time < shot + 4) tap("fire"), steps(1);
    EXPECT_NEAR(player->last_shot_time - shot, 60 / gun().def.rpm, 0.05f);
}

}  // namespace
}  // namespace game
