// A player whose line falls during a match keeps the seat for a while. The game finds back by itself; when it was closed,
// the next start offers the way back.
#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/printf_text.h"
#include "engine/files/config_file.h"
#include "engine/files/file_tree.h"
#include "engine/files/signed.h"
#include "game/net/net.h"
#include "game/net/net_messages.h"
#include "game/shared/mode.h"
#include "game/shared/rejoin.h"
#include "game/shared/replication.h"
#include "game/shared/user_data.h"

namespace game {
namespace {

constexpr const char* REJOIN_FILE = "partida_atual.cfg";
constexpr float kSaveEvery = 3;  // [s]

template <class T>
void move_entry(std::map<int, T>& by_peer, int from, int to) {
    auto entry = by_peer.extract(from);
    if (entry.empty()) return;
    by_peer.erase(to);
    entry.key() = to;
    by_peer.insert(std::move(entry));
}

std::optional<Record> saved_return() {
    auto file = ConfigFile::load(REJOIN_FILE);
    const Record* saved = file ? file->section("partida") : nullptr;
    if (!saved) return {};
    const double age = double(Clock::unix_time()) - saved->real("t");
    if (!(age >= 0 && age < Net::REJOIN_WINDOW)) return {};
    return *saved;
}

}  // namespace

bool Net::match_runs() const {
    return in_match() && Mode::present() && Mode::current().state != Mode::State::LOADING;
}

// By the clock, since long frames, as while a map loads, would count less. Time in which the machine slept does not
// count.
float Net::time_passed() {
    constexpr int64_t kAwake = 10'000;  // [ms]
    const int64_t now = Clock::milliseconds(), passed = now - std::exchange(looked_, now);
    return float(std::clamp<int64_t>(passed, 0, kAwake)) / 1000;
}

void Net::frame(float) {
    const float passed = time_passed();
    if (is_client()) listen_to_silence(passed);
    if (is_host()) look_for_others(passed);
    if (std::exchange(kit_changed_, false)) keep_return();
    give_up_seats(passed);
    if (server_) serve();
}

// --- on the host -------------------------------------------------------------------------------------------
void Net::keep_seat(int peer, const std::string& token, const std::string& address) {
    if (token.empty() || !in_match() || !match_settings.teams.contains(peer))
        return Replication::current().peer_left(peer);
    kept_[token] = {.peer = peer, .came_from = address};
    Replication::current().peer_held(peer);
}

void Net::give_up_seats(float dt) {
    std::vector<int> gone;
    for (auto& [token, seat] : kept_) seat.left -= dt;
    std::erase_if(kept_, [&](const auto& seat) {
        if (seat.second.left > 0) return false;
        gone.push_back(seat.second.peer);
        return true;
    });
    for (int peer : gone) Replication::current().peer_left(peer);
    if (!gone.empty()) refresh_succession();
}

bool Net::back_to_seat(const Hello& hello, int from) {
    if (hello.token.empty() || !in_match()) return false;
    const std::string token = sha256_of(hello.token);
    for (const auto& [peer, known] : std::map(tokens_)) {
        if (known != token) continue;
        client_left(peer);  // the old line only seems to stand; or else the other game must not come back too
        messenger().send(Refused{"Voce entrou na partida por outra janela."}, peer);
        messenger().disconnect(peer);
    }
    auto seat = kept_.extract(token);
    if (seat.empty()) return false;
    const int before = seat.mapped().peer;
    if (!hello.match && Replication::current().match_over()) {  // nobody loads a map to see how it ended
        Replication::current().peer_left(before);
        return false;
    }
    renumber(before, from);
    const std::string name = match_settings.names[from];
    for (auto& [peer, other] : players)  // whoever came to the server meanwhile waits for the next match
        if (other == name) other = free_name(name);
    players[from] = name;
    looks_[from] = match_settings.looks[from];
    tokens_[from] = token;
    addresses_[from] = messenger().transport()->address(from);
    messenger().greet(from);
    players_are_new();

    Replication::current().remap_peer(before, from);
    for (int peer : match_peers())
        if (peer != kHost) messenger().send(RemapPeer{before, from, match_settings}, peer);
    const Seat& kept = seat.mapped();
    if (kept.host_was || !kept.renumbered.empty())
        messenger().send(HostChanged{kept.host_was, kept.renumbered}, from);
    for (auto& [digest, other] : kept_) other.renumbered.push_back({before, from});
    messenger().send(RejoinOk{match_settings}, from);
    refresh_succession();
    if (dedicated()) say("[servidor] {} voltou", name);
    if (match_runs()) Mode::current()._feed_message(printf_text("%s voltou para a partida", name), GOOD_NEWS);
    return true;
}

void Net::renumber(int before, int now) {
    move_entry(match_settings.teams, before, now);
    move_entry(match_settings.names, before, now);
    move_entry(match_settings.looks, before, now);
}

// --- on a client -------------------------------------------------------------------------------------------
void Net::listen_for_returns() {
    Messenger& line = messenger();
    line.on<RemapPeer>(*this, [this](const RemapPeer& it, int) {
        if (it.settings.seed != match_settings.seed) return;  // RejoinOk leads into that match
        match_settings = it.settings;
        Replication::current().remap_peer(it.before, it.now);
    });
    line.on<RejoinOk>(*this, [this](const RejoinOk& it, int) {
        const bool from_menu = !Mode::present(), another = it.settings.seed != match_settings.seed;
        if (!lost_ || from_menu || another) {
            lost_.reset();
            elsewhere_.reset();
            return begin(it.settings);
        }
        match_settings = it.settings;
        id_in_match_ = messenger().my_id();
        lost_.reset();
        Replication::current().rejoin_net();
    });
    every(*this, kSaveEvery, [this] { keep_return(); });
}

// --- when the game itself was closed -----------------------------------------------------------------------
void Net::keep_return() {
    if (is_client() && match_runs() && !lost_) save_return(Rejoin::current().rejoin_snapshot());
}

void Net::save_return(const Record& snapshot) {
    kept_return_ = snapshot;
    if (!keeps_user_data()) return;
    ConfigFile file;
    file.set("partida", "addr", address_);
    file.set("partida", "port", port_);
    file.set("partida", "token", my_token_);
    file.set("partida", "nome", my_name);
    file.set("partida", "t", double(Clock::unix_time()));
    file.set("partida", "snap", snapshot);
    List next;  // where it may go on without its host
    for (const Heir& heir : heirs_)
        if (!heir.address.empty()) next.emplace_back(heir.address);
    file.set("partida", "seguem", std::move(next));
    file.set("partida", "semente", match_settings.seed);
    file.save_later(REJOIN_FILE);
}

void Net::forget_return() {
    if (keeps_user_data()) UserFiles::remove(REJOIN_FILE);
}

bool Net::can_rejoin_saved() { return saved_return().has_value(); }

int Net::rejoin_saved() {
    const std::optional<Record> saved = saved_return();
    if (!saved) return -1;
    const int error = join_game(saved->text("addr"), int(saved->whole("port", PORT)));
    if (error) return error;
    my_token_ = saved->text("token");
    my_name = saved->text("nome", my_name);
    brought_along_ = saved->record("snap");
    match_settings.seed = saved->whole("semente");
    heirs_.clear();
    for (const Value& address : saved->list("seguem")) {
        Heir& next = heirs_.emplace_back();
        next.peer = kHost + int(heirs_.size());
        next.address = address.text();
    }
    saved_host_ = saved->text("addr");
    return 0;
}

// The host does not answer: it may be silent for a moment, or another machine is the host by now.
bool Net::seek_saved_match() {
    if (!brought_along_ || saved_host_.empty()) return false;
    lost_ = Lost{};
    lost_->search.emplace(ways(), heirs_, 0, std::exchange(saved_host_, {}), 0);
    return true;
}

}  // namespace game
