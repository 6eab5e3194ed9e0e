#include "game/net/net.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/files/config_file.h"
#include "engine/files/random_bytes.h"
#include "engine/scene/window.h"
#include "game/net/net_messages.h"
#include "game/net/same_game.h"
#include "game/shared/mode.h"
#include "game/shared/user_data.h"

namespace game {

namespace {
constexpr const char* NAME_FILE = "online.cfg";
constexpr size_t kTokenBytes = 16;  // nobody guesses it

struct Node {
    Net* now = nullptr;
};
}  // namespace

Net& Net::node() {
    Net* now = Game::current().state<Node>().now;
    assert(now);
    return *now;
}

void Net::enter() {
    game().state<Node>().now = this;
    make_current();
    set_runs_when_paused(true);
    looked_ = Clock::milliseconds();
    my_name = "Jogador";
    if (auto file = ConfigFile::load(NAME_FILE)) my_name = file->get("online", "name").text(my_name);
    messenger().log = engine::Machine::variable_set("PLAXEN_REDE");
    if (!lines.open)
        lines = {[this](int port, int* error) {
                     // A client that comes back may still have its old connection.
                     return open_enet_host(port, MAX_PLAYERS + AT_THE_DOOR, error, 2 * most_of_address);
                 },
                 open_enet_client};
    listen();
    listen_for_returns();
    listen_to_server();
    listen_for_succession();
}

void Net::save_name(std::string_view name) {
    my_name = clean_name(name);
    if (my_name.empty()) my_name = "Jogador";
    ConfigFile file;
    file.set("online", "name", my_name);
    if (keeps_user_data()) file.save(NAME_FILE);
}

int Net::host_game(int port) {
    int error = 0;
    auto transport = lines.open(port, &error);
    if (transport) host_over(std::move(transport));
    port_ = port;
    return error;
}

int Net::join_game(std::string_view address, int port) {
    int error = 0;
    auto transport = lines.knock(trimmed(address), port, &error);
    if (!transport) return error;
    join_over(std::move(transport));
    port_ = port;
    return 0;
}

void Net::open_room(std::unique_ptr<Transport> transport) {
    messenger().open_host(std::move(transport));
    role_ = Role::HOST;
    assets_ = asset_fingerprints();
    players.clear();
}

void Net::host_over(std::unique_ptr<Transport> transport) {
    open_room(std::move(transport));
    my_token_ = random_key(kTokenBytes);
    players[kHost] = free_name(my_name);  // its file may hold anything
    players_changed();
}

void Net::join_over(std::unique_ptr<Transport> transport) {
    address_.clear();
    my_token_ = random_key(kTokenBytes);  // each host hears one of its own
    messenger().open_client(std::move(transport));
    role_ = Role::CLIENT;
    assets_ = asset_fingerprints();
    players.clear();
    room.reset();
}

void Net::leave() {
    if (is_host() && !players.empty()) {
        messenger().send(HostClosing{});
        messenger().flush();
    }
    messenger().close();
    role_ = Role::OFFLINE;
    server_.reset();
    room.reset();
    players.clear();
    looks_.clear();
    tokens_.clear();
    addresses_.clear();
    forget_match();
}

void Net::forget_match() {
    match_settings = {};
    played_.clear();
    worlds_.clear();
    kept_.clear();
    lost_.reset();
    elsewhere_.reset();
    heirs_.clear();
    host_said_bye_ = false;
    brought_along_.reset();
    if (!game().wants_to_quit()) forget_return();  // or the next start offers the way back
    if (own_options_) MatchOptions::current() = *std::exchange(own_options_, {});
}

void Net::end_session(const std::string& reason) {
    say("[rede] sessao encerrada: {}", reason);
    const bool was_online = is_online(), played = in_match() || Mode::present();  // or was about to
    leave();
    if (!was_online) return;
    session_ended(reason);
    if (!played) return;
    ended_because = reason;
    game().paused = false;
    game().change_scene("menu");
}

void Net::fail(const std::string& reason) {
    leave();
    connection_failed(reason);
}

int Net::my_id() const {
    if (!is_online()) return kHost;
    return reconnecting() ? id_in_match_ : messenger().my_id();
}

int Net::ping_ms() const {
    Transport* transport = messenger().transport();
    if (!transport || reconnecting()) return -1;
    if (!is_host()) return transport->ping_ms(kHost);
    int slowest = -1;
    for (const auto& [peer, name] : players)
        if (peer != kHost) slowest = std::max(slowest, transport->ping_ms(peer));
    return slowest;
}

}  // namespace game
