/*
 * Runs whole games against each other in one process to check what a messenger delivers, passes
 * on, refuses and reports. Most tests build a party of one host and several clients on a simulated
 * line, and advance games and line in small equal steps, so that messages need some turns to
 * arrive. The flood tests instead give a lone host a Feed and push packets straight into it, which
 * allows amounts and damage that no proper client would produce. Messengers are found through the
 * current game, so a Use must be in force wherever one is looked up.
 */
#include <gtest/gtest.h>

#include <array>

#include "engine/base/log.h"
#include "engine/net/local_net.h"
#include "tests/engine/net/balls.h"
#include "tests/engine/net/feed.h"

using namespace engine;
using namespace balls;

namespace {

// The order of the members matters: the yard is created inside the game by start(), so the game
// has to be constructed first.
struct Machine {
    Game game;
    Yard& yard;
    Machine() : yard(start()) {}
    Yard& start() {
        Game::Use use(game);
        return game.root().add<Yard>();
    }
    // The Use ends on return, but the reference stays good because the messenger belongs to the
    // game and not to the scope.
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

// Machine 0 is the host and the clients follow from 1, so machines[i] is the i-th client.
struct Party {
    explicit Party(size_t clients, LocalNet::Line bad = {}) : line(7, bad), machines(clients + 1) {
        machines[0].open(line.host(), true);
        for (size_t i = 1; i <= clients; ++i) machines[i].open(line.client(), false);
    }
    // Counts whole steps and drops the fraction: 0.2 seconds are 12 steps. All games turn before
    // the line moves on.
    void run(double seconds) {
        for (int step = int(seconds * 60); step > 0; --step) {
            for (Machine& machine : machines) machine.game.turn(kStep);
            line.advance(kStep);
        }
    }
    // Declared before the machines, so it is constructed first and destroyed last, after the games
    // that hold its transports.
    LocalNet line;
    std::vector<Machine> machines;
    Machine& host = machines[0];
};

struct Unheard {  // nobody takes it
    static constexpr Message message = Message{"_unheard", Sender::client}.at_most(50);
    void fields(Fields&) {}
};
struct Whisper {
    static constexpr Message message = Message{"_whisper", Sender::anyone}.at_most(10);
    void fields(Fields&) {}
};
struct Aside {
    static constexpr Message message = Message{"_aside", Sender::anyone}.at_most(10).for_one();
    void fields(Fields&) {}
};
// Shares the descriptor of Hello but writes no fields, so the host gets a greeting whose content
// does not fit.
struct OtherHello {  // of another version
    static constexpr Message message = Hello::message;
    void fields(Fields&) {}
};

}  // namespace

TEST(Messenger, EverybodySeesTheSameBallsOverABadLine) {
    Party party(5, {.delay = 0.1, .jitter = 0.08, .loss = 0.1, .doubled = 0.1});
    // Time for all five greetings to get through in spite of the losses; kicks sent before that
    // would not count.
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
    // Five clients with 50 kicks each: a lost one would make it fewer, one taken twice would make
    // it more.
    EXPECT_EQ(party.host.yard.kicks, 250);
    std::vector<std::string> all;
    for (int i = 0; i < 50; ++i) all.push_back(std::to_string(i));
    for (Machine& machine : party.machines) {
        // Shows that the balls have moved at all; otherwise the comparison below would pass with
        // everything still at its start.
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

TEST(Messenger, OnlyWhatIsMeantForOneReachesOneAlone) {
    Party party(3);
    std::map<size_t, PeerId> asides;
    for (size_t i = 0; i < 4; ++i) {
        Game::Use use(party.machines[i].game);
        party.machines[i].net().on<Aside>(party.machines[i].yard,
                                          [&asides, i](const Aside&, PeerId from) { asides[i] = from; });
    }
    party.run(0.2);
    const PeerId first = party.machines[1].net().my_id(), second = party.machines[2].net().my_id();
    party.machines[1].send(Aside{}, second);
    party.host.send(Shout{"do host"}, first);
    party.run(0.2);
    // Index 2 alone has an entry, and it names the first client as sender. Index 0 is absent, so
    // the host's own handler does not see an aside meant for somebody else.
    EXPECT_EQ(asides, (std::map<size_t, PeerId>{{2, first}}));
    EXPECT_EQ(party.machines[1].yard.heard[kHost], std::vector<std::string>{"do host"});
    EXPECT_TRUE(party.machines[2].yard.heard.empty());

    // Nobody can keep the rest from hearing it, but the host may spare a client what does not concern it.
    party.machines[1].send(Shout{"so para voce"}, second);
    party.machines[1].send(Shout{"so para o host"}, kHost);
    party.run(0.2);
    const std::vector<std::string> both{"so para voce", "so para o host"};
    for (size_t i : {0, 2, 3}) EXPECT_EQ(party.machines[i].yard.heard[first], both) << i;
    {
        Game::Use use(party.host.game);
        // Asked with the receiver as last argument. For "longe" it is true for the second client
        // alone, so machine 3 stays at two shouts while the host itself still hears the third.
        party.host.net().concerns<Shout>(party.host.yard, [second](const Shout& it, PeerId, PeerId to) {
            return to == second && it.text == "longe";
        });
    }
    party.machines[1].send(Shout{"longe"});
    party.run(0.2);
    EXPECT_EQ(party.host.yard.heard[first].size(), 3u);
    EXPECT_EQ(party.machines[2].yard.heard[first].size(), 3u);
    EXPECT_EQ(party.machines[3].yard.heard[first], both);
}

TEST(Messenger, AStrangerIsHeardInTheGreetingAlone) {
    Party party(1);
    Machine stranger;
    stranger.open(party.line.client(), false);
    {
        Game::Use use(stranger.game);
        stranger.net().connected.disconnect(stranger.yard);  // without a greeting
    }
    party.run(0.2);
    // The stranger stood still during the run above; now it takes in what the line holds for it,
    // and must know its number afterwards.
    for (int i = 0; i < 10; ++i) stranger.game.turn(kStep), party.line.advance(kStep);
    ASSERT_NE(stranger.net().my_id(), 0);
    stranger.send(Kick{1, Vec3(5)});
    stranger.send(Shout{"oi"});
    // One step of the party for each turn of the stranger: 1.5 steps are cut to 1, whereas a bare
    // kStep could round to just below 1 and give none.
    for (int i = 0; i < 10; ++i) stranger.game.turn(kStep), party.run(kStep * 1.5);
    EXPECT_EQ(party.host.yard.kicks, 0);
    EXPECT_TRUE(party.machines[1].yard.heard.empty());
    EXPECT_FALSE(stranger.yard.host_gone);  // the greeting may be late

    stranger.send(OtherHello{});
    for (int i = 0; i < 10; ++i) stranger.game.turn(kStep), party.run(kStep * 1.5);
    EXPECT_TRUE(stranger.yard.host_gone);
}

TEST(Messenger, WhoDoesNotGreetMustGo) {
    Party party(2);
    Machine silent;
    silent.open(party.line.client(), false);
    auto run = [&](double seconds) {
        for (int step = int(seconds * 60); step > 0; --step) silent.game.turn(kStep), party.run(kStep * 1.5);
    };
    {
        Game::Use use(silent.game);
        silent.net().connected.disconnect(silent.yard);
    }
    run(3);
    // One turn of 60 seconds must not count in full against the silent client. It is still there
    // after 3 seconds of ordinary turns and gone after 7.
    party.host.game.turn(60);  // what a host misses while it loads is nobody's fault
    EXPECT_FALSE(silent.yard.host_gone);
    run(4);
    EXPECT_TRUE(silent.yard.host_gone);
    EXPECT_EQ(party.host.net().greeted().size(), 2u);
}

// It costs an hour to find out why nothing happens, if nobody says so.
TEST(Messenger, TellsADeveloperOnceWhatWentWrong) {
    Party party(1);
    party.run(0.2);
    ErrorCatcher errors;
    // Three rounds of three mistakes make nine, yet three lines are expected: each kind is
    // reported once.
    for (int i = 0; i < 3; ++i) {
        party.machines[1].send(Unheard{});
        party.run(0.1);
        party.machines[1].send(Places{});
        // Sent after Places but reported before it: a ball number out of range is caught on the
        // sending machine at once, while Places is found wrong when it reaches the host.
        party.machines[1].send(Kick{99});
        party.run(0.1);
    }
    ASSERT_EQ(errors.lines.size(), 3u);
    EXPECT_NE(errors.lines[0].find("nobody here takes message"), std::string::npos);
    EXPECT_NE(errors.lines[1].find("_balls_kick was not sent"), std::string::npos);
    EXPECT_NE(errors.lines[2].find("_balls_places came from"), std::string::npos);
}

TEST(Messenger, ClientsCannotSpeakForTheHost) {
    Party party(2);
    party.run(0.2);
    party.machines[1].send(Places{{Vec3(50)}});
    party.run(0.2);
    EXPECT_EQ(party.host.net().refused, 1);
    // The forged list has one entry, so ten entries show that the host did not take it; the next
    // line shows that it was not passed on either.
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
    // The host has closed by now, so nobody answers. The attempt has to be given up within these
    // five seconds.
    for (int i = 0; i < 5 * 60; ++i) late.game.turn(kStep), party.line.advance(kStep);
    EXPECT_TRUE(failed);
}

TEST(Messenger, WhoTalksWithoutPauseDelaysNobodyElse) {
    constexpr PeerId kTalker = 5, kOther = 6, kHeavy = 7;
    std::vector<Feed::Sent> sent;
    Machine host;
    auto owned = std::make_unique<Feed>(sent);
    // Taken before the pointer is moved away; the object itself stays where it is, so the test can
    // go on filling it.
    Feed& feed = *owned;
    host.open(std::move(owned), true);
    for (PeerId peer : {kTalker, kOther, kHeavy})
        feed.connect(peer), feed.packet(peer, client_packet(Hello{"Ana"}));
    host.game.turn(kStep);
    ASSERT_EQ(host.net().greeted().size(), 3u);

    for (int i = 0; i < 2000; ++i) feed.packet(kTalker, client_packet(Kick{1, Vec3(0)}));
    feed.packet(kOther, client_packet(Shout{"oi"}));
    host.game.turn(kStep);
    EXPECT_EQ(host.yard.heard[kOther].size(), 1u);
    // One turn handles only part of the 2000 waiting kicks, which is why the other client's shout
    // is heard in the same turn. The 20 turns after it work off the rest.
    EXPECT_LT(host.yard.kicks, 500);
    for (int i = 0; i < 20; ++i) host.game.turn(kStep);
    EXPECT_EQ(host.yard.kicks, 2000) << "nothing is lost";

    const Bytes shout = client_packet(Shout{std::string(100, 'a')});
    // At 100 letters each, more than three million bytes would wait for one peer, too much to
    // keep.
    for (int i = 0; i < 30000; ++i) feed.packet(kHeavy, shout);
    host.game.turn(kStep);
    // Feed lets a disconnected peer connect again at once, but it comes back without a greeting
    // and so is missing from this list.
    EXPECT_EQ(host.net().greeted().size(), 2u) << "the stranger must go";
    EXPECT_LT(host.yard.heard[kHeavy].size(), 500u);
}

// Ten a second is fine; a bad line may bring those of ten seconds at once.
TEST(Messenger, WhoFloodsTheOthersIsThrownOut) {
    constexpr PeerId kFlood = 5, kBadLine = 6, kListener = 7;
    ErrorCatcher errors;
    std::vector<Feed::Sent> sent;
    Machine host;
    auto owned = std::make_unique<Feed>(sent);
    Feed& feed = *owned;
    host.open(std::move(owned), true);
    std::map<PeerId, int> heard;
    std::vector<PeerId> floods;
    {
        Game::Use use(host.game);
        host.net().on<Whisper>(host.yard, [&](const Whisper&, PeerId from) { ++heard[from]; });
        host.net().flooded.connect(host.yard, [&](PeerId peer) { floods.push_back(peer); });
    }
    for (PeerId peer : {kFlood, kBadLine, kListener})
        feed.connect(peer), feed.packet(peer, client_packet(Hello{"Ana"}));
    host.game.turn(kStep);
    const Bytes whisper = client_packet(Whisper{});
    // Ten a second over ten seconds allows about 100 at once: 90 pass whole, while 250 go beyond
    // it.
    for (int i = 0; i < 90; ++i) feed.packet(kBadLine, whisper);
    for (int i = 0; i < 250; ++i) feed.packet(kFlood, whisper);
    for (int i = 0; i < 3; ++i) host.game.turn(kStep);
    EXPECT_EQ(heard[kBadLine], 90);
    // The allowance of 100, with a little room for what is regained during the turns.
    EXPECT_LE(heard[kFlood], 105);
    EXPECT_EQ(floods, std::vector<PeerId>{kFlood});
    EXPECT_EQ(host.net().greeted(), (std::vector{kBadLine, kListener}));
}

// Repeated, it goes on with other damage: --gtest_repeat=50 makes ten million.
TEST(Messenger, AFloodOfDamagedMessagesChangesNothing) {
    // Static, so that a repeated run in the same process continues the sequence instead of
    // starting again from the seed.
    static Rng rng(11);
    ErrorCatcher errors;
    // Includes Places, which a client may not send even undamaged, and a packet of three messages,
    // where damage can also hit the borders between them.
    const Bytes samples[] = {client_packet(Hello{"Ana"}), client_packet(Kick{3, Vec3(1)}),
                             client_packet(Shout{"oi, gente"}),
                             client_packet(Kick{3, Vec3(1)}, Kick{9, Vec3(-2)}, Shout{"tres"}),
                             client_packet(Places{std::vector<Vec3>(10, Vec3(7))})};
    constexpr PeerId kFriend = 5, kOther = 6, kStranger = 7;
    std::vector<Feed::Sent> sent;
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
    for (PeerId peer : {kFriend, kOther, kStranger}) feed.connect(peer);
    host.game.turn(kStep);
    // Greeted by hand, since the handler for Hello above only counts. The stranger is left out, so
    // nothing from it but a greeting may reach a handler.
    host.net().greet(kFriend);
    host.net().greet(kOther);

    // 20000 rounds of ten packets are 200000 in a run, half from the friend and half from the
    // stranger.
    for (int round = 0; round < 20000; ++round) {
        for (int i = 0; i < 10; ++i) {
            const Bytes& sample = samples[rng.u32() % std::size(samples)];
            feed.packet(i % 2 ? kFriend : kStranger, damaged(sample, rng));
        }
        host.game.turn(kStep);
        for (auto& [to, bytes] : sent) {  // passed on shouts, the host's places; a stranger gets a number
            EXPECT_TRUE(to == kFriend || to == kOther || (to == kStranger && bytes.size() < 10));
            EXPECT_LT(bytes.size(), 10000u);
        }
        // The host's transport appends to this same vector; left as it is, old packets would be
        // checked again in each round.
        sent.clear();
    }
    EXPECT_EQ(host.yard.at, std::vector<Vec3>(10));
    // The friend sends damaged packets too and must not be thrown out for it: coming back through
    // Feed, it would have lost its greeting.
    EXPECT_EQ(host.net().greeted(), (std::vector{kFriend, kOther}));
    // These two lower bounds make sure that enough messages survive the damage for the checks in
    // the handlers to mean something.
    EXPECT_GT(heard, 10000);
    EXPECT_GT(greetings, 1000);
}
