// Two real games in two processes play a real match; one is killed, and its next start brings the player back.
#include <signal.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>

#include <atomic>
#include <filesystem>
#include <thread>

#include "engine/scene/window.h"
#include "game/net/net.h"
#include "game/start/start.h"
#include "tests/engine/net/bad_line.h"
#include "tests/game/match/match_test.h"
#include "tests/support/temp_folder.h"

namespace game {
namespace {

constexpr int kMoney = 12345;

struct Shared {  // between the processes
    std::atomic<bool> playing = false, killed = false;
    std::atomic<int> team = 0;
};

struct Person {
    Game game;
    Game::Use use{game};

    Person() {
        register_scenes(game);
        start_services(game);
        Makers::current().map = [](std::string_view) { return std::make_unique<FlatMap>(); };
    }
    Net& net() { return Net::node(); }
    template <class Holds>
    bool until(double seconds, Holds holds) {
        for (int i = 0; i < int(seconds * 60); ++i) {
            game.turn(kStep);
            if (holds()) return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(16));
        }
        return false;
    }
    bool plays() { return Mode::present() && Mode::current().state == Mode::State::PLAYING; }
};

// What each process ends with: 0, or the step that failed.
int first_life(int port, Shared& shared) {
    Person me;
    me.net().my_name = "Ana";
    if (me.net().join_game("127.0.0.1", port) != 0) return 1;
    if (!me.until(60, [&] { return me.plays(); })) return 2;
    Shop::current().money = kMoney;
    me.until(4, [] { return false; });  // until that is saved
    shared.team = me.net().team_of(me.net().my_id());
    shared.playing = true;
    me.until(60, [] { return false; });
    return 3;  // nobody killed it
}

int second_life(Shared& shared) {
    while (!shared.killed) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    Person me;
    if (!Net::can_rejoin_saved()) return 1;
    if (me.net().rejoin_saved() != 0) return 2;
    if (!me.until(60, [&] { return me.plays(); })) return 3;
    if (me.net().my_name != "Ana" || me.net().team_of(me.net().my_id()) != shared.team) return 4;
    if (Shop::current().money != kMoney) return 5;
    me.net().leave();
    return Net::can_rejoin_saved() ? 6 : 0;  // the player has left by choice
}

TEST(RoomOfProcesses, WhoIsKilledComesBackIntoTheMatch) {
    const std::filesystem::directory_iterator threads("/proc/self/task");
    if (std::distance(begin(threads), end(threads)) > 1)
        GTEST_SKIP()
            << "other tests have left threads, which no fork takes along: run it alone, as ctest does";
    TempFolder folder;
    void* memory = mmap(nullptr, sizeof(Shared), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    ASSERT_NE(memory, MAP_FAILED);
    Shared& shared = *new (memory) Shared;
    const int port = free_port();
    engine::Machine::set_development_run(false);  // so that they write their files
    pid_t lives[2];
    for (int i = 0; i < 2; ++i) {  // before this process has threads
        lives[i] = fork();
        if (lives[i] == 0)
            prctl(PR_SET_PDEATHSIG, SIGKILL), _exit(i == 0 ? first_life(port, shared) : second_life(shared));
    }
    engine::Machine::set_development_run(true);

    Person host;
    host.net().my_name = "Rui";
    ASSERT_EQ(host.net().host_game(port), 0);
    EXPECT_TRUE(host.until(60, [&] { return host.net().players.size() == 2; }));
    host.net().start_match(2, 1, "tdm");
    EXPECT_TRUE(host.until(90, [&] { return shared.playing.load(); }));
    kill(lives[0], SIGKILL);
    shared.killed = true;
    int status = -1;
    EXPECT_TRUE(host.until(90, [&] { return waitpid(lives[1], &status, WNOHANG) == lives[1]; }));
    EXPECT_EQ(status, 0) << "step " << WEXITSTATUS(status);
    waitpid(lives[0], &status, 0);
    EXPECT_TRUE(WIFSIGNALED(status)) << "step " << WEXITSTATUS(status);
    EXPECT_TRUE(host.plays());
}

}  // namespace
}  // namespace game
