#include "game/wildlife/bear_look.h"

#include "engine/scene/graphics.h"
#include "engine/tree/timing.h"
#include "game/content/assets.h"

namespace game {
namespace {

constexpr Vec3 kHead{0, 1.45f, 1.15f};
constexpr float kModelHeight = 1.55f, kSeen = 170;  // [m]
constexpr float kBlow = 0.6f;                       // [s] of its clip
constexpr float kHalfWidth = 0.55f;                 // [m] of its body

void box(Placed& on, Vec3 size, Vec3 at, Color color) {
    auto made = make<MeshObject>(make_mesh(box_surface(size)));
    made->change().material = Assets::material(color, Pattern::PAINT);
    made->change().range.end = kSeen;
    made->set_position(at);
    on.add(std::move(made));
}

Placed& pivot(Placed& on, Vec3 at) {
    Placed& it = on.add<Placed>();
    it.set_position(at);
    return it;
}

}  // namespace

BearLook::BearLook() {
    set_yaw(kPi);  // drawn facing +z, and fighters face -z
    head_ = &pivot(*this, kHead);
    if (!Graphics::has_display()) return;
    if (auto model = AnimalLook::_real_model("assets/custom/bichos/urso.glb", kModelHeight)) {
        model_ = &add(std::move(model));
        model_->set_position({0, 0, -0.2f});  // it is drawn about its legs, which stand before its middle
    } else {
        add_boxes();
    }
}

void BearLook::add_boxes() {
    constexpr Color fur{0.26f, 0.17f, 0.1f}, dark{0.12f, 0.08f, 0.05f}, snout{0.42f, 0.3f, 0.2f};
    box(*this, {1.15f, 1, 2.1f}, {0, 1.15f, 0}, fur);
    box(*this, {1, 0.45f, 0.8f}, {0, 1.75f, 0.35f}, fur);
    box(*head_, {0.7f, 0.62f, 0.6f}, {0, 0, 0.15f}, fur);
    box(*head_, {0.38f, 0.3f, 0.38f}, {0, -0.1f, 0.55f}, snout);
    box(*head_, {0.14f, 0.1f, 0.08f}, {0, -0.02f, 0.75f}, dark);
    for (const float side : {-1.0f, 1.0f}) {
        box(*head_, {0.16f, 0.16f, 0.08f}, {0.25f * side, 0.36f, 0.05f}, fur);
        box(*head_, {0.07f, 0.07f, 0.04f}, {0.175f * side, 0.1f, 0.46f}, dark);
        for (const float end : {-1.0f, 1.0f}) {
            Placed& leg = pivot(*this, {0.4f * side, 0.9f, 0.75f * end});
            box(leg, {0.36f, 0.9f, 0.4f}, {0, -0.45f, 0}, fur);
            box(leg, {0.4f, 0.12f, 0.5f}, {0, -0.86f, 0.06f}, dark);
            legs_.push_back(&leg);
        }
    }
}

// Legs that stand across from each other swing together.
void BearLook::pose(float pace, bool awake, float dt) {
    clock_ += dt;
    lunge_ = std::max(lunge_ - dt, 0.0f);
    const bool moves = pace > 0.5f;
    head_->set_pitch(0.08f * std::sin(1.3f * clock_) + (awake ? 0 : 0.35f));
    if (model_) {
        if (lunge_ > 0) return model_->play("Atacar", dt);
        if (moves) return model_->stride(pace, dt);
        return model_->play(awake ? "Parado" : "Dormir", dt);
    }
    const float phase = clock_ * (pace > 3 ? 9 : 4), swing = moves ? 0.6f * std::sin(phase) : 0;
    for (size_t i = 0; i < legs_.size(); ++i) legs_[i]->set_pitch(i == 0 || i == 3 ? -swing : swing);
}

void BearLook::lunge() {
    constexpr float kForward = 0.3f;  // [m]
    lunge_ = kBlow;
    auto reach = [this](float t) { head_->set_position(kHead + Vec3(0, 0, kForward * t)); };
    Tween(*this).run(0.12f, Curve::linear, reach).run(0.25f, Curve::linear, [reach](float t) {
        reach(1 - t);
    });
}

void BearLook::fall_over() {
    if (model_) model_->rest();
    Tween(*this).run(0.8f, Curve::bounce_out, [this](float t) {
        set_rotation({0, kPi, t * kPi / 2});
        set_position({0, t * kHalfWidth, 0});
    });
}

}  // namespace game
