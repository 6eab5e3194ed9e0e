#pragma once
// What a mode decides. On the host (and offline) the mode announces it and the network passes it on; on a client the
// network announces the same and the mode obeys. So each decision is carried out in one place.
#include <string>
#include <string_view>

#include "game/shared/events.h"
#include "game/shared/loot_item.h"
#include "game/shared/mode_views.h"

namespace game {

class ChestBody;
class WorldItem;

struct Kill {
    Object* killer;  // null where nobody killed, such as in a fall
    Fighter& victim;
    bool headshot = false;
    std::string_view weapon;
    bool comes_back = false;  // the victim returns to the match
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
    std::vector<Place> places = {};  // where people begin; a client is only told its own place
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
// On the host the network reads these from the views (mode_views.h) and sends them; a client's network announces
// them.
struct MatchClock {
    float match_time = 0, time_left = 0;  // [s]
};
struct ClientStart {  // the host has begun the match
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
    Signal<const RoyaleClock&> royale_clock;

    Signal<const Kill&> killed;    // all machines count it; then the host's mode applies its rules
    Signal<Fighter*> match_ended;  // the champion, or null

    Signal<const BombRound&> bomb_round;
    Signal<const BombPhase&> bomb_phase;
    Signal<const BombRoundEnd&> bomb_round_end;
    Signal<const BombEvent&> bomb_event;
    Signal<int> bomb_match_end;           // the winning side
    Signal<const BombView&> bomb_joined;  // this client came into a running match, whose state this is

    Signal<const AmmoBox&> box_added;
    Signal<int, Fighter*> box_taken;  // the box's id; the fighter who took it, or null
    Signal<const GunGameLevel&> gg_level;

    Signal<WorldItem&> loot_added, loot_removed;
    // The fighter asked for it before; its own machine puts the item into its hands.
    Signal<Fighter&, const LootItem&> loot_given;
    Signal<ChestBody&> chest_opened, chest_reset;
    Signal<const SupplyFlight&> supply_started;
    Signal<Vec3, int> supply_released;  // where the crate lands; its id
    Signal<const Raid&> raid_started;
    Signal<> resurge_closed;

    static ModeEvents& current();
};

}  // namespace game
