// How a match begins on every machine.
#include <algorithm>

#include "engine/base/log.h"
#include "game/battle_royale/game_events.h"
#include "game/maps/played/tdm_map.h"
#include "game/net/net.h"
#include "game/net/net_messages.h"
#include "game/shared/bomb_rounds.h"
#include "game/shared/bot.h"
#include "game/shared/matches.h"
#include "game/shared/replication.h"
#include "game/wildlife/bear.h"

namespace game {

void Net::start_match(int bots, int difficulty, std::string_view mode) {
    if (!is_host()) return;
    const MatchKind* kind = find_match(mode);
    if (!kind || !std::ranges::count(game().scenes(), kind->scene)) {  // or nobody could get out of it, or in
        complain("[rede] nobody can play \"{}\" yet", mode);
        return;
    }
    Rng& rng = game().fx_rng;
    const int people = static_cast<int>(players.size());
    const MatchOptions& options = MatchOptions::current();

    MatchSettings settings;
    settings.mode = mode;
    settings.seed = rng.u32();
    settings.difficulty = difficulty;
    settings.dedicated = dedicated();
    settings.names = players;
    const std::vector<std::string_view> arenas = TdmMap::arenas();  // all in the room have the same files
    settings.tdm_map = options.force_map.empty() ? arenas[rng.u32() % arenas.size()] : options.force_map;
    const bool layout_chosen = std::ranges::count(BOMB_LAYOUTS, options.map_id) > 0;
    settings.bomb_map = layout_chosen ? options.map_id : BOMB_LAYOUTS[rng.u32() % BOMB_LAYOUTS.size()];

    settings.season = GameEvents::season(options);
    settings.event = GameEvents::choose(options, settings.seed);

    std::vector<int> peers;
    for (const auto& [peer, name] : players) peers.push_back(peer);
    const bool rounds = kind->two_sides;
    if (rounds) rng.shuffle(peers);
    for (int i = 0; i < people; ++i) {
        int peer = peers[size_t(i)];
        settings.teams[peer] = rounds ? i % 2 : peer == kHost ? 0 : FIRST_GUEST_TEAM + i;
    }
    if (!dedicated()) looks_[kHost] = my_look();
    for (int peer : peers) settings.looks[peer] = looks_[peer];

    if (rounds) bots = 2 * BOMB_TEAM_SIZE - people;
    settings.bots = std::clamp(bots, 0, std::max(kind->most_online - people, 0));

    messenger().send(Begin{settings});
    begin(settings);
    refresh_succession();
}

void Net::begin(const MatchSettings& settings) {
    match_settings = settings;
    played_.insert(settings.seed);
    id_in_match_ = my_id();
    game().paused = false;
    worlds_.clear();
    my_world_ = 0;
    kept_.clear();
    lost_hosts.clear();
    if (is_client()) save_return(brought_along_.value_or(Record()));
    MatchOptions& options = MatchOptions::current();
    if (!own_options_) own_options_ = options;
    options.difficulty = settings.difficulty;
    const MatchKind* kind = find_match(settings.mode);
    if (!kind) return;  // a newer host's
    kind->choose(options, static_cast<int>(settings.teams.size()), settings.bots);
    game().change_scene(kind->scene);
}

bool Net::can_rematch() const {
    return is_host() && !dedicated() && in_match() && Replication::current().match_over();
}

void Net::rematch() {
    if (!can_rematch()) return;
    const MatchSettings last = match_settings;
    int fighters = static_cast<int>(last.teams.size()) + last.bots;
    start_match(std::max(fighters - static_cast<int>(players.size()), 0), last.difficulty, last.mode);
}

// People are hurt on their own machines, all else that travels on the host's.
bool Net::owns(const Object& body) const {
    if (!is_online()) return true;
    if (const auto* replica = dynamic_cast<const Replica*>(&body)) return !replica->puppet;
    return is_host() || !(dynamic_cast<const VehicleBody*>(&body) || dynamic_cast<const Bear*>(&body));
}

int Net::team_of(int peer) const {
    auto it = match_settings.teams.find(peer);
    return it == match_settings.teams.end() ? 0 : it->second;
}

std::vector<int> Net::match_peers() const {
    std::vector<int> peers;
    for (const auto& [peer, team] : match_settings.teams) peers.push_back(peer);
    return peers;
}

// --- the same world everywhere -----------------------------------------------------------------------------
void Net::world_built(int64_t fingerprint) {
    if (!is_online()) return;
    my_world_ = fingerprint;
    if (!is_host()) return messenger().send(WorldBuilt{match_settings.seed, fingerprint});
    worlds_[kHost] = fingerprint;
    compare_worlds();
}

void Net::compare_worlds() {
    auto mine = worlds_.find(kHost);
    if (mine == worlds_.end()) return;
    std::erase_if(worlds_, [&](const auto& world) {
        if (world.second == mine->second) return false;
        tokens_.erase(world.first);  // that machine would only build the same world again
        refuse(world.first, "O mapa ficou diferente do mapa do host. Feche e abra o jogo para atualizar.");
        return true;
    });
}

}  // namespace game
