#pragma once
// A gun that is being put together from its model file, as the steps of that work share it.
#include <optional>
#include <vector>

#include "game/content/assets.h"
#include "game/core/tables/weapon_data.h"

namespace game {

struct GunAssembly {
    const WeaponDef& def;
    const float length;            // [m] along the barrel
    const std::string_view optic;  // as asked for
    GunModel& gun;
    Placed& model;            // below it
    Placed* scope = nullptr;  // a scope that belongs to the model and stays
    bool mounts = false;      // the gun takes the optic
    Aabb box = {};            // of the model before it was scaled
    Vec3 grip = Vec3(0);      // there too
    float scale = 1;
    std::vector<Vec3> points = {};  // of all meshes, as the gun sees them

    float mount_x() const { return -0.12f * length; }  // optics stand here
    float size_factor() const { return length / def.length; }
    // The highest point near x in a strip of 6 cm along the middle.
    float top_near(float x, float half_width) const;
};

std::vector<Vec3> points_of(const Placed& model);  // of all meshes below it, as the model sees them
std::optional<Vec3> barrel_tip(const std::vector<Vec3>& points, float front_x, float slice);

void strip_irons(Placed& model, const WeaponDef& def);
void fit_sight(GunAssembly& it);  // needs info.top and info.muzzle; sets info.sight and info.optic
void add_part(Placed& to, Surface form, Vec3 at, MaterialPtr material, Vec3 rotation = Vec3(0));

void put_skin_on(GunModel& gun, std::string_view skin, std::string_view model_name);
void put_gold_on(Placed& model);

}  // namespace game
