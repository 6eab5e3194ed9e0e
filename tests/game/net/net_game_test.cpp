/*
 * Checks when a network match begins: who is waited for, how long, what people read meanwhile, and
 * what becomes of a late loader. Most tests replace real loading: each machine is put into LOADING
 * and attached by hand, loaded() then reports it ready, and begin() notes the moment it starts to
 * play. Seconds pass through run(), so a limit is tested by stopping just before it and then just
 * after. One test plays real matches instead and compares clocks and teams with the host's.
 */
#include "game/net/net_game.h"

#include "game/net/parts/world_data.h"
#include "game/shared/mode_events.h"
#include "tests/game/net/room.h"

namespace game {
namespace {

struct Starting : Room {
    std::vector<int> started;  // by machine, in the order of starting

    explicit Starting(std::initializer_list<const char*> people) {
        for (const char* name : people) join(name);
        start(3, "tdm");
        // The index is captured by value in the inner handler, which fires long after this loop is
        // over; the outer lambda runs at once and may use references.
        for (size_t i = 0; i < machines.size(); ++i)
            machines[i]->in([&] {
                Mode::current().state = Mode::State::LOADING;
                Replication::current().attach();
                ModeEvents::current().client_start.connect(machines[i]->match(),
                                                           [this, i](const ClientStart&) { begin(i); });
            });
    }
    void begin(size_t i) {
        started.push_back(int(i));
        Mode::current().state = Mode::State::PLAYING;
        // Machine 0 is the host. It reports its own start back, and the guests' client_start
        // depends on the host having begun.
        if (i == 0) Replication::current().host_started();
    }
    void loaded(size_t i) {
        machines[i]->in([&] {
            // The host hands over a callback that begins its match, while a guest only reports and
            // is begun later by the ClientStart signal.
            if (i == 0) return Replication::current().host_ready([this] { begin(0); });
            Replication::current().client_ready();
        });
        run(0.5);
    }
    std::string waits(size_t i) {
        return machines[i]->in([] { return Mode::current().loading_text; });
    }
};

TEST(StartOfAMatch, WaitsForTheLastMap) {
    Starting room{"Ana", "Bia", "Caio", "Duda"};
    room.loaded(0);
    EXPECT_EQ(room.waits(0), "Esperando 4 jogadores carregar o mapa...");
    room.loaded(1);
    room.loaded(2);
    const std::string both = room.waits(0);
    EXPECT_TRUE(both == "Esperando Caio, Duda carregar o mapa..." ||
                both == "Esperando Duda, Caio carregar o mapa...")
        << both;
    EXPECT_EQ(room.waits(1), room.waits(0));
    room.machines[3]->in([&] { room.machines[3]->net->leave(); });  // nobody waits for this machine any more
    room.run(0.5);
    EXPECT_EQ(room.waits(2), "Esperando Duda carregar o mapa...");
    EXPECT_TRUE(room.started.empty());
    // Caio has left, so Duda was the last one missing. Machines 0, 1, 2 and 4 start, which makes
    // four, with the host in front.
    room.loaded(4);
    ASSERT_EQ(room.started.size(), 4u);
    EXPECT_EQ(room.started[0], 0);
}

TEST(StartOfAMatch, DoesNotWaitForEverAndLetsALateOneIn) {
    Starting room{"Ana", "Bia"};
    room.loaded(1);
    room.loaded(0);
    // loaded() has already run 0.5 s after the host's report, so this stops 9.5 s short of the
    // limit and the next 11 s pass it.
    room.run(NetGame::READY_TIMEOUT - 10);
    EXPECT_TRUE(room.started.empty());
    room.run(11);
    EXPECT_EQ(room.started, (std::vector{0, 1}));
    room.loaded(2);
    EXPECT_EQ(room.started, (std::vector{0, 1, 2}));
}

TEST(StartOfAMatch, BeginsForNobodyWhoStillLoads) {
    Starting room{"Ana"};
    const int64_t seed = room.host().net->match_settings.seed;
    auto begin = [&](int64_t of) {
        room.host().in([&] { Messenger::of_current().send(WorldData{.seed = of}); });
        room.run(0.5);
    };
    begin(seed);
    EXPECT_TRUE(room.started.empty());
    // Only the guest is ready here; the host never reports, so its own start is not in the result.
    room.loaded(1);
    begin(seed + 1);  // of the match before
    EXPECT_TRUE(room.started.empty());
    begin(seed);
    EXPECT_EQ(room.started, std::vector{1});
}

TEST(PlayedTogether, EverybodyIsInTheSameMatch) {
    Room room(Matches::real);
    room.join("Ana");
    room.join("Bia");
    room.play(2, "tdm");
    room.run(2);
    const auto* host = &room.host();
    for (auto& machine : room.machines) {
        auto& mode = dynamic_cast<GameMode&>(*machine->game.scene());
        auto& at_host = dynamic_cast<GameMode&>(*host->game.scene());
        EXPECT_NEAR(mode.match_time, at_host.match_time, 0.5);
        EXPECT_NEAR(mode.duel_view()->time_left, at_host.duel_view()->time_left, 0.5);
        EXPECT_EQ(mode.player->team, machine->net->team_of(machine->net->my_id()));
        EXPECT_TRUE(machine->said.empty());  // their maps are the same
    }
}

// Strangers on a server do not wait for one another as friends do.
TEST(StartOfAMatch, AServerBeginsAMinuteAfterTheFirstIsReady) {
    Room room;
    room.host().in([&] {
        room.host().net->leave();
        room.host().net->serve_over(room.line.host(), "tdm", 2, 1);
    });
    Machine& ana = room.join("Ana");
    room.join("Bia");  // her map never stands
    room.run(31);
    bool begun = false;
    room.host().in([&] {
        Mode::current().state = Mode::State::LOADING;
        Replication::current().attach();
        Replication::current().host_ready([&] { begun = true; });
    });
    room.run(30);
    ana.in([] { Replication::current().client_ready(); });
    // Now 55 s after Ana's report but 85 s after the host's: a minute counted from the host would
    // be over. The next 10 s pass the minute counted from her.
    room.run(55);
    EXPECT_FALSE(begun);
    room.run(10);
    EXPECT_TRUE(begun);
}

}  // namespace
}  // namespace game
