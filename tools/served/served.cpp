// served MODE [--people N] [--hours H] [--map ID] [--seed N] [--stay MINUTES] [--away MINUTES]
// A server without a display, and people who come, play for a while and go, in one process and as fast as it goes. Every
// hour a line tells what the server holds. At the end nobody is there, and it must hold no more than after its first
// hours. The matches are real; the people's machines load no map and only say that they did.
//
// served visit PORT [--people N] [--stay MINUTES]: that many come to a server that runs on this machine, in real time.
#include <fmt/core.h>
#include <malloc.h>

#include <algorithm>
#include <filesystem>
#include <iostream>
#include <memory>
#include <thread>
#include <vector>

#include "engine/base/clock.h"
#include "engine/net/local_net.h"
#include "engine/scene/resources.h"
#include "engine/scene/window.h"
#include "game/net/net.h"
#include "game/net/net_game.h"
#include "game/net/start_messages.h"
#include "game/shared/match_options.h"
#include "game/shared/mode.h"
#include "game/start/start.h"
#include "tools/call.h"
#include "tools/own_time.h"
#include "tools/worlds/played/small_island_map.h"

using namespace game;

namespace {

struct Order {
    std::string mode = "tdm", map;
    int people = 6;
    double hours = 24, stay = 4, away = 60;  // the last two in minutes, on average
    uint64_t seed = 1;
    int port = 0;  // of the server that is visited
};

struct LightMatch : Object, Mode {
    void enter() override {
        make_current();
        state = State::LOADING;  // for ever
        game().state<Messenger>().send(ClientLoaded{Net::node().match_settings.seed});
    }
};

struct Person {
    Game game;
    Net* net = nullptr;
    double until = 0;  // [s] this person stays, or stays away

    Person() {
        Game::Use use(game);
        for (const char* scene : {"tdm", "br"}) game.register_scene(scene, [] { return make<LightMatch>(); });
        game.register_scene("menu", [] { return make<Object>(); });
        net = &game.root().add<Net>();
        game.root().add<NetGame>();
    }
};

struct Held {
    int64_t memory = 0, in_use = 0;  // [bytes]; the system's view, and what the program has asked for
    int files = 0;
};

Held held_now() {
    const struct mallinfo2 heap = mallinfo2();
    Held it{Machine::own_memory(), int64_t(heap.uordblks + heap.hblkhd)};
    for (const auto& entry : std::filesystem::directory_iterator("/proc/self/fd")) it.files += entry.exists();
    return it;
}

class Served {
public:
    explicit Served(const Order& order)
        : order_(order), line_(order.seed, {.delay = 0.05, .jitter = 0.02, .loss = 0.02}), rng_(order.seed) {
        Game::Use use(server_);
        register_scenes(server_);
        start_services(server_);
        SmallIslandMap::serve(server_);
        spare_pictures();
        MatchOptions::current().force_map = order.map;
        server_.fx_rng.set_state(order.seed);
        Net::node().serve_over(line_.host(), order.mode, -1, 1);
        for (int i = 0; i < order.people; ++i) {
            people_.push_back(std::make_unique<Person>());
            people_.back()->until = length(order.away);
        }
    }

    int play() {
        Held early, now;
        const int hours = int(order_.hours);
        const int64_t began = own_time();
        for (int hour = 1; hour <= hours; ++hour) {
            for (closing_ = hour == hours || hour == hours / 4; now_ < hour * 3600.0;) turn();
            now = held_now();
            if (hour == std::max(hours / 4, 1)) early = now;
            fmt::print(
                "hour {:2}: {:4} MB, {:.1f} of them in use, {} files, {} people in the room, {} came, {} "
                "matches, {:.0f} s of "
                "work\n",
                hour, now.memory >> 20, double(now.in_use) / (1 << 20), now.files, people_here(), came_,
                matches_, double(own_time() - began) / 1e6);
        }
        // What is made once and shared still fills up: materials of teams, sounds, another arena's models.
        const bool level = now.in_use < early.in_use + early.in_use / 4 && now.files <= early.files &&
                           people_here() == 0 && !server_.scene();
        fmt::print("{}\n", level ? "It holds no more than before." : "It has kept something.");
        return !level;
    }

private:
    double length(double minutes) { return now_ + 60 * minutes * rng_.real(0.1, 1.9); }
    int people_here() {
        Game::Use use(server_);
        return int(Net::node().players.size());
    }

    // Everybody leaves in the last ten minutes of an hour that ends with an empty room.
    void come_or_go(Person& it) {
        Game::Use use(it.game);
        const bool out = closing_ && std::fmod(now_, 3600) > 3000;
        if (it.net->is_online() ? now_ < it.until && !out : now_ < it.until || out) return;
        if (!it.net->is_online()) {
            ++came_;
            it.net->join_over(line_.client(LocalNet::FIRST, std::to_string(came_)));
            it.until = length(order_.stay);
            return;
        }
        if (rng_.real() < 0.5)
            it.net->leave();
        else
            line_.cut(it.net->my_id());  // and the seat is kept for a while
        it.until = length(order_.away);
    }

    void turn() {
        const bool had_match = server_.scene();
        if (had_match) server_.finish_jobs();
        server_.turn(kStep);
        matches_ += server_.scene() && !had_match;
        for (auto& it : people_) {
            come_or_go(*it);
            if (it->net->is_online()) it->game.turn(kStep);
        }
        line_.advance(kStep);
        Clock::advance(kStep);
        now_ += kStep;
    }

    Order order_;
    LocalNet line_;
    Rng rng_;
    Game server_;
    std::vector<std::unique_ptr<Person>> people_;
    double now_ = 0;  // [s]
    bool closing_ = false;
    int came_ = 0, matches_ = 0;
};

int visit(const Order& order) {
    std::vector<std::unique_ptr<Person>> people;
    for (int i = 0; i < order.people; ++i) {
        Person& it = *people.emplace_back(std::make_unique<Person>());
        Game::Use use(it.game);
        if (it.net->join_game("127.0.0.1", order.port) != 0) return 1;
    }
    for (int turn = 0; turn < int(order.stay * 60 * 60); ++turn) {
        for (auto& it : people) it->game.turn(kStep);
        std::this_thread::sleep_for(std::chrono::milliseconds(16));
    }
    return 0;
}

int usage() {
    std::cerr
        << "served tdm|br [--people N] [--hours H] [--map ID] [--seed N] [--stay MINUTES] [--away MINUTES]\n"
           "served visit PORT [--people N] [--stay MINUTES]\n";
    return 2;
}

}  // namespace

int main(int count, char** words) {
    if (count < 2) return usage();
    Order order;
    order.mode = words[1];
    const bool visits = order.mode == "visit";
    if (visits) order.port = count > 2 ? std::atoi(words[2]) : Net::PORT;
    if (!tools::read_words({words + std::min(visits ? 3 : 2, count), words + count},
                           {{"--people", &order.people},
                            {"--hours", &order.hours},
                            {"--map", &order.map},
                            {"--seed", &order.seed},
                            {"--stay", &order.stay},
                            {"--away", &order.away}}))
        return usage();
    order.hours = std::max(order.hours, 1.0);
    tools::begin(tools::own_folder("served"));
    if (visits) return visit(order);
    Clock::replace(Clock::unix_time(), Clock::milliseconds());  // it goes with the turns
    return Served(order).play();
}
