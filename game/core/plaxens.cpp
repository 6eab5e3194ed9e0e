// Glowing sparks: ends of tracers, knives, trails of grenades, hot paint, ash.
#include "engine/scene/particles.h"
#include "game/core/career/rank_rewards.h"
#include "game/core/soft_circle.h"

namespace game {
namespace {

// One material for each colour: shots make these emitters by the dozen.
MaterialPtr glow(Color color) {
    static std::vector<std::pair<Color, MaterialPtr>> made;
    for (const auto& [known, material] : made) {
        if (known == color) return material;
    }
    MaterialPtr material = make_material(color);
    material->unshaded = true;
    material->blend = Blend::additive;
    material->facing = Facing::camera;
    material->set("albedo_tex", soft_circle());
    made.emplace_back(color, material);
    return material;
}

}  // namespace

std::unique_ptr<Emitter> RankRewards::plaxens(Color color, int amount, float life, float size, float speed,
                                              float gravity) {
    auto sparks = make<Emitter>();
    Emission& e = sparks->emission;
    e.amount = amount;
    e.life = life;
    e.spread = 70;
    e.speed = {0.4f * speed, speed};
    e.acceleration = {0, gravity, 0};
    e.size = {0.5f * size, size};
    e.color_over_life = {{0, {1, 1, 1, 1}}, {1, {1, 0.4f, 0.15f, 0}}};  // they cool as they fade
    e.material = glow(color);
    float reach = speed * life + 0.5f * std::abs(gravity) * life * life + size;
    e.bounds = {Vec3(-reach), Vec3(reach)};
    sparks->change().shadow = Shadow::off;
    sparks->set_active(false);
    return sparks;
}

}  // namespace game
