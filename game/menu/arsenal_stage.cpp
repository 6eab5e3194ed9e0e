/*
 * Builds the lit concrete floor of the armoury and lays one gun or knife on it, scaled to fit
 * beside the texts. enter() prepares camera, air, floor, lights and the pose function; show_gun()
 * and show_knife() hand the turntable a key, a file and a builder that ends in lay(). lay() leaves
 * the resting height in rest_, which the pose function reads whenever it places the pivot.
 */
#include "game/menu/arsenal_stage.h"

#include <algorithm>

#include "engine/scene/drawable.h"
#include "engine/scene/graphics.h"
#include "engine/scene/resources.h"
#include "game/content/assets.h"
#include "game/core/tables/weapon_data.h"

namespace game {
namespace {

constexpr float kYaw = 0.34f;            // [rad] toward the camera
constexpr float kRise = 0.55f;           // [m] for a radian of tilt, so that it stays above the floor
constexpr Vec3 kSpot{0.42f, 0, -0.16f};  // right of the texts
constexpr Vec2 kGunRoom{2.15f, 0.8f}, kKnifeRoom{1.7f, 2.0f};  // [m] for the longer and the shorter side

}  // namespace

void ArsenalStage::enter() {
    Turntable::enter();
    look(32, {0, 3.4f, 2.1f}, {0, 0, 0.12f});
    speed = 0, most_tilt = 0.9f;
    stage().transparent = false;
    Environment& air = *stage().environment;
    air.background = Environment::Background::color;
    air.background_color = {0.02f, 0.02f, 0.025f};
    air.ambient = {0.62f, 0.66f, 0.74f};
    air.ambient_energy = 0.6f;
    air.glow_strength = 0.2f;
    air.exposure = 1.45f;  // black guns lie on a dark floor
    add_floor();
    add_lights();
    // Captures this rather than a height, so a later lay() takes effect through rest_. At the
    // greatest tilt of 0.9 the lift is 0.55 * 0.9 = 0.495 m on top of rest_.
    pose = [this](Placed& pivot) {
        pivot.set_position(kSpot + Vec3(0, rest_ + kRise * std::abs(tilt), 0));
        pivot.set_rotation({tilt, kYaw + spin, 0});
    };
}

void ArsenalStage::add_floor() {
    MaterialPtr look = make_material({0.1f, 0.104f, 0.115f}, 0.82f);
    // Both textures are optional: without them the floor keeps its plain colour and flat surface.
    if (TexturePtr color = load_texture("assets/realistic/textures/concrete_wall_008_diff.jpg"))
        look->set("albedo_tex", color);
    if (TexturePtr bumps = load_texture("assets/realistic/textures/concrete_wall_008_nor.jpg", false)) {
        look->set("normal_tex", bumps);
        look->set("normal_scale", 0.6);
    }
    look->set("uv_scale", Vec2(5));
    MeshObject& floor = stage().add<MeshObject>(make_mesh(box_surface({16, 0.1f, 16})));
    floor.change().material = look;
    // Puts the floor outside the world layer, which is how the edge light below passes it by.
    floor.change().layers = draw_layers::effects;
    // The box is 0.1 thick, so with its middle at -0.05 its upper face lies at height 0, from
    // which rest_ counts.
    floor.set_position({0, -0.05f, 0});
}

void ArsenalStage::add_lights() {
    SpotLight& key = stage().add<SpotLight>();
    key.color = {1, 0.95f, 0.86f};
    key.energy = 24, key.range = 14, key.angle = 46;
    key.shadows = true;
    key.set_position({-2.6f, 3.4f, -2.7f});
    key.look_at({0.4f, 0, -0.2f});
    SpotLight& edge = stage().add<SpotLight>();  // draws the outline of black guns
    edge.color = {0.8f, 0.9f, 1};
    edge.energy = 13, edge.range = 9, edge.angle = 34;
    edge.specular = 1.6f;
    edge.reaches = draw_layers::world;  // not the floor
    edge.set_position({2.4f, 1.5f, -3.4f});
    edge.look_at({0.4f, 0.15f, 0});
    PointLight& cold = stage().add<PointLight>();
    cold.color = {0.55f, 0.72f, 1};
    cold.energy = 1.4f, cold.range = 6;
    cold.set_position({2.6f, 1.3f, 1});
}

void ArsenalStage::show_gun(std::string_view weapon, std::string_view skin) {
    const WeaponDef& def = WeaponData::get_def(weapon);
    // The key joins weapon and skin, so the same gun in another skin has another key. The builder
    // owns a copy of the skin, since the caller's view may be gone when it runs.
    show(std::string(weapon) + '|' + std::string(skin), {Assets::file(def.mesh)},
         [this, &def, skin = std::string(skin)](Placed& pivot) {
             lay(pivot, Assets::gun(def, 1.5f * def.length, WeaponData::usual_optic(def.id), skin),
                 {-kPi / 2, 0, 0}, kGunRoom);
         });
}

void ArsenalStage::show_knife(std::string_view model) {
    show("faca|" + std::string(model), {Assets::file(model)},
         [this, model = std::string(model)](Placed& pivot) {
             lay(pivot, Assets::instance(model), {-kPi / 2, 0, kPi / 2}, kKnifeRoom);
         });
}

void ArsenalStage::lay(Placed& pivot, std::unique_ptr<Placed> thing, Vec3 rotation, Vec2 room) {
    Placed& holder = pivot.add<Placed>();
    holder.set_rotation(rotation);
    Placed& it = holder.add(std::move(thing));
    for (Drawable* part : it.find_all<Drawable>()) part->change().shadow = Shadow::on;
    const Vec3 size = center(it);
    const float scale = std::min(room.x / std::max({size.x, size.y, 0.01f}),
                                 room.y / std::max(std::min(size.x, size.y), 0.01f));
    holder.set_scale(scale);
    // Turned by a quarter about x, the object's z extent points up; half of it plus 5 cm is the
    // height of its middle.
    rest_ = 0.5f * size.z * scale + 0.05f;
}

}  // namespace game
