#pragma once
// People's own machines decide over their lives, so a changed one never dies. The host adds up what has hit each of them
// and how long the fire has burned them. Whoever has borne more than anybody can, with all that the player has found, is
// dead, whatever that machine says. An honest player is never near that: the host counts no grenades, falls and water,
// nothing of what happens while the line is down, and leaves a good rest.
#include <deque>
#include <map>
#include <optional>

#include "game/shared/kits.h"
#include "game/shared/mode.h"

namespace game {

class Endurance {
public:
    // --- what this machine sees; people go by the numbers of their machines ----------------------------------
    void sees_fire(const StormView& now, float a_second);  // four times a second; hit points
    void hit(int who, float amount, int by);
    int last_attacker(int of) const;
    void has_died(int who) { lives_.erase(who); }
    void renumber(int before, int now);

    // A state that such a machine tells, 20 times a second. False: nobody can be alive after all that, or has lain dead
    // so long without telling of the death.
    bool can_be(int who, Vec3 feet, uint16_t flags, const Kits::Remedies& found);

private:
    struct Harm {
        float points = 0;    // hit points that the player has borne, or could not have had
        float could_be = 0;  // hit points that the player could have had in all
        float no_room = 0;   // hit points of what was found beyond a full backpack, and is not laid down yet
        void find(float now, float most);
    };
    struct Life {
        Harm burnt, hurt;         // by the fire; by that and all else
        int by = 0;               // who hit last
        double hit = 0;           // [s]: when
        int syringes = 0;         // used up
        int lived = 0;            // states
        int aloft = 0, dead = 0;  // states in the air; states in which the player was dead after that
        int returns = 0;          // times that the line fell
        bool down = false;
        std::optional<double> since;  // [s] that it has been more than anybody bears
    };
    bool burns(Life& life, Vec3 feet, uint16_t flags) const;

    std::map<int, Life> lives_;
    std::deque<StormView> fire_;  // of the last seconds
    float a_second_ = 0;
};

}  // namespace game
