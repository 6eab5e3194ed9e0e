#pragma once
// At the controls of a real player: looks where he looks, presses his keys, and knows no more than a person would.
#include <set>
#include <string>

#include "game/shared/fighter.h"
#include "game/shared/navigation.h"

namespace game {

class Player;

class Pilot : public Object {
public:
    bool resting = false;       // hands off
    bool seeks_people = false;  // and not the objective; he spares them
    bool runs_about = false;    // from side to side before an enemy
    bool sees_enemy() const { return enemy_ && enemy_->alive; }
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
    void fight(Player& me, float dt);
    void walk(Player& me, float dt);

    Ref<Fighter> enemy_;
    Navigation::Path path_;
    bool asked_ = false;                        // for a path
    float look_in_ = 0, stuck_ = 0, beat_ = 0;  // [s]
    float ducks_ = 0, aside_ = 0;               // [s] left of it
    bool to_left_ = false;
    std::set<std::string, std::less<>> held_;
};

}  // namespace game
