#pragma once
// What only one mode knows, as plain records that it keeps up to date: screens, bots and the network read them.
// Mode::current() answers null for the views of other modes.
#include <string>
#include <string_view>
#include <vector>

#include "game/shared/mode.h"

namespace game {

struct ZoneView {                                             // zone control
    static constexpr float ZONE_RADIUS = 16, HOT_RADIUS = 6;  // [m]
    static constexpr int TEAM_COUNT = 3, SCORE_TO_WIN = 500;
    float scores[TEAM_COUNT] = {};
    float zone_timer = 0;        // [s] until it moves
    bool zone_hot = false;       // each point in the centre counts double now
    std::string next_zone_name;  // empty: not announced yet
    Vec3 next_zone_pos = kNowhere;
};

struct DuelView {  // deathmatch and gun game
    bool gun_game = false;
    float time_left = 0, respawn_timer = 0, spawned_at = 0;  // [s], the last one of match_time
    int kills_to_win = 50;
    int score_max = 50;
    int place = 1, score = 0;  // the player's
    Ref<Fighter> leader;
    int leader_score = 0;
    struct Ladder {  // gun game: the player's step
        int lvl = 0, steps = 20, n = 0, kills = 2;
        std::string weapon, next;  // names of weapons; an empty `next`: this is the last step
    } ladder;
};

struct BombClock {                 // is sent four times a second
    std::string phase = "compra";  // "jogo", "plantada", "fim"
    float phase_t = 0;             // [s] left
    float round_elapsed = 0;       // [s]
    int score[2] = {};
    int round_no = 0;
    int attackers = 0;  // a team
};

struct BombView : BombClock {
    std::string bomb_state;  // "chao", "carregada", "plantada", "desarmada", "explodiu"
    Vec3 bomb_pos = kNowhere;
    std::string bomb_site;
    Ref<Fighter> bomb_carrier;
    std::string action_hint, action_kind;  // what the player is doing: "armar", "desarmar" or empty
    float action_progress = 0;             // 0 to 1
    bool has_kit = false;                  // the player has one, to defuse faster
    struct Banner {
        int winner = -1;  // -1: no winner is shown
        std::string title, text, best;
        float t = 0;  // [s] that it has been shown
    } round_banner;
};

struct RoyaleClock {        // is sent four times a second
    float match_time = 0;   // [s]
    StormView storm, next;  // the fire, and the next safe circle
    int phase = -1;         // number of the circle; -1 before the first
    bool shrinking = false;
    float storm_time_left = 0;  // [s]
    int alive_count = 0;
    float plane_travel = 0;  // [m] that both planes have flown
};

struct RoyaleView : RoyaleClock {  // battle royale
    bool resurgence = false;
    float storm_dps = 1;
    float zone_hit_at = -10;            // [s] of match_time at which the storm last hurt the player
    float uav_left = 0, uav_sweep = 0;  // [s], share of the sweep that is left
    std::vector<Vec3> uav_points;
    struct Contract {
        std::string name, txt;  // an empty name: no event runs
        int goal = 0, n = 0;
    } contract;
    struct Circle {
        Vec3 pos{0};
        float r = 0;  // [m]; 0: none
    } loot_zone, raid;
    struct Flight {
        Vec3 pos{0}, dir{0};
        bool mine = false;
    };
    std::vector<Flight> planes;
    struct Supply {
        Vec3 target{0}, plane = kNowhere;
        bool opened = false;
    };
    std::vector<Supply> supplies;
    float resurge_left = -1, resurge_safe_left = 0;  // [s]
    bool resurge_open = false, last_wave = false;
};

}  // namespace game
