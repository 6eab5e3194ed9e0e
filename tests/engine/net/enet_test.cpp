#include <gtest/gtest.h>
#include <sys/wait.h>

#include <thread>

#include "tests/engine/net/bad_line.h"
#include "tests/engine/net/balls.h"
#include "tests/engine/net/liars.h"

using namespace engine;
using namespace balls;
using std::chrono::milliseconds;

namespace {

constexpr double kPatience = 60;  // [s] on a slow machine that does other things too

// Turns in real time until the condition holds; false after so many seconds.
bool turn_until(Game& game, double seconds, const std::function<bool()>& holds) {
    for (int i = 0; i < int(seconds * 60); ++i) {
        game.turn(kStep);
        if (holds()) return true;
        std::this_thread::sleep_for(milliseconds(16));
    }
    return false;
}

// A player in a process of its own: kicks each ball once, and the first once more when it has seen all of them move and
// has heard two others. It stays until the host leaves.
int play(int port) {
    Game game;
    Yard& yard = game.root().add<Yard>();
    yard.net().open_client(open_enet_client("127.0.0.1", port));
    if (!turn_until(game, kPatience, [&] { return yard.net().my_id() != 0; })) return 1;
    for (int ball = 0; ball < 10; ++ball) yard.net().send(Kick{ball, Vec3(3, 0, 0)});
    auto shout = [&] {  // to the end, for those who came late
        if (game.step_number() % 30 == 0 && !yard.host_gone) yard.net().send(Shout{"oi"});
    };
    bool saw = turn_until(game, kPatience, [&] {
        shout();
        return std::ranges::all_of(yard.at, [](Vec3 p) { return p.x > 1; }) && yard.heard.size() >= 2;
    });
    if (saw) yard.net().send(Kick{0, Vec3(3, 0, 0)});
    bool host_left = saw && turn_until(game, kPatience, [&] { return shout(), yard.host_gone; });
    return host_left ? 0 : 2;
}

}  // namespace

TEST(Enet, SeveralProcessesPlayTogetherOverABadLine) {
    const int host_port = free_port(), line_port = free_port();
    std::vector<pid_t> players;
    for (int i = 0; i < 3; ++i) {
        pid_t pid = fork();  // before this process has threads
        if (pid == 0) _exit(play(line_port));
        players.push_back(pid);
    }
    BadLine line(line_port, host_port, {.delay = 0.03, .jitter = 0.04, .loss = 0.05, .doubled = 0.05}, 3);
    Game game;
    Yard& yard = game.root().add<Yard>();
    yard.net().open_host(open_enet_host(host_port, 20));
    ASSERT_TRUE(yard.net().is_open());
    EXPECT_TRUE(turn_until(game, kPatience, [&] { return yard.kicks == 30; })) << yard.kicks;
    for (PeerId peer : yard.net().greeted()) {
        EXPECT_EQ(yard.net().transport()->address(peer), "127.0.0.1");
        EXPECT_GT(yard.net().transport()->ping_ms(peer), 30);
    }
    EXPECT_TRUE(turn_until(game, kPatience, [&] { return yard.kicks == 33; })) << yard.kicks;
    yard.net().close();
    for (pid_t pid : players) {
        int status = -1;
        waitpid(pid, &status, 0);
        EXPECT_EQ(status, 0);
    }
}

TEST(Enet, AMachineThatLoadsIsNotCutOffAndFindsOnlyWhatIsNew) {
    const int port = free_port();
    Game host, client;
    auto start = [](Game& game, std::unique_ptr<Transport> transport, bool hosts) -> Yard& {
        Game::Use use(game);
        Yard& yard = game.root().add<Yard>();
        hosts ? yard.net().open_host(std::move(transport)) : yard.net().open_client(std::move(transport));
        return yard;
    };
    Yard& there = start(host, open_enet_host(port, 20), true);
    Yard& here = start(client, open_enet_client("localhost", port), false);
    auto both = [&](double seconds, auto holds) {
        return turn_until(host, seconds, [&] { return client.turn(kStep), holds(); });
    };
    ASSERT_TRUE(both(kPatience, [&] { return there.names.size() == 1; }));
    int places = 0;
    {
        Game::Use use(client);
        here.net().on<Places>(here, [&](const Places&, PeerId) { ++places; });
    }
    turn_until(host, 3, [&] { return there.net().send(Shout{"oi"}), false; });
    // What is reliable waited, and what is new comes.
    EXPECT_TRUE(both(kPatience, [&] { return here.heard[kHost].size() == 180 && places > 0; }));
    EXPECT_LT(places, 40);  // of 60
    EXPECT_FALSE(here.host_gone);
}

// One lost packet, and the others would stand in a dead match until the time-out.
TEST(Enet, WhoLeavesIsHeardThoughTheLineFailsForAMoment) {
    const int port = free_port(), line_port = free_port();
    BadLine line(line_port, port, {.delay = 0.05, .jitter = 0.05}, 1);
    Game host, client;
    Yard& there = host.root().add<Yard>();
    there.net().open_host(open_enet_host(port, 20));
    Game::Use use(client);
    Yard& here = client.root().add<Yard>();
    here.net().open_client(open_enet_client("127.0.0.1", line_port));
    ASSERT_TRUE(turn_until(host, kPatience, [&] { return client.turn(kStep), there.names.size() == 1; }));
    line.cut_for(milliseconds(150));
    {
        Game::Use his(host);
        there.net().close();
    }
    EXPECT_TRUE(turn_until(client, kPatience / 2, [&] { return here.host_gone; }));
}

TEST(Enet, WhatCannotOpenSaysSo) {
    const int port = free_port();
    int error = 0;
    auto host = open_enet_host(port, 20);
    ASSERT_TRUE(host);
    EXPECT_FALSE(open_enet_host(port, 20, &error));
    EXPECT_NE(error, 0);
    EXPECT_FALSE(open_enet_client("", port));
    EXPECT_FALSE(open_enet_client("127.0.0.1", 0));
    host.reset();
    EXPECT_TRUE(open_enet_host(port, 20));  // free again at once
}

TEST(Enet, AWrongAddressIsNoticedWithinSeconds) {
    const std::pair<const char*, double> addresses[] = {
        {"127.0.0.1", 20}, {"nao.existe.invalid", kPatience}};  // without a network nobody answers for long
    for (const auto& [address, patience] : addresses) {
        Game game;
        Yard& yard = game.root().add<Yard>();
        bool failed = false;
        yard.net().failed.connect(yard, [&] { failed = true; });
        yard.net().open_client(open_enet_client(address, free_port()));
        EXPECT_TRUE(turn_until(game, patience, [&] { return failed; })) << address;
    }
}

// A client that gives up before it is in, or vanishes without a word, leaves its place to others.
TEST(Enet, CancelledJoinsKeepNoPlace) {
    const int port = free_port(), line_port = free_port();
    BadLine slow(line_port, port, {.delay = 0.1}, 1);
    Game game;
    Yard& yard = game.root().add<Yard>();
    yard.net().open_host(open_enet_host(port, 2));
    auto turn = [&](double seconds) { turn_until(game, seconds, [] { return false; }); };
    for (int i = 0; i < 2; ++i) {
        auto cancelled = open_enet_client("127.0.0.1", line_port);
        turn(0.15);  // asked, and no answer yet
    }
    turn(5);
    Game late;
    Game::Use use(late);
    Yard& his = late.root().add<Yard>();
    his.net().open_client(open_enet_client("127.0.0.1", port));
    EXPECT_TRUE(turn_until(game, kPatience, [&] { return late.turn(kStep), !yard.names.empty(); }));
}

TEST(Enet, WhoFillsTheMemoryWithWhatMustWaitIsThrownOut) {
    const int port = free_port();
    Game game;
    game.root().add<Yard>().net().open_host(open_enet_host(port, 20));
    Liars liars(port, 5);
    turn_until(game, 20, [&] {
        liars.turn(false);
        for (ENetHost* it : liars.hosts) Liars::fill(*it, 0);
        return liars.out == 5;
    });
    EXPECT_EQ(liars.in, 5);
    EXPECT_EQ(liars.out, 5);
}

// They come again as soon as they are thrown out.
TEST(Enet, SilentLinesKeepNobodyOut) {
    const int port = free_port();
    Game game, client;
    Yard& yard = game.root().add<Yard>();
    yard.net().open_host(open_enet_host(port, 12));
    Liars silent(port, 20);
    turn_until(game, 1, [&] { return silent.turn(), false; });
    EXPECT_GE(silent.in, 9);
    Game::Use use(client);
    use_own_address("127.0.0.2");
    client.root().add<Yard>().net().open_client(open_enet_client("127.0.0.1", port));
    use_own_address("");
    EXPECT_TRUE(turn_until(game, 3, [&] {
        silent.turn();
        return client.turn(kStep), yard.names.size() == 1;
    }));
}
