// Looks that follow the fight: hot barrels, paint and outfits that glow with the kill streak, the knife's
// sparks.
#include <algorithm>

#include "engine/scene/particles.h"
#include "game/core/career/battle_pass.h"
#include "game/core/career/rank_rewards.h"
#include "game/core/tables/outfits.h"
#include "game/core/tables/weapon_skins.h"
#include "game/weapons/viewmodel.h"
#include "game/weapons/viewmodel_materials.h"

namespace game {
namespace {

// Per object, since all holders of the gun share the material.
void tell(std::vector<Ref<MeshObject>>& parts, std::string_view param, float value) {
    for (const Ref<MeshObject>& part : parts) {
        if (!part) continue;
        const Params& now = part->look().params;
        const auto found = now.find(param);
        if (found != now.end() && std::get<float>(found->second) == value) continue;
        part->change().params.insert_or_assign(std::string(param), value);
    }
}

}  // namespace

void Viewmodel::_collect_react_mats() {
    react_.gun.clear();
    react_.arms.clear();
    react_.near.clear();
    const Placed* optic = item_.root->find<Placed>("Mira");  // the eye looks through it
    if (weapon.is_gun() && item_.kind != "pistol")
        for (MeshObject* part : item_.root->find_all<MeshObject>())
            if (!part->skeleton() && !(optic && part->is_below(*optic))) react_.near.push_back(part);
    const SkinDef* skin = WeaponData::SKINS.find(weapon.gun_skin);
    react_.heat = skin && skin->heat;
    react_.kills = skin && skin->react;
    if (react_.heat || react_.kills)
        for (MeshObject* part : item_.root->find_all<MeshObject>()) {
            bool painted = false;
            for (size_t i = 0; part->mesh() && i < part->mesh()->surfaces.size(); ++i) {
                const MaterialPtr worn = part->material_of(i);
                painted |= worn && worn->program == ViewmodelMaterials::SKIN_VM_SHADER;
            }
            if (painted) react_.gun.push_back(part);
        }
    const OutfitDef* outfit = OUTFITS.find(react_.outfit);
    if (item_.arms && outfit && outfit->react)
        for (MeshObject* part : item_.arms->find_all<MeshObject>()) react_.arms.push_back(part);
}

void Viewmodel::_react_tick(float dt) {
    if (!holder().alive) {
        weapon.streak = 0;
        weapon._barrel_glow = 0;
    }
    weapon._barrel_glow = std::max(weapon._barrel_glow - 0.16f * dt, 0.0f);
    const int streak = weapon.streak;
    react_.glow = toward(react_.glow, streak ? clamp01(0.3f + 0.14f * float(streak)) : 0.0f, 2 * dt);

    tell(react_.near, "aimed", weapon.ads);
    if (!react_.gun.empty()) {
        constexpr float kHotLength = 0.3f;  // [m] of the barrel, from the muzzle
        tell(react_.gun, "barrel_heat", react_.heat ? weapon._barrel_glow : 0);
        tell(react_.gun, "heat_start", -(position().z + item_.muzzle->position().z) - kHotLength);
        if (react_.kills) tell(react_.gun, "kill_glow", react_.glow);
    }
    if (!react_.arms.empty()) tell(react_.arms, "glow_energy", Outfits::react_energy(react_.outfit, streak));
    if (item_.sparks) item_.sparks->set_active(weapon._melee_t > 0);
    if (item_.flame) item_.flame->set_active(weapon.inspect_t > 0);
}

void Viewmodel::_knife_fx(Placed& pivot, float length) {
    const KnifeLook* look = RankRewards::FACAS.find(BattlePass::gear("faca"));
    if (!look) return;
    const Vec3 tip = item_.muzzle->position();
    item_.sparks = &pivot.add(RankRewards::plaxens(look->sparks, 26, 0.4f, 0.018f, 1.6f, -5));
    item_.sparks->set_position(tip);
    if (look->flame.a <= 0) return;
    item_.flame = &pivot.add(RankRewards::plaxens(look->flame, 90, 0.28f, 0.016f, 0.12f, 0.5f));
    item_.flame->emission.source = Emission::Source::box;
    item_.flame->emission.source_size = {0.008f, 0.008f, 0.32f * length};
    item_.flame->emission_changed();
    item_.flame->set_position(tip * 0.62f);
}

}  // namespace game
