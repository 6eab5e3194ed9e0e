#include "game/menu/lobby.h"

#include "engine/base/clock.h"
#include "engine/base/printf_text.h"
#include "engine/base/text.h"
#include "engine/net/web.h"
#include "engine/scene/window.h"
#include "game/core/input_setup.h"
#include "game/net/net_messages.h"
#include "game/net/room_code.h"
#include "game/shared/matches.h"
#include "game/shared/touch.h"

namespace game {
namespace {

constexpr int64_t kLongestList = 64 << 10;  // [bytes]
constexpr size_t kFirstBots = 3;            // of the choices

}  // namespace

void open_lobby(const Control& from) { from.game().scene()->add<LobbyMenu>(); }

void LobbyMenu::enter() {
    fill_parent();
    Net& net = Net::node();
    typed_name_ = net.my_name;
    net.players_changed.connect(*this, [this] {
        if (std::exchange(waits_, false)) is_in();
        refresh_players();
    });
    net.room_changed.connect(*this, [this] { refresh_room(); });
    net.connected_ok.connect(*this, [this] {
        if (!waits_) is_in();  // or it may be sent away once more
    });
    net.connection_failed.connect(*this, [this](const std::string& why) { failed(why); });
    net.session_ended.connect(*this, [this](const std::string& why) { failed(why); });
    // The next match may begin some seconds after the last one: nobody has to press a button just then.
    constexpr float kAgain = 2;  // [s]
    every(*this, kAgain, [this] {
        if (waits_ && !Net::node().is_online()) Net::node().join_game(joins_, port_);
    });
    resized.connect(*this, [this] {
        if (glm::distance(ui()->window, built_for_) > 0.5f) build();
    });
    go_to(net.is_online() ? Section::room : Section::choose);
}

bool LobbyMenu::leftover_input(const InputEvent& event) {
    if (!visible_on_screen() || !Input::of_current().presses(event, "toggle_mouse")) return false;
    GameInputSounds::click();
    go_back();
    return true;
}

void LobbyMenu::go_to(Section section) {
    section_ = section;
    if (section == Section::choose && !std::exchange(asked_, true)) fetch_servers();
    if (section == Section::room && Net::node().is_host()) share_code();
    build();
}

void LobbyMenu::say(std::string status, bool translated) {
    status_ = std::move(status);
    status_translated_ = translated;
    if (!status_line_) return;
    status_line_->translated = translated;
    status_line_->set_text(status_);
}

void LobbyMenu::is_in() {
    say(Net::node().room ? "Conectado!" : "Conectado! Esperando o host iniciar a partida...");
    go_to(Section::room);
}

void LobbyMenu::failed(const std::string& reason) {
    const bool waited = std::exchange(waits_, reason == MATCH_RUNS && !joins_.empty());
    say(reason);
    if (!waited) go_to(Section::choose);
}

void LobbyMenu::save_name() {
    Net::node().save_name(typed_name_);
    typed_name_ = Net::node().my_name;
}

void LobbyMenu::go_back() {
    if (freed()) return;
    free();
    if (Net::node().is_online()) Net::node().leave();
}

// --- official servers --------------------------------------------------------------------------------------

void LobbyMenu::fetch_servers() {
    const std::string base = server_list_address();
    if (base.empty()) {
        servers_.emplace();
        return;
    }
    WebRequest request{.address = base + "/servidores.json?t=" + std::to_string(Clock::unix_time())};
    request.at_most = kLongestList;
    request.seconds = LIST_TIMEOUT;
    game().state<Web>().ask(*this, std::move(request), [this](const WebAnswer& it) {
        servers_ = it.ok() ? read_server_list(it.body) : std::vector<ListedServer>();
        if (section_ == Section::choose) build();
    });
}

void LobbyMenu::join_server(const ListedServer& server) {
    save_name();
    waits_ = false;
    if (Net::node().join_game(server.address, server.port) != 0) return say("Nao deu para conectar.");
    say(printf_text("Conectando ao servidor %s...", server.title), false);
    go_to(Section::connecting);
}

// --- among friends -----------------------------------------------------------------------------------------

std::vector<int> LobbyMenu::bot_choices() const {
    const std::string_view mode = ONLINE_MATCHES[size_t(mode_)].id;
    if (mode == "bomb") return {};
    if (mode == "tdm" || mode == "gungame") return {std::begin(TDM_BOT_CHOICES), std::end(TDM_BOT_CHOICES)};
    return {std::begin(BOT_CHOICES), std::end(BOT_CHOICES)};
}

void LobbyMenu::create_room() {
    save_name();
    waits_ = false;
    if (Net::node().host_game(port_) != 0)
        return say(printf_text("Nao foi possivel criar a partida (porta %d ocupada?).", port_));
    bots_ = kFirstBots;
    say(touch_wanted() ? "Sala criada. Quando todos entrarem, toque em INICIAR PARTIDA."
                       : "Sala criada. Quando todos entrarem, clique em INICIAR PARTIDA.");
    go_to(Section::room);
}

void LobbyMenu::share_code() {
    const std::vector<std::string> addresses = local_addresses();
    room_address_ = "(sem rede)";
    if (addresses.empty()) return;
    const std::string code = room_code(addresses[0]);
    room_address_ = printf_text("CODIGO DA SALA:  %s\nEndereco: %s", code, engine::join(addresses, "  |  ")) +
                    "\n(o codigo ja foi copiado: é so colar para os amigos)";
    Window::of_current().copy_text(code);
}

void LobbyMenu::join_typed() {
    save_name();
    std::string address = trimmed(typed_address_);
    if (address.empty()) return say("Digite o codigo da sala.");
    if (address.find('.') == std::string::npos) address = code_address(address);
    if (address.empty()) return say("Codigo invalido. Confira com o host.");
    waits_ = false;
    joins_ = address;
    if (Net::node().join_game(address, port_) != 0) return say("Endereco invalido.");
    say(printf_text("Conectando a %s...", address));
    go_to(Section::connecting);
}

void LobbyMenu::paste_code() {
    if (!address_) return;
    address_->set_text(trimmed(Window::of_current().copied_text()));
    typed_address_ = address_->text();
}

void LobbyMenu::rejoin() {
    joins_.clear();
    if (Net::node().rejoin_saved() != 0) return say("Nao foi possivel voltar para a partida.");
    say("Voltando para a partida...");
    go_to(Section::connecting);
}

void LobbyMenu::_start() {
    if (!Net::node().is_host()) return;
    const std::vector<int> choices = bot_choices();
    Net::node().start_match(choices.empty() ? 0 : choices[std::min(bots_, choices.size() - 1)], 1,
                            ONLINE_MATCHES[size_t(mode_)].id);
}

}  // namespace game
