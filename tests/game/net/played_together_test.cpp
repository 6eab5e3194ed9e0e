// Real matches on several machines in one process, over a bad line: what one player does, the others see.
#include <set>

#include "engine/scene/particles.h"
#include "game/bots/bot.h"
#include "game/match/deathmatch/tdm_mode.h"
#include "game/net/parts/fighters_part.h"
#include "game/net/parts/fights_messages.h"
#include "game/net/parts/talk_messages.h"
#include "game/net/parts/things_messages.h"
#include "game/shared/doors.h"
#include "game/shared/game_map.h"
#include "game/shared/hud_calls.h"
#include "game/shared/mode_events.h"
#include "game/weapons/combat.h"
#include "game/weapons/grenade.h"
#include "game/worldkit/door.h"
#include "tests/game/net/played.h"

namespace game {
namespace {

// Fixture for most tests here: a "tdm" match with one frozen bot, everybody deployed and two
// seconds already run. The tests rely on the order of machines, which is host, Ana, Bia: doors[1]
// is the door on Ana's machine, and hurt[2] counts what Bia's machine reports.
struct Deathmatch : Played, testing::Test {
    Deathmatch() { begin(1, "tdm"); }
    // No door travels over the line: each machine builds its own at the same hinge. The scene
    // takes ownership in add, so the returned pointers are only borrowed, and doors[i] belongs to
    // machines[i].
    std::vector<Door*> hang_door(Vec3 hinge) {  // the same on each machine
        std::vector<Door*> doors;
        for (auto& on : machines)
            on->in([&] {
                auto door = Door::make({0.5f, 0.4f, 0.3f}, 1.2f, 2.05f);
                door->set_position(hinge);
                doors.push_back(&mode(*on).add(std::move(door)));
            });
        return doors;
    }
};

TEST_F(Deathmatch, WhoeverAppearsAtTheSameMomentStandsApart) {
    // No stand() has moved anyone yet, so these are still the places that deploying gave them.
    EXPECT_GT(flat_distance(me(ana).feet(), me(bia).feet()), 2);
}

TEST_F(Deathmatch, OthersAreSeenToWalkShootDieAndScore) {
    stand(ana, {-15, 0.1f, 10});
    for (Machine* on : {&host(), &bia}) {
        EXPECT_LT(glm::distance(seen(*on, ana).world_position(), me(ana).feet()), 0.1f);
        EXPECT_EQ(seen(*on, ana).display_name, "Ana");
    }
    ana.in([] { Input::of_current().press("move_forward"); });
    // The key stays down through the checks below, because the velocity that the others see must
    // still be that of a walk. Released first, she could already have stopped on their screens.
    run(1.5);
    for (Machine* on : {&host(), &bia}) {
        EXPECT_GT(glm::distance(seen(*on, ana).world_position(), {-15, 0.1f, 10}), 3);
        // Half a second: a state is lost.
        EXPECT_LT(glm::distance(seen(*on, ana).world_position(), me(ana).feet()), 2.1f);
        EXPECT_GT(glm::length(seen(*on, ana).velocity), 2);
    }
    ana.in([] { Input::of_current().release("move_forward"); });

    stand(ana, {-15, 0.1f, 0}), stand(bia, {-15, 0.1f, -12});
    run(5);  // until nothing protects who has just appeared
    const float before = me(bia).health;
    shoot(ana, bia);
    run(0.5);
    EXPECT_LT(me(bia).health, before);
    // Bia's own machine decides whether she is alive, and a hit needs time to get there. The 0.3
    // seconds after each shot let the answer come back before the loop looks again, and eight more
    // shots are the limit if she does not fall.
    for (int shots = 0; shots < 8 && me(bia).alive; ++shots) shoot(ana, bia), run(0.3);
    EXPECT_FALSE(me(bia).alive);
    // Both times are read from the same copy on the same machine, so the clocks of different
    // machines are never compared.
    for (Machine* on : {&host(), &bia}) EXPECT_GT(seen(*on, ana).last_shot_time, seen(*on, ana).time - 3);
    run(1);
    for (auto& on : machines) {
        EXPECT_EQ(seen(*on, ana).kills, 1);
        EXPECT_EQ(seen(*on, bia).deaths, 1);
        EXPECT_FALSE(seen(*on, bia).alive);
    }
    // begin() asks can_deploy first, but the call below does not, so the wait has to come before
    // it.
    run(6);
    bia.in([&] { Shop::current().deploy_player(); });
    run(2);
    for (auto& on : machines) EXPECT_TRUE(seen(*on, bia).alive);
}

// The host sees no strokes, and its bots leave the protected alone.
TEST_F(Deathmatch, WhoeverStrikesOnAnotherMachineIsProtectedNoLonger) {
    // Yaw 0 looks towards negative z, so Bia stands one metre straight in front of Ana, near
    // enough for the knife further down.
    stand(ana, {-15, 0.1f, 0}), stand(bia, {-15, 0.1f, -1});
    run(3);
    Fighter& her = seen(host(), ana);
    host().in([&] { her.give_spawn_shield(); });
    const SentDamage shot(damage_of(WeaponData::get_def("ak47")),
                          Zone::pernas);  // a changed client tells no more
    // The hit goes from Ana directly to Bia, not to the host. The shield was given to the host's
    // copy of Ana, so it falls only if the host learns of the stroke in some other way.
    ana.in([&] {
        Messenger::of_current().send(HitPerson{14, ana.net->my_id(), shot, {}}, bia.net->my_id());
    });
    run(1);
    EXPECT_FALSE(her.is_shielded());

    ana.in([&] { me(ana).weapon->switch_to(Weapon::KNIFE); });
    run(1);
    // The hit sent above may have cost her health already. Starting again from 100 on her own
    // machine makes the later check speak of the knife alone, and the shield is given anew because
    // the first half took it away.
    bia.in([&] { me(bia).health = 100; });
    host().in([&] { her.give_spawn_shield(); });
    ana.in([] { Input::of_current().press("fire"); });
    run(1);
    ana.in([] { Input::of_current().release("fire"); });
    EXPECT_LT(me(bia).health, 100);
    EXPECT_FALSE(her.is_shielded());
}

// The host's bots are hit from everywhere, and each thrown grenade hurts on the victim's machine alone.
TEST_F(Deathmatch, AGrenadeHurtsOnce) {
    stand(ana, {-15, 0.1f, 0}), stand(bia, {-15, 0.1f, -5});
    run(3);
    std::vector<int> hurt(machines.size());
    for (size_t i = 0; i < machines.size(); ++i)
        machines[i]->in([&] {
            // Each machine counts for itself how often it reports Bia as hurt. The index is
            // captured by value, since the loop variable is gone by the time the event comes,
            // while the counters are shared by reference.
            Events::current().hurt.connect(
                mode(*machines[i]),
                [&hurt, i](const Hurt& hit) {
                    if (hit.victim.display_name == "Bia") ++hurt[i];
                },
                9);
        });
    const float before = me(bia).health;
    // Another player is shown as a Bot, on the host as on a guest, and the cast to a reference
    // would throw if that changed. The look is set only on these copies, because it is there that
    // the trail is looked for.
    for (Machine* on : {&host(), &bia}) dynamic_cast<Bot&>(seen(*on, ana)).look_nade = "cometa";
    // The grenade starts 2.5 metres beside Bia and one metre up, without speed, so it stays near
    // her. It must still be live half a second later, when its trail is checked, and have gone off
    // 3.5 seconds after that.
    ana.in([&] { Grenade::throw_from(me(ana), "frag", me(bia).feet() + Vec3(2.5f, 1, 0), Vec3(0), 2); });
    run(0.5);
    for (Machine* on : {&host(), &bia})  // with the trail that its thrower chose
        EXPECT_TRUE(on->in([] { return Grenade::live_frags().back()->find<Emitter>(); }));
    run(3.5);
    EXPECT_LT(me(bia).health, before);
    EXPECT_EQ(hurt, (std::vector{0, 0, 1}));
}

TEST_F(Deathmatch, WhoComesBackFindsWhatChangedMeanwhile) {
    // Lists the ids in the order in which that machine reports its boxes, so comparing two lists
    // compares the order as well.
    auto boxes = [&](Machine& it) {
        std::vector<int> ids;
        for (const auto& box : it.in([&] { return wire(it).all_that_stands(0); }).boxes)
            ids.push_back(box.id);
        return ids;
    };
    // Both lists must agree before the line is cut, or their agreement afterwards would prove
    // nothing.
    ASSERT_EQ(boxes(ana), boxes(host()));
    const std::vector<int> before = boxes(host());
    ASSERT_FALSE(before.empty());
    // Kept to show that Ana came back into the same scene: a match loaded anew would also have the
    // right boxes, but another scene.
    const Object* scene = ana.game.scene();
    line.cut(ana.net->my_id());
    run(0.05);
    // One box goes and one comes while Ana cannot hear of it. Her list must then equal the host's
    // and differ from the old one, so it is not enough that neither side changed.
    host().in([&] {
        ModeEvents::current().box_taken(before.front(), nullptr);
        ModeEvents::current().box_added({900, {3, 0, 3}, false});
    });
    run(4);
    EXPECT_EQ(ana.game.scene(), scene);
    EXPECT_EQ(boxes(ana), boxes(host()));
    EXPECT_NE(boxes(ana), before);
    for (auto& on : machines) EXPECT_TRUE(seen(*on, ana).alive);
}

TEST(AnyMatch, BearsEverybodysNameAsTheRoomDoes) {
    Room room(Matches::real);
    for (int i = 0; i < 2; ++i) room.join("Rui");  // as its host is called
    room.play(0, "tdm");
    const auto names = [](Machine& on) {
        std::set<std::string> all;
        on.in([&] {
            for (const Ref<Fighter>& one : Mode::current().combatants) all.insert(one->display_name);
        });
        return all;
    };
    // A set swallows duplicates, so if two of the three still shared a name it would hold fewer
    // than three entries and the comparison would fail.
    for (auto& on : room.machines) EXPECT_EQ(names(*on), (std::set<std::string>{"Rui", "Rui 2", "Rui 3"}));
}

TEST(GunGameRoom, GuestsBeginAwayFromAllOthers) {
    for (uint64_t match = 0; match < 3; ++match) {
        Played room;
        // Every machine gets the same seed before the match begins. The three matches thus differ
        // from one another, yet each runs from the same seeds every time the test is repeated.
        for (auto& it : room.machines) it->game.match_rng.set_state(match), it->game.fx_rng.set_state(match);
        room.play(9, "gungame");
        for (Machine* guest : {&room.ana, &room.bia}) {
            while (!room.me(*guest).alive) room.run(kStep);
            // Starts at infinity so that the first living fighter sets it. The guest's own copy on
            // the host is left out, or the nearest would be the guest at a distance of about
            // nothing.
            float nearest = kInfinity;
            for (const Ref<Fighter>& it : room.mode(room.host()).combatants)
                if (it->alive && it != &room.seen(room.host(), *guest))
                    nearest = std::min(nearest, flat_distance(it->world_position(), room.me(*guest).feet()));
            EXPECT_GT(nearest, 8);
        }
    }
}

// She runs on through where the others see her a little late.
TEST_F(Deathmatch, ADoorThatAPlayerShutsIsShutForAll) {
    constexpr Vec3 kHinge{-15, 0, 10};
    const std::vector<Door*> doors = hang_door(kHinge);
    const auto open = [&] {
        std::vector<bool> all;
        for (const Door* door : doors) all.push_back(door->is_open);
        return all;
    };
    // She stands 1.5 metres in front of the hinge and 0.6 to its side, facing negative z, so that
    // walking forward takes her past the door. Further down she shuts it once z is below 9.2, that
    // is 0.8 beyond the hinge.
    stand(ana, kHinge + Vec3(0.6f, 0.1f, 1.5f));
    ana.in([&] { doors[1]->use(me(ana)); });
    run(1);
    EXPECT_EQ(open(), std::vector(3, true));
    ana.in([] { Input::of_current().press("move_forward"); });
    while (me(ana).feet().z > kHinge.z - 0.8f) run(0.05);
    ana.in([&] { doors[1]->use(me(ana)); });
    run(2);
    ana.in([] { Input::of_current().release("move_forward"); });
    EXPECT_EQ(open(), std::vector(3, false));

    // Nobody moves doors from afar.
    ana.in([&] { Messenger::of_current().send(DoorMoved{kHinge, kHinge, true}); });
    // An honest use of the door reached all three machines within a second, so a door that obeyed
    // this message would show it by now.
    run(1);
    EXPECT_EQ(open(), std::vector(3, false));

    // Bots open whatever they pass, and whoever was away sees it too.
    host().in([&] { Doors::current().open_near(kHinge, 2, *wire(host()).roll.bot(0)); });
    run(1);
    EXPECT_EQ(open(), std::vector(3, true));
    line.cut(bia.net->my_id());
    host().in([&] { doors[0]->use(me(host())); });
    // Just after the cut reconnecting() may not be true yet, so the first two seconds pass without
    // asking it. After that the loop ends as soon as she is back, or after 30 seconds at most.
    for (int i = 0; i < 30 && (i < 2 || bia.net->reconnecting()); ++i) run(1);
    run(1);
    EXPECT_EQ(open(), std::vector(3, false));
}

// Children like to.
TEST_F(Deathmatch, WhoeverSlamsADoorForAMinuteStaysInTheMatch) {
    constexpr Vec3 kHinge{-15, 0, 10};
    const std::vector<Door*> doors = hang_door(kHinge);
    stand(ana, kHinge + Vec3(0.6f, 0.1f, 1.5f));
    // 501 turns of 0.12 seconds make about a minute. The number is odd on purpose for the last
    // check: the door starts shut, the first use opens it, the second shuts it, and the 501st
    // leaves it open.
    for (int i = 0; i < 501; ++i) {
        ana.in([&] { doors[1]->use(me(ana)); });
        run(0.12);
    }
    run(1);
    EXPECT_TRUE(ana.net->is_online());
    for (const Door* door : doors) EXPECT_TRUE(door->is_open);
}

// Whose line fell a moment before would play on alone.
TEST(AnyMatch, IsOverForWhoComesBackAfterItsEnd) {
    for (const char* kind : {"tdm", "gungame", "bomb", "br"}) {
        Room room(kind == std::string("br") ? Matches::island : Matches::real);
        Machine& ana = room.join("Ana");
        room.join("Bia");
        room.play(1, kind);
        // The line is cut first and the match ended 0.05 seconds later, so the news of the end
        // finds Ana away and she must learn it on her return.
        room.line.cut(ana.net->my_id());
        room.run(0.05);
        room.host().in([] {
            ModeEvents& events = ModeEvents::current();
            Mode::current().bomb_view() ? events.bomb_match_end(1) : events.match_ended(Fighter::local());
        });
        room.run(4);
        EXPECT_FALSE(ana.net->reconnecting());
        for (auto& on : room.machines)
            EXPECT_EQ(on->in([] { return Mode::current().state; }), Mode::State::ENDED)
                << on->net->my_name << ", " << kind;
    }
}

TEST(BombRounds, AGunStaysInTheRoundHoweverOftenItIsSwapped) {
    Played room;
    Machine& ana = room.ana;
    room.begin(0, "bomb");
    ana.in([&] { room.me(ana).weapon->give_weapon("ak47"); });
    room.host().in([&] {
        Fighter& her = room.seen(room.host(), ana);
        Host::current().drop_item(her, {.type = "weapon", .id = "scar"}, her.world_position());
    });
    room.run(1);
    // Gives the first thing within four metres of Ana as her own machine sees it, or null while
    // nothing lies there, as may happen between a swap and its news.
    const auto lying = [&] {
        return ana.in([&] {
            const auto all = WorldItems::current().near(room.me(ana).feet(), 4);
            return all.empty() ? nullptr : all.front();
        });
    };
    for (int swaps = 0; swaps < 15; ++swaps) {
        const WorldItem* gun = lying();
        ASSERT_TRUE(gun) << "after " << swaps;
        // The number is copied because the thing itself may be gone once it is taken. The gun she
        // puts down lies there under a new number, and that is how the loop below knows that the
        // swap is done.
        const int taken = gun->net_id;
        ana.in([&] { Host::current().want_loot(room.me(ana), *lying()); });
        for (int i = 0; i < 30 && (!lying() || lying()->net_id == taken); ++i) room.run(0.1);
    }
}

// They type the same code again.
TEST(AnyMatch, TakesEverybodyWhoCameAfterTheLastOne) {
    for (const char* kind : {"tdm", "gungame", "bomb", "br"}) {
        Room room(kind == std::string("br") ? Matches::island : Matches::real);
        Machine &ana = room.join("Ana"), &bia = room.join("Bia");
        room.play(1, kind);
        bia.in([&] { bia.net->leave(); });
        Machine& late = room.join("Cid");
        const std::vector<std::string> wait{"A partida ja comecou. Espere ela acabar."};
        EXPECT_EQ(late.said, wait) << kind;
        room.host().in([] {
            ModeEvents& events = ModeEvents::current();
            Mode::current().bomb_view() ? events.bomb_match_end(1) : events.match_ended(Fighter::local());
        });
        room.run(1);
        // Cid, who was refused, and Bia, who left, both connect again after the end. The list of
        // what Cid was told must still hold that one refusal and no second.
        for (Machine* it : {&late, &bia}) room.connect(*it);
        room.run(1);
        EXPECT_EQ(late.said, wait) << kind;
        EXPECT_TRUE(bia.said.empty());
        EXPECT_EQ(ana.net->players.size(), 4u);
        room.host().in([&] { room.host().net->rematch(); });
        // Mode::present() comes first, since there may be no mode to ask while a match loads.
        // Having a team in the settings shows that this machine was taken into the new match and
        // does not just look on.
        const auto plays = [&](Machine& it) {
            return it.in([&] {
                return Mode::present() && Mode::current().state == Mode::State::PLAYING &&
                       it.net->match_settings.teams.contains(it.net->my_id());
            });
        };
        // Stops as soon as all play, or after 600 turns of 0.1 seconds, a minute. The check is
        // then made again for each machine, so that a failure names who is missing.
        for (int turns = 0;
             turns < 600 && !std::ranges::all_of(room.machines, [&](auto& it) { return plays(*it); });
             ++turns)
            room.run(0.1);
        for (auto& it : room.machines) EXPECT_TRUE(plays(*it)) << it->net->my_name << ", " << kind;
    }
}

// Whose line is down does not hear that another one is back, under a new number.
TEST(BombRounds, WhoComesBackAfterAnotherFindsThatOneOnce) {
    Room room(Matches::real);
    for (const char* name : {"Ana", "Bia", "Cid"}) room.join(name);
    room.play(0, "bomb");
    const auto team = [&](size_t i) { return room.host().net->team_of(room.machines[i]->net->my_id()); };
    // The other one of a team of two.
    const size_t mate = team(1) == team(0) ? 1 : team(2) == team(0) ? 2 : 3;
    // The second index walks round the three guests: 1 gives 2, 2 gives 3 and 3 gives 1. It is
    // therefore never the host and never the mate.
    Machine &back = *room.machines[mate], &late = *room.machines[mate % 3 + 1];
    // The order matters: one guest must already be deaf when the other is cut and returns, and
    // only then lose her own line and be let through again.
    room.line.silence(late.address);
    room.run(0.1);
    room.line.cut(back.net->my_id());
    room.run(2);
    room.line.cut(late.net->my_id());
    room.line.silence(late.address, false);
    room.run(4);
    for (auto& on : room.machines)
        on->in([&] {
            std::vector<std::string> all;
            for (const Ref<Fighter>& one : Mode::current().combatants) all.push_back(one->display_name);
            EXPECT_EQ(std::ranges::count(all, back.net->my_name), 1) << on->net->my_name;
            // A stale copy of the one who returned would make eleven, even if it bore another
            // name.
            EXPECT_EQ(all.size(), 10u);
        });
}

// On each machine the other stands in the same place, and both would go to the same side for ever.
TEST_F(Deathmatch, WhoAppearsWhereAnotherDoesIsNotPushedAcrossTheMap) {
    constexpr Vec3 kPlace{-15, 0, 10};
    run(5);  // until nothing protects who has just appeared
    for (Machine* it : {&ana, &bia})
        it->in([&] {
            // With a single place left to appear at, both must choose it. Each machine kills its
            // own player, so that both can be deployed again at the same moment.
            GameMap::current().spawns = {kPlace};
            me(*it).take_damage(999, me(*it).feet(), nullptr, damage_of(WeaponData::get_def("ak47")));
        });
    run(6);
    for (Machine* it : {&ana, &bia}) it->in([] { Shop::current().deploy_player(); });
    run(4);
    for (Machine* it : {&ana, &bia}) {
        EXPECT_TRUE(me(*it).alive);
        EXPECT_LT(flat_distance(me(*it).feet(), kPlace), 1.5f);
    }
}

TEST_F(Deathmatch, WhoHasLeftForGoodDoesNotWin) {
    // The score is written on every machine, so that all agree that Ana leads by 30 to 5 when she
    // leaves.
    for (auto& on : machines) on->in([&] { seen(*on, ana).kills = 30, seen(*on, bia).kills = 5; });
    ana.in([&] { ana.net->leave(); });
    // Until the window closes she might still return, so the leader is asked for only a second
    // after it.
    run(Net::REJOIN_WINDOW + 1);
    auto& hosted = dynamic_cast<TdmMode&>(mode(host()));
    EXPECT_EQ(hosted.duel_view()->leader, &seen(host(), bia));
    hosted.time_left = 0;
    run(0.5);
    for (Machine* on : {&host(), &bia})
        EXPECT_EQ(dynamic_cast<TdmMode&>(mode(*on)).champion, &seen(*on, bia)) << on->net->my_name;
}

// The line still answers, but nothing moves or hurts this player any more: a match could never end.
TEST_F(Deathmatch, NobodyWaitsForAGameThatHangs) {
    bia.dead = true;
    // Five seconds short of the limit she must still be alive to the others. The seven that follow
    // end two seconds past it.
    run(FightersPart::HANGS - 5);
    for (Machine* on : {&host(), &ana}) EXPECT_TRUE(seen(*on, bia).alive);
    run(7);
    for (Machine* on : {&host(), &ana}) EXPECT_FALSE(seen(*on, bia).alive);
    bia.dead = false;
    run(2);
    for (Machine* on : {&host(), &ana}) EXPECT_TRUE(seen(*on, bia).alive);
}

// Nobody shoots at a statue, and a round ends without whoever has crashed.
TEST_F(Deathmatch, WhoseLineIsSilentIsAwayUntilTheNextState) {
    // Bia as the host sees her, as Ana sees her and as she sees herself. The last stays true
    // throughout, because silence on the line kills nobody on her own machine.
    const auto lives = [&] {
        return std::vector{seen(host(), bia).alive, seen(ana, bia).alive, me(bia).alive};
    };
    run(3);
    line.silence(bia.address);
    // After seven seconds of silence she still counts as there, and after nine she does not.
    run(7);
    EXPECT_EQ(lives(), std::vector(3, true));
    run(2);
    EXPECT_EQ(lives(), (std::vector{false, false, true}));
    EXPECT_FALSE(dynamic_cast<Bot&>(seen(ana, bia)).body->visible());
    line.silence(bia.address, false);
    run(2);
    EXPECT_EQ(lives(), std::vector(3, true));
    EXPECT_TRUE(dynamic_cast<Bot&>(seen(ana, bia)).body->visible());
}

// She may shoot at once. Whoever hides behind such a line again and again is seen for a while first.
TEST_F(Deathmatch, WhoeverIsBackFromASilentLineIsBelieved) {
    stand(ana, {-15, 0.1f, 0}), stand(bia, {-15, 0.1f, -12});
    run(5);  // until nothing protects who has just appeared
    line.silence(bia.address);
    // As long a silence as in the test above, so the host has already taken her for away when the
    // line returns.
    run(9);
    line.silence(bia.address, false);
    while (!seen(host(), bia).alive) run(0.05);
    const float before = me(ana).health;
    run(0.2);
    shoot(bia, ana);
    run(0.5);
    EXPECT_LT(me(ana).health, before);
}

// Its match was its own: it loads the others' anew, and has what it had.
TEST(AnyMatch, AHostThatSleptPlaysOnAmongTheOthers) {
    for (const char* kind : {"tdm", "br"}) {
        Room room(kind == std::string("br") ? Matches::island : Matches::real);
        for (const char* name : {"Ana", "Bia"}) room.join(name);
        room.play(2, kind);
        room.run(3);
        Machine& rui = room.host();
        room.kill(rui);
        room.run(40);
        rui.dead = false;
        room.line.silence(rui.address, false);
        // Rui comes back as a client, since the others have played on without him. Whether there
        // is a mode is asked before its state, because the scene may still be loading.
        const auto plays = [&] {
            return rui.in([] {
                return Network::current().is_client() && Mode::present() &&
                       Mode::current().state == Mode::State::PLAYING && Fighter::local();
            });
        };
        for (int i = 0; i < 300 && !plays(); ++i) room.run(0.1);
        ASSERT_TRUE(plays()) << kind;
        room.run(3);
        for (auto& on : room.machines)
            on->in([&] {
                const auto& all = Mode::current().combatants;
                // Rui, Ana, Bia and two bots: a fighter left over from before his return would
                // make six.
                EXPECT_EQ(all.size(), 5u) << on->net->my_name << ", " << kind;
                const auto him =
                    std::ranges::find_if(all, [](auto& it) { return it->display_name == "Rui"; });
                // Inside a lambda this leaves only the lambda, so the other machines are still
                // looked at.
                ASSERT_NE(him, all.end());
                EXPECT_EQ((*him)->alive, rui.in([] { return Fighter::local()->alive; })) << on->net->my_name;
            });
    }
}

// --- what nobody may do ------------------------------------------------------------------------------------

TEST_F(Deathmatch, NobodyHitsHarderThanTheWeaponOrInAnothersName) {
    stand(ana, {-15, 0.1f, 0}), stand(bia, {-15, 0.1f, -12});
    run(3);
    const int rui = kHost, her = ana.net->my_id(), bias = bia.net->my_id();
    Damage rifle = damage_of(WeaponData::get_def("ak47")), magic;
    magic.name = "Raio";
    struct Case {
        HitPerson hit;
        bool counts;
    };
    // Each case but the last spoils one thing: the amount, the name of the shooter, the weapon, or
    // the sign. Only the honest 14 to the legs may cost health.
    for (const Case& it :
         {Case{{5000, her, {rifle, Zone::peito}, {}}, false},
          Case{{14, rui, {rifle, Zone::peito}, {}}, false}, Case{{14, her, {magic, Zone::peito}, {}}, false},
          Case{{-14, her, {rifle, Zone::peito}, {}}, false},
          Case{{14, her, {rifle, Zone::pernas}, {}}, true}}) {
        const float before = bia.in([&] { return me(bia).health = 100; });
        ana.in([&] { Messenger::of_current().send(it.hit, bias); });
        run(1.5);  // it may have to be sent again
        EXPECT_EQ(me(bia).health < before, it.counts) << it.hit.amount;
        // The check above would also pass if the hit of -14 had healed her to 114, so the upper
        // bound is needed too.
        EXPECT_LE(me(bia).health, 100);
    }
    bia.in([&] { me(bia).health = 100; });
    seen(host(), ana).team = seen(host(), bia).team;  // of one side, as in bomb rounds
    ana.in([&] { Messenger::of_current().send(HitPerson{14, 0, {rifle, Zone::peito}, {}}, bias); });
    run(1.5);
    EXPECT_EQ(me(bia).health, 100);
}

TEST_F(Deathmatch, TheSameDeathIsReportedOnce) {
    run(3);
    wire(host()).referee.hit(kHost, ana.net->my_id());  // or nobody would believe whose kill it was
    // Three equal reports of one death must add one death for Ana and one kill for the host, not
    // three.
    for (int i = 0; i < 3; ++i)
        ana.in([&] { Messenger::of_current().send(DeathReport{kHost, false, "AK-47", {}, false}); });
    run(1);
    EXPECT_EQ(seen(host(), ana).deaths, 1);
    EXPECT_EQ(me(host()).kills, 1);
}

TEST_F(Deathmatch, NobodyFloodsTheChat) {
    struct Screen : HudCalls {
        std::vector<std::string> lines;
        void chat_line(std::string_view who, std::string_view text) override {
            lines.push_back(std::string(who) + ": " + std::string(text));
        }
    } screen;
    bia.in([&] { screen.make_current(); });
    // Eight messages in 0.8 seconds, of which six may reach the screen. Each has a line break
    // inside, which must be gone when it is shown.
    for (int i = 0; i < 8; ++i)
        ana.in([&] { Messenger::of_current().send(Chat{"oi\n" + std::to_string(i)}); }), run(0.1);
    run(0.5);
    ASSERT_EQ(screen.lines.size(), 6u);
    // Over a bad line they may come out of order. Sorted, the one ending in 0 stands first, which
    // also shows that the first message was not among those dropped.
    std::ranges::sort(screen.lines);
    EXPECT_EQ(screen.lines.front(), "Ana: oi0");
    bia.in([&] { screen.step_down(); });
}

}  // namespace
}  // namespace game
