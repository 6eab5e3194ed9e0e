#include "tools/cheats/lines.h"

#include <fmt/core.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <functional>
#include <memory>
#include <thread>

#include "engine/scene/window.h"
#include "tests/engine/net/liars.h"
#include "tools/cheats/table.h"

namespace game::cheats {
namespace {

// In real time.
struct Door {
    Game server;
    int port = 0;
    std::vector<std::unique_ptr<Guest>> guests;

    Door() {
        Game::Use use(server);
        for (const char* scene : {"tdm", "br"})
            server.register_scene(scene, [] { return make<LightMatch>(); });
        server.root().add<Net>();
        server.root().add<NetGame>();
        for (port = 17000; port < 17100 && Net::node().start_dedicated("tdm", port) != 0;) ++port;
    }
    void run(double seconds) {
        for (int turn = 0; turn < int(seconds * 60); ++turn) {
            server.turn(kStep);
            for (auto& it : guests) it->game.turn(kStep);
            std::this_thread::sleep_for(std::chrono::milliseconds(16));
        }
    }
    void join(int many) {
        for (int i = 0; i < many; ++i) {
            Guest& it = *guests.emplace_back(std::make_unique<Guest>("Mel"));
            Game::Use use(it.game);
            it.net->join_game("127.0.0.1", port);
        }
    }
    size_t here() {
        Game::Use use(server);
        return Net::node().players.size();
    }
};

bool take_all_places() {
    Door door;
    door.join(20);
    door.run(3);
    fmt::print("one machine with 20 lines: {} of {} places\n", door.here(), Net::MAX_PLAYERS);
    return door.here() < size_t(Net::MAX_PLAYERS);
}

// Liars in a process of their own, whose memory is not the server's.
class Crowd {
public:
    Crowd(const char* kind, int port) : pid_(fork()) {
        if (pid_ != 0) return;
        execl("/proc/self/exe", "cheats", kind, std::to_string(port).c_str(), nullptr);
        _exit(1);
    }
    ~Crowd() { kill(pid_, SIGTERM), waitpid(pid_, nullptr, 0); }

    static int silent(int port) {
        std::vector<std::unique_ptr<Liars>> all;
        for (const char* from : {"127.0.0.2", "127.0.0.3", "127.0.0.4", "127.0.0.5"})
            all.push_back(std::make_unique<Liars>(port, 20, from));
        return run([&] {
            for (auto& it : all) it->turn();
        });
    }
    static int filling(int port) {
        Liars all(port, 10);
        return run([&] {
            all.turn();
            for (ENetHost* it : all.hosts) Liars::fill(*it, 1200);
        });
    }

private:
    static int run(const std::function<void()>& turn) {
        constexpr int kTurns = 30'000;  // half a minute
        for (int i = 0; i < kTurns; ++i) turn(), std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return 0;
    }
    pid_t pid_;
};

bool keep_door_shut() {
    constexpr int kPeople = 5;
    Door door;
    Crowd crowd("silent", door.port);
    door.run(2);
    for (int i = 0; i < kPeople; ++i) {
        use_own_address("127.0.0." + std::to_string(10 + i));
        door.join(1);
    }
    use_own_address("");
    double waits = 0;
    for (; waits < 15 && door.here() < kPeople; waits += 0.5) door.run(0.5);
    fmt::print("80 silent lines from four addresses: {} of {} others are in after {:.1f} s\n", door.here(),
               kPeople, waits);
    return door.here() == kPeople;
}

bool fill_memory() {
    Door door;
    door.run(1);
    const int64_t before = Machine::own_memory();
    int64_t most = before;
    {
        Crowd crowd("filling", door.port);
        for (int i = 0; i < 10; ++i) door.run(1), most = std::max(most, Machine::own_memory());
    }
    door.run(10);
    const auto more = [&](int64_t now) { return (now - before) >> 20; };
    fmt::print("10 lines that leave out what the rest must wait for: {} MB, and {} MB once they are gone\n",
               more(most), more(Machine::own_memory()));
    return more(most) < 40;
}

}  // namespace

bool holds_against_lines() {
    const bool places = take_all_places(), door = keep_door_shut(), memory = fill_memory();
    return places && door && memory;
}

int be_crowd(const char* kind, int port) {
    return std::string_view(kind) == "silent" ? Crowd::silent(port) : Crowd::filling(port);
}

}  // namespace game::cheats
