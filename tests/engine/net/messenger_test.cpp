#include <gtest/gtest.h>

#include <array>

#include "engine/net/local_net.h"
#include "tests/engine/net/balls.h"

using namespace engine;
using namespace balls;

namespace {

struct Machine {
    Game game;
    Yard& yard;
    Machine() : yard(start()) {}
    Yard& start() {
        Game::Use use(game);
        return game.root().add<Yard>();
    }
    Messenger& net() {
        Game::Use use(game);
        return Messenger::of_current();
    }
    void open(std::unique_ptr<Transport> transport, bool host) {
        Game::Use use(game);
        host ? net().open_host(std::move(transport)) : net().open_client(std::move(transport));
    }
    template <class M>
    void send(M it, PeerId to = kEveryone) {
        net().send(std::move(it), to);
    }
};

struct Party {
    explicit Party(size_t clients, LocalNet::Line bad = {}) : line(7, bad), machines(clients + 1) {
        machines[0].open(line.host(), true);
        for (size_t i = 1; i <= clients; ++i) machines[i].open(line.client(), false);
    }
    void run(double seconds) {
        for (int step = int(seconds * 60); step > 0; --step) {
            for (Machine& machine : machines) machine.game.turn(kStep);
            line.advance(kStep);
        }
    }
    LocalNet line;
    std::vector<Machine> machines;
    Machine& host = machines[0];
};

struct OtherHello {  // of another version
    static constexpr Message message = Hello::message;
    void fields(Fields&) {}
};

// Hands a host whatever bytes a test makes up.
struct Feed : Transport {
    std::vector<Arrival> arrivals;
    std::vector<std::pair<PeerId, Bytes>>& sent;
    explicit Feed(std::vector<std::pair<PeerId, Bytes>>& sent) : sent(sent) {}
    void send(PeerId to, int, Delivery, Bytes bytes) override { sent.emplace_back(to, std::move(bytes)); }
    void flush() override {}
    void disconnect(PeerId) override {}
    std::vector<Arrival> receive() override { return std::exchange(arrivals, {}); }
    int ping_ms(PeerId) const override { return 0; }
    std::string address(PeerId) const override { return {}; }
};

// The packet that a client sends for these messages.
template <class... M>
Bytes packet(M... messages) {
    Game game;
    Game::Use use(game);
    std::vector<std::pair<PeerId, Bytes>> sent;
    Messenger& net = Messenger::of_current();
    net.open_client(std::make_unique<Feed>(sent));
    (net.send(messages), ...);
    net.flush();
    return sent.at(0).second;
}

}  // namespace

TEST(Messenger, EverybodySeesTheSameBallsOverABadLine) {
    Party party(5, {.delay = 0.1, .jitter = 0.08, .loss = 0.1, .doubled = 0.1});
    party.run(2);
    ASSERT_EQ(party.host.yard.names.size(), 5u);
    for (int i = 0; i < 50; ++i) {
        for (size_t m = 1; m <= 5; ++m) {
            party.machines[m].send(Kick{i % 10, Vec3(float(m), 0, float(i) / 10)});
            party.machines[m].send(Shout{std::to_string(i)});
        }
        party.run(0.1);
    }
    party.run(15);  // until they lie still
    EXPECT_EQ(party.host.yard.kicks, 250);
    std::vector<std::string> all;
    for (int i = 0; i < 50; ++i) all.push_back(std::to_string(i));
    for (Machine& machine : party.machines) {
        EXPECT_GT(glm::length(machine.yard.at[3]), 1);
        for (size_t ball = 0; ball < 10; ++ball)
            EXPECT_LT(glm::length(machine.yard.at[ball] - party.host.yard.at[ball]), 1e-3) << ball;
        // Each shout once, in order, under its true sender, and never one's own.
        for (Machine& other : party.machines) {
            if (&other == &party.host || &other == &machine) continue;
            EXPECT_EQ(machine.yard.heard[other.net().my_id()], all);
        }
        EXPECT_EQ(machine.yard.heard.count(machine.net().my_id()), 0u);
        EXPECT_EQ(machine.net().refused, 0);
    }
}

TEST(Messenger, AMessageToOneReachesHimAlone) {
    Party party(3);
    party.run(0.2);
    PeerId first = party.machines[1].net().my_id(), second = party.machines[2].net().my_id();
    party.machines[1].send(Shout{"so para voce"}, second);
    party.machines[1].send(Shout{"host"}, kHost);
    party.host.send(Shout{"do host"}, first);
    party.run(0.2);
    EXPECT_EQ(party.machines[2].yard.heard[first], std::vector<std::string>{"so para voce"});
    EXPECT_EQ(party.host.yard.heard[first], std::vector<std::string>{"host"});
    EXPECT_EQ(party.machines[1].yard.heard[kHost], std::vector<std::string>{"do host"});
    EXPECT_TRUE(party.machines[3].yard.heard.empty());
}

TEST(Messenger, AStrangerIsHeardInHisGreetingAlone) {
    Party party(1);
    Machine stranger;
    stranger.open(party.line.client(), false);
    {
        Game::Use use(stranger.game);
        stranger.net().connected.disconnect(stranger.yard);  // he does not greet
    }
    party.run(0.2);
    for (int i = 0; i < 10; ++i) stranger.game.turn(kStep), party.line.advance(kStep);
    ASSERT_NE(stranger.net().my_id(), 0);
    stranger.send(Kick{1, Vec3(5)});
    stranger.send(Shout{"oi"});
    for (int i = 0; i < 10; ++i) stranger.game.turn(kStep), party.run(kStep * 1.5);
    EXPECT_EQ(party.host.yard.kicks, 0);
    EXPECT_TRUE(party.machines[1].yard.heard.empty());
    EXPECT_FALSE(stranger.yard.host_gone);  // his greeting may be late

    stranger.send(OtherHello{});
    for (int i = 0; i < 10; ++i) stranger.game.turn(kStep), party.run(kStep * 1.5);
    EXPECT_TRUE(stranger.yard.host_gone);
}

TEST(Messenger, ClientsCannotSpeakForTheHost) {
    Party party(2);
    party.run(0.2);
    party.machines[1].send(Places{{Vec3(50)}});
    party.run(0.2);
    EXPECT_EQ(party.host.net().refused, 1);
    EXPECT_EQ(party.host.yard.at.size(), 10u);
    EXPECT_EQ(party.machines[2].yard.at.size(), 10u);
}

TEST(Messenger, TheEndIsNoticedOnBothSides) {
    Party party(2);
    party.run(0.2);
    PeerId first = party.machines[1].net().my_id();
    std::vector<PeerId> left;
    party.host.net().client_left.connect(party.host.yard, [&](PeerId peer) { left.push_back(peer); });
    {
        Game::Use use(party.machines[1].game);
        party.machines[1].net().close();
    }
    party.run(0.2);
    EXPECT_EQ(left, std::vector<PeerId>{first});
    EXPECT_EQ(party.host.net().greeted().size(), 1u);
    party.host.net().close();
    party.run(0.2);
    EXPECT_TRUE(party.machines[2].yard.host_gone);
    EXPECT_FALSE(party.machines[2].net().is_open());

    bool failed = false;
    Machine late;
    late.net().failed.connect(late.yard, [&] { failed = true; });
    late.open(party.line.client(), false);
    for (int i = 0; i < 10; ++i) late.game.turn(kStep), party.line.advance(kStep);
    EXPECT_TRUE(failed);
}

// Repeated, it goes on with other damage: --gtest_repeat=50 makes ten million.
TEST(Messenger, AFloodOfDamagedMessagesChangesNothing) {
    static Rng rng(11);
    const Bytes samples[] = {packet(Hello{"Ana"}), packet(Kick{3, Vec3(1)}), packet(Shout{"oi, gente"}),
                             packet(Kick{3, Vec3(1)}, Kick{9, Vec3(-2)}, Shout{"tres"}),
                             packet(Places{std::vector<Vec3>(10, Vec3(7))})};
    constexpr PeerId kFriend = 5, kOther = 6, kStranger = 7;
    std::vector<std::pair<PeerId, Bytes>> sent;
    Machine host;
    auto owned = std::make_unique<Feed>(sent);
    Feed& feed = *owned;
    host.open(std::move(owned), true);
    int heard = 0, greetings = 0;
    Game::Use use(host.game);
    host.net().on<Kick>(host.yard, [&](const Kick& it, PeerId from) {
        EXPECT_TRUE(from == kFriend && it.ball >= 0 && it.ball < 10);
        EXPECT_TRUE(std::abs(it.speed.x) <= 20 && std::abs(it.speed.y) <= 20 && std::abs(it.speed.z) <= 20);
        ++heard;
    });
    host.net().on<Shout>(host.yard, [&](const Shout& it, PeerId from) {
        EXPECT_TRUE(from == kFriend && it.text.size() <= 100);
        ++heard;
    });
    host.net().on<Hello>(host.yard, [&](const Hello& it, PeerId) {
        EXPECT_LE(it.name.size(), 32u);
        ++greetings;
    });
    host.net().greet(kFriend);
    host.net().greet(kOther);

    for (int round = 0; round < 2000; ++round) {
        for (int i = 0; i < 100; ++i) {
            Bytes bytes = samples[rng.u32() % std::size(samples)];
            for (int hits = rng.whole(0, 3); hits > 0; --hits)
                bytes[rng.u32() % bytes.size()] = std::byte(rng.whole(0, 255));
            if (rng.whole(0, 4) == 0) bytes.resize(rng.u32() % (bytes.size() + 1));
            if (rng.whole(0, 4) == 0)
                for (std::byte& byte : bytes) byte = std::byte(rng.whole(0, 255));
            feed.arrivals.push_back({Arrival::Kind::packet, i % 2 ? kFriend : kStranger, std::move(bytes)});
        }
        host.game.turn(kStep);
        for (auto& [to, bytes] : sent) {  // passed on shouts, the host's places
            EXPECT_TRUE(to == kFriend || to == kOther);
            EXPECT_LT(bytes.size(), 10000u);
        }
        sent.clear();
    }
    EXPECT_EQ(host.yard.at, std::vector<Vec3>(10));
    EXPECT_EQ(host.net().greeted(), (std::vector{kFriend, kOther}));
    EXPECT_GT(heard, 10000);
    EXPECT_GT(greetings, 1000);
}
