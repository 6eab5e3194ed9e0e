/*
 * Plays TdmMode matches in a simulated Game: kills are dealt by hand, game.run lets time pass, and
 * waits are measured against the mode's own constants. Options and the current Network are set
 * ahead of start(), then the fighters and the player's weapon are driven and read directly.
 * Checked are how a match ends, where the dead return, the free shop, the ammunition boxes, the
 * roles of host and client, and the weapon ladder that gun_game switches on.
 */
#include "game/match/deathmatch/tdm_mode.h"
#include "game/shared/navigation.h"
#include "tests/game/match/match_test.h"

namespace game {
namespace {

using Deathmatch = MatchTest<TdmMode>;

struct GunGameMatch : Deathmatch {
    GunGameMatch() { MatchOptions::current().gun_game = true; }
    // With gun_game on, the score is the step counted from 1, so level 2 goes with GG_LADDER[1],
    // the mark23.
    int level(const Fighter& who) { return mode->score_of(who); }
};

TEST_F(Deathmatch, FiftyKillsWin) {
    TdmMode& mode = start();
    EXPECT_EQ(mode.combatants.size(), 10u);
    Fighter &killer = fighter(1), &victim = fighter(2);
    for (int i = 0; i < TdmMode::KILLS_TO_WIN; ++i) {
        // Looked at ahead of the kill, so the match has to go on through KILLS_TO_WIN - 1 kills
        // and end with the last.
        EXPECT_EQ(mode.state, Mode::State::PLAYING);
        victim.respawn_at({0, 0, 0});
        kill(victim, &killer);
    }
    EXPECT_EQ(mode.state, Mode::State::ENDED);
    EXPECT_EQ(mode.champion, &killer);
    game.run(TdmMode::TDM_RESPAWN + 0.5);
    EXPECT_FALSE(victim.alive);  // the last one does not come back
}

TEST_F(Deathmatch, WhenTheTimeIsUpTheFirstOfTheBestWins) {
    TdmMode& mode = start();
    // Both killers end with one kill. The tie goes to fighter(1) although fighter(2) scored first,
    // so the order of the fighters decides and not the time of the kill.
    kill(fighter(3), &fighter(2));
    kill(fighter(4), &fighter(1));
    mode.time_left = 0.05f;
    game.run(0.2);
    EXPECT_EQ(mode.champion, &fighter(1));
    EXPECT_EQ(mode.ended_by, "tempo");
}

TEST_F(Deathmatch, TheDeadComeBackFarFromTheirEnemies) {
    MatchOptions::current().tdm_players = 3;
    TdmMode& mode = start();
    game.run(0.1);
    // With the player out of play, fighter(1) is the one enemy left to keep away from.
    mode.player->set_inactive();
    Fighter &one = fighter(1), &two = fighter(2);
    one.teleport_to({-30, 0, -30});
    kill(two, &one);
    // The two runs bracket the delay: 0.2 s short of TDM_RESPAWN, then 0.2 s past it.
    game.run(TdmMode::TDM_RESPAWN - 0.2);
    EXPECT_FALSE(two.alive);
    game.run(0.4);
    EXPECT_TRUE(two.alive);
    // 84.8 is the diagonal from (-30, -30) to (30, 30). 0.74 of it is about 62.8, a little more
    // than the 60 to a neighbouring corner, so such a corner would not do.
    EXPECT_GT(flat_distance(one.world_position(), two.world_position()), 0.74f * 84.8f);
}

TEST_F(Deathmatch, TheDeadComeBackOutOfSight) {
    MatchOptions::current().tdm_players = 3;
    TdmMode& mode = start();
    StaticBody& wall = mode.add<StaticBody>();
    wall.add_shape(box_shape({4, 3, 4}));
    // The block spans 24 to 28 on both axes, right across the line from (-30, -30) to (30, 30).
    wall.set_position({26, 1.5f, 26});  // hides the farthest corner alone
    game.run(0.1);
    mode.player->set_inactive();
    Fighter &one = fighter(1), &two = fighter(2);
    // A single lucky draw would pass, so the hidden corner has to be chosen five times running.
    for (int i = 0; i < 5; ++i) {
        one.teleport_to({-30, 0, -30});
        kill(two, &one);
        game.run(TdmMode::TDM_RESPAWN + 0.2);
        EXPECT_LT(flat_distance(two.world_position(), {30, 0, 30}), 2);
    }
}

TEST_F(Deathmatch, AChoiceLastsForEveryLife) {
    TdmMode& mode = start();
    Weapon& weapon = *mode.player->weapon;
    game.run(0.1);
    EXPECT_TRUE(mode.player->alive);
    ASSERT_TRUE(mode.buy_weapon("ak47"));
    EXPECT_FALSE(mode.buy_weapon("ak47"));
    EXPECT_FALSE(mode.buy_weapon("groza"));
    ASSERT_TRUE(mode.buy_optic("2x"));
    EXPECT_TRUE(mode.buy_mag());
    EXPECT_TRUE(mode.buy_weapon("m4a1"));  // takes both over
    EXPECT_EQ(weapon.slots[0]->optic, "2x");
    EXPECT_TRUE(weapon.slots[0]->mag);
    // Changing guns must not pile up spare rounds beyond two magazines.
    EXPECT_LE(weapon.reserve(), 2 * weapon.def.mag);
    EXPECT_TRUE(mode.buy_weapon("awm"));
    EXPECT_EQ(weapon.slots[0]->optic, "8x");
    EXPECT_TRUE(mode.buy_weapon("scar"));
    EXPECT_EQ(weapon.slots[0]->optic, "");  // a sniper's stays behind

    // The kills have to fall within one life, so the victim is brought back by hand instead of
    // waiting for its respawn.
    for (int i = 0; i < TdmMode::GROZA_STREAK; ++i) {
        fighter(1).respawn_at({20, 0, 20});
        kill(fighter(1), mode.player);
    }
    EXPECT_FALSE(mode.groza_available());  // only after the next death
    kill(*mode.player, nullptr);
    // Bought while dead, so it is handed out with the next life.
    EXPECT_TRUE(mode.buy_weapon("groza"));
    game.run(TdmMode::TDM_RESPAWN + 0.1);
    EXPECT_TRUE(mode.player->alive);
    EXPECT_EQ(weapon.def.id, "groza");
    kill(*mode.player, nullptr);
    game.run(TdmMode::TDM_RESPAWN + 0.1);
    // The groza lasts one life; after it the last ordinary choice returns.
    EXPECT_EQ(weapon.def.id, "scar");
    EXPECT_EQ(mode.player_deaths, 2);
}

// Its rounds lie in boxes on the ground, but whatever the player carries stays there.
TEST_F(Deathmatch, TheFreeShopFillsNoGunTwiceInOneLife) {
    TdmMode& mode = start();
    game.run(0.1);
    Weapon& weapon = *mode.player->weapon;
    const auto expect = [&](int loaded, int spare) {
        EXPECT_EQ(weapon.ammo, loaded);
        EXPECT_EQ(weapon.reserve(), spare);
    };
    // The second life repeats the same numbers, which shows that a death wipes the memory of which
    // guns were filled.
    for (int life = 0; life < 2; ++life) {
        ASSERT_TRUE(mode.player->alive);
        // The result is not checked: the second life already begins with the ak47 chosen last, and
        // buying the gun in hand is refused.
        mode.buy_weapon("ak47");
        const int full = weapon.def.mag;
        EXPECT_EQ(weapon.ammo, full);
        weapon.ammo = 3, weapon.set_reserve(0);
        EXPECT_TRUE(mode.buy_weapon("m4a1"));  // fires the same rounds
        expect(full, 2 * full);
        weapon.set_reserve(7);
        EXPECT_TRUE(mode.buy_weapon("ak47"));
        // The ak47 was filled earlier in this life, so it returns with the 3 rounds left in it,
        // and the 7 spare ones are shared by both guns.
        expect(3, 7);
        weapon.take_gun(0);  // it lies on the ground now
        EXPECT_TRUE(mode.buy_weapon("ak47"));
        // The 3 loaded rounds went away with the gun, so its replacement comes empty.
        expect(0, 7);
        kill(*mode.player, nullptr);
        game.run(TdmMode::TDM_RESPAWN + 0.1);
    }
}

TEST_F(Deathmatch, TheDeadLeaveRoundsForPeople) {
    TdmMode& mode = start();
    game.run(0.1);
    const Vec3 corner{37, 0, 37}, other{-37, 0, 37};  // where no loose box comes
    auto box_at = [&](Vec3 place) {
        for (const Placed* box : mode.find_all<Placed>("CaixaMunicao"))
            if (glm::distance(box->world_position(), place) < 1) return true;
        return false;
    };
    EXPECT_TRUE(mode.find<Placed>("CaixaMunicao"));  // some lie there from the start
    auto die_at = [&](Fighter& who, Vec3 place) {
        who.teleport_to(place);
        kill(who, nullptr);
        // The body is moved off before time runs on, so a box found at the place must have been
        // laid by where the death happened.
        who.teleport_to({0, 0, 0});
        game.run(0.1);
    };
    // Stands 37 m from both corners, too far to pick up the box before it has been seen.
    mode.player->teleport_to({0, 0.1f, 37});
    die_at(fighter(1), corner);
    ASSERT_TRUE(box_at(corner));
    const int before = mode.player->weapon->reserve();
    mode.player->teleport_to(corner);
    game.run(0.1);
    EXPECT_FALSE(box_at(corner));
    EXPECT_EQ(mode.player->weapon->reserve(), before + 2 * mode.player->weapon->def.mag);

    die_at(fighter(2), other);
    // With the 0.1 s inside die_at the box is 0.9 s short of BOX_LIFE here, and 0.6 s past it
    // after the next run.
    game.run(AmmoBoxes::BOX_LIFE - 1);
    EXPECT_TRUE(box_at(other));
    game.run(1.5);
    EXPECT_FALSE(box_at(other));
}

// Or it would lie round the eyes that still look on.
TEST_F(Deathmatch, TheBoxOfWhoeverDiesWithTheBackToAWallLiesAside) {
    TdmMode& mode = start();
    StaticBody& wall = mode.add<StaticBody>();
    wall.add_shape(box_shape({4, 3, 0.2f}));
    wall.set_position({0, 1.5f, 0.5f});
    game.run(0.1);
    // The boxes laid at the start must go, or the count of one below would not single out the dead
    // fighter's.
    for (Placed* box : mode.find_all<Placed>("CaixaMunicao")) box->free();
    for (const Ref<Fighter>& one : mode.combatants) one->teleport_to({30, 0.1f, 30});  // nobody takes it
    fighter(1).teleport_to({0, 0.01f, 0});
    // Without rotation a fighter looks towards -z, so the wall at z = 0.5 is behind.
    fighter(1).set_rotation({0, 0, 0});
    kill(fighter(1), nullptr);
    game.run(kStep);
    const auto boxes = mode.find_all<Placed>("CaixaMunicao");
    ASSERT_EQ(boxes.size(), 1u);
    EXPECT_GT(flat_distance(boxes[0]->world_position(), Vec3(0)), 0.8f);
    // The wall is 0.2 thick, so its near face is at 0.4: the box has to lie on the fighter's side
    // of it.
    EXPECT_LT(boxes[0]->world_position().z, 0.4f);
}

struct Client : Network {
    bool is_online() const override { return true; }
    bool is_host() const override { return host; }
    // Plain data, so that a test can change the role in the middle of a match.
    bool host = false;
};

TEST_F(Deathmatch, AClientObeysAndANewHostTakesOver) {
    Client net;
    net.match_settings.bots = 3;
    net.host = true;
    net.make_current();
    TdmMode& mode = start();
    net.host = false;
    kill(fighter(1), nullptr);
    game.run(TdmMode::TDM_RESPAWN + 1);
    EXPECT_FALSE(fighter(1).alive);  // the host would say so
    ModeEvents::current().match_clock({100, 500});
    EXPECT_EQ(mode.time_left, 500);
    net.host = true;
    // A new host also has to bring back those who died while it was a client.
    game.run(TdmMode::TDM_RESPAWN + 0.1);
    EXPECT_TRUE(fighter(1).alive);
    net.host = false;
    ModeEvents::current().match_ended(&fighter(2));
    // fighter(2) has no kill here, so the champion comes from the event and not from a client's
    // own count.
    EXPECT_EQ(mode.champion, &fighter(2));
}

// A client hears of its step only after it has been sent into play, and may have killed once on it.
TEST_F(GunGameMatch, WhoComesBackHoldsTheWeaponOfTheStepAlone) {
    const TdmMode& mode = start();
    // Puts the player on step STEPS - 1 with one kill already made there. That step belongs to the
    // knife, so the gun slots must be empty.
    ModeEvents::current().gg_level({*mode.player, GunGame::STEPS - 1, 1});
    game.run(1);
    for (const auto& gun : mode.player->weapon->slots) EXPECT_FALSE(gun);
    EXPECT_EQ(mode.player->weapon->current, Weapon::KNIFE);
}

TEST_F(GunGameMatch, TwoKillsWithTheRightWeaponLeadOn) {
    TdmMode& mode = start();
    ASSERT_TRUE(mode.player->alive);
    Weapon& weapon = *mode.player->weapon;
    EXPECT_EQ(weapon.def.id, "pistola");
    auto kills = [&](Object* by, std::string_view with, int count) {
        for (int i = 0; i < count; ++i) {
            fighter(1).respawn_at({20, 0, 20});
            kill(fighter(1), by, with);
        }
    };
    kills(mode.player, "Granada", 2);  // not the step's weapon
    EXPECT_EQ(level(*mode.player), 1);
    kills(mode.player, "Glock 17", 2);
    EXPECT_EQ(level(*mode.player), 2);
    EXPECT_EQ(weapon.def.id, "mark23");
    weapon.take_gun(1);  // thrown away
    game.run(0.1);
    EXPECT_EQ(weapon.def.id, "mark23");
    // A bot moves up whatever the name of the weapon says here; the player's two grenade kills
    // above counted for nothing.
    kills(&fighter(2), "whatever", 2);
    EXPECT_EQ(level(fighter(2)), 2);
    EXPECT_EQ(fighter(2).weapon_id, "mark23");

    // Starts at 1 because the first step was climbed above. Molotov and grenade are exempt from
    // the check of the gun in hand.
    for (size_t step = 1; step < GunGame::GG_LADDER.size(); ++step) {
        const std::string_view id = GunGame::GG_LADDER[step];
        EXPECT_TRUE(id == "molotov" || id == "granada" || weapon.def.id == id) << id;
        if (id == "granada") {  // thrown: the next comes after a while
            weapon.inv.clear();
            game.run(GunGame::GG_NADE_REFILL - 0.1);
            EXPECT_EQ(weapon.inv.count("frag"), 0);
            game.run(0.2);
            EXPECT_EQ(weapon.inv.count("frag"), 1);
        }
        EXPECT_EQ(mode.state, Mode::State::PLAYING);
        // A kill is matched by the weapon's shown name, not its id, hence the translation.
        kills(mode.player, GunGame::gg_weapon_name(id), 2);
    }
    EXPECT_EQ(mode.state, Mode::State::ENDED);
    EXPECT_EQ(mode.champion, mode.player);
}

}  // namespace
}  // namespace game
