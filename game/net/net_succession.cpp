// When the host is lost, the match goes on: with the same host, if it answers again, or else with the first of the
// other machines that can be reached. host_search.h finds that one.
#include <algorithm>
#include <cmath>

#include "engine/files/signed.h"
#include "game/net/net.h"
#include "game/net/net_messages.h"
#include "game/shared/matches.h"
#include "game/shared/mode.h"
#include "game/shared/rejoin.h"
#include "game/shared/replication.h"

namespace game {
namespace {

constexpr float kAnswer = 8;     // [s] that a machine which answered a knock has to let this one in
constexpr float kLongFrame = 2;  // [s] that a frame counts at most: an answer may have come in a long one
constexpr float kAfterTurn = HostSearch::TURN + 2;  // [s] that are left at least when a turn begins

bool is_over() { return Mode::present() && Mode::current().state == Mode::State::ENDED; }

}  // namespace

// --- the host says who follows it --------------------------------------------------------------------------
// In the same order as the last host had, since some machines may still go by its list. So those on their way here
// stand in it too.
void Net::refresh_succession() {
    if (!is_host() || !in_match()) return;
    heirs_.clear();
    const MatchKind* kind = find_match(match_settings.mode);
    if (!dedicated() && kind && !kind->two_sides) {  // sides that wait for each other end with their host
        for (const auto& [peer, name] : players)
            if (const auto token = tokens_.find(peer);
                peer != kHost && token != tokens_.end() && match_settings.teams.contains(peer))
                heirs_.push_back({peer, token->second, messenger().transport()->address(peer), name});
        for (const auto& [token, seat] : kept_)
            heirs_.push_back({seat.peer, token, seat.address, match_settings.names[seat.peer]});
        if (!heirs_.empty()) heirs_.push_back({kHost, sha256_of(my_token_), "", players[kHost]});
        std::ranges::sort(heirs_, {}, &Heir::token);
    }
    messenger().send(SetSuccession{heirs_});
}

const Heir* Net::next_host() const {
    const auto next = std::ranges::find_if(heirs_, [](const Heir& it) { return !it.address.empty(); });
    return next == heirs_.end() ? nullptr : &*next;
}

std::string Net::next_host_name() const { return next_host() ? next_host()->name : ""; }

bool Net::follows_host() const { return is_client() && next_host() && next_host()->peer == id_in_match_; }

// --- on a client -------------------------------------------------------------------------------------------
void Net::listen_for_succession() {
    messenger().on<SetSuccession>(*this, [this](const SetSuccession& it, int) {
        std::vector<Heir> next = it.heirs;
        for (Heir& heir : next)
            if (const auto before = std::ranges::find(heirs_, heir.token, &Heir::token);
                heir.address.empty() && before != heirs_.end())
                heir.was_at = before->address.empty() ? before->was_at : before->address;
        heirs_ = std::move(next);
        if (in_match() && !lost_) save_return(kept_return_);
    });
    messenger().on<HostClosing>(*this, [this](const HostClosing&, int) {
        if (!in_match()) return;
        if (heirs_.empty() || is_over()) return end_session("O host fechou a partida.");
        host_said_bye_ = true;  // the others go on at once
    });
    messenger().on<HostChanged>(*this, [](const HostChanged& it, int) {
        Replication& match = Replication::current();
        if (it.former) match.host_changed(it.former);
        for (const Renumbered& one : it.others) match.remap_peer(one.before, one.now);
    });
}

// The line itself reports a loss only after a minute, and to each machine at another moment.
void Net::listen_to_silence(float dt) {
    if (elsewhere_) {
        if ((asks_ += dt) > kAnswer) play_on();
        return;
    }
    if (lost_ && lost_->search) return seek(dt);
    const bool counts = in_match() && !is_over() && messenger().is_open();
    const double silent = counts ? messenger().transport()->silence(kHost) : 0;
    if (silent < SILENCE) {
        if (!lost_) return;
        lost_.reset();
        return Replication::current().resume_net();
    }
    if (!lost_) {
        lost_ = Lost{};
        Replication::current().pause_net();
    }
    lost_->left -= dt;
    if (silent < SILENCE + MIGRATE_AFTER) return;
    messenger().close();
    seek_host(0);
    seek(0);
}

void Net::lost_host() {
    if (elsewhere_) return play_on();
    if (lost_ && lost_->search) return;  // the machine that answered has gone again
    if (!in_match()) return end_session("A conexao com o servidor caiu.");
    if (!lost_) lost_ = Lost{};
    seek_host(host_said_bye_ ? 0 : MIGRATE_AFTER);
}

HostSearch::Lines Net::ways() {
    return {[this] { return lines.open(port_, nullptr); },
            [this](const std::string& address) { return lines.knock(address, port_, nullptr); }};
}

void Net::seek_host(float wait) {
    Replication::current().lose_net();
    const bool bye = std::exchange(host_said_bye_, false);
    lost_->search.emplace(ways(), is_over() ? std::vector<Heir>() : heirs_, id_in_match_, bye ? "" : address_,
                          wait);
}

void Net::seek(float dt) {
    lost_->left -= dt;
    lost_->unsearched += dt;
    if (messenger().is_open()) {
        if ((lost_->since += std::min(dt, kLongFrame)) < kAnswer) return;
        messenger().close();  // it does not let anybody in
    }
    std::optional<HostSearch::Found> found = lost_->search->step(std::exchange(lost_->unsearched, 0.0f));
    // Whoever comes back by the menu is not kept waiting longer: no seat is kept for ever.
    if (lost_->search->new_turn() && in_match()) lost_->left = std::max(lost_->left, kAfterTurn);
    if (lost_->search->hopeless()) return end_session("O host caiu e ninguem conseguiu assumir a partida.");
    if (lost_->left <= 0) return end_session("Nao foi possivel voltar para a partida.");
    if (!found) return;
    lost_->asked = found->address, lost_->since = 0;
    if (found->address.empty()) {
        messenger().open_host(std::move(found->line));
        if (found->alone) become_host();  // or once somebody greets
        return;
    }
    messenger().open_client(std::move(found->line));
}

void Net::refused(const std::string& reason, int64_t match) {
    if (elsewhere_) {  // something else is played there
        elsewhere_->pass_by(address_);
        return play_on();
    }
    const bool seeks = lost_ && lost_->search;
    if (seeks && match != match_settings.seed && lost_->search->pass_by(lost_->asked))
        return messenger().close();  // something else is played there
    in_match() ? end_session(reason) : fail(reason);
}

int Net::retry_seconds() const { return lost_ ? int(std::ceil(lost_->left)) : 0; }

// --- this machine is the host now --------------------------------------------------------------------------
void Net::become_host() {
    role_ = Role::HOST;
    lost_.reset();
    const int before = std::exchange(id_in_match_, kHost);
    const std::string old_host = match_settings.names[kHost];
    int its_seat = kHost;  // it may only have slept
    while (match_settings.names.contains(its_seat)) its_seat = game().fx_rng.whole(kHost + 1, INT32_MAX);
    renumber(kHost, its_seat);
    lost_hosts.insert(its_seat);
    renumber(before, kHost);

    tokens_.clear(), kept_.clear();
    bool had_his_turn = true;  // and did not host
    for (const Heir& heir : std::exchange(heirs_, {})) {
        if (heir.peer != before)
            kept_[heir.token] = {.peer = heir.peer == kHost ? its_seat : heir.peer,
                                 .host_was = before,
                                 .address = had_his_turn ? "" : heir.address};
        else
            had_his_turn = false;
    }
    players = {{kHost, match_settings.names[kHost]}};
    looks_ = match_settings.looks;
    worlds_.clear();
    if (my_world_) worlds_[kHost] = my_world_;
    forget_return();  // there is nobody to come back to
    Replication::current().become_host(before, old_host);
    players_changed();
}

// --- a host that slept, or whose own line had fallen -------------------------------------------------------
// The others have gone on with another host by then. Alone it would play a second match.
void Net::look_for_others(float dt) {
    constexpr float kComeBack = 6;  // [s] in which those who still look for this host find it
    const auto answers = [this](const auto& player) {
        return player.first != kHost &&
               messenger().transport()->silence(player.first) < SILENCE + MIGRATE_AFTER;
    };
    if (dedicated() || heirs_.empty() || is_over() || std::ranges::any_of(players, answers)) {
        elsewhere_.reset();
        alone_ = 0;
        return;
    }
    if ((alone_ += std::min(dt, kLongFrame)) < kComeBack) return;
    if (!elsewhere_) {
        std::vector<Heir> away = heirs_;
        for (Heir& it : away) {
            const auto seat = kept_.find(it.token);
            it.was_at = seat == kept_.end() ? it.address : seat->second.came_from;
            it.address.clear();  // this machine waits for nobody's turn
        }
        elsewhere_.emplace(ways(), away, kHost, "", 0.0f);
    }
    if (auto found = elsewhere_->step(dt)) follow_others(std::move(*found));
}

void Net::follow_others(HostSearch::Found found) {
    for (const auto& [peer, name] : std::map(players))
        if (peer != kHost) client_left(peer);
    Replication::current().pause_net();
    brought_along_ = Rejoin::current().rejoin_snapshot();
    role_ = Role::CLIENT;
    asks_ = 0;
    address_ = found.address;
    messenger().open_client(std::move(found.line));
}

// They let nobody in, or play something else.
void Net::play_on() {
    messenger().close();
    brought_along_.reset();
    auto door = lines.open(port_, nullptr);
    if (!door) return end_session("A conexao com o servidor caiu.");
    messenger().open_host(std::move(door));
    role_ = Role::HOST;
    players = {{kHost, match_settings.names[kHost]}};
    Replication::current().resume_net();
    players_changed();
}

}  // namespace game
