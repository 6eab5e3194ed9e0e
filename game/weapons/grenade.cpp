#include "game/weapons/grenade.h"

namespace game {

Grenade& Grenade::launch(Fighter& by, std::string_view kind, Vec3 start, Vec3 velocity, float cook) {
    auto made = make<Grenade>();
    made->kind = kind;
    made->thrower = &by;
    made->_t = cook;
    made->mass = 0.45f;
    made->continuous = true;
    made->add_shape(sphere_shape(0.07f));
    made->ignore(by);
    Grenade& it = by.parent()->add(std::move(made));
    it.set_world_position(start);
    it.snap();
    it.set_velocity(velocity);
    return it;
}

Grenade& Grenade::throw_from(Fighter& thrower, std::string_view kind, Vec3 start, Vec3 velocity, float cook) {
    return launch(thrower, kind, start, velocity, cook);
}

Grenade& Grenade::rocket(Fighter& shooter, Vec3 start, Vec3 direction) {
    return launch(shooter, "rocket", start, normalise(direction) * 75.0f, 0);
}

void Grenade::step(float dt) {
    _t += dt;
    if (_t >= fuse_of(kind)) free();
}

}  // namespace game
