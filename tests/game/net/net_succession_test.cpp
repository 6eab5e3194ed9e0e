// The host's machine dies, and the match goes on: once, with everybody.
#include <cmath>

#include "engine/scene/window.h"
#include "game/net/same_game.h"
#include "game/shared/version.h"
#include "tests/game/net/room.h"
#include "tests/support/temp_folder.h"

namespace game {
namespace {

// A room with a running match over a bad line, plus the questions these tests ask of it: who
// hosts, whether all are in one match, and how long that takes. The pointers in all are borrowed
// from the room's machines. A test may erase an entry when that machine leaves for good, since
// all_together() would otherwise wait for it.
struct Succession : Room {
    std::vector<Machine*> all;  // the host first

    Succession(int friends, const char* mode = "tdm", double loss = 0.05)
        : Room(Matches::empty, {.delay = 0.05, .jitter = 0.05, .loss = loss}) {
        all.push_back(&host());
        for (int i = 0; i < friends; ++i) all.push_back(&join("Pessoa " + std::to_string(i)));
        start(3, mode);
    }
    // Living machines that take themselves for the host. None means nobody has taken over yet, two
    // or more mean that the match has split.
    std::vector<Machine*> hosts() {
        std::vector<Machine*> found;
        for (Machine* it : all)
            if (!it->dead && it->net->is_host()) found.push_back(it);
        return found;
    }
    // Besides one single host, every living machine needs the host's teams and player list, so two
    // groups that ignore each other do not pass. The scene name is fixed to "tdm", so this can't
    // be used with another mode.
    bool all_together() {  // every machine that lives plays in the same match
        const auto hosting = hosts();
        if (hosting.size() != 1) return false;
        return std::ranges::all_of(all, [&](Machine* it) {
            return it->dead || (!it->net->reconnecting() && it->game.scene_name() == "tdm" &&
                                it->net->match_settings.teams == hosting[0]->net->match_settings.teams &&
                                it->net->players == hosting[0]->net->players);
        });
    }
    // Steps by 0.1 s and gives up at 200 s, so a result near 200 means that they never met. Right
    // after a kill it can't return 0, because a dead host is not counted and hosts() is empty.
    double until_together() {  // [s]
        double seconds = 0;
        for (; seconds < 200 && !all_together(); seconds += 0.1) run(0.1);
        return seconds;
    }
};

TEST(Succession, TheMatchSurvivesOneHostAfterAnother) {
    Succession room(4);
    // Copies, because the first host dies and the numbers change with each new host. Later checks
    // go from a name to its first number, and from there to the team.
    const std::map<int, std::string> names = room.host().net->match_settings.names;
    const std::map<int, int> teams = room.host().net->match_settings.teams;
    // Five machines at the start; alive is how many are left after this round's death. In the last
    // round a single guest takes over from the fourth host and plays on alone.
    for (int alive = 4; alive > 0; --alive) {
        Machine& host = *room.hosts().at(0);
        // Asked while the host still lives; the survivors must later agree with this name.
        const std::string next = host.net->next_host_name();
        room.kill(host);
        // A silent host is missed between 4 s and 6 s after its death. Sooner, and a short hiccup
        // would count as a loss.
        room.run(4);
        for (Machine* it : room.all) EXPECT_FALSE(!it->dead && it->net->reconnecting());
        room.run(2);
        for (Machine* it : room.all) EXPECT_TRUE(it->dead || it->net->reconnecting());
        EXPECT_LT(room.until_together(), alive > 1 ? 12 : 25) << alive;  // the last one may only be cut off
        ASSERT_EQ(room.hosts().size(), 1u);
        const Net& now = *room.hosts()[0]->net;
        EXPECT_EQ(now.my_name, next);
        EXPECT_EQ(int(now.players.size()), alive);
        for (const auto& [peer, name] : now.players) {
            EXPECT_EQ(now.match_settings.names.at(peer), name);
            // Peer numbers differ from those of the first host, so the name is the only link back
            // to the old seat.
            const auto his = std::ranges::find(names, name, &std::pair<const int, std::string>::second);
            EXPECT_EQ(now.match_settings.teams.at(peer), teams.at(his->first));
        }
    }
}

// The host alone hears nobody: the others play on, and the host finds back to them however long it takes.
TEST(Succession, WhoIsCutOffFoundsNoOtherMatch) {
    struct Case {
        int friends;
        double away;  // [s]
    };
    for (const auto& [friends, away] : {Case{3, 3}, {3, 10}, {3, 25}, {3, 40}, {1, 10}, {1, 25}}) {
        Succession room(friends);
        // The one who is cut off is the very player who would follow the host, the likeliest to
        // found a second match.
        Machine& first = **std::ranges::find_if(
            room.all, [&](Machine* it) { return it->net->my_name == room.host().net->next_host_name(); });
        room.line.silence(first.address);
        room.run(away);
        // 3 s of silence pass unnoticed; from 10 s on the machine knows that its line is down.
        EXPECT_EQ(first.net->reconnecting(), away > 5) << away;
        room.line.silence(first.address, false);
        room.run(6);
        EXPECT_TRUE(room.all_together()) << away;
        // The others never lost their host, so it must still be the first one.
        EXPECT_TRUE(room.host().net->is_host());
    }
}

// A notebook was shut for a while. There is one match afterwards, and its old host has the seat again.
TEST(Succession, AHostThatSleptFindsTheOthers) {
    struct Case {
        int friends;
        double sleeps;     // [s]
        bool hosts_again;  // nobody has taken over yet
    };
    // With three friends somebody takes over between 12 s and 22 s. A single friend can't tell a
    // dead host from a broken line of his own and waits longer: after 22 s the old host still
    // finds its room, after 70 s it does not.
    for (const auto& [friends, sleeps, hosts_again] : {Case{3, 5, true},
                                                       {3, 12, true},
                                                       {3, 22, false},
                                                       {3, 45, false},
                                                       {3, 80, false},
                                                       {1, 22, true},
                                                       {1, 70, false}}) {
        SCOPED_TRACE(std::to_string(friends) + " friends, " + std::to_string(sleeps) + " s");
        Succession room(friends);
        Machine& host = room.host();
        const int team = host.net->team_of(host.net->my_id());
        room.kill(host);
        room.run(sleeps);
        // The same Machine and Net go on with what they knew before the sleep, including that they
        // were hosting. If somebody else hosts by now, the sleeper has to give way and come in as
        // a guest.
        host.dead = false;
        room.line.silence(host.address, false);
        room.run(1);
        EXPECT_LT(room.until_together(), 25);
        EXPECT_EQ(host.net->team_of(host.net->my_id()), team);
        // Nobody may be lost, and the old host may not be listed a second time under a new number.
        EXPECT_EQ(int(host.net->players.size()), friends + 1);
        EXPECT_EQ(host.net->is_host(), hosts_again);
        for (Machine* it : room.all) EXPECT_TRUE(it->said.empty());
    }
}

TEST(Succession, AHostWhoLeavesHandsTheRoomOnAtOnce) {
    Succession room(3);
    room.host().in([&] { room.host().net->leave(); });
    // The old host is alive but no longer in the match, so all_together() would stay false with it
    // in the list.
    room.all.erase(room.all.begin());
    // A farewell needs no waiting for a silent line, unlike a death, which is only noticed after 4
    // s or more.
    EXPECT_LT(room.until_together(), 1.5);
    ASSERT_EQ(room.hosts().size(), 1u);
    for (Machine* it : room.all) EXPECT_TRUE(it->said.empty());
}

TEST(Succession, WhoWasAwayKeepsTheSeat) {
    Room room;
    Machine& bia = room.join("Bia");
    const Hello hello{"Ana", std::string(VERSION), "", "0123456789abcdef", asset_fingerprints()};
    Machine& ana = room.join_with(hello);
    room.start(3, "tdm");
    const int her_team = room.host().net->team_of(ana.net->my_id());
    ana.in([&] { ana.net->leave(); });  // her game has ended in the middle of it
    // Time for the news of her kept seat to reach Bia before the host dies.
    room.run(1);
    room.kill(room.host());
    // Bia is the only one left, so she takes over late. Ana has been away 33 s by then, well
    // within the 120 s for which a seat is kept.
    room.run(32);
    ASSERT_TRUE(bia.net->is_host());
    Machine& again = room.join_with(hello, bia.address);
    EXPECT_TRUE(again.said.empty());
    EXPECT_EQ(again.game.scene_name(), "tdm");
    EXPECT_EQ(again.net->team_of(again.net->my_id()), her_team);
}

// Her file knows the old host. Nobody hosts yet as she starts her game again.
TEST(Succession, WhoClosesTheGameAsTheHostDiesFindsTheNextOne) {
    TempFolder folder;
    Room room;
    Machine &ana = room.join("Ana"), &bia = room.join("Bia");
    room.start(3, "tdm");
    engine::Machine::set_development_run(false);
    // Only her game turns here, not the whole room. The development flag is off just for these
    // turns, as in the test that saves a player's name.
    for (int i = 0; i < 200; ++i) ana.game.turn(kStep);  // until her way back is kept
    engine::Machine::set_development_run(true);
    room.kill(ana);
    room.kill(room.host());
    room.run(1);
    // A new process: it knows nothing from the killed machine except what the saved file tells it.
    Machine& again = room.add("");
    again.in([&] {
        ASSERT_TRUE(Net::can_rejoin_saved());
        EXPECT_EQ(again.net->rejoin_saved(), 0);
    });
    room.run(60);
    EXPECT_TRUE(bia.net->is_host());
    // Bia and the returned Ana; neither the dead host nor Ana's first process is counted.
    EXPECT_EQ(bia.net->players.size(), 2u);
    EXPECT_EQ(again.game.scene_name(), "tdm");
    EXPECT_TRUE(again.said.empty());
}

TEST(Succession, AMatchBeginsThoughItsHostDiesWhileAllLoad) {
    // The host dies either about 1 s after the start or, in the second round, after the guests
    // have waited 30 s more for it.
    for (const bool all_wait : {false, true}) {
        Room room(Matches::real);
        Machine &ana = room.join("Ana"), &bia = room.join("Bia");
        room.host().in([&] { room.host().net->start_match(2, 1, "tdm"); });
        room.run(0.05);
        // Stops the host without silencing its line. Only the kill below takes away the connection
        // too.
        room.host().dead = true;  // it loads for ever
        room.run(1);
        auto state = [](Machine& it) {
            // A machine back in the menu has no Mode at all; it counts as ENDED so that the loop
            // below can ask at any time.
            return it.in([] { return Mode::present() ? Mode::current().state : Mode::State::ENDED; });
        };
        if (all_wait) room.run(30);
        room.kill(room.host());
        const auto plays = [&](Machine& it) { return state(it) == Mode::State::PLAYING; };
        for (int turns = 0; turns < 600 && !(plays(ana) && plays(bia)); ++turns) room.run(0.1);
        for (Machine* it : {&ana, &bia}) {
            EXPECT_EQ(state(*it), Mode::State::PLAYING) << all_wait;
            EXPECT_EQ(it->in([] { return Mode::current().combatants.size(); }), 4u);
        }
        // Comparing the two flags for inequality demands exactly one host: both or neither would
        // be equal.
        EXPECT_NE(ana.net->is_host(), bia.net->is_host());
    }
}

// The match before had another map.
TEST(Succession, ANewHostComparesOnlyWorldsOfThisMatch) {
    Room room;
    Machine &ana = room.join("Ana"), &bia = room.join("Bia");
    // Reports a world by number without building one, so the test decides which worlds agree.
    const auto build = [&](Machine& it, int64_t world) { it.in([&] { it.net->world_built(world); }); };
    room.start(3, "tdm");
    // All agree on 5 in the first match. If that were still remembered in the second, the 6
    // reported below would look like a different map and send the guest to the menu.
    for (auto& it : room.machines) build(*it, 5);
    room.start(3, "tdm");
    room.kill(room.host());
    room.run(30);
    ASSERT_NE(ana.net->is_host(), bia.net->is_host());
    Machine &host = ana.net->is_host() ? ana : bia, &other = ana.net->is_host() ? bia : ana;
    // The guest reports first, so the new host has to keep the 6 until its own world stands and
    // compare only then.
    build(other, 6);
    room.run(1);
    build(host, 6);
    room.run(2);
    EXPECT_TRUE(other.said.empty());
    EXPECT_EQ(host.net->players.size(), 2u);
}

// Whoever was cut off until the third host plays has missed two changes of numbers.
TEST(Succession, WhoMissesAHostFindsEverybodyOnce) {
    Room room(Matches::real);
    for (const char* name : {"Ana", "Bia", "Cid", "Dri"}) room.join(name);
    room.play(2, "tdm");
    const auto named = [&](const std::string& name) -> Machine& {
        return **std::ranges::find_if(room.machines, [&](auto& it) { return it->net->my_name == name; });
    };
    const auto host = [&]() -> Machine* {
        const auto it =
            std::ranges::find_if(room.machines, [](auto& one) { return !one->dead && one->net->is_host(); });
        return it == room.machines.end() ? nullptr : it->get();
    };
    const auto until_host = [&] {
        for (int tenths = 0; tenths < 500 && !host(); ++tenths) room.run(0.1);
        ASSERT_TRUE(host());
    };
    const std::string next = room.host().net->next_host_name();
    // Whoever is made to miss the change must not be the next host, or there would be no second
    // host to miss.
    Machine& late = named(next == "Ana" ? "Bia" : "Ana");
    room.kill(room.host());
    room.run(14);
    // Silenced as a new host is due, and kept so until a third one plays: the second one renumbers
    // everybody while she hears nothing.
    room.line.silence(late.address);
    until_host();
    room.run(1.5);
    room.kill(*host());
    until_host();
    room.line.silence(late.address, false);
    room.run(30);

    const auto people = [](Machine& it) {  // as it knows them
        return it.in([] {
            std::vector<std::string> all;
            auto& match = dynamic_cast<NetGame&>(Replication::current());
            // Takes the living, and the dead who still have a code in the roll. Somebody left over
            // from an old numbering would show up as an extra entry.
            for (const Ref<Fighter>& one : Mode::current().combatants)
                if (one->alive || match.roll.code_of(one.get()) != 0)
                    all.push_back(one->display_name + " " + std::to_string(one->team));
            // Machines may hold their combatants in different orders; sorted, the lists can be
            // compared, and doubles stay visible.
            std::ranges::sort(all);
            return all;
        });
    };
    ASSERT_FALSE(late.net->reconnecting());
    // Five people and two bots. Eight would mean that somebody stands there twice.
    EXPECT_EQ(people(*host()).size(), 7u) << "the lost hosts keep their seats";
    for (auto& machine : room.machines) {
        if (machine->dead) continue;
        EXPECT_EQ(people(*machine), people(*host())) << machine->net->my_name;
    }
}

// Friends still look for the match when the host opens the room again.
TEST(Succession, WhoseGameDiedDoesNotSayThatAMatchRuns) {
    Room room;
    Machine& ana = room.join("Ana");
    room.start(3, "bomb");
    room.kill(room.host());
    room.host().in([] { Messenger::of_current().close(); });
    room.run(3);
    // The kill silenced this address, and the restarted game answers from the same one.
    room.line.silence(room.host().address, false);
    Machine& again = room.add("Rui");
    again.in([&] { again.net->host_over(room.line.host()); });
    // Ana has looked for 23 s in all, less than the minute after which she would give up by
    // herself, so the answer must come from the new room.
    room.run(20);
    EXPECT_EQ(ana.said, std::vector<std::string>{"O host fechou a partida."});
}

TEST(Succession, BombRoundsEndWithTheirHost) {
    Succession room(2, "bomb");
    // Bomb names no heir, so the farewell closes the room, where in tdm it would hand it on.
    EXPECT_EQ(room.all[1]->net->next_host_name(), "");
    room.host().in([&] { room.host().net->leave(); });
    room.run(1);
    for (Machine* it : {room.all[1], room.all[2]}) {
        EXPECT_EQ(it->said, std::vector<std::string>{"O host fechou a partida."});
        EXPECT_EQ(it->game.scene_name(), "menu");
    }
}

// Both come in one turn: the match is about to load.
TEST(Succession, WhoeverLosesTheHostAsItBeginsPlaysNothingAlone) {
    Room room(Matches::empty, {});
    Machine& ana = room.join("Ana");
    // Start and farewell leave in one go over a line with default settings, so the guest handles
    // both before anything is loaded. She must hear one message, not two, and end in the menu.
    room.host().in([&] {
        room.host().net->start_match(3, 1, "bomb");
        room.host().net->leave();
    });
    room.run(1);
    EXPECT_EQ(ana.said.size(), 1u);
    EXPECT_EQ(ana.game.scene_name(), "menu");
}

// ENDS=1000 tries as many; the usual tests a few.
TEST(Succession, NeverLeavesTwoMatches) {
    const char* wanted = std::getenv("ENDS");
    const int ends = wanted ? std::atoi(wanted) : 12;
    // A fixed state gives the same sizes, losses and pauses on each run, so the number of ends
    // alone decides how much is tried.
    Rng rng;
    rng.set_state(11);
    int split = 0;
    double longest = 0, longest_of_second = 0;
    for (int i = 0; i < ends; ++i) {
        // At least two friends, so that somebody is left even when the next host dies as well.
        Succession room(rng.whole(2, 8), "tdm", rng.real(0, 0.15));
        room.run(rng.real(0, 2));
        room.kill(room.host());
        const double seconds = room.until_together();
        split += !room.all_together();
        longest = std::max(longest, seconds);
        if (rng.real() < 0.3) {  // the next one too, at once
            room.kill(*room.hosts().at(0));
            room.until_together();
            split += !room.all_together();
        }
    }
    for (int i = 0; i < ends; ++i) {  // the next one too, before all are back
        Succession room(rng.whole(3, 8), "tdm", rng.real(0, 0.15));
        room.kill(room.host());
        while (room.hosts().empty()) room.run(0.05);
        // Up to 3 s after the new host appears, when some have found it and others still look for
        // it.
        room.run(rng.real(0, 3));
        room.kill(*room.hosts().at(0));
        const double seconds = room.until_together();
        split += !room.all_together();
        longest_of_second = std::max(longest_of_second, seconds);
    }
    EXPECT_EQ(split, 0) << "of " << ends;
    EXPECT_LT(longest, 20);
    EXPECT_LT(longest_of_second, 35);
    if (wanted)
        std::printf("%d ends, the longest took %.1f s; %.1f s when the next host died too\n", ends, longest,
                    longest_of_second);
}

// Lines are silent or fall just before the host dies: people have heard different news of who follows. One match in
// several hundred still ends in two, where all but one were away at that moment; it was one in eighty.
TEST(Succession, DifferentNewsHardlyEverLeaveTwoMatches) {
    // 20 of 3000 is one in 150. The old rate of one in eighty would give about 37 and fail. As the
    // heir is drawn outside this Rng, the count varies from run to run, and the limit leaves room
    // for that.
    constexpr int kEnds = 3000, kAllowed = 20;  // who follows is drawn anew each time
    Rng rng;
    rng.set_state(5);
    int split = 0;
    for (int i = 0; i < kEnds; ++i) {
        Succession room(rng.whole(2, 5), "tdm", rng.real(0, 0.1));
        std::map<Machine*, double> silent;  // [s] that their lines still are
        // Every wait must go through this and not through room.run(), or the silences would never
        // end. until_together() can't be used here for the same reason.
        const auto run = [&](double seconds) {
            room.run(seconds);
            for (auto& [it, left] : silent)
                if (left > 0 && (left -= seconds) <= 0) room.line.silence(it->address, false);
        };
        for (int troubles = rng.whole(1, 4); troubles > 0; --troubles) {
            // Starts at 1 to spare the host, which stands first; its turn comes when the troubles
            // are over.
            Machine& it = *room.all[size_t(rng.whole(1, int(room.all.size()) - 1))];
            if (rng.real() < 0.4) {
                // Asks the Messenger, since Net keeps the old number while it reconnects. With 0
                // there is no line to cut, and this trouble is skipped.
                if (const int id = it.in([] { return Messenger::of_current().my_id(); })) room.line.cut(id);
            } else {
                room.line.silence(it.address);
                // A machine that is already silent gets a new time in place of the old one.
                silent[&it] = rng.real(0.5, 25);
            }
            for (double time = rng.real(0, 4); time > 0; time -= 0.1) run(0.1);
        }
        room.kill(room.host());
        // The longest silence is 25 s, so all lines are open again long before the 150 s are over.
        for (double time = 0; time < 150 && !room.all_together(); time += 0.5) run(0.5);
        split += !room.all_together();
    }
    EXPECT_LT(split, kAllowed) << "of " << kEnds;
}

}  // namespace
}  // namespace game
