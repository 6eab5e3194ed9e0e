#pragma once
// The mode of the running match, as everybody else asks it. Its rules are plain values that each mode sets to its
// own; nobody outside asks which mode it is.
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/shared/bot_habits.h"
#include "game/shared/kill_feed.h"
#include "game/shared/seam.h"

namespace game {

class Fighter;

struct StormView {
    Vec3 center{0};
    float radius = 100000;  // [m]
    int look = 0;           // 0 fire, 1 snow, 2 rain
};

struct ObjectiveSpot {
    Vec3 pos = kNowhere;
    bool crouch = false;
};

class Mode : public Seam<Mode> {
public:
    virtual ~Mode() = default;
    enum class State : uint8_t { LOADING, PLAYING, ENDED };
    State state = State::PLAYING;
    float match_time = 0;  // [s] of PLAYING
    std::vector<Ref<Fighter>> combatants;
    std::vector<KillFeedEntry> kill_feed;
    std::string loading_text;  // what the loading screen waits for; empty: for the match to be built

    // --- its name: for statistics and titles ---------------------------------------------------------------
    virtual std::string_view mode_id() const { return ""; }  // "br", "tdm", "zona", "bomba"
    virtual std::string_view title() const { return "ZONA DE CONTROLE"; }
    virtual std::string intro_line() const { return {}; }  // the banner as play begins; empty: there is none

    // --- rules ---------------------------------------------------------------------------------------------
    float damage_scale = 1;  // of bullets and knives
    bool health_regen = true;
    float regen_extra_delay = 0;  // [s]
    int armor_bars = 3;           // cells of 50 points
    bool shows_gadgets = false;   // remedies and devices beside the weapon
    bool bullet_drop = false;
    bool sniper_bomb = false;  // a sniper's hits count as in bomb rounds
    bool wall_climb = false;
    bool dark_hands = false;  // a night match that leaves little light on the weapon
    bool freeze_bots = false;
    bool tense = false;     // the music gets tense: a charge is ticking
    float quiet_speed = 0;  // [m/s] below which steps are not heard; 0: bots go by their own rule
    BotHabits bot_habits;

    // --- what the screen shows of it -----------------------------------------------------------------------
    float map_span = 80;             // [m] that the small map covers
    bool squads_are_people = false;  // bots do not count as mates of the player
    bool lists_ground = false;       // the backpack shows what lies near on the ground
    bool bag_for_score = false;      // the key of the score table opens the backpack
    bool tells_of_chute = false;     // tells the player about the parachute in a deep fall
    bool shows_flight = false;       // the match begins with a view of the plane from outside
    virtual int fighters_left() const { return -1; }   // -1: this mode does not count them
    virtual bool tokens_work() const { return true; }  // a return token still brings its owner back

    // --- the fight -----------------------------------------------------------------------------------------
    virtual void on_kill(Object* /*killer*/, Fighter& /*victim*/, bool /*headshot*/,
                         std::string_view /*weapon*/) {}
    virtual void _feed_message(std::string_view /*text*/, Color) {}
    virtual bool can_spectate(const Fighter&) const { return true; }
    // [m²] to the nearest person: bots far from all people may think less often
    virtual float nearest_human_dist2(Vec3) const { return 0; }

    // --- the objective -------------------------------------------------------------------------------------
    int zone_version = 0;  // rises by one whenever the objective moves
    int zone_owner = -1;   // the team that holds the zone; -1 nobody, -2 contested
    virtual Vec3 zone_pos() const { return kNowhere; }
    virtual Vec3 zone_pos_for(const Fighter&) const { return zone_pos(); }
    virtual std::string_view zone_name() const { return {}; }
    virtual bool is_in_zone(Vec3) const { return false; }
    virtual bool is_in_hot(Vec3) const { return false; }
    virtual ObjectiveSpot get_objective_spot(const Fighter&) { return {zone_pos(), false}; }
    virtual bool bot_sneak(const Fighter&) const { return false; }
    virtual std::optional<Vec3> clamp_to_map(Vec3 /*point*/, float /*margin*/) const { return {}; }
    virtual bool start_uav(Fighter&) { return false; }  // false: this mode has none

    // --- the fire that closes in, where there is one -------------------------------------------------------
    virtual bool is_clear_of_fire(Vec3) const { return true; }
    virtual bool is_safe(Vec3, float /*margin*/ = 0) const { return true; }  // inside the next circle too
    virtual Vec3 keep_out_of_fire(Vec3 goal) const { return goal; }
    virtual Vec3 fire_way_out(Vec3 from) { return from; }

    // --- what only one mode knows (mode_views.h); null in the others ---------------------------------------
    virtual std::optional<StormView> storm() const { return {}; }
    virtual const struct ZoneView* zone_view() const { return nullptr; }
    virtual const struct DuelView* duel_view() const { return nullptr; }
    virtual const struct BombView* bomb_view() const { return nullptr; }
    virtual const struct RoyaleView* royale_view() const { return nullptr; }
};

}  // namespace game
