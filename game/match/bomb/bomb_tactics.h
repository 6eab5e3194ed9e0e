#pragma once
// How bots play bomb rounds as two teams: a plan for each bot, changed when the situation changes. A bot asks where
// to go; walking and fighting are its own business. Runs on the machine that plays the bots.
//     bomb_tactics    plans, and where they lead
//     bomb_orders     what happens to plans in a round; planting and defusing
#include <map>
#include <set>
#include <string>
#include <vector>

#include "game/shared/mode_events.h"

namespace game {

class BombMode;
class BotSoldier;
struct BombSite;

class BombTactics {
public:
    explicit BombTactics(BombMode& mode) : mode_(mode) {}
    std::string _target_site = "A";  // of the attackers

    // --- told by the mode ----------------------------------------------------------------------------------
    void begin_round();
    void play(float dt);  // each step
    void _team_learns(const Kill& kill);
    void charge_fell();
    void charge_planted();

    // --- asked by bots -------------------------------------------------------------------------------------
    ObjectiveSpot get_objective_spot(const Fighter& bot);
    bool bot_sneak(const Fighter& bot) const;
    const std::string& site_of(const Fighter& bot) const;  // the site of the bot's plan

private:
    struct Plan {
        std::string site;
        std::vector<std::string> route = {};  // attackers: the waypoints
        size_t stage = 0;                     // number of the next waypoint
        Vec3 spot = kNowhere;                 // defenders: where the bot waits
        Vec3 watch = kNowhere;                // defenders: where attackers come into its sight
        bool on_way() const { return stage < route.size(); }
    };
    struct Death {
        Vec3 from, at;  // places of the killer and of the victim
        float t;        // [s] since the round went live
        int team;
        Ref<Fighter> killer;
    };
    struct Work {
        std::string_view kind;  // "armar", "desarmar"
        float t = 0;            // [s]
    };

    static const std::string& other_site(const std::string& site);

    // --- bomb_tactics.cpp ----------------------------------------------------------------------------------
    void _plan_bots();
    std::vector<Vec3> outlook(Vec3 place, const std::string& site) const;
    void post(Plan& plan, const std::string& area) const;
    ObjectiveSpot attacker_spot(const Fighter& bot, const Plan& plan);
    ObjectiveSpot spot_at_charge(const Fighter& bot, float nearest, float farthest);
    ObjectiveSpot defuser_spot(const Fighter& bot);
    const std::vector<Vec3>& holds(const std::string& area) const;
    Vec3 hold_point(const std::string& area, Vec3 otherwise) const;
    Vec3 center(const std::string& site) const;

    // --- bomb_orders.cpp -----------------------------------------------------------------------------------
    void attack(BotSoldier& bot, float dt);
    void defend_late(BotSoldier& bot, float dt);
    void _bot_progress(BotSoldier& bot, std::string_view kind, float dt, float total);
    void keep_watch(BotSoldier& bot) const;
    void rotate_defenders();
    void reinforce(const std::string& site);
    void switch_site(float now);
    void send(BotSoldier& bot, const std::string& site);  // sends a defender to the other site
    void _hear_defuse(BotSoldier& bot);
    bool somebody_defuses() const;
    float _defuse_need(const Fighter& bot) const;  // [s] that the bot needs to defuse
    BotSoldier* _defuser() const;
    BotSoldier* closest_attacker() const;  // the attacker nearest to the charge
    Vec3 _bomb_danger() const;  // where an enemy stood who killed near the charge; kNowhere: there was none

    BombMode& mode_;
    std::map<uint64_t, Plan> _plans;  // by the bot's id, as all maps below
    std::map<uint64_t, Work> _bot_action;
    std::set<uint64_t> _pushed;  // bots that were sent to stop a defuse
    std::vector<Death> _deaths;  // the oldest first
    bool _switched = false, _rotated = false, _bomb_smoked = false;
};

}  // namespace game
