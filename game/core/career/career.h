#pragma once
// Everything in the progress file. Progress, BattlePass and RankRewards work on it; call touch() after a change, and
// the end of the frame writes the file.
#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/files/config_file.h"
#include "engine/tree/game.h"

namespace game {
using namespace engine;

struct ModeStats {
    int64_t matches = 0, wins = 0, losses = 0, kills = 0, deaths = 0;
    bool operator==(const ModeStats&) const = default;
};

struct Mission {
    std::string id, text;
    int goal = 1;
    int xp = 0;
    std::string cat, event;
    int prog = 0;
    bool done = false;
    bool operator==(const Mission&) const = default;
};

struct PassState {
    int64_t xp = 0;
    std::set<int> claimed;  // tier - 1
    bool operator==(const PassState&) const = default;
};

struct Locker {  // as chosen; whether an item is still owned is checked when it is shown
    std::string outfit, car_paint, jet_paint;
    std::string lobby_theme;                                       // kept for the file's sake
    std::map<std::string, std::string, std::less<>> weapon_skins;  // by weapon
    std::map<std::string, std::string, std::less<>> rank_gear;     // by kind: tiro, granada, faca
    bool operator==(const Locker&) const = default;
};

class Career : public System {
public:
    ~Career() override { save(); }
    static Career& get();   // of the current game; reads the file at the first call
    static bool refused();  // the disk did not take what has changed lately

    int level = 1;
    int64_t xp = 0;  // inside the level
    int64_t total_xp = 0;
    std::map<std::string, ModeStats, std::less<>> stats;  // by mode
    int64_t daily_day = -1;                               // since 1970, UTC
    std::vector<Mission> dailies;
    bool bonus_done = false;
    int rerolls_left = 3;
    PassState pass;
    Locker locker;

    // The log of the match, not saved.
    int64_t match_xp = 0;
    std::vector<std::string> match_events;

    void touch() { changed_ = true; }
    void save();  // now, and the file's copy too, if anything changed since
    void frame_end(float) override;

private:
    void load();
    void take(const ConfigFile& file);
    ConfigFile file() const;

    bool loaded_ = false;
    bool changed_ = false;  // since the last frame's write
    bool unsaved_ = false;  // since save()
};

}  // namespace game
