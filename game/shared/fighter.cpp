#include "game/shared/fighter.h"

#include "game/shared/collision.h"

namespace game {

// Round a corner there is nothing to aim at but the head.
std::optional<Vec3> Fighter::get_aim_point() const {
    constexpr float kBeside = 0.3f, kChin = 0.12f;  // share, [m]
    if (std::abs(lean) > kBeside) return eye_point() - kChin * kUp;
    return world_position() + shape_of(*this).chest * kUp;
}

void Fighter::lay_body() {
    constexpr float kThick = 0.24f, kForehead = 0.2f;  // [m]
    const Shape shape = shape_of(*this);
    const bool lies = !shape.upright() && collides();
    if (!lying_) {
        if (!lies) return;
        lying_ = &add<AnimatedBody>();
        lying_->set_layers(collision::bullets, 0);
        lying_->owner_body = this;
        lying_->add_shape(capsule_shape(kThick, kForehead + Shape::LONG),
                          {about_axis({1, 0, 0}, kPi / 2), {0, 0, (Shape::LONG - kForehead) / 2}});
    }
    lying_->set_shape_enabled(0, lies);
    if (lies) lying_->set_position({0, shape.lies, 0});
}

}  // namespace game
