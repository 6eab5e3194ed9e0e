#pragma once
// Who comes back from the dead, and when: in resurgence everybody, until the third phase of the fire; with a return
// token once, in every match. It only keeps the books; the mode drops whoever is due.
#include <map>
#include <vector>

#include "engine/base/rng.h"
#include "game/shared/fighter.h"

namespace game {

class GameMap;
class Storm;

class Returns {
public:
    static constexpr float RES_WAIT = 12, RES_PUPPET_GRACE = 6;  // [s]; for whom another machine brings back
    static constexpr float RES_SAFE_TIME = 60;     // [s] after a return in which a death is final
    static constexpr float RES_DROP_HEIGHT = 150;  // [m]
    static constexpr int RES_CLOSE_PHASE = 3, REVIDA_LAST_PHASE = 6;
    static constexpr std::string_view RES_RIFLES[] = {"ak47", "m4a1", "scar"};  // of the last wave
    static constexpr int RES_LAST_AMMO = 30;

    explicit Returns(bool resurgence) : resurgence(resurgence) {}
    const bool resurgence;
    bool open = true;  // in resurgence

    enum class By : uint8_t { nobody, resurgence, token };
    By claim(Fighter& fallen, float time, int phase);  // once a death: it uses the token up
    void wait(Fighter& fallen, By by, float time);
    void set_safe(const Fighter& who, float time);  // he is back

    struct Due {
        Ref<Fighter> who;
        By by;
    };
    std::vector<Due> take_due(float time);  // of this machine; others bring their own people back
    bool closes(int phase);                 // true once

    bool waits(const Fighter& who) const { return waiting_.contains(key(who)); }
    float left(const Fighter& who, float time) const;       // [s]; -1: he does not wait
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

// Over land: within the next circle, or with a token anywhere inside the fire.
Vec3 return_spot(const Storm& storm, const GameMap& map, Returns::By by, Rng& rng);

}  // namespace game
