// All paint jobs of guns, on a wall.
#include <cstdlib>

#include "game/content/assets.h"
#include "game/core/tables/weapon_skins.h"
#include "tools/gallery/gallery.h"

GALLERY("skins", "The paint jobs of guns: --size 1920x1080; GUN=m4a1 puts them all on one") {
    using namespace gallery;
    using game::Assets, game::WeaponData, game::SkinDef;
    look_from(root, {0, 0, 3.2f}, {0, 0, 0}, 44);
    sunshine(root, {-0.4f, 0.7f, 0.8f});
    MeshObject& wall = root.add<MeshObject>(make_mesh(box_surface({8, 4, 0.1f})));
    wall.change().material = make_material({0.3f, 0.31f, 0.32f, 1}, 0.9f);
    wall.set_position({0, 0, -0.4f});
    const char* only = std::getenv("GUN");
    const char* guns[] = {"ak47", "m4a1", "scar", "groza", "mp5"};
    int i = 0;
    for (const SkinDef& skin : WeaponData::SKINS) {
        // A GUN that is not in the table is ignored, and the five guns then take turns. Without
        // that test an unknown name would reach get_def.
        const auto& def = WeaponData::get_def(only && WeaponData::DEFS.has(only) ? only : guns[i % 5]);
        Placed& gun = root.add(Assets::gun(def, 0.56f, "?", skin.id));
        // Seven to a row, filled from the upper left. Skin 9 goes to column 2 of row 1: x -0.56, y
        // 0.73. As five guns cycle over seven columns, neighbours above and below differ in gun.
        gun.set_position({-1.8f + 0.62f * float(i % 7), 1.07f - 0.34f * float(i / 7), 0});
        ++i;
    }
}
