#include "game/wildlife/flock.h"

#include "engine/data/mesh.h"
#include "engine/scene/graphics.h"
#include "game/shared/luck.h"

namespace game {

const MeshPtr& Flock::_bird_mesh() {
    static const MeshPtr bird = [] {
        Surface it;
        it.positions = {{0, 0, 0.18f}, {0.04f, 0, -0.12f},     {-0.04f, 0, -0.12f},
                        {0, 0, 0.05f}, {0.38f, 0.04f, -0.05f}, {0, 0, -0.08f},
                        {0, 0, 0.05f}, {0, 0, -0.08f},         {-0.38f, 0.04f, -0.05f}};
        it.normals.assign(it.positions.size(), kUp);
        for (uint32_t i = 0; i < it.positions.size(); ++i) it.indices.push_back(i);
        it.material = make_material({0.08f, 0.08f, 0.09f});
        it.material->two_sided = true;
        return make_mesh(std::move(it), "bird");
    }();
    return bird;
}

Flock::Flock(Vec3 home) : center(home), home_(home) {
    radius_ = luck(30, 60);
    speed_ = luck(0.12f, 0.2f) * (luck(0, 1) < 0.5f ? -1.0f : 1.0f);
    ang_ = luck(0, 2 * kPi);
    birds_.resize(size_t(Game::current().fx_rng.whole(9, 16)));
    for (Bird& it : birds_) {
        const float x = luck(-6, 6), y = luck(-2, 2), z = luck(-6, 6);
        it = {{x, y, z}, luck(0, 2 * kPi)};
    }
    mesh = _bird_mesh();
    instances.resize(birds_.size());
    Look& look = change();
    look.shadow = Shadow::off;
    const Vec3 reach(radius_ + 52, 36, radius_ + 52);  // while they are scattered
    look.fixed_bounds = {home - reach, home + reach};
}

void Flock::_step_flock(float dt, float time) {
    constexpr float kSize = 2.2f;
    scatter = std::max(scatter - dt, 0.0f);
    ang_ += speed_ * dt * (scatter > 0 ? 2.5f : 1);
    const float x = std::cos(ang_), z = std::sin(ang_);
    center = home_ + Vec3(x * radius_, 3 * std::sin(0.3f * time) + 3 * scatter, z * radius_);
    if (!Graphics::has_display()) return;
    const Mat3 heading = looking_along(Vec3(-z, 0, x) * (speed_ < 0 ? -1.0f : 1.0f));
    for (size_t i = 0; i < birds_.size(); ++i) {
        const Bird& it = birds_[i];
        const float flap = 0.5f * std::sin(14 * time + it.ph);
        const Vec3 place =
            center + it.off * (1 + 1.5f * scatter) + Vec3(0, 0.6f * std::sin(2 * time + it.ph), 0);
        Mat3 basis = heading * kSize;
        basis[0] *= 1 + 0.4f * flap;  // along its wings
        instances[i] = instance({basis, place});
    }
    changed();
}

}  // namespace game
