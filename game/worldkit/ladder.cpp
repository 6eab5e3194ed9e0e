/*
 * Builds a ladder's mesh, its metal and the zone in front of it from which it can be climbed.
 * While a climber is in that zone its ladder pointer leads here; entering sets it and leaving
 * clears it.
 */
#include "game/worldkit/ladder.h"

#include "engine/scene/drawable.h"
#include "game/content/real_textures.h"
#include "game/shared/climber.h"

namespace game {
namespace {

void add_box(Surface& to, Vec3 center, Vec3 size) { append(to, box_surface(size), {Mat3(1), center}); }

MeshPtr ladder_mesh(float height) {
    constexpr float kRail = 0.25f, kOut = 0.05f, kStep = 0.3f, kAbove = 0.9f;  // [m]
    Surface metal;
    for (float x : {-kRail, kRail}) add_box(metal, {x, (height + 1) / 2, kOut}, {0.05f, height + 1, 0.05f});
    // Rungs stop short of 0.9 m above the top, and the small margin keeps rounding from adding
    // one: at 6 m the last is number 22 at 6.6 m, since 23 would be right at 6.9 m.
    for (int i = 1; kStep * float(i) < height + kAbove - 1e-4f; ++i)
        add_box(metal, {0, kStep * float(i), kOut}, {0.5f, 0.035f, 0.035f});
    return make_mesh(std::move(metal), "Escada");
}

MaterialPtr ladder_metal(Color color) {
    auto metal = std::make_shared<Material>();
    metal->program = RealTextures::SURFACE_SHADER;
    metal->set("base_color", color);
    metal->set("pattern", int(Pattern::METAL));
    RealTextures::apply(*metal, Pattern::METAL, 1);
    return metal;
}

}  // namespace

std::unique_ptr<Ladder> Ladder::make(float height, Color color) {
    constexpr float kReach = 0.9f, kOver = 0.6f;  // [m] before the rungs, and above the top
    auto it = engine::make<Ladder>();
    it->height = height;
    it->add_shape(box_shape({kReach, height + kOver, kReach}),
                  {Mat3(1), {0, (height + kOver) / 2, kReach / 2}});
    it->set_layers(0, 1);
    it->add<MeshObject>(ladder_mesh(height)).change().material = ladder_metal(color);

    // The pointer stays good when the unique_ptr is handed on, as the ladder itself does not move.
    Ladder* ladder = it.get();
    it->entered.connect(*it, [ladder](Body& who) {
        if (auto* climber = dynamic_cast<Climber*>(&who)) climber->ladder = ladder;
    });
    it->left.connect(*it, [ladder](Body& who) {
        auto* climber = dynamic_cast<Climber*>(&who);
        // Where two zones overlap, a climber may enter the second before leaving the first; the
        // pointer to the second must then survive.
        if (climber && climber->ladder == ladder) climber->ladder = nullptr;
    });
    return it;
}

void Ladder::enter() {
    Area::enter();
    face_as_placed();
}

void Ladder::face_as_placed() { forward = normalise(flat(Placed::forward())); }

}  // namespace game
