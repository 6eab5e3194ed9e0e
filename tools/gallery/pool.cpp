// A lake on the proving ground: a shore to wade in from, a quay to climb out over, a cliff to jump from.
#include "game/bots/bot.h"
#include "game/player/player.h"
#include "game/shared/mode.h"
#include "game/shared/water.h"
#include "game/worldkit/scene/water_look.h"
#include "tools/gallery/proving_ground.h"

namespace gallery {
namespace {

constexpr Vec2 kMiddle{-128, 0};
// kWide is the lake's radius and not its width; kDeep counts down from height 0, not from the
// water's level.
constexpr float kLevel = -0.4f, kDeep = 7, kWide = 40, kCliff = 24;  // [m]

float lake(float x, float z, float ground) {
    const float away = glm::length(Vec2(x, z) - kMiddle);
    // The edges are given from high to low, so the bed is 0 at 40 from the middle and -7 from 14
    // inwards; at 27, halfway, it is -3.5.
    const float bed = -kDeep * smoothstep(kWide, 0.35f * kWide, away);
    const float rock = kCliff * smoothstep(-154, -159, x) * smoothstep(70, 60, std::abs(z));
    // Inside the lake or on the cliff the height replaces what came before; elsewhere the ground
    // passes through unchanged.
    return away < kWide || rock > 0 ? std::max(bed, -kDeep) + rock : ground;
}

void fill(Placed& root) {
    MeshObject& surface = root.add<MeshObject>(make_mesh(plane_surface({96, 96}, 8, 8)));
    surface.set_position({kMiddle.x, kLevel, kMiddle.y});
    surface.change().material = game::water_material(false);
    game::Water& water = game::Water::get();
    water.water_y = kLevel;
    water.water_test = [](Vec3 p) {
        // The radius alone isn't enough: near the rim the bed is still above the level of -0.4,
        // and that strip counts as dry shore.
        return glm::length(Vec2(p.x, p.z) - kMiddle) < kWide && ground_height(p.x, p.z) < kLevel;
    };
    const MaterialPtr stone = surface_set("concrete_wall_008", 2);
    StaticBody& quay = root.add<StaticBody>();
    const Vec3 size{16, 8, 6};
    quay.add_shape(box_shape(size));
    // Puts the quay's top at 0.3, which is 0.7 above the water, and its foot at -7.7, below the
    // deepest bed.
    quay.set_position({kMiddle.x, 0.3f - size.y / 2, 27});
    quay.add<MeshObject>(make_mesh(box_surface(size))).change().material = stone;
}

// Constructing it at start-up registers both functions, so add_proving_ground() needs no mention
// of the lake.
const GroundPart pool(lake, fill);

class OverWater : public Placed, public game::Mode {
public:
    void enter() override {
        constexpr float kHigh = 45, kApart = 5;  // [m]
        make_current();
        add_proving_ground(*this);
        for (int i = 0; i < 4; ++i) {
            const Vec3 below{kMiddle.x + kApart * float(i), 0, kMiddle.y};
            auto made = make<game::Bot>();
            made->random_level();
            // Placed before add(), so that the bot enters the scene already 45 m above its landing
            // point.
            made->set_position(below + Vec3(0, kHigh, 0));
            game::Bot& bot = add(std::move(made));
            combatants.emplace_back(&bot);
            bot.drop_from_sky(below);
        }
        look_from(*this, {kMiddle.x + 12, 3.5f, 19}, {kMiddle.x + 7, 2.5f, 0}, 70);
    }
};

}  // namespace
}  // namespace gallery

GALLERY("pool",
        "A lake with a shore, a quay and a cliff; AT=\"x z degrees\" begins elsewhere: on the cliff at -162 "
        "0 -90") {
    gallery::add_proving_ground(root);
    auto player = engine::make<game::Player>();
    // 42 m from the middle of the lake, so 2 m outside its rim.
    player->set_local(gallery::begins_at({-86, 0}, 90));
    root.add(std::move(player));
}
GALLERY("water_landing", "Bots come down on the lake under their parachutes, and swim") {
    root.add<gallery::OverWater>();
}
