#include "game/net/net_game.h"

#include "engine/base/printf_text.h"
#include "engine/base/text.h"
#include "game/net/match_messages.h"
#include "game/net/net.h"
#include "game/shared/mode.h"
#include "game/shared/mode_events.h"
#include "game/shared/rejoin.h"

namespace game {
namespace {

constexpr Color kNews{1, 0.9f, 0.4f};

MatchClock clock_now() {
    const DuelView* duel = Mode::current().duel_view();
    return {Mode::current().match_time, duel ? duel->time_left : 0};
}

}  // namespace

Net& NetGame::net() const { return Net::node(); }

void NetGame::enter() {
    make_current();
    set_runs_when_paused(true);
    Messenger& line = messenger();
    line.on<ClientLoaded>(*this, [this](const ClientLoaded& it, int from) {
        if (it.seed != net().match_settings.seed) return;
        if (!ready_.insert(from).second) return;
        if (started_) return init_client(from);
        told_.clear();  // he has not heard it
        try_start();
    });
    line.on<WaitText>(*this, [](const WaitText& it, int) {
        Mode& mode = Mode::current();
        if (mode.state == Mode::State::LOADING)
            mode.loading_text = it.text.empty() ? "Comecando..." : it.text;
    });
    line.on<InitClient>(*this, [this](const InitClient& it, int) { start_client(it); });
    line.on<TdmWorld>(*this, [](const TdmWorld& it, int) {
        ModeEvents::current().match_clock({it.time, it.time_left});
    });
}

void NetGame::attach() {
    ready_.clear();
    start_ = nullptr;
    started_ = map_stands_ = false;
}

void NetGame::step(float dt) {
    if (start_) waited_ += dt, try_start();
    if (!started_ || !net().is_host() || !Mode::present()) return;
    since_clock_ += dt;
    if (since_clock_ < 1 / WORLD_RATE) return;
    since_clock_ = 0;
    tell_clock();
}

std::vector<int> NetGame::remote_peers() const {
    std::vector<int> peers = net().match_peers();
    std::erase_if(peers, [&](int peer) { return peer == kHost || !net().players.contains(peer); });
    return peers;
}

// --- the start -----------------------------------------------------------------------------------------------
void NetGame::client_ready() {
    map_stands_ = true;
    messenger().send(ClientLoaded{net().match_settings.seed});
}

void NetGame::host_ready(std::function<void()> start) {
    if (!net().is_online()) return start();
    start_ = std::move(start);
    waited_ = 0;
    told_.clear();
    try_start();
}

std::string NetGame::waits_for() const {
    std::vector<std::string> names;
    for (int peer : remote_peers())
        if (!ready_.contains(peer)) names.push_back(net().players.at(peer));
    if (names.empty()) return {};
    const std::string who =
        names.size() <= 3 ? engine::join(names, ", ") : printf_text("%d jogadores", int(names.size()));
    return printf_text("Esperando %s carregar o mapa...", who);
}

void NetGame::try_start() {
    if (!start_) return;
    const std::string text = waits_for();
    Mode::current().loading_text = text;
    if (text != told_) {
        for (int peer : ready_) messenger().send(WaitText{text}, peer);
        told_ = text;
    }
    if (!text.empty() && waited_ < READY_TIMEOUT) return;
    std::exchange(start_, nullptr)();
}

void NetGame::host_started() {
    if (!net().is_online()) return;
    started_ = true;
    for (int peer : ready_) init_client(peer);
}

void NetGame::init_client(int peer) {
    const MatchClock clock = clock_now();
    messenger().send(InitClient{net().match_settings.seed, clock.match_time, clock.time_left}, peer);
}

void NetGame::start_client(const InitClient& it) {
    if (!map_stands_ || it.seed != net().match_settings.seed) return;  // nobody is there to begin
    if (!Mode::present() || Mode::current().state != Mode::State::LOADING) return;
    ClientStart start;
    start.clock = {it.time, it.time_left};
    ModeEvents::current().client_start(start);
    if (const std::optional<Record> had = net().take_rejoin_snapshot()) Rejoin::current().net_rejoined(*had);
}

void NetGame::tell_clock() {
    if (!Mode::current().duel_view()) return;
    const MatchClock clock = clock_now();
    messenger().send(TdmWorld{clock.match_time, clock.time_left});
}

// --- whose line falls ----------------------------------------------------------------------------------------
void NetGame::peer_held(int peer) {
    ready_.erase(peer);
    Mode::current()._feed_message(printf_text("%s caiu: pode voltar em ate %d s",
                                              net().match_settings.names[peer], int(Net::REJOIN_WINDOW)),
                                  kNews);
}

void NetGame::peer_left(int peer) {
    ready_.erase(peer);
    if (started_ && net().match_settings.teams.contains(peer))
        Mode::current()._feed_message(printf_text("%s saiu da partida", net().match_settings.names[peer]),
                                      kNews);
}

}  // namespace game
