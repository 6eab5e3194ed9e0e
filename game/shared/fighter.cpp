#include "game/shared/fighter.h"

#include "game/shared/collision.h"

namespace game {

// Round a corner there is nothing to aim at but the head.
std::optional<Vec3> Fighter::get_aim_point() const {
    constexpr float kBeside = 0.3f, kChin = 0.12f;  // share, [m]
    if (std::abs(lean) > kBeside) return eye_point() - kChin * kUp;
    return world()(shape_of(*this).aim());
}

void Fighter::lay_body() {
    const Shape shape = shape_of(*this);
    const bool bent = !shape.upright() && collides();
    if (!limbs_) {
        if (!bent) return;
        limbs_ = &add<AnimatedBody>();
        limbs_->set_layers(collision::bullets, 0);
        limbs_->owner_body = this;
        for (int i = 0; i < 2; ++i) limbs_->add_shape(capsule_shape(Limb::THICK, 1));
    }
    int i = 0;
    for (const Limb& limb : {shape.trunk, shape.legs}) {
        if (bent && shape_.trunk.to != shape.trunk.to) {
            const Vec3 way = limb.to - limb.from;
            limbs_->set_shape(
                i, capsule_shape(Limb::THICK, glm::length(way) + 2 * Limb::THICK),
                {looking_along(way) * about_axis({1, 0, 0}, kPi / 2), (limb.from + limb.to) * 0.5f});
        }
        limbs_->set_shape_enabled(i++, bent);
    }
    if (bent) shape_ = shape;
}

}  // namespace game
