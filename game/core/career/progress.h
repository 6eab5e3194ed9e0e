#pragma once
// The local player's career: levels, ranks, daily missions, statistics. Matches report the player's deeds; dedicated
// servers and bots report nothing.
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/career/career.h"
#include "game/core/tables/catalogue.h"

namespace game {

struct RankName {
    std::string_view name, group;
};

struct MissionKind {
    std::string_view id, text;
    int goal = 1;
    int xp = 0;
    std::string_view cat, event;
};

struct MissionRow {  // as the menu lists it; the last one is the bonus
    std::string text;
    int goal = 0, prog = 0;
    bool done = false;
    int xp = 0;
    std::string cat;
    int index = -1;
    bool bonus = false;
};

class Progress {
public:
    static constexpr int MAX_LEVEL = 500;
    static constexpr int LEVELS_PER_RANK = 31;
    static constexpr int XP_KILL = 100;
    static constexpr int XP_HEADSHOT = 50;  // on top
    static constexpr int XP_MATCH = 500;
    static constexpr int XP_PLANT = 250;
    static constexpr int XP_DEFUSE = 300;
    static constexpr int XP_ROUND_WIN = 150;
    static constexpr int XP_DAILY_BONUS = 8000;
    struct ModeXp {
        std::string_view mode;
        int xp;
    };
    static constexpr ModeXp XP_WIN[] = {{"br", 3000}, {"tdm", 2000}, {"zona", 2000}, {"bomba", 2500}};

    static constexpr int DAILY_COUNT = 10;
    struct CategoryShare {
        std::string_view cat;
        int missions;
    };
    static constexpr CategoryShare DAILY_PER_CAT[] = {{"br", 3}, {"tdm", 3}, {"bomba", 3}, {"geral", 1}};
    static constexpr int REROLLS_PER_DAY = 3;
    static constexpr double DAILY_PASS_MULT = 0.5;  // share of mission XP that the season pass gets

    static const std::span<const RankName> RANKS;
    static const Catalogue<MissionKind> DAILY_POOL;

    // --- what matches report -------------------------------------------------------------------------------
    // `mode` is br, tdm, zona or bomba; `family` the model of the WeaponDef in the hand.
    static void on_kill(std::string_view mode, std::string_view family, bool headshot, bool melee);
    static void on_death(std::string_view mode);
    static void on_bomb_event(std::string_view kind);  // "plant", "defuse" or "round"
    // Returns the summary for the end screen; a placement of 0 means that there is none.
    static std::string on_match_end(std::string_view mode, bool won, int placement = 0);
    static void add_xp(int64_t amount, std::string_view reason, double pass_share = 1);
    static void reset_match();  // the log

    // --- levels --------------------------------------------------------------------------------------------
    static int level() { return Career::get().level; }
    static int64_t xp() { return Career::get().xp; }  // inside the level
    static int64_t total_xp() { return Career::get().total_xp; }
    static int64_t xp_to_next(int level) { return 4000 + 200 * (static_cast<int64_t>(level) - 1); }
    static int rank_of(int level);
    static int current_rank() { return rank_of(level()); }
    static std::string_view rank_name(int rank);
    static int rank_first_level(int rank);
    static int rank_last_level(int rank);
    static ModeStats stat_of(std::string_view mode);

    // --- the day's missions --------------------------------------------------------------------------------
    static std::vector<MissionRow> today_list();
    static bool reroll(int index);
    static int rerolls_left() { return Career::get().rerolls_left; }
    static std::string time_to_reset();
    static void advance(std::string_view event);  // by one
    static void renew_dailies();                  // when the day is another or the list is not whole
};

}  // namespace game
