#include "game/net/net_game.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/printf_text.h"
#include "engine/base/text.h"
#include "game/net/net.h"
#include "game/net/parts/fighters_part.h"
#include "game/net/parts/fights_part.h"
#include "game/net/parts/match_part.h"
#include "game/net/parts/requests_part.h"
#include "game/net/parts/talk_part.h"
#include "game/net/parts/things_part.h"
#include "game/net/parts/vehicles_part.h"
#include "game/net/parts/wild_part.h"
#include "game/net/start_messages.h"
#include "game/shared/kits.h"
#include "game/shared/mode.h"
#include "game/shared/rejoin.h"
#include "game/wildlife/bear.h"

namespace game {

Net& NetGame::net() const { return Net::node(); }

bool NetGame::runs() const { return started_ && net().is_online() && Mode::present(); }

double NetGame::date(int from, uint8_t count) { return clocks_[from].date(count, seconds_now()); }

void NetGame::enter() {
    make_current();
    set_runs_when_paused(true);
    parts_ = {
        fighters_ = &add<FightersPart>(*this), &add<ThingsPart>(*this),
        vehicles_ = &add<VehiclesPart>(*this), fights_ = &add<FightsPart>(*this),
        talk_ = &add<TalkPart>(*this),         wild_ = &add<WildPart>(*this),
        requests_ = &add<RequestsPart>(*this), &add<MatchPart>(*this)};  // the last lets the match begin
    Messenger& line = messenger();
    line.on<ClientLoaded>(*this, [this](const ClientLoaded& it, int from) {
        if (it.seed != net().match_settings.seed) return;
        if (!ready_.insert(from).second) return;
        if (started_) return tell_all_that_stands(from);
        told_.clear();  // the machine that has just come has not heard it
        try_start();
    });
    line.on<WaitText>(*this, [](const WaitText& it, int) {
        Mode& mode = Mode::current();
        if (mode.state == Mode::State::LOADING)
            mode.loading_text = it.text.empty() ? "Comecando..." : it.text;
    });
    line.on<WorldData>(*this, [this](const WorldData& it, int) { take_all_that_stands(it); });
}

void NetGame::attach() {
    referee = {};
    endurance = {};
    immortals_.clear();
    ready_.clear();
    clocks_.clear();
    start_ = nullptr;
    started_ = has_started_ = paused_ = map_stands_ = false;
    first_ready_ = 0;
    gathering_ = 0;
    for (NetPart* part : parts_) part->match_loads();
}

void NetGame::step(float dt) {
    gathering_ -= dt;
    if (!ready_.empty()) first_ready_ += dt;
    if (start_) waited_ += dt, try_start();
    if (!tells()) return;
    ++steps_;
    if (steps_ % STATES_EVERY == 0)
        for (NetPart* part : parts_) part->send_states(steps_ / STATES_EVERY);
    if (steps_ % WORLD_EVERY == 0 && net().is_host())
        for (NetPart* part : parts_) part->send_world();
}

// --- the start ---------------------------------------------------------------------------------------------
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
    for (const auto& [peer, name] : net().match_settings.names) {
        const bool comes =
            net().players.contains(peer) || (awaits_return() && !net().lost_hosts.contains(peer));
        if (peer != kHost && comes && !ready_.contains(peer)) names.push_back(name);
    }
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
    // On a server strangers play: a slow machine joins the running match.
    const bool long_enough = waited_ >= READY_TIMEOUT || (net().dedicated() && first_ready_ >= LATE);
    if (!text.empty() && !long_enough) return;
    std::exchange(start_, nullptr)();
}

void NetGame::host_started() {
    if (!net().is_online()) return;
    fighters_->meet_people();
    started_ = has_started_ = true;
    for (int peer : ready_) tell_all_that_stands(peer);
}

void NetGame::register_bot(Fighter& bot) {
    auto* soldier = dynamic_cast<BotSoldier*>(&bot);
    if (!soldier || !net().is_online()) return;
    roll.bots.emplace_back(soldier);
    soldier->net_code = -int(roll.bots.size());
}

void NetGame::forward_damage(Object& victim, float amount, Vec3 at, Zone zone, Object* attacker,
                             const Damage& damage) {
    if (!tells()) return;
    if (const auto* car = dynamic_cast<const VehicleBody*>(&victim))
        vehicles_->hit(*car, amount, at, attacker, damage);
    else if (const auto* bear = dynamic_cast<const Bear*>(&victim))
        wild_->hit(*bear, amount, zone, damage);
    else if (const auto* replica = dynamic_cast<const BotSoldier*>(&victim))
        fights_->pass_on(*replica, replica->world_position(), amount, zone, attacker, damage);
}

void NetGame::chat_send(std::string_view text) {
    if (tells()) talk_->chat_send(text);
}

// --- all that stands ---------------------------------------------------------------------------------------
WorldData NetGame::all_that_stands(int whom) {
    WorldData world;
    world.seed = net().match_settings.seed;
    for (NetPart* part : parts_) part->write(world, whom);
    return world;
}

void NetGame::tell_all_that_stands(int peer) {
    referee.joins(peer);
    messenger().send(all_that_stands(peer), peer);
    for (NetPart* part : parts_) part->tell_late(peer);
}

void NetGame::take_all_that_stands(const WorldData& world) {
    if (!map_stands_ || started_ || world.seed != net().match_settings.seed || !Mode::present()) return;
    started_ = has_started_ = true;
    for (NetPart* part : parts_) part->apply(world);
    std::optional<Record> had = net().take_rejoin_snapshot();
    if (!had) return;
    // This player fell out of the match after that was kept.
    if (std::ranges::count(world.away, net().my_id()))
        for (const char* it : {"alive", "in_plane"}) (*had)[it] = false;
    Rejoin::current().net_rejoined(*had);
}

// --- whose line falls --------------------------------------------------------------------------------------
void NetGame::is_away(int peer, bool for_good) {
    for (NetPart* part : parts_) part->is_away(peer, for_good);
}

void NetGame::peer_held(int peer) {
    ready_.erase(peer);
    is_away(peer, false);
    if (!Mode::present() || Mode::current().state == Mode::State::LOADING) return;
    Mode::current()._feed_message(printf_text("%s caiu: pode voltar em ate %d s",
                                              net().match_settings.names[peer], int(Net::REJOIN_WINDOW)),
                                  NEWS);
}

void NetGame::peer_left(int peer) {
    ready_.erase(peer);
    is_away(peer, true);
    if (started_ && net().match_settings.teams.contains(peer))
        Mode::current()._feed_message(printf_text("%s saiu da partida", net().match_settings.names[peer]),
                                      NEWS);
}

bool NetGame::may_live(int peer, Vec3 feet, uint16_t flags) {
    BotSoldier* who = roll.human(peer);
    const auto found = who ? Kits::current().remedies(*who) : std::nullopt;
    if (!found) return true;
    if (requests_->is_out(peer)) return !(flags & NF_ALIVE);
    if (endurance.can_be(peer, feet, flags, *found)) return true;
    const int killer = endurance.last_attacker(peer);
    if (requests_->take_death({.killer = killer}, peer, false) && immortals_.insert(peer).second)
        complain("[rede] {} não morre: o servidor o contou como morto", messenger().who(peer));
    return false;
}

bool NetGame::match_over() const {
    if (!Mode::present()) return false;
    if (Mode::current().state == Mode::State::ENDED) return true;
    const RoyaleView* royale = Mode::current().royale_view();
    return started_ && royale && !royale->resurge_open && !awaits_return() && !fighters_->others_live() &&
           !requests_->somebody_returns();
}

bool NetGame::has_told(int peer) const { return fighters_->has_told(peer); }

void NetGame::remap_peer(int before, int now) {
    constexpr float kUntilSeen = 2;  // [s]
    clocks_.erase(before);
    referee.renumber(before, now);
    endurance.renumber(before, now);
    for (NetPart* part : parts_) part->renumber(before, now);
    const bool all_here = std::ranges::all_of(net().match_peers(), [this](int peer) {
        return net().players.contains(peer) || net().lost_hosts.contains(peer);
    });
    gathering_ = all_here ? kUntilSeen : std::max(gathering_, kUntilSeen);
}

void NetGame::lose_net() { started_ = paused_ = false; }

void NetGame::rejoin_net() {
    clocks_.clear();
    fighters_->know_again();
    if (map_stands_) client_ready();  // or once it does
}

// --- who goes on without the host --------------------------------------------------------------------------
void NetGame::host_changed(int its_old) {
    fighters_->free_number_of_host();
    remap_peer(its_old, kHost);
    if (!has_started_) return;
    const auto& names = net().match_settings.names;
    const auto name = names.find(kHost);
    Mode::current()._feed_message(printf_text("O host saiu: %s assumiu a partida.",
                                              name == names.end() ? "outro jogador" : name->second),
                                  NEWS);
}

void NetGame::become_host(int my_old, const std::string& the_last_one) {
    paused_ = false;
    started_ = has_started_;
    ready_.clear();
    clocks_.clear();
    fighters_->free_number_of_host();
    referee.takes_over();
    for (NetPart* part : parts_) part->take_over(my_old);
    for (int peer : net().match_peers())
        if (peer != kHost) is_away(peer, false);
    gathering_ = GATHERING;
    if (!started_) return;  // the mode begins the match by itself
    const std::string who = the_last_one.empty() ? "" : " (" + the_last_one + ")";
    Mode::current()._feed_message(printf_text("O host saiu%s: agora você é o host da partida.", who), NEWS);
}

}  // namespace game
