#pragma once
// All kinds of match, one row each: menu, lobby, server, pause menu and tools read it.
#include <algorithm>
#include <iterator>
#include <span>
#include <string_view>

#include "game/shared/match_options.h"

namespace game {

inline constexpr int FIRST_GUEST_TEAM = 100;  // where each fighter is a team; the host's player is 0

struct MatchKind {
    std::string_view id;     // as hosts and servers name this kind of match
    std::string_view scene;  // the scene that plays it
    std::string_view title;
    int most_online = 0;     // fighters; 0: it is only played offline
    bool two_sides = false;  // of equal size, drawn by lot for each match
    constexpr bool online() const { return most_online > 0; }
    void (*choose)(MatchOptions&, int people, int bots) = [](MatchOptions&, int, int) {};
};

inline constexpr MatchKind MATCHES[] = {
    {"br", "br", "BATTLE ROYALE", 60, false,
     [](MatchOptions& it, int, int bots) { it.resurgence = false, it.bot_count = bots; }},
    {"resurgence", "br", "RESSURGENCIA", 100, false,
     [](MatchOptions& it, int, int bots) { it.resurgence = true, it.bot_count = bots; }},
    {"tdm", "tdm", "MATA-MATA", 100, false,
     [](MatchOptions& it, int people, int bots) { it.gun_game = false, it.tdm_players = people + bots; }},
    {"gungame", "tdm", "SENHOR DAS ARMAS", 100, false,
     [](MatchOptions& it, int people, int bots) { it.gun_game = true, it.tdm_players = people + bots; }},
    {"bomb", "bomba", "BOMBA", 10, true},
    {"zona", "zona", "ZONA DE CONTROLE"},
};

static_assert(std::ranges::is_partitioned(MATCHES, &MatchKind::online),
              "Put a match that is played online before the others");
inline constexpr std::span<const MatchKind> ONLINE_MATCHES{
    MATCHES, size_t(std::ranges::count_if(MATCHES, &MatchKind::online))};

inline const MatchKind* find_match(std::string_view id) {
    const auto it = std::ranges::find(MATCHES, id, &MatchKind::id);
    return it == std::end(MATCHES) ? nullptr : &*it;
}

}  // namespace game
