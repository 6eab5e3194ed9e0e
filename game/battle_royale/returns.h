#pragma once
// Decides who comes back after a death, and when: in resurgence everybody, until the third phase of the fire; with a
// return token once, in every match. It only keeps count; the mode drops the fighters that are due.
#include <map>
#include <vector>

#include "engine/base/rng.h"
#include "game/shared/fighter.h"

namespace game {

class GameMap;
class Storm;

class Returns {
public:
    // [s] until a return; [s] more for fighters that another machine brings back
    static constexpr float RES_WAIT = 12, RES_PUPPET_GRACE = 6;
    static constexpr float RES_SAFE_TIME = 60;     // [s] after a return in which a death is final
    static constexpr float RES_DROP_HEIGHT = 150;  // [m]
    static constexpr int RES_CLOSE_PHASE = 3, REVIDA_LAST_PHASE = 6;
    // Of bots that return in the last wave.
    static constexpr std::string_view RES_RIFLES[] = {"ak47", "m4a1", "scar"};
    static constexpr int RES_LAST_AMMO = 30;

    static bool tokens_work(int phase) { return phase < REVIDA_LAST_PHASE; }

    explicit Returns(bool resurgence) : resurgence(resurgence) {}
    const bool resurgence;
    bool open = true;  // in resurgence

    enum class By : uint8_t { nobody, resurgence, token };
    // To be called once a death, since it uses the token up.
    By claim(Fighter& fallen, float time, int phase);
    void wait(Fighter& fallen, By by, float time);
    void set_safe(const Fighter& who, float time);  // the fighter is back

    struct Due {
        Ref<Fighter> who;
        By by;
    };
    // Fighters of this machine that are due; other machines bring back their own.
    std::vector<Due> take_due(float time);
    bool closes(int phase);  // true once: from now on nobody comes back

    bool waits(const Fighter& who) const { return waiting_.contains(key(who)); }
    // [s] until the return; -1: the fighter does not wait for one
    float left(const Fighter& who, float time) const;
    float safe_left(const Fighter& who, float time) const;  // [s]
    bool last_wave(int phase) const { return resurgence && phase == RES_CLOSE_PHASE - 1; }

private:
    static Ref<Fighter> key(const Fighter& who) { return Ref<Fighter>(const_cast<Fighter*>(&who)); }
    struct Wait {
        float until;
        By by;
    };
    std::map<Ref<Fighter>, Wait> waiting_;
    std::map<Ref<Fighter>, float> safe_until_;
};

// Chooses a place over land: within the next circle, or with a token anywhere inside the fire.
Vec3 return_spot(const Storm& storm, const GameMap& map, Returns::By by, Rng& rng);

}  // namespace game
