#pragma once
// Decides on the host what of other machines' players can be true. Who strikes can be struck: a hit, a throw or a
// request counts from where others saw the player and could hit them, and from nowhere else. Whoever leaps, comes
// through a wall or out of hiding is believed again once there was time to come there in sight of all.
//
// It remembers where every fighter was in the last seconds and what each of them held. On a bad line messages come late
// and overtake each other, so a hit counts if it was possible at any moment of that time.
#include <deque>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "engine/net/late.h"
#include "game/net/sent_damage.h"
#include "game/shared/posture.h"

namespace game {

class Referee {
public:
    static constexpr double REMEMBERS = 3;       // [s]
    static constexpr int VEHICLES = -2'000'000;  // vehicle i is VEHICLES - i here

    // --- what this machine sees; fighters go by their numbers (roll.h) --------------------------------------
    enum class Stands : uint8_t {
        open,     // others see and can hit the fighter; a car: somebody drives it
        covered,  // in a wall, or below the ground; a car: nobody drives it
        seated,   // in a car
        hidden,   // nobody sees the fighter, who is aboard the plane or whose line is silent
        dead,
    };
    struct Moment {
        Vec3 feet{0};
        Stands stands = Stands::open;
        int weapon = 0;                                   // as it travels; -1: none that could be used
        bool carried = false;                             // by a car, a plane or a parachute
        Vec3 eyes{0, shape_of(Posture::stands).eyes, 0};  // as seen from the feet
        double at = 0;                                    // [s]: filled in here
    };
    void saw(int who, Moment now);
    void hit(int by, int victim) { hits_[victim].insert(by); }
    void sends(int who);    // the mode, to another place
    void joins(int who);    // the match, whose mode then finds a place for the player
    void hides(int who);    // this machine shows the fighter no longer, until its next state
    void is_away(int who);  // the same, since its line is down
    void throws(int by);    // a grenade or a rocket
    void arms(int who,
              int weapon);  // the mode, at once: a hit may arrive before the weapon is seen in the hand
    void goes_off(int by, Vec3 at, float reach, double burns = 0);  // whoever is near may die of it later
    void takes_over();  // this machine has become the host, and has not seen who hit whom before
    void renumber(int before, int now);

    // --- what other machines tell ----------------------------------------------------------------------------
    struct Target {
        Vec3 now;
        int who = 0;      // 0: it has not been seen before
        float about = 0;  // [m] from its middle that it may be hit
    };
    // The damage as this machine knows it, or nothing.
    std::optional<Damage> weigh(int attacker, const SentDamage& damage, float amount, const Target& target);
    bool may_throw(int thrower, std::string_view kind, Vec3 from, Vec3 velocity);
    bool may_have_killed(int killer, int victim) const;
    bool has_arrived(int who) const;  // or it has leapt to where it says that it is
    bool may_act(int who);
    bool may_take(int who, const Placed& thing);
    void has_died(int victim);  // as its machine tells, and may begin anew elsewhere

    std::map<std::string, int, std::less<>> refused;  // number of refusals by reason
    int believed = 0;                                 // number of hits and throws

private:
    using Past = std::deque<Moment>;  // the oldest first
    const Past& past_of(int who) const;
    bool refuse(int peer, std::string_view why, std::string_view what);
    bool has_time(int peer, double seconds);
    void follow(int who, const Moment& now);
    double delay(int who, const Moment& now);
    static float leap(const Past& way, const Moment& now);
    Past open_places(int who) const;
    bool drives_into(int peer, const Target& target) const;
    static bool is_near(const Past& one, const Past& other, float reach);
    bool may_see(int attacker, const Past& eyes, const Past& target, float about);
    static bool is_in_view(const Past& eyes, const Past& target, float about, size_t every);  // moments

    std::map<int, Past> past_;
    std::map<int, Past> ways_;           // the last second of those that other machines move, while they live
    std::map<int, double> may_leap_;     // [s]: until when each may appear elsewhere
    std::map<int, double> fell_;         // [s]: when the line of each fell last
    std::map<int, double> arrives_;      // [s]: when it could have reached the place that it tells of
    std::map<int, std::set<int>> hits_;  // attackers of each fighter since its last death
    std::map<int, double> thrown_;       // [s]: when last
    struct Blast {
        int by;
        Vec3 at;
        float reach;   // [m]
        double until;  // [s]
    };
    std::vector<Blast> blasts_;
    double took_over_ = -1e9;  // [s]
    struct Hands {
        double busy = 0, at = 0;  // [s] that the told hits took, less the time since
        // Number of hits that were looked at closely, less those of long ago; [s] when last.
        double doubts = 0, doubted = 0;
    };
    std::map<int, Hands> hands_;
    std::set<std::pair<int, std::string>> told_;  // reasons that stand in the log
};

}  // namespace game
