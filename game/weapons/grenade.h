#pragma once
// Everything that flies and goes off: hand grenades, rockets. Each machine flies its own copy, and each copy
// hurts only whom that machine owns.
#include <string_view>

#include "game/shared/fighter.h"

namespace game {

class Grenade : public RigidBody {
public:
    static constexpr float FRAG_FUSE = 3, FLASH_FUSE = 1.5f;  // s, from the moment at which the pin is drawn

    std::string kind;  // "frag", "smoke", "molotov", "flash", "rocket"
    Ref<Fighter> thrower;

    // Into the thrower's world. `cook` is how long its fuse has burnt already.
    static Grenade& throw_from(Fighter& thrower, std::string_view kind, Vec3 start, Vec3 velocity,
                               float cook = 0);
    static Grenade& rocket(Fighter& shooter, Vec3 start, Vec3 direction);

    static bool cooks(std::string_view kind) { return kind == "frag" || kind == "flash"; }
    static float fuse_of(std::string_view kind) { return kind == "flash" ? FLASH_FUSE : FRAG_FUSE; }

    void step(float dt) override;

private:
    static Grenade& launch(Fighter& by, std::string_view kind, Vec3 start, Vec3 velocity, float cook);
    float _t = 0;
};

}  // namespace game
