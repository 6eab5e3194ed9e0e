#pragma once
// A room of several machines in one process, over a bad line: what one does, the others see.
//
//     Room room;                          // Rui's machine hosts
//     Machine& ana = room.join("Ana");
//     room.start(3, "tdm");
//     ana.in([&] { Messenger::of_current().send(Chat{"oi"}); });
//     room.run(0.5);                      // [s]
//
// With Room(Matches::real) they play whole matches on a small flat map:
//
//     room.join("Ana");
//     room.play(2, "tdm");                // until everybody is in it
#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

#include "engine/base/clock.h"
#include "engine/net/local_net.h"
#include "engine/tree/job_pace.h"
#include "game/net/net.h"
#include "game/net/net_game.h"
#include "game/net/net_messages.h"
#include "game/shared/mode.h"
#include "game/shared/mode_events.h"
#include "game/start/start.h"
#include "tests/game/match/bomb/flat_bomb_map.h"
#include "tests/support/luck.h"
#include "tools/worlds/played/small_island_map.h"

namespace game {

enum class Matches : uint8_t { empty, real, island };  // the last: battle royale on a small one

struct Match : Object, Mode {  // only as much of one as the network sees
    std::vector<std::string> news;
    void enter() override { make_current(); }
    void _feed_message(std::string_view text, Color) override { news.emplace_back(text); }
};

struct Machine {
    Game game;
    Net* net = nullptr;
    std::vector<std::string> said;  // why it could not connect, why a session ended
    std::string address;
    bool dead = false;

    explicit Machine(Matches matches = Matches::empty) {
        Game::Use use(game);
        game.fx_rng.set_state(luck() << 32);  // never as the line's, or two players get one number
        game.state<JobPace>().at_once = true;
        if (matches != Matches::empty) {
            register_scenes(game);
            start_services(game);
            Makers::current().map = [](std::string_view) { return std::make_unique<FlatBombMap>(); };
            if (matches == Matches::island) SmallIslandMap::serve(game);
            net = &Net::node();
        } else {
            for (const char* scene : {"tdm", "bomba", "br"})
                game.register_scene(scene, [] { return make<Match>(); });
            game.register_scene("menu", [] { return make<Object>(); });
            net = &game.root().add<Net>();
            game.root().add<NetGame>();
        }
        auto listen = [this](const std::string& why) { said.push_back(why); };
        net->connection_failed.connect(*net, listen);
        net->session_ended.connect(*net, listen);
    }
    template <class Do>
    decltype(auto) in(Do what) {
        Game::Use use(game);
        return what();
    }
    Match& match() { return dynamic_cast<Match&>(*game.scene()); }
};

struct Room {
    LocalNet line;
    std::vector<std::unique_ptr<Machine>> machines;
    Matches matches;

    static constexpr LocalNet::Line BAD{.delay = 0.05, .jitter = 0.05, .loss = 0.05, .doubled = 0.05};
    explicit Room(Matches matches = Matches::empty, LocalNet::Line bad = BAD)
        : line(5, bad), matches(matches) {
        Clock::replace(1'800'000'000);  // it goes with the turns
        add("Rui");
        host().in([&] { host().net->host_game(); });
    }
    ~Room() { Clock::restore(); }
    Machine& add(const std::string& name) {
        auto& it = *machines.emplace_back(std::make_unique<Machine>(matches));
        it.net->my_name = name;
        const std::string at =
            machines.size() == 1 ? LocalNet::FIRST : "machine " + std::to_string(machines.size());
        it.address = at;
        it.net->lines = {[this, at](int, int*) { return line.host(at); },
                         [this, at](const std::string& to, int, int*) { return line.client(to, at); }};
        return it;
    }
    void connect(Machine& it, const std::string& to = LocalNet::FIRST) {
        it.in([&] { it.net->join_game(to); });
    }
    Machine& join(const std::string& name) {
        Machine& it = add(name);
        connect(it);
        run(1);
        return it;
    }
    // One that greets in its own way.
    template <class Greeting>
    Machine& join_with(Greeting hello, const std::string& at = LocalNet::FIRST) {
        Machine& it = add("");
        it.in([&] {
            Messenger& net = Messenger::of_current();
            net.connected.disconnect(*it.net);
            net.connected.connect(*it.net, [hello] { Messenger::of_current().send(hello); });
        });
        connect(it, at);
        run(1);
        return it;
    }
    Machine& host() { return *machines.front(); }
    void kill(Machine& it) {  // nobody is told
        line.silence(it.address);
        it.dead = true;
    }
    void start(int bots, const char* mode) {
        host().in([&] { host().net->start_match(bots, 1, mode); });
        run(1);
    }
    void play(int bots, const char* mode) {
        start(bots, mode);
        auto plays = [](auto& it) {
            return it->in([] { return Mode::present() && Mode::current().state == Mode::State::PLAYING; });
        };
        for (int turns = 0; turns < 3000 && !std::ranges::all_of(machines, plays); ++turns) run(kStep * 1.5);
        EXPECT_TRUE(std::ranges::all_of(machines, plays));
    }
    void find(Machine& who, const char* gun) {  // in battle royale, where the host knows who has what
        host().in([&] {
            auto& match = dynamic_cast<NetGame&>(Replication::current());
            ModeEvents::current().loot_given(*match.roll.node_of(who.net->my_id()),
                                             {.type = "weapon", .id = gun});
        });
        run(0.5);
    }
    void run(double seconds) {
        for (int step = int(seconds * 60); step > 0; --step) {
            for (auto& machine : machines)
                if (!machine->dead) machine->game.turn(kStep);
            line.advance(kStep);
            Clock::advance(kStep);
        }
    }
};

}  // namespace game
