#pragma once
// What a mode decides. On the host (and offline) the mode announces it and the network passes it on; on a
// client the network announces the same and the mode obeys. So a mode has one place that carries a decision
// out.
#include <string>
#include <string_view>

#include "game/shared/events.h"
#include "game/shared/loot_item.h"
#include "game/shared/mode_views.h"

namespace game {

class ChestBody;
class WorldItem;

struct Kill {
    Object* killer;  // or null
    Fighter& victim;
    bool headshot = false;
    std::string_view weapon;
    bool comes_back = false;  // he has not fallen for good
    int left = 0;             // fighters who are still in the match, where that counts
};

// --- bomb rounds -------------------------------------------------------------------------------------------
struct BombRound {
    int round = 1, attackers = 0;
    bool halftime = false;
    Fighter* carrier = nullptr;
    struct Place {
        Fighter* who;
        Vec3 pos;
    };
    std::vector<Place> places = {};  // of people; a client hears of its own alone
};
struct BombPhase {
    std::string_view phase;
    float time = 0;  // [s]
};
struct BombRoundEnd {
    int winner = 0;
    std::string_view reason;  // "eliminados", "explodiu", "desarmada", "tempo"
    int reward[2] = {}, score[2] = {};
};
struct BombEvent {
    std::string_view kind;  // "chao_inicio", "chao", "carregada", "plantada", "desarmada", "explodiu"
    Vec3 pos{0};
    Fighter* who = nullptr;
    std::string_view site = {};
};

// --- deathmatch --------------------------------------------------------------------------------------------
struct AmmoBox {
    int id = 0;
    Vec3 pos{0};
    bool dropped = false;
};
struct GunGameLevel {
    Fighter& who;
    int lvl = 0, n = 0;
};

// --- battle royale -----------------------------------------------------------------------------------------
struct SupplyFlight {
    Vec3 start{0}, dir{0}, target{0};
};
struct Raid {
    Vec3 center{0}, dir{0};
    float radius = 0;  // [m]
    int64_t seed = 0;
};

// --- how far the match is ----------------------------------------------------------------------------------
// The host's network reads this from the views and sends it; a client's network announces it.
struct MatchClock {
    float match_time = 0, time_left = 0;  // [s]
};
struct StormClock {
    float match_time = 0, phase_timer = 0;  // [s]
    StormView storm, next;
    int phase = -1, alive = 0;
    bool shrinking = false;
    float plane_travel = 0;  // [m]
};
struct ClientStart {  // the host has begun
    MatchClock clock;
    std::vector<RoyaleView::Flight> planes;
    int my_plane = 0;
    float plane_travel = 0;  // [m]
    RoyaleView::Circle loot_zone;
};

struct ModeEvents {
    Signal<const ClientStart&> client_start;
    Signal<const MatchClock&> match_clock;
    Signal<const BombClock&> bomb_clock;
    Signal<const StormClock&> storm_clock;

    Signal<const Kill&> killed;    // all machines count it; then the host's mode applies its rules
    Signal<Fighter*> match_ended;  // the champion, or null

    Signal<const BombRound&> bomb_round;
    Signal<const BombPhase&> bomb_phase;
    Signal<const BombRoundEnd&> bomb_round_end;
    Signal<const BombEvent&> bomb_event;
    Signal<int> bomb_match_end;           // the winning side
    Signal<const BombView&> bomb_joined;  // a client came into a running match: this is how it stands

    Signal<const AmmoBox&> box_added;
    Signal<int, Fighter*> box_taken;  // its id; who took it, or null
    Signal<const GunGameLevel&> gg_level;

    Signal<WorldItem&> loot_added, loot_removed;
    Signal<Fighter&, const LootItem&> loot_given;  // he asked first; his own machine puts it into his hands
    Signal<ChestBody&> chest_opened, chest_reset;
    Signal<const SupplyFlight&> supply_started;
    Signal<Vec3, int> supply_released;  // its target; the crate's id
    Signal<const Raid&> raid_started;
    Signal<> resurge_closed;

    static ModeEvents& current();
};

}  // namespace game
