// What talking to 20 machines costs the host, and how late messages come over a bad line.
#include <benchmark/benchmark.h>

#include <algorithm>

#include "game/net/net_messages.h"
#include "tests/engine/net/bad_line.h"

namespace game {
namespace {

constexpr int kClients = 20;

struct FighterState {  // as large as what each player's machine sends 20 times a second
    static constexpr Message message =
        Message{"_bench_state", Sender::anyone, Delivery::ordered, 1}.at_most(25);
    Vec3 place{1, 2, 3};
    float yaw = 1;
    int flags = 1, weapon = 3;
    void fields(Fields& f) {
        f(place, 10000);
        f(yaw, 100);
        f(flags, 0, 1023);
        f(weapon, 0, 127);
    }
};

// Stands in for the network, so that only the work of the Messenger is timed.
struct Sink : Transport {  // counts, and hands over what it is given
    std::vector<Arrival> arrivals;
    int64_t bytes = 0;
    void send(PeerId, int, Delivery, Bytes packet) override { bytes += int64_t(packet.size()); }
    void flush() override {}
    void disconnect(PeerId) override {}
    // Leaves the list empty, so that each arrival is handed over once.
    std::vector<Arrival> receive() override { return std::exchange(arrivals, {}); }
    int ping_ms(PeerId) const override { return 0; }
    double silence(PeerId) const override { return 0; }
    std::string address(PeerId) const override { return {}; }
};

// One entry for the host and one for each client, 21 in all. The keys lie far apart, from 1 to
// 158381, and are not small numbers in a row.
std::map<int, std::string> people(const char* text) {
    std::map<int, std::string> all;
    for (int i = 0; i <= kClients; ++i) all[i * 7919 + 1] = text;
    return all;
}

// The message that is sent: default values, unless a specialization below fills it as for a full
// match.
template <class M>
M sample() {
    return {};
}
template <>
SetPlayers sample() {
    return {people("Jogador 12")};
}
template <>
Begin sample() {
    MatchSettings settings;
    settings.mode = "gungame";
    settings.names = people("Jogador 12");
    settings.looks = people("skins/swat|tatico|tiro_azul|granada_azul|ak47=ouro,m4=ouro");
    for (auto& [peer, name] : settings.names) settings.teams[peer] = 100;
    return {settings};
}

// The host tells all clients; time and bytes are for all of them together.
template <class M>
void host_to_all(benchmark::State& state) {
    Game game;
    Game::Use use(game);
    Messenger& net = Messenger::of_current();
    auto owned = std::make_unique<Sink>();
    // The Messenger takes over the transport in the next line; this reference remains for reading
    // the bytes, as long as the host is open.
    Sink& sink = *owned;
    net.open_host(std::move(owned));
    // Peers 2 to 21 are greeted by hand, since no real client is there to say Hello.
    for (int i = 0; i < kClients; ++i) net.greet(i + 2);
    const M it = sample<M>();
    for (auto _ : state) {
        net.send(it);
        net.frame_end(0);
    }
    state.counters["bytes"] = double(sink.bytes) / double(state.iterations());
}
BENCHMARK(host_to_all<SetPlayers>)->Name("net/host_to_20/_set_players");
BENCHMARK(host_to_all<Begin>)->Name("net/host_to_20/_begin");
BENCHMARK(host_to_all<FighterState>)->Name("net/host_to_20/fighter_state");

// One tick: each of 20 clients sends its state, and the host checks it and passes it on to the 19 others.
void relay_tick(benchmark::State& state) {
    Game game;
    Game::Use use(game);
    Messenger& net = Messenger::of_current();
    net.on<FighterState>(game.root(),
                         [](const FighterState& it, PeerId) { benchmark::DoNotOptimize(it.yaw); });

    // Keeps the packet that a client really sends, so that the host below is fed with what the
    // Messenger itself wrote. The bytes go to a variable outside, because the transport belongs to
    // the Messenger and the packet is needed after close().
    struct Once : Sink {
        Bytes& packet;
        explicit Once(Bytes& packet) : packet(packet) {}
        void send(PeerId, int, Delivery, Bytes bytes) override { packet = std::move(bytes); }
    };
    Bytes packet;
    net.open_client(std::make_unique<Once>(packet));
    net.send(FighterState{});
    net.close();

    auto owned = std::make_unique<Sink>();
    Sink& sink = *owned;
    net.open_host(std::move(owned));
    for (int i = 0; i < kClients; ++i) net.greet(i + 2);
    for (auto _ : state) {
        // The same state arrives from each of the peers 2 to 21. The list has to be filled anew
        // each round, as receive() empties it.
        for (int i = 0; i < kClients; ++i) sink.arrivals.push_back({Arrival::Kind::packet, i + 2, packet});
        net.messages();
        net.frame_end(0);
    }
    state.counters["bytes"] = double(sink.bytes) / double(state.iterations());
    // Each of 20 states goes to 19 others: 380 messages a tick.
    state.counters["messages"] = kClients * (kClients - 1);
}
BENCHMARK(relay_tick)->Name("net/relay_20_states");

// Carries the host's time of sending. All games run in this process and read the same steady
// clock, so the receiver can simply subtract.
struct Stamp {
    static constexpr Message message{"_bench_stamp", Sender::host};
    double sent = 0;  // [s]
    void fields(Fields& f) { f(sent); }
};

// Ten seconds of 20 ticks a second to 20 clients over real sockets; every so many ticks carry a reliable message.
void reliable_delay(benchmark::State& state) {
    using Clock = std::chrono::steady_clock;
    auto now = [] { return std::chrono::duration<double>(Clock::now().time_since_epoch()).count(); };
    // The argument is the way there and back in milliseconds, the line wants one way in seconds:
    // 200 / 2000 = 0.1 s. The loss goes from percent to a share.
    const engine::LocalNet::Line bad{.delay = double(state.range(0)) / 2000,
                                     .loss = double(state.range(1)) / 100};
    const int every = int(state.range(2));
    std::vector<double> delays;
    for (auto _ : state) {
        const int port = free_port(), line_port = free_port();
        // Clients connect to `line_port`, and the bad line stands between them and the host's real
        // port.
        BadLine line(line_port, port, bad, 1);
        std::vector<std::unique_ptr<Game>> games;
        // Game 0 is the host, the other 20 are clients. Handlers are set before the connection is
        // opened, so that nothing arrives without one. A client says Hello once connected, and the
        // host greets it for that.
        for (int i = 0; i <= kClients; ++i) {
            Game& game = *games.emplace_back(std::make_unique<Game>());
            Game::Use use(game);
            Messenger& net = Messenger::of_current();
            net.on<Hello>(game.root(), [&net](const Hello&, PeerId from) { net.greet(from); });
            net.on<FighterState>(game.root(), [](const FighterState&, PeerId) {});
            net.on<Stamp>(game.root(), [&](const Stamp& it, PeerId) { delays.push_back(now() - it.sent); });
            net.connected.connect(game.root(), [&net] { net.send(Hello{}); });
            if (i == 0)
                net.open_host(open_enet_host(port, kClients));
            else
                net.open_client(open_enet_client("127.0.0.1", line_port));
        }
        Messenger& host = games[0]->state<Messenger>();
        // One tick for every game, all on this thread, so `delays` needs no lock. States go out
        // every third tick, which makes 20 a second. The sleep keeps the games near real time, in
        // which the sockets and the line's delay run.
        auto turn = [&](int tick) {
            for (auto& game : games) {
                if (tick % 3 == 0) game->state<Messenger>().send(FighterState{});
                game->turn(kStep);
            }
            std::this_thread::sleep_for(std::chrono::milliseconds(16));
        };
        // Measuring starts when all clients are greeted, or after 1200 ticks, some 20 s, if some
        // do not get through.
        for (int tick = 0; host.greeted().size() < kClients && tick < 1200; ++tick) turn(tick);
        for (int tick = 0; tick < 600; ++tick) {
            // With `every` at 5 a stamp leaves each 15 ticks: 40 in the 600 ticks, so 800 arrivals
            // at 20 clients if none is missing.
            if (tick % (3 * every) == 0) host.send(Stamp{now()});
            turn(tick);
        }
        // Some two seconds more without new stamps, so that those still under way or sent again
        // can arrive.
        for (int tick = 0; tick < 120; ++tick) turn(tick);
        // The host sends 200 / `every` stamps to each client, so 1 means that all came: 800 * 5 /
        // (200 * 20) = 1.
        state.counters["arrived"] = double(delays.size()) * every / (200.0 * kClients);
    }
    std::ranges::sort(delays);
    // Must come before the lines below, which read entries of the list.
    if (delays.empty()) return state.SkipWithError("nothing arrived");
    state.counters["median_ms"] = 1000 * delays[delays.size() / 2];
    // The delay that one message in a hundred reaches or exceeds: of 4000 sorted delays, entry
    // 3960.
    state.counters["of_100_ms"] = 1000 * delays[delays.size() * 99 / 100];
    state.counters["worst_ms"] = 1000 * delays.back();
}
// A single round, as it takes more than ten seconds and gathers enough delays by itself.
BENCHMARK(reliable_delay)
    ->Name("net/reliable_delay")
    ->ArgNames({"there_and_back_ms", "loss_percent", "ticks"})
    ->Args({0, 0, 1})
    ->Args({200, 0, 1})
    ->Args({200, 10, 1})
    ->Args({200, 10, 5})
    ->Iterations(1)
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
