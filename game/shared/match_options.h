#pragma once
// What the menu, or the connection, chooses before it switches to a match; and what the host tells every machine.
#include <cstdint>
#include <iterator>
#include <map>
#include <optional>
#include <string>

#include "engine/tree/game.h"

namespace game {
using namespace engine;

struct MatchOptions {
    int bot_count = 23;  // battle royale
    bool resurgence = false;
    int tdm_players = 10;  // deathmatch, the player included
    bool gun_game = false;
    std::string force_map;  // an arena; empty: any
    std::string map_id;     // a layout for bomb rounds; empty: any
    int difficulty = 1;     // of the bots in arenas
    int team_size = 6;      // zone control
    // Battle royale: "halloween" or "natal", and "brasas", "eclipse" or "neve_londres". When none is given the
    // calendar decides the first, and chance the second.
    std::optional<std::string> season = "", event = "";

    static MatchOptions& current() { return Game::current().state<MatchOptions>(); }
};

struct MatchSettings {  // stays until the connection ends
    int64_t seed = 0;
    int bots = 0, difficulty = 1;
    std::map<int, int> teams;                 // by peer: the number of a person's machine
    std::map<int, std::string> names, looks;  // by peer
    std::string mode;                         // "br", "resurgence", "tdm", "gungame", "bomb"; empty: none
    bool dedicated = false;
    std::string tdm_map, bomb_map;
    std::string season, event;  // of battle royale

    // Which of the two planes of a battle royale carries this player: people take one and the other in turn, by
    // their numbers.
    int plane_of(int peer) const {
        const auto it = names.find(peer);
        return it == names.end() ? 0 : int(std::distance(names.begin(), it)) % 2;
    }
};

}  // namespace game
