// Smoke and flames over far ruins: many soft discs, drawn for their look alone.
#include "engine/scene/light.h"
#include "engine/scene/particles.h"
#include "engine/scene/resources.h"
#include "game/core/soft_circle.h"
#include "game/worldkit/scene/made.h"

namespace game {
namespace {

MaterialPtr _soft_quad(bool additive) {
    auto it = std::make_shared<Material>();
    it->set("albedo_tex", soft_circle());
    it->unshaded = true;
    it->blend = additive ? Blend::additive : Blend::alpha;
    return it;
}

Emission far_fire() {
    static const MaterialPtr look = _soft_quad(true);
    Emission it;
    it.amount = 30;
    it.life = it.pre_run = 1.2f;
    it.source = Emission::Source::box;
    it.source_size = {3.2f, 0.4f, 3.2f};
    it.spread = 10;
    it.speed = {1.8f, 4};
    it.acceleration = Vec3(0);
    it.size = Vec2(0.7f, 1.5f) * 3.2f;
    it.color_over_life = {
        {0, {0.9f, 0.27f, 0.05f, 0}}, {0.2f, {0.9f, 0.27f, 0.05f, 0.2f}}, {1, {0.9f, 0.2f, 0.03f, 0}}};
    it.material = look;
    it.bounds = {Vec3(-8, -2, -8), Vec3(8, 12, 8)};
    return it;
}

// Each puff is one of four torn ones, or the column would be a row of smudges.
MaterialPtr torn_puffs() {
    MaterialPtr it = _soft_quad(false);
    it->set("albedo_tex", load_texture("assets/fx/fumaca.png"));
    it->set("flip", Vec3(2, 2, 0));
    it->two_sided = true;
    return it;
}

Emission far_smoke(float size) {
    static const MaterialPtr look = torn_puffs();
    Emission it;
    it.amount = 44;
    it.life = it.pre_run = 11;
    it.randomness = 0.3f;
    it.source = Emission::Source::sphere;
    it.source_size = {2, 0, 0};
    it.spread = 8;
    it.speed = {2.2f, 3.4f};
    it.acceleration = {0.25f, 0, 0.1f};  // the wind
    it.size = Vec2(0.9f, 1.5f) * 8.0f * size;
    it.angle = {0, 360};
    it.spin = {-12, 12};
    it.flip_offset = {0, 0.99f};
    it.size_over_life = {{0, 0.35f}, {0.4f, 0.9f}, {1, 2.1f}};  // a column that widens
    const Color foot{0.03f, 0.028f, 0.026f, 0.85f}, top{0.11f, 0.11f, 0.115f, 0.4f};
    it.color_over_life = {{0, foot.with_alpha(0)}, {0.06f, foot}, {0.45f, top}, {1, top.with_alpha(0)}};
    it.material = look;
    it.bounds = {Vec3(-20, -4, -20), Vec3(35, 50, 30)};
    return it;
}

}  // namespace

void BuiltMap::make_smokes() {
    each_new(made_->smokes, b.smokes, [&](const MapSmoke& from) {
        auto it = make<Emitter>();
        it->emission = from.fire ? far_fire() : far_smoke(from.size);
        it->change().layers = draw_layers::effects;  // the map's picture from above is taken without
        it->set_position(from.at);
        root.add(std::move(it));
        if (!from.fire) return;
        auto glow = make<PointLight>();
        glow->color = {1, 0.45f, 0.15f};
        glow->energy = 1.3f;
        glow->range = 22;
        glow->set_position(from.at + Vec3(0, 3, 0));
        root.add(std::move(glow));
    });
}

}  // namespace game
