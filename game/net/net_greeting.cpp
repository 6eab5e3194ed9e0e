// How people come into the room and go.
#include <algorithm>
#include <cstdio>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/printf_text.h"
#include "engine/base/text.h"
#include "engine/files/signed.h"
#include "engine/net/late.h"
#include "game/core/career/battle_pass.h"
#include "game/net/net.h"
#include "game/net/net_messages.h"
#include "game/net/same_game.h"
#include "game/player/body/skins.h"
#include "game/shared/replication.h"
#include "game/shared/version.h"

namespace game {

namespace {

constexpr size_t kLookLetters = 512;  // enough for a skin on each gun
constexpr float kTimeToRead = 0.5f;   // [s] between a refusal and the end of the connection

// 2 and 1 for "PLAXENTOR v2.01  -  VER. 2.0.1".
std::pair<int, int> release_of(std::string_view version) {
    std::pair<int, int> release;
    const size_t at = std::min(version.find(" v"), version.size());
    std::sscanf(std::string(version.substr(at)).c_str(), " v%4d.%4d", &release.first, &release.second);
    return release;
}

}  // namespace

std::string Net::clean_line(std::string_view text, size_t letters) {
    std::string line;
    for (size_t at = 0; at < text.size();)
        if (char32_t c = next_letter(text, at); c >= 32 && c != 127) append_letter(line, c);
    return trimmed(first_letters(trimmed(line), letters));
}

std::string Net::clean_name(std::string_view name) { return clean_line(name, NAME_LETTERS); }

void Net::listen() {
    Messenger& line = messenger();
    line.called = [this](int peer) { return called(peer); };
    line.connected.connect(*this, [this] { greet_host(); });
    line.failed.connect(*this, [this] {
        if (!reconnecting() && !seek_saved_match()) fail("Nao foi possivel conectar.");
    });
    line.host_left.connect(*this, [this] { lost_host(); });
    line.client_left.connect(*this, [this](int peer) { client_left(peer); });
    line.flooded.connect(*this, [this](int peer) { throw_out(peer); });

    line.on<Hello>(*this, [this](const Hello& it, int from) { take_hello(it, from); });
    line.on<Refused>(*this, [this](const Refused& it, int) { refused(it.reason, it.match); });
    line.on<SetPlayers>(*this, [this](const SetPlayers& it, int) {
        players = it.players;
        players_changed();
    });
    line.on<Begin>(*this, [this](const Begin& it, int) {
        brought_along_.reset();
        begin(it.settings);
    });
    line.on<WorldBuilt>(*this, [this](const WorldBuilt& it, int from) {
        if (it.seed != match_settings.seed) return;
        worlds_[from] = it.fingerprint;
        compare_worlds();
    });
}

// --- on a client -------------------------------------------------------------------------------------------
std::string Net::my_look() {
    std::vector<std::string> skins;
    for (const auto& [weapon, skin] : BattlePass::weapon_skins()) {
        std::string worn = BattlePass::skin_for(weapon);
        if (!worn.empty()) skins.push_back(std::string(weapon) + "=" + worn);
    }
    return engine::join({Skins::player_skin(), Skins::player_outfit(), BattlePass::gear("tiro"),
                         BattlePass::gear("granada"), engine::join(skins, ",")},
                        "|");
}

void Net::greet_host() {
    address_ = messenger().transport()->address(kHost);
    messenger().send(Hello{clean_name(my_name), std::string(VERSION), my_look(), my_token_, assets_,
                           in_match() ? match_settings.seed : 0});
    connected_ok();
}

// --- on the host -------------------------------------------------------------------------------------------
std::string Net::why_not(const Hello& hello) const {
    if (release_of(hello.version) > release_of(VERSION))
        return dedicated() ? "O servidor ainda não foi atualizado. Tente outro."
                           : "O jogo do host ainda não foi atualizado. O host precisa fechar e abrir o jogo.";
    if (hello.version != VERSION) {
        std::string theirs = trimmed(hello.version.substr(0, hello.version.find('-')));
        return printf_text("Versao diferente do servidor (%s). Feche e abra o jogo para atualizar.", theirs);
    }
    std::string assets = assets_that_differ(assets_, hello.assets);
    if (!assets.empty())
        return printf_text("Arquivos diferentes dos do host: %s. Feche e abra o jogo para atualizar.",
                           assets);
    return {};
}

int Net::here_from(const std::string& address) const {
    const auto from_there = [&](const auto& it) { return it.second == address; };
    const auto was_there = [&](const auto& seat) { return seat.second.came_from == address; };
    return int(std::ranges::count_if(addresses_, from_there) + std::ranges::count_if(kept_, was_there));
}

bool Net::is_full() const { return messenger().greeted().size() + kept_.size() >= MAX_PLAYERS; }

std::string Net::why_not_now(int from) const {
    // Whoever comes once it is over plays in the next one.
    if (in_match() && !dedicated() && !Replication::current().match_over()) return MATCH_RUNS;
    if (is_full()) return "A sala está cheia.";
    if (here_from(messenger().transport()->address(from)) >= most_of_address)
        return printf_text(most_of_address == 1 ? "Já há %d jogador da sua rede nesta sala."
                                                : "Já há %d jogadores da sua rede nesta sala.",
                           most_of_address);
    return {};
}

void Net::take_hello(const Hello& hello, int from) {
    if (lost_) {  // that machine has come to this one's door, in this one's turn
        const bool plays_here = std::ranges::count(heirs_, sha256_of(hello.token), &Heir::token) > 0;
        if (!plays_here) return messenger().disconnect(from);
        become_host();
    }
    if (players.contains(from)) return;
    if (std::string reason = why_not(hello); !reason.empty()) {
        note_other_game(hello, from);
        return refuse(from, reason);
    }
    if (back_to_seat(hello, from)) return;
    const bool missed_end = hello.match && hello.match != match_settings.seed;
    if (missed_end && !dedicated()) {  // a match of this room does not go on elsewhere
        const char* reason = in_match() ? MATCH_RUNS : "O host fechou a partida.";
        return refuse(from, reason, played_.contains(hello.match) ? hello.match : match_settings.seed);
    }
    const std::string address = messenger().transport()->address(from);
    constexpr int kOften = 10;  // times a minute; a whole school may begin at once
    if (server_ && !server_->callers.may_come(address, std::max(kOften, most_of_address), seconds_now())) {
        tell_owner(address + " entra sem parar, e tem de esperar");
        return refuse(from, "Entradas demais da sua rede. Tente de novo em um minuto.");
    }
    if (server_ && is_full() && here_from(address) < most_of_address) make_room();
    if (std::string reason = why_not_now(from); !reason.empty()) return refuse(from, reason);
    if (!hello.token.empty()) tokens_[from] = sha256_of(hello.token);
    players[from] = free_name(hello.name);
    looks_[from] = first_letters(hello.look, kLookLetters);
    addresses_[from] = address;
    messenger().greet(from);
    if (dedicated()) say("[servidor] {} entrou ({} na sala): {}", players[from], players.size(), address);
    players_are_new();
    if (dedicated()) tell_room(from);
    // There is no seat any more in the match that this player still sees.
    if (hello.match) messenger().send(ToRoom{}, from);
}

std::string Net::called(int peer) const {
    const auto player = players.find(peer);
    return fmt::format("{} ({})", player == players.end() ? "alguém" : player->second,
                       messenger().transport()->address(peer));
}

void Net::tell_owner(const std::string& line) {
    constexpr size_t kMost = 200;         // somebody may mean to fill the log
    constexpr int64_t kDay = 86'400'000;  // [ms]
    if (!server_) return;
    const int64_t today = Clock::milliseconds() / kDay;
    if (std::exchange(server_->day, today) != today) server_->told_owner.clear();
    if (server_->told_owner.size() < kMost && server_->told_owner.insert(line).second)
        say("[servidor] {}", line);
}

// After a release everybody who has updated is refused until the server is updated too.
void Net::note_other_game(const Hello& hello, int from) {
    constexpr size_t kLetters = 40;
    const std::string version = clean_line(hello.version, kLetters);
    if (version == VERSION)
        tell_owner(
            fmt::format("recusado: jogo com outros arquivos ({})", messenger().transport()->address(from)));
    else
        tell_owner(
            fmt::format("recusados: jogos da versão \"{}\". Este servidor é \"{}\"", version, VERSION));
}

std::string Net::free_name(std::string_view wanted) const {
    std::string name = clean_name(wanted);
    auto taken = [&](const std::string& it) {
        return std::ranges::any_of(players, [&](const auto& player) { return player.second == it; });
    };
    if (!name.empty() && !taken(name)) return name;
    if (name.empty()) name = "Jogador";
    size_t number = players.size() + 1;
    while (taken(name + " " + std::to_string(number))) ++number;
    return name + " " + std::to_string(number);
}

void Net::refuse(int peer, const std::string& reason, std::optional<int64_t> match) {
    messenger().send(Refused{reason, match.value_or(match_settings.seed)}, peer);
    messenger().hear_no_more(peer);
    after(*this, kTimeToRead, [this, peer] {
        if (is_host()) messenger().disconnect(peer);
    });
}

// For a client that floods the host. Its seat is not kept.
void Net::throw_out(int peer) {
    tell_owner(called(peer) + " foi desconectado: mensagens demais");
    tokens_.erase(peer);
    refuse(peer, "Voce foi desconectado: mensagens demais.");
}

void Net::client_left(int peer) {
    if (lost_) return messenger().close();  // that machine goes to another one's door
    auto player = players.find(peer);
    if (player == players.end()) return;
    if (dedicated()) say("[servidor] {} saiu", player->second);
    const std::string token = tokens_[peer], address = addresses_[peer];
    players.erase(player);
    looks_.erase(peer);
    tokens_.erase(peer);
    addresses_.erase(peer);
    worlds_.erase(peer);
    players_are_new();
    keep_seat(peer, token, address);
    refresh_succession();
}

void Net::players_are_new() {
    messenger().send(SetPlayers{players});
    players_changed();
}

}  // namespace game
