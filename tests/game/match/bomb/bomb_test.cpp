// Whole rounds on a flat map, with soldiers who stand where they are put.
#include "game/match/bomb/bomb_mode.h"
#include "game/weapons/grenade.h"
#include "tests/game/match/bomb/flat_bomb_map.h"

namespace game {
namespace {

// Plays the bomb mode on the flat map. The helpers move the match by running time until a phase is
// reached, so they rely on the mode getting there: live() would loop for ever if the fight never
// began.
struct BombTest : MatchTest<BombMode> {
    BombTest() {
        Makers::current().map = [](std::string_view) { return std::make_unique<FlatBombMap>(); };
    }
    const BombView& round() { return mode->round(); }
    void live() {  // to the moment at which the fight begins
        while (round().phase != "jogo") game.run(kStep);
    }
    BombMode& start_live() {
        start();
        live();
        return *mode;
    }
    // The pointers belong to the mode's combatants and come in their order. The tests take bots
    // from the back or from index 1, since the player may stand first.
    std::vector<Fighter*> team(int number) {
        std::vector<Fighter*> all;
        for (const auto& one : mode->combatants)
            if (one->team == number) all.push_back(one.get());
        return all;
    }
    // Rounds until the player is on that side.
    void play_as(bool attacker) {
        // Ends rounds by hand until the sides swap. The winner alternates with the round number,
        // so after four rounds the score is 2 to 2 and the match goes on.
        start();
        while (mode->is_attacker(*mode->player) != attacker) {
            live();
            mode->_end_round(round().round_no % 2, "tempo");
            game.run(BombRules::END_DELAY + 0.1);
        }
        live();
    }
    // Works during the fight alone, with the charge on the ground: standing on it while buying
    // picks nothing up. The ASSERT leaves just this helper, so the calling test goes on after a
    // failure.
    void take_charge(Fighter& who) {
        who.teleport_to(round().bomb_pos + Vec3(0, 0.1f, 0));
        game.run(2 * kStep);
        ASSERT_EQ(mode->carrier(), &who);
    }
};

TEST_F(BombTest, ARoundIsBoughtFoughtAndDecided) {
    start();
    EXPECT_EQ(team(0).size(), 5u);
    EXPECT_EQ(team(1).size(), 5u);
    EXPECT_EQ(round().phase, "compra");
    EXPECT_TRUE(mode->freeze_bots);
    EXPECT_TRUE(mode->player->move_frozen);
    EXPECT_EQ(round().bomb_state, "chao");
    Fighter& attacker = *team(mode->attackers()).back();
    // He stands on the charge through the whole buying time and picks it up within two steps of
    // the fight beginning, without being moved again.
    attacker.teleport_to(round().bomb_pos);
    game.run(1);
    EXPECT_EQ(round().bomb_state, "chao");  // not before the fight
    live();
    game.run(2 * kStep);
    EXPECT_EQ(mode->carrier(), &attacker);
    EXPECT_FALSE(mode->player->move_frozen);

    const int defenders = mode->defenders();
    // Two steps of the fight are over already, so this goes just past the end of the round, and
    // END_DELAY below then reaches the next one.
    game.run(BombRules::ROUND_TIME);
    EXPECT_EQ(round().phase, "fim");
    EXPECT_EQ(round().score[defenders], 1);
    EXPECT_EQ(round().round_banner.text, "O TEMPO ACABOU");
    game.run(BombRules::END_DELAY);
    EXPECT_EQ(round().round_no, 2);
    EXPECT_EQ(round().phase, "compra");
}

TEST_F(BombTest, NothingThatWasThrownReachesIntoTheNextRound) {
    start_live();
    Player& me = *mode->player;
    me.weapon->inv.set_count("frag", 1);
    me.weapon->inv.set_count("molotov", 1);
    mode->_end_round(me.team, "tempo");
    // Stops 0.8 s before the next round. The grenades thrown now are still at work when it begins,
    // and after the 0.6 s below the fire key goes down with 0.2 s left.
    game.run(BombRules::END_DELAY - 0.8);
    const BombPlan& plan = *mode->map->bomb_plan();
    for (std::string_view kind : {"frag", "molotov"})
        for (Vec3 start : {plan.spawns_t.front(), plan.spawns_ct.front()})
            Grenade::throw_from(me, kind, start + kUp, Vec3(0));
    me.weapon->switch_to(Weapon::NADES);
    game.run(0.6);
    Input::of_current().press("fire");  // one more is held ready as the round begins
    while (round().phase != "compra") game.run(kStep);
    EXPECT_NE(me.weapon->leaves_hand(), "frag");
    live();
    Input::of_current().release("fire");
    // The held grenade was neither thrown nor used up, although the key was released during the
    // fight of the new round.
    EXPECT_EQ(me.weapon->inv.count("frag"), 1);
    for (const auto& one : mode->combatants) EXPECT_EQ(one->health, one->max_health) << one->display_name;
}

TEST_F(BombTest, EachEndHasItsWinner) {
    struct Case {
        std::string_view reason;
        bool planted, attackers_die, defenders_die;
        bool attackers_win;
    };
    // A planted charge changes what a death means: with the defenders dead the attackers win at
    // once, but with the attackers dead the round goes on until the fuse has burnt down.
    constexpr Case kCases[] = {{"eliminados", false, true, false, false},
                               {"eliminados", false, false, true, true},
                               {"eliminados", true, false, true, true},
                               {"explodiu", true, true, false, true}};  // the fuse burns on without them
    start();
    for (const Case& it : kCases) {
        live();
        // Scores add up over the cases, so each is measured against the score before it. The last
        // column then stands for a gain of 1 or 0.
        const int attackers = mode->attackers(), before = round().score[attackers];
        if (it.planted) mode->plant_bomb(*team(attackers).front(), {-20, 0, 0});
        for (int side : {0, 1})
            if (side == attackers ? it.attackers_die : it.defenders_die)
                for (Fighter* who : team(side)) kill(*who, nullptr);
        if (it.reason == "explodiu") {
            EXPECT_EQ(round().phase, "plantada");
            game.run(BombRules::BOMB_TIME + 0.1);
        }
        EXPECT_EQ(round().phase, "fim");
        EXPECT_EQ(mode->ended_by, it.reason);
        EXPECT_EQ(round().score[attackers] - before, it.attackers_win);
        game.run(BombRules::END_DELAY + 0.1);
    }
}

// Odd rounds go to team 1 and even ones to team 0, so the score is 4 to 4 after eight rounds and
// the ninth gives team 1 its fifth win.
TEST_F(BombTest, SidesSwapOnceAndFiveRoundsWin) {
    start();
    const int first = mode->attackers();
    for (int number = 1; number <= 9; ++number) {
        ASSERT_EQ(round().round_no, number);
        EXPECT_EQ(mode->attackers(), number <= 4 ? first : 1 - first);
        if (number == 5) {
            // A vest may already have been bought from the fresh 800, so its price is added back
            // when the player wears armor.
            EXPECT_EQ(mode->money + (mode->player->armor > 0 ? BombRules::VEST_PRICE : 0), 800);
            EXPECT_EQ(mode->player->weapon->primary_id(), "");
        }
        live();
        mode->_end_round(number % 2, "tempo");
        game.run(BombRules::END_DELAY + 0.1);
    }
    EXPECT_EQ(mode->state, Mode::State::ENDED);
    EXPECT_EQ(mode->winner, 1);
}

TEST_F(BombTest, LossesPayMoreAndAWinTakesOneStepOff) {
    start();
    int paid[2] = {};
    // Keeps what the last round paid to each team, for comparison right after _end_round.
    ModeEvents::current().bomb_round_end.connect(
        *mode, [&](const BombRoundEnd& end) { std::ranges::copy(end.reward, paid); }, 1);
    const int a = mode->attackers();
    struct Case {
        bool attackers_win;
        int loser_gets;
    };
    // Three losses in a row pay 1400, 1900 and 2400. Then the attackers win, and the other team,
    // losing for the first time, starts at 1400.
    for (Case it : {Case{false, 1400}, {false, 1900}, {false, 2400}, {true, 1400}}) {
        live();
        mode->_end_round(it.attackers_win ? a : 1 - a, "eliminados");
        EXPECT_EQ(paid[it.attackers_win ? 1 - a : a], it.loser_gets);
        // The fourth round is not run on: round five would swap the sides before the streak is
        // read. Three losses less one step for the win leave 2.
        if (!it.attackers_win || round().round_no < 4) game.run(BombRules::END_DELAY + 0.1);
    }
    EXPECT_EQ(mode->loss_streak[a], 2);  // of three
    mode->_add_money(99999);
    EXPECT_EQ(mode->money, BombRules::MAX_MONEY);
}

TEST_F(BombTest, ATeamBuysOrSavesTogether) {
    start_live();
    const int winners = mode->attackers();
    for (int side : {0, 1})
        for (Fighter* who : team(side)) mode->purse(*who).money = 200;  // enough for a rifle with a win alone
    mode->_end_round(winners, "eliminados");
    game.run(BombRules::END_DELAY + 0.1);
    // Each bot is checked both ways: the winners all carry a rifle, and no loser spends his money
    // on one.
    for (const BotSoldier* bot : mode->own_bots()) EXPECT_EQ(bot->has_primary(), bot->team == winners);
}

// Planting takes one unbroken hold of between 3 and 3.3 s. The first hold of 3 s is given up and
// its progress falls back to 0; if it counted, the second would be done long before its own 3 s
// are over.
TEST_F(BombTest, ThePlayerPlantsByHoldingTheKey) {
    play_as(true);
    Player& me = *mode->player;
    take_charge(me);
    me.teleport_to({-20, 0.1f, 0});
    game.run(0.3);
    EXPECT_EQ(round().action_hint, "[F] Segure para armar a C4");
    Input::of_current().press("interact");
    game.run(3);
    EXPECT_EQ(round().action_kind, "armar");
    Input::of_current().release("interact");
    game.run(0.1);
    EXPECT_EQ(round().action_progress, 0);
    // Read just before the second hold, so that the difference below is the reward for planting
    // alone.
    const int money = mode->money;
    Input::of_current().press("interact");
    game.run(3);
    EXPECT_EQ(round().phase, "jogo");
    game.run(0.3);
    Input::of_current().release("interact");
    EXPECT_EQ(round().phase, "plantada");
    EXPECT_EQ(round().bomb_site, "A");
    EXPECT_EQ(mode->money - money, BombRules::PLANT_REWARD);
}

TEST_F(BombTest, AKitHalvesTheDefuse) {
    play_as(false);
    Player& me = *mode->player;
    mode->plant_bomb(*team(mode->attackers()).front(), {20, 0, 0});
    me.teleport_to({21, 0.1f, 0});
    game.run(0.3);
    // The player may or may not own a kit at this point, and the test follows either case. The
    // charge is still armed 0.2 s before the time is up and disarmed 0.1 s after it.
    const float need = round().has_kit ? 5 : 10;
    Input::of_current().press("interact");
    game.run(need - 0.2);
    EXPECT_EQ(round().phase, "plantada");
    game.run(0.3);
    Input::of_current().release("interact");
    EXPECT_EQ(mode->ended_by, "desarmada");
    EXPECT_EQ(round().score[me.team] > 0, true);
}

TEST_F(BombTest, NobodyPlantsWhereNobodyCanDefuse) {
    start_live();
    const Vec3 edge_of_container{20, 2.2f, 0};  // the site's ground is 2.2 m below the feet
    // The charge has to sink to the ground straight below: its height falls from 2.2 to under 0.2,
    // while it moves less than 0.1 sideways.
    mode->plant_bomb(*team(mode->attackers()).front(), edge_of_container);
    EXPECT_EQ(round().bomb_site, "B");
    EXPECT_LT(round().bomb_pos.y, 0.2f);
    EXPECT_LT(flat_distance(round().bomb_pos, edge_of_container), 0.1f);
}

// The flat map with a slab at height 4 over its middle, above the point where the carrier dies.
struct RoofedMap : FlatBombMap {
    Sequence build(MapBuilder& b) override {
        b.box({0, 4, 0}, {14, 0.4f, 14}, MapBuilder::GRAY);
        return FlatBombMap::build(b);
    }
};

TEST_F(BombTest, TheChargeNeverFallsOntoARoof) {
    // Replaces the maker set by the fixture, and has to do so before start_live() asks for a map.
    Makers::current().map = [](std::string_view) { return std::make_unique<RoofedMap>(); };
    start_live();
    Fighter& carrier = *team(mode->attackers()).back();
    take_charge(carrier);
    // Between the ground and the slab. A charge dropped from above the slab would come to rest at
    // about 4, one dropped from the body near 0.
    carrier.teleport_to({0, 3, 0});  // a jump from a container
    game.run(kStep);
    kill(carrier, nullptr);
    game.run(kStep);
    EXPECT_EQ(round().bomb_state, "chao");
    EXPECT_LT(round().bomb_pos.y, 0.5f);
}

// The last defender arrives with DEFUSE_TIME + 1 on the fuse and has to be done within DEFUSE_TIME
// + 0.9. That leaves him 0.9 s to notice the charge and start.
TEST_F(BombTest, ABotDefusesWithLittleMoreThanTheTimeItTakes) {
    play_as(true);
    mode->plant_bomb(*mode->player, {20, 0, 0});
    // The player dies as well, being an attacker here. With the charge planted, this does not end
    // the round.
    for (Fighter* attacker : team(mode->attackers())) kill(*attacker, nullptr);
    std::vector<Fighter*> others = team(mode->defenders());
    Fighter& last = *others.back();
    for (Fighter* it : others)
        if (it != &last) kill(*it, nullptr);
    ASSERT_EQ(round().phase, "plantada");
    game.run(round().phase_t - BombRules::DEFUSE_TIME - 1);
    last.teleport_to({21, 0.1f, 0});
    game.run(BombRules::DEFUSE_TIME + 0.9);
    EXPECT_EQ(mode->ended_by, "desarmada");
}

TEST_F(BombTest, ADeadCarrierDropsTheChargeAndOnlyAttackersTakeIt) {
    start_live();
    Fighter &one = *team(mode->attackers()).back(), &defender = *team(mode->defenders()).back();
    take_charge(one);
    one.teleport_to({0, 0, 5});
    game.run(kStep);
    kill(one, nullptr);
    EXPECT_EQ(round().bomb_state, "chao");
    EXPECT_LT(flat_distance(round().bomb_pos, {0, 0, 5}), 0.5f);
    // The defender stands right on the charge, yet it stays on the ground.
    defender.teleport_to(round().bomb_pos);
    game.run(0.1);
    EXPECT_EQ(round().bomb_state, "chao");
}

TEST_F(BombTest, TheBlastKillsNearAndFadesWithTheWay) {
    start_live();
    const auto others = team(mode->defenders());
    mode->plant_bomb(*team(mode->attackers()).front(), {0, 0, 0});
    constexpr float kAway[] = {9, 18, 25, 27};
    // Health left out of 100, with full armor: nothing at 9 m, 40 at 18 m, 84 at 25 m, and no harm
    // at 27 m.
    constexpr float kLeft[] = {0, 40, 84, 100};
    for (size_t i = 0; i < 4; ++i) {
        // Skips the player if he leads the defenders, so that bots alone are placed. Four of the
        // team's five are needed.
        Fighter& it = *others[i + (others[0] == mode->player)];
        it.teleport_to({kAway[i], 0, 0});
        it.armor = 100;
    }
    game.run(BombRules::BOMB_TIME + 0.1);
    EXPECT_EQ(mode->ended_by, "explodiu");
    for (size_t i = 0; i < 4; ++i)
        EXPECT_NEAR(others[i + (others[0] == mode->player)]->health, kLeft[i], 1) << kAway[i];
}

TEST_F(BombTest, TheShopOpensByItselfButNotOverAMessageThatIsBeingWritten) {
    start();
    // The order matters: the first pass leaves the shop open, and the second can pass only if the
    // fight in between has shut it.
    for (bool writes : {false, true}) {
        live();
        OpenScreen message{Screen::chat};
        // Marks the chat as open without a real chat box, which is enough to hold the shop back.
        message.set(writes);
        mode->_end_round(0, "tempo");
        while (round().phase != "compra") game.run(kStep);
        EXPECT_EQ(Screens::current().is_open(Screen::shop), !writes);
    }
}

TEST_F(BombTest, TheShopSellsNearTheSpawnForAWhile) {
    play_as(true);
    Weapon& weapon = *mode->player->weapon;
    mode->money = 10000;
    weapon.reset_loadout();
    // Buying the rifle must leave this ammunition as it is, neither replacing nor topping it up.
    weapon.inv.set_count("ammo_fuzil", 40);
    EXPECT_TRUE(mode->buy_weapon("ak47"));
    EXPECT_EQ(mode->money, 10000 - 2700);
    EXPECT_EQ(weapon.inv.count("ammo_fuzil"), 40);
    // Refused because the rifle is already carried. The refused purchases cost nothing, as the
    // last line shows.
    EXPECT_FALSE(mode->buy_weapon("ak47"));
    EXPECT_FALSE(mode->buy_kit());  // for defenders
    // Without armor there is a vest to buy, so the refusal below comes from the time being up.
    mode->player->armor = 0;
    game.run(BombRules::BUY_TIME + 0.1);
    EXPECT_FALSE(mode->buy_armor());
    EXPECT_EQ(mode->money, 10000 - 2700);
}

TEST_F(BombTest, KillsPayByTheWeapon) {
    struct Case {
        std::string_view weapon;
        int money;
    };
    // The reward goes by the weapon's displayed name. A name that is not known, such as the
    // question mark, pays the usual 300.
    for (Case it :
         {Case{"Faca", 1500}, {"Granada", 300}, {"AK-47", 300}, {"AWM", 100}, {"UMP-45", 600}, {"?", 300}})
        EXPECT_EQ(BombMode::kill_reward(it.weapon), it.money) << it.weapon;
}

TEST_F(BombTest, GunsOfTheDeadAreTaken) {
    start_live();
    Player& me = *mode->player;
    // The cast throws if the second of a team is not a bot, so the player must not stand at that
    // index.
    auto& victim = dynamic_cast<BotSoldier&>(*team(1 - me.team)[1]);
    auto& mate = dynamic_cast<BotSoldier&>(*team(me.team)[1]);
    victim.set_weapon("scar");
    victim.teleport_to({10, 0, 10});
    mate.set_weapon("pistola");
    kill(victim, &me);
    auto lying = WorldItems::current().near({10, 0, 10}, 2);
    ASSERT_EQ(lying.size(), 1u);
    EXPECT_EQ(lying[0]->item.reserve, 50);

    me.weapon->reset_loadout();
    me.weapon->give_weapon("m4a1");
    me.teleport_to({10, 0.1f, 11});
    game.run(0.1);
    // The player already has a rifle, so this is an exchange: he takes the scar, and his m4a1 is
    // left lying in its place.
    press("interact");
    EXPECT_EQ(me.weapon->primary_id(), "scar");
    lying = WorldItems::current().near({10, 0, 10}, 4);
    ASSERT_EQ(lying.size(), 1u);
    EXPECT_EQ(lying[0]->item.id, "m4a1");

    // A bot with nothing but a pistol takes the rifle by standing on it, without a key, and
    // nothing stays behind.
    mate.teleport_to(lying[0]->world_position());
    game.run(0.1);
    EXPECT_EQ(mate.weapon_id, "m4a1");
    EXPECT_TRUE(WorldItems::current().near({10, 0, 10}, 4).empty());
}

TEST_F(BombTest, TwoDeadAtASiteSendTheOthersToTheOtherOne) {
    start_live();
    const int attackers = mode->attackers();
    const Vec3 target = mode->zone_pos();
    for (int i : {3, 4}) {
        Fighter& who = *team(attackers)[size_t(i)];
        // Both die about 9 m from the target, near enough to count as deaths at that site. The
        // sites mirror each other in x, so changing to the other one flips the sign.
        who.teleport_to(target + Vec3(8, 0, float(i)));
        kill(who, team(1 - attackers)[1]);
    }
    EXPECT_EQ(mode->zone_pos().x, -target.x);
    const Fighter& bot = *team(attackers)[2];
    EXPECT_EQ(mode->zone_pos_for(bot).x, -target.x);
}

TEST_F(BombTest, TwoAttackersOnASiteDrawTheDefence) {
    start_live();
    const std::vector<Fighter*> attackers = team(mode->attackers());
    // Counts the defending bots sent to a site. The positions are compared exactly, so the site
    // has to be the very value the mode uses.
    auto guards = [&](Vec3 site) {
        return std::ranges::count_if(team(mode->defenders()), [&](const Fighter* it) {
            return it != mode->player && mode->zone_pos_for(*it) == site;
        });
    };
    Vec3 site = mode->zone_pos();
    const Vec3 other{-site.x, site.y, site.z};
    // Takes the site with fewer guards, so that there is somebody left at the other one who can be
    // drawn over.
    if (guards(other) < guards(site)) site = other;
    const auto before = guards(site);
    attackers[3]->teleport_to(site);
    game.run(2 * kStep);
    EXPECT_EQ(guards(site), before);
    // The state fits the numbers drawn in the steps that follow. If the mode draws more or fewer
    // of them from fx_rng, another state has to be found.
    game.fx_rng.set_state(11504);  // each of them goes there in three of four cases: now all
    attackers[4]->teleport_to(site + Vec3(2, 0, 0));
    game.run(2 * kStep);
    EXPECT_GT(guards(site), before);
}

TEST_F(BombTest, LateMessagesTurnNothingBack) {
    start_live();
    mode->plant_bomb(*team(mode->attackers()).front(), {20, 0, 0});
    ModeEvents& events = ModeEvents::current();
    // These three messages describe the fight before the planting. Neither the phase nor the
    // longer fuse time may be set back by them, which is why the time left has to stay above 60,
    // not at 50.
    events.bomb_phase({"jogo", 50});
    BombClock old;
    old.phase = "jogo", old.round_no = 1, old.phase_t = 50;
    events.bomb_clock(old);
    events.bomb_round({1, 0});
    EXPECT_EQ(round().phase, "plantada");
    EXPECT_GT(round().phase_t, 60);
}

TEST_F(BombTest, ARoundBeginsThoughItsClockIsHereFirst) {
    start_live();
    ModeEvents& events = ModeEvents::current();
    BombClock early;
    early.phase = "compra", early.round_no = 2, early.phase_t = 10;
    // The clock already names round 2. When the round's own message follows, it must not be
    // dropped as known: the player still has to be frozen for the buying time.
    events.bomb_clock(early);
    events.bomb_round({2, 0});
    EXPECT_EQ(round().phase, "compra");
    EXPECT_TRUE(mode->player->move_frozen);
}

}  // namespace
}  // namespace game
