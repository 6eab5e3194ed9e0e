#include "game/content/weapon_portrait.h"

#include "game/content/assets.h"
#include "game/content/portrait_studio.h"
#include "game/core/tables/weapon_data.h"

namespace game {
namespace {

void shine(View& view, Vec3 along, float energy, Color color) {
    SunLight& sun = view.add<SunLight>();
    sun.look_at(along);
    sun.energy = energy;
    sun.color = color;
}

void set_up(View& view, const WeaponDef& def, std::string_view optic, std::string_view skin) {
    view.size = WeaponPortrait::SIZE;
    view.environment->ambient = {0.75f, 0.78f, 0.85f};
    view.environment->ambient_energy = 0.9f;
    view.environment->exposure = 2.3f;  // dark guns stand before dark panels
    view.environment->contrast = 1.25f, view.environment->saturation = 1.2f;
    shine(view, {0.3f, -0.6f, 0.9f}, 4.0f, {1.0f, 0.97f, 0.92f});
    shine(view, {-0.4f, 0.2f, -0.6f}, 1.8f, {0.75f, 0.85f, 1.0f});

    Placed& gun = view.add(Assets::gun(def, 1.5f * def.length, optic, skin));
    Aabb box = Assets::bounds(gun);
    Camera& camera = view.add<Camera>();
    camera.near = 0.01f, camera.far = 20;
    camera.ortho_height =
        1.1f * std::max(box.size().y, box.size().x * float(view.size.y) / float(view.size.x));
    camera.set_position(box.center() - Vec3(0, 0, 5));
    camera.look_at(box.center());
}

}  // namespace

TexturePtr WeaponPortrait::get_tex(std::string_view weapon, std::string_view optic, std::string_view skin) {
    const WeaponDef* def = WeaponData::DEFS.find(weapon);
    if (!def) return nullptr;
    const std::string key = std::string(weapon) + '|' + std::string(optic) + '|' + std::string(skin);
    return PortraitStudio::get(key, [&] {
        PortraitStudio::Order order;
        order.files = {Assets::file(def->mesh)};
        order.set_up = [def, optic = std::string(optic), skin = std::string(skin)](View& view) {
            set_up(view, *def, optic, skin);
        };
        order.while_wanted = false;  // shops order theirs before a match
        return order;
    });
}

}  // namespace game
