#pragma once
// Plays a real player by its controls: sees what that player sees, presses keys, and knows no more than a person
// would.
#include <set>
#include <string>

#include "game/shared/fighter.h"
#include "game/shared/navigation.h"
#include "tools/together/trail.h"

namespace game {

class Player;

class Pilot : public Object {
public:
    bool resting = false;       // hands off
    bool seeks_people = false;  // goes for people and not for the objective, and does not shoot at them
    bool runs_about = false;    // from side to side before an enemy
    bool sprints = false;       // wherever the way is free
    bool has_eyes = false;      // only sees enemies in front, and gets out of fire and away from grenades
    float leg = kInfinity;      // [m] of the way after which it chooses anew where to go
    float late = 0;             // [s] from seeing an enemy to the first shot
    float astray = 0;           // [m] by which it misses a target 20 m away
    bool sees_enemy() const { return enemy_ && enemy_->alive; }
    const Trail& trail() const { return trail_; }
    void step(float dt) override;

protected:
    virtual Vec3 choose_goal(const Player& me);
    virtual bool takes_what_is_offered() const;
    const Fighter* enemy() const { return enemy_.get(); }
    void hold(std::string_view action, bool on);
    float face(Player& me, Vec3 point, float dt);  // [rad] that is left

private:
    void come_back();
    void look_round(const Player& me);
    Vec3 aimed_at(const Player& me) const;
    void fight(Player& me, float dt);
    void walk(Player& me, float dt);
    bool flees(Player& me);
    void ask_way(const Player& me);
    void take_way(Navigation::Path way, Vec3 goal);
    bool has_passed(const Player& me) const;
    Vec3 ahead(const Player& me) const;
    void free_himself(Player& me);
    void work();

    Ref<Fighter> enemy_;
    float lost_for_ = 0;  // [s] that the enemy has been out of sight, while the pilot still looks there
    float sees_for_ = 0;  // [s]
    Navigation::Path path_;
    Vec3 corner_{0};                            // of its way: the one that it has passed last
    bool asked_ = false;                        // for a path
    float look_in_ = 0, stuck_ = 0, beat_ = 0;  // [s]
    int64_t turned_in_ = -1;                    // the frame
    float can_turn_ = 0;                        // [rad] since
    Trail trail_;
    Vec3 stuck_at_{0};
    int tries_ = 0, dead_ends_ = 0;  // to get away from there; ways that led nowhere
    float tries_in_ = 0, climbs_ = 0, ducks_ = 0, aside_ = 0;  // [s] left of it
    bool to_left_ = false;
    std::set<std::string, std::less<>> held_;
};

}  // namespace game
