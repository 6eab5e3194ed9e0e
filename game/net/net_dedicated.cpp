// A server that plays no part itself: its room, and what its people hear of it.
#include <algorithm>
#include <cstdlib>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/printf_text.h"
#include "engine/scene/window.h"
#include "game/net/net.h"
#include "game/net/net_messages.h"
#include "game/shared/match_menu.h"
#include "game/shared/mode.h"
#include "game/shared/replication.h"
#include "game/shared/version.h"

namespace game {
namespace {

struct Served {
    std::string_view mode;
    int fighters;  // bots make up the number
};
// The first is served unless another is asked for.
constexpr Served DEDICATED_TOTAL[] = {{"br", 50}, {"tdm", 12}};
constexpr int kLeastBots = 2;
constexpr int64_t kTellEvery = 1000;  // [ms]

const Served& served(std::string_view mode) {
    const auto it = std::ranges::find(DEDICATED_TOTAL, mode, &Served::mode);
    return it == std::end(DEDICATED_TOTAL) ? DEDICATED_TOTAL[0] : *it;
}

// What follows "--porta=" and the like; nothing behind the "=" counts as 0.
int number_of(const char* key, int otherwise) {
    return Machine::has_argument(key) ? std::atoi(Machine::argument(key).c_str()) : otherwise;
}

}  // namespace

void Net::ready() {
    if (!Machine::has_argument("servidor")) return;
    const int error = start_dedicated(Machine::argument("servidor"), number_of("porta", PORT),
                                      number_of("bots", -1), number_of("dificuldade", 1));
    if (!error) return;
    complain("Servidor: nao abriu a porta (erro {})", error);
    game().quit(1);
}

int Net::start_dedicated(std::string_view mode, int port, int bots, int difficulty) {
    most_of_address = std::max(number_of("por_endereco", OF_ADDRESS), 1);
    int error = 0;
    auto transport = lines.open(port, &error);
    if (!transport) return error;
    serve_over(std::move(transport), mode, bots, difficulty);
    say("[servidor] {} na porta {} (versao {})", server_->mode, port, VERSION);
    return 0;
}

void Net::serve_over(std::unique_ptr<Transport> transport, std::string_view mode, int bots, int difficulty) {
    open_room(std::move(transport));
    my_name = "Servidor";
    constexpr int kHardest = 2;  // others would not take a match with more
    server_ = Server{
        std::string(served(mode).mode), bots, std::clamp(difficulty, 0, kHardest), {}, Clock::milliseconds()};
}

// Its times go by the clock: steps are slow while a map loads.
void Net::serve() {
    const int64_t now = Clock::milliseconds(), passed = now - std::exchange(server_->looked, now);
    WaitingRoom::People people{int(players.size()), 0, MAX_PLAYERS};
    for (int peer : match_peers()) people.playing += players.contains(peer);
    switch (server_->room.go_on(double(passed) / 1000, people, Replication::current().match_over())) {
        case WaitingRoom::Task::none: break;
        case WaitingRoom::Task::start_match: {
            const int automatic = std::max(served(server_->mode).fighters - people.here, kLeastBots),
                      bots = server_->bots < 0 ? automatic : server_->bots;
            say("[servidor] partida comecando: {} jogador(es) + {} bots", people.here, bots);
            start_match(bots, server_->difficulty, server_->mode);
            break;
        }
        case WaitingRoom::Task::end_match: say("[servidor] fim da partida"); break;
        case WaitingRoom::Task::reset: reset_room(); break;
    }
    if (now - server_->told < kTellEvery) return;
    server_->told = now;
    for (const auto& [peer, name] : players) tell_room(peer);
}

void Net::tell_room(int peer) {
    RoomState it;
    it.estado = server_->room.state_name();
    it.segundos = server_->room.seconds_left();
    it.jogadores = int(players.size());
    it.modo = server_->mode;
    it.tempo = Mode::present() ? int(Mode::current().match_time) : 0;
    it.na_partida = match_settings.teams.contains(peer);
    messenger().send(it, peer);
}

void Net::reset_room() {
    server_->idle.clear();
    for (int peer : match_peers()) {
        if (!players.contains(peer)) continue;
        if (!Replication::current().has_told(peer)) server_->idle.insert(peer);
        messenger().send(ToRoom{}, peer);
    }
    forget_match();
    game().paused = false;
    game().no_scene();
}

void Net::make_room() {
    const auto idle = std::ranges::find_if(server_->idle, [this](int peer) {
        return players.contains(peer) && !Replication::current().has_told(peer);  // nor in this match
    });
    if (idle == server_->idle.end()) return;
    const int peer = *idle;
    tokens_.erase(peer);  // the seat is not kept
    client_left(peer);
    refuse(peer, "A sala encheu, e voce nao jogou a ultima partida.");
}

// --- on a client -----------------------------------------------------------------------------------------
void Net::listen_to_server() {
    messenger().on<RoomState>(*this, [this](const RoomState& it, int) {
        room = it;
        room_changed();
        if (in_match() && it.estado == WaitingRoom::name_of(WaitingRoom::State::fim))
            MatchMenu::current().next = printf_text("A sala do servidor abre sozinha em %d s.", it.segundos);
    });
    messenger().on<ToRoom>(*this, [this](const ToRoom&, int) {
        forget_match();
        reopen_lobby = true;
        game().paused = false;
        game().change_scene("menu");
    });
}

}  // namespace game
