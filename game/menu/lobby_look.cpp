// The controls of the lobby.
#include "engine/base/printf_text.h"
#include "engine/ui/shades.h"
#include "game/core/ui.h"
#include "game/menu/lobby.h"
#include "game/menu/menu_kit.h"
#include "game/shared/matches.h"
#include "game/shared/touch.h"

namespace game {
namespace {

// Half a row says that there are more.
constexpr float kWidth = 1000, kField = 46, kRow = 50, kRowsShown = 4.5f;
constexpr size_t kAddressLetters = 100;

constexpr std::string_view kHelp =
    "Em casas diferentes: todos instalam um programa grátis de VPN, um cria uma rede nele e os outros "
    "entram.\n"
    "Depois digitem aqui o codigo que aparece na sala do host.\n"
    "Na mesma casa (mesmo Wi-Fi), o codigo tambem funciona.";

// Rounds after scaling, so lengths come out in whole pixels: 46 at a menu scale of 1.5 gives 69.
float u(float length) { return std::round(length * Controls::of_current().menu_scale()); }
int fs(float size) { return Controls::of_current().font_size(size); }

Label& text(Control& on, std::string words, int size, Color color = white(0.92f)) {
    Label& it = UI::label(on, std::move(words), size, color);
    it.align = Align::left;
    return it;
}

void heading(Control& on, std::string words) {
    text(on, std::move(words), 19, MenuKit::HIGHLIGHT).bold = true;
}

// `typed` is captured by reference and written on each change, so it must outlive the line. The
// callers pass members of LobbyMenu, which is how half-typed text survives the next build().
TextLine& field(Control& on, const std::string& holds, size_t most_letters, std::string& typed) {
    TextLine& line = on.add<TextLine>(fs(21));
    line.most_letters = most_letters;
    line.set_text(holds);
    line.min_size.y = u(UI::on_phone() ? 72 : kField);
    line.grows_x = true;
    line.changed.connect(line, [&typed](const std::string& now) { typed = now; });
    return line;
}

// `chosen` is an index into `items`. It is applied before the caller connects to `chose`, so
// putting back an earlier choice can't reach the caller's handler.
DropDown& choice(Control& on, std::vector<std::string> items, int chosen) {
    ButtonStyle style(fs(20));
    style.normal = UI::cut_box(white(0.06f), white(0.2f)).with_pad(u(14), u(6));
    style.hover = style.pressed = UI::cut_box(white(0.1f), UI::BRASA).with_pad(u(14), u(6));
    DropDown& it = on.add<DropDown>(std::move(items), style);
    it.choose(chosen);
    it.min_size.y = u(UI::on_phone() ? 72 : kField);
    return it;
}

}  // namespace

// Throws all controls away and makes new ones from the fields, so whatever the player typed or
// chose has to be in a field by now. The Refs to labels and lines are set again on the way. While
// connecting, neither section block is added: only the name, the status line and the way back
// remain.
void LobbyMenu::build() {
    built_for_ = ui()->window;
    while (!children().empty()) children().back()->free_now();
    UI::backdrop(*this, 0.72f);
    Column& rows = UI::panel(*this, kWidth);
    rows.gap = u(12);
    UI::label(rows, "JOGAR ONLINE", 38).bold = true;
    add_name(rows);
    if (section_ == Section::choose) add_choose(rows);
    if (section_ == Section::room) add_room(rows);
    Label& status = text(rows, status_, 20, MenuKit::HIGHLIGHT);
    status.wraps = true;
    status.translated = status_translated_;
    status.min_size.y = u(30);
    status_line_ = &status;
    UI::button(rows, "Voltar", [this] { go_back(); });
}

// The name can be edited only outside a room; inside one the line is read-only and dimmed.
void LobbyMenu::add_name(Column& rows) {
    Row& row = rows.add<Row>(u(14));
    text(row, "Seu nome:", 21);
    name_ = &field(row, typed_name_, Net::NAME_LETTERS, typed_name_);
    name_->read_only = section_ == Section::room;
    if (name_->read_only) name_->color = white(0.5f);
}

// --- where to play -----------------------------------------------------------------------------------------

void LobbyMenu::add_choose(Column& rows) {
    // Without online matches the section ends here, with neither servers nor rooms to offer. The
    // name and status rows come from build() and stay.
    if (!online_matches_exist()) {
        text(rows, "Não há partidas online: este jogo foi montado sem a parte que liga os computadores.", 20);
        return;
    }
    heading(rows, "SERVIDORES OFICIAIS (sempre ligados, com bots)");
    add_servers(rows);
    heading(rows, "COM AMIGOS");
    add_friends(rows);
    if (Net::can_rejoin_saved()) UI::button(rows, "VOLTAR PARA A PARTIDA", [this] { rejoin(); });
}

// Three cases: no value in `servers_` means the list is still on its way, an empty vector means
// that it came without servers, and anything else becomes one button per server.
void LobbyMenu::add_servers(Column& rows) {
    if (!servers_ || servers_->empty()) {
        text(rows,
             servers_ ? "Nenhum servidor oficial no ar agora. Jogue com amigos abaixo."
                      : "Procurando servidores...",
             19, white(0.7f))
            .min_size.y = u(kRow);
        return;
    }
    ScrollArea& area = rows.add<ScrollArea>();
    // Three servers ask for 3 * 50 = 150 units of height; ten are held to 4.5 * 50 = 225 and the
    // rest is reached by scrolling.
    area.min_size.y = u(kRow * std::min(float(servers_->size()), kRowsShown));
    Column& list = area.add<Column>(u(6));
    for (const ListedServer& it : *servers_) {
        // `it` is captured by value: the button keeps its own copy of the server, whatever happens
        // to `servers_` later.
        Button& button = UI::button(list, "ENTRAR:  " + it.title, [this, it] { join_server(it); });
        button.translated = false;
        button.clips_text = true;
    }
}

void LobbyMenu::add_friends(Column& rows) {
    Row& create = rows.add<Row>(u(12));
    std::vector<std::string> modes;
    // The names go in the order of ONLINE_MATCHES, so the index that the drop-down reports can be
    // stored in `mode_` as it is.
    for (const MatchKind& it : ONLINE_MATCHES) modes.push_back(mode_name(it.id));
    DropDown& mode = choice(create, modes, mode_);
    mode.chose.connect(*this, [this](int chosen) { mode_ = chosen; });
    mode.grows_x = true;
    UI::button(create, touch_wanted() ? "CRIAR SALA (este celular hospeda)" : "CRIAR SALA (este PC hospeda)",
               [this] { create_room(); })
        .grows_x = true;

    Row& join = rows.add<Row>(u(12));
    address_ = &field(join, typed_address_, kAddressLetters, typed_address_);
    address_->placeholder = "Codigo da sala (ex.: BX4K-9QT) ou endereco do host";
    // Submitting the line does the same as the ENTRAR button; both take the text from
    // `typed_address_`, not from an argument.
    address_->submitted.connect(*this, [this](const std::string&) { join_typed(); });
    UI::button(join, "COLAR", [this] { paste_code(); }).min_size.x = u(120);
    UI::button(join, "ENTRAR", [this] { join_typed(); }).min_size.x = u(180);

    text(rows, std::string(kHelp), 17, white(0.6f));
}

// --- in a room ---------------------------------------------------------------------------------------------

void LobbyMenu::add_room(Column& rows) {
    Row& both = rows.add<Row>(u(24));
    Column& left = both.add<Column>(u(16));
    left.grows_x = true;
    Label& room = text(left, "", 26);
    room.bold = true;
    room_line_ = &room;
    if (Net::node().is_host()) {
        // The first line of `room_address_` is shown large, the others small below it. For
        // "ABCD-EFG\nrest" `end` is 8 and the rest starts at 9. Without a line break find() gives
        // npos, which min() turns into the full length, so the second label is left out.
        const size_t end = std::min(room_address_.find('\n'), room_address_.size());
        text(left, room_address_.substr(0, end), 30, MenuKit::HIGHLIGHT).bold = true;
        if (end < room_address_.size()) text(left, room_address_.substr(end + 1), 19, white(0.75f));
        add_host_box(left);
    }
    Panel& people = both.add<Panel>(UI::cut_box(white(0.04f)).with_pad(u(18), u(14)));
    people.min_size = {u(380), u(300)};
    Label& players = text(people, "", 19);
    // The list holds names of players, which must not be looked up as texts to translate.
    players.translated = false;
    players.drop = 0;
    players_ = &players;
    // Both labels were made empty. The functions that fill them need `players_` and `room_line_`
    // to be set, so they come last.
    refresh_players();
    refresh_room();
}

void LobbyMenu::add_host_box(Column& rows) {
    Row& box = rows.add<Row>(u(12));
    text(box, "Bots:", 21);
    std::vector<std::string> items;
    for (int bots : bot_choices()) items.push_back(std::to_string(bots));
    // No choices means that the mode sets its own number of bots. The drop-down then gets one
    // fixed entry and is disabled, and index 0 is used because `bots_` could lie beyond a list of
    // one.
    const bool fixed = items.empty();
    if (fixed) items.emplace_back("completa 5 x 5");
    DropDown& bots = choice(box, items, fixed ? 0 : int(bots_));
    bots.min_size.x = u(fixed ? 220 : 120);
    bots.set_disabled(fixed);
    bots.chose.connect(*this, [this](int chosen) { bots_ = size_t(chosen); });
    Button& start = UI::button(
        box, "INICIAR PARTIDA", [this] { _start(); }, 22);
    start.style.normal = UI::cut_box(UI::BRASA.with_alpha(0.3f), UI::BRASA);
    start.grows_x = true;
}

// Does nothing while there is no player label, so it may be called in any section.
void LobbyMenu::refresh_players() {
    if (!players_) return;
    const Net& net = Net::node();
    std::string list = printf_text("Jogadores na sala (%d/%d):", int(net.players.size()), Net::MAX_PLAYERS);
    for (const auto& [peer, name] : net.players)
        list += peer == kHost ? "\n* " + name + " (host)" : "\n- " + name;
    players_->set_text(list);
}

// The host's line comes from its own `mode_`, a guest's from the state in `net.room`. Until a
// guest has such a state, the line keeps its text.
void LobbyMenu::refresh_room() {
    if (!room_line_) return;
    const Net& net = Net::node();
    if (net.is_host()) return room_line_->set_text("SALA: " + mode_name(ONLINE_MATCHES[size_t(mode_)].id));
    if (!net.room) return;
    say("");
    const RoomState& room = *net.room;
    const std::string mode = mode_name(room.modo);
    if (room.estado == "contagem")
        return room_line_->set_text(printf_text("%s  -  a partida comeca em %d s", mode, room.segundos));
    // `tempo` is split into minutes and seconds: 125 is shown as 2:05.
    if (room.estado == "jogando")
        return room_line_->set_text(printf_text(
            "%s  -  partida em andamento (%d:%02d).\nVoce entra na proxima, assim que ela acabar.", mode,
            room.tempo / 60, room.tempo % 60));
    // "fim" has its own words; any state not named here reads as waiting for players.
    room_line_->set_text(
        mode + (room.estado == "fim" ? "  -  a partida está terminando..." : "  -  esperando jogadores..."));
}

}  // namespace game
