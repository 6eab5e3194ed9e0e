// Rooms between real processes: who comes, goes, comes back, and comes too late.
#include <gtest/gtest.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>

#include <atomic>
#include <thread>

#include "game/net/net.h"
#include "game/shared/mode.h"
#include "tests/engine/net/bad_line.h"

namespace game {
namespace {

constexpr int kVisits = 8, kFriends = 3;

struct Match : Object, Mode {
    void enter() override { make_current(); }
};

struct Shared {  // between the processes
    std::atomic<int> staying = 0;
    std::atomic<bool> started = false, again = false, over = false;
};

struct Player {
    Game game;
    Net* net = nullptr;
    std::vector<std::string> said;

    explicit Player(const std::string& name) {
        game.register_scene("bomba", [] { return make<Match>(); });
        game.register_scene("menu", [] { return make<Object>(); });
        net = &game.root().add<Net>();
        net->my_name = name;
        auto listen = [this](const std::string& why) { said.push_back(why); };
        net->connection_failed.connect(*net, listen);
        net->session_ended.connect(*net, listen);
    }
    template <class Holds>
    bool until(Holds holds) {
        for (int i = 0; i < 60 * 60; ++i) {  // a minute
            game.turn(kStep);
            if (holds()) return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(16));
        }
        return false;
    }
    bool join(int port) {
        return net->join_game(" 127.0.0.1 ", port) == 0 &&
               until([&] { return net->players.contains(net->my_id()); });
    }
};

// What the process ends with: 0, or the step that failed.
int visit(int port, int number, Shared& shared) {
    Player me("Ana " + std::to_string(number));
    for (int i = 0; i < kVisits; ++i) {
        if (!me.join(port)) return 1;
        me.net->leave();
    }
    if (!me.join(port)) return 2;
    ++shared.staying;
    if (!me.until([&] { return me.game.scene_name() == "bomba"; })) return 3;
    if (!me.until([&] { return me.game.scene_name() == "menu"; })) return 4;
    if (me.said != std::vector<std::string>{"O host fechou a partida."}) return 5;
    if (!me.until([&] { return shared.again.load(); }) || !me.join(port)) return 6;
    return me.until([&] { return shared.over.load(); }) ? 0 : 7;
}

int come_late(int port, Shared& shared) {
    Player me("Eva");
    if (!me.until([&] { return shared.started.load(); })) return 1;
    for (size_t i = 1; i <= kVisits; ++i) {
        if (me.net->join_game("127.0.0.1", port) != 0) return 2;
        if (!me.until([&] { return me.said.size() == i; })) return 3;
        if (me.said.back() != "A partida ja comecou. Espere ela acabar." || me.net->is_online()) return 4;
    }
    return 0;
}

int result_of(pid_t process) {
    int status = -1;
    waitpid(process, &status, 0);
    return status;
}

TEST(RoomOfProcesses, FriendsComeAndGoAsOftenAsTheyLike) {
    void* memory = mmap(nullptr, sizeof(Shared), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    ASSERT_NE(memory, MAP_FAILED);
    Shared& shared = *new (memory) Shared;
    const int port = free_port();
    std::vector<pid_t> friends;
    for (int i = 0; i <= kFriends; ++i) {  // before this process has threads
        pid_t process = fork();
        if (process == 0)
            prctl(PR_SET_PDEATHSIG, SIGKILL),
                _exit(i < kFriends ? visit(port, i, shared) : come_late(port, shared));
        friends.push_back(process);
    }
    const pid_t late = friends.back();
    friends.pop_back();

    Player host("Rui");
    ASSERT_EQ(host.net->host_game(port), 0);
    auto all_here = [&] { return host.net->players.size() == kFriends + 1; };
    EXPECT_TRUE(host.until([&] { return shared.staying == kFriends && all_here(); }));
    host.net->start_match(3, 1, "bomb");  // which ends with its host
    shared.started = true;
    int late_result = -1;
    EXPECT_TRUE(host.until([&] { return waitpid(late, &late_result, WNOHANG) == late; }));
    EXPECT_EQ(late_result, 0);
    EXPECT_TRUE(all_here());

    host.net->leave();
    ASSERT_EQ(host.net->host_game(port), 0);
    shared.again = true;
    EXPECT_TRUE(host.until(all_here));
    shared.over = true;
    EXPECT_TRUE(host.until([&] { return host.net->players.size() == 1; }));
    for (pid_t process : friends) EXPECT_EQ(result_of(process), 0);
    EXPECT_TRUE(host.said.empty());
}

}  // namespace
}  // namespace game
