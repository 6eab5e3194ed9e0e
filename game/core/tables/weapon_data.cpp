#include "game/core/tables/weapon_data.h"

#include <algorithm>

#include "game/core/tables/weapon_skins.h"

namespace game {

WeaponData::Ids WeaponData::guns_for_all(std::string_view family) {
    Ids ids;
    for (const WeaponDef& it : DEFS)
        if (it.model == family && std::ranges::find(AIRDROP_WEAPONS, it.id) == std::end(AIRDROP_WEAPONS))
            ids.push_back(it.id);
    std::ranges::stable_partition(ids, [](std::string_view id) { return get_def(id).price == 0; });
    return ids;
}

bool WeaponData::mag_ext_fits(std::string_view weapon) {
    const WeaponDef& def = get_def(weapon);
    return def.mag_ext && !def.melee && !def.grenade && MAG_KINDS.has(def.ammo);
}

std::string_view WeaponData::mag_kind(std::string_view weapon) {
    return mag_ext_fits(weapon) ? get_def(weapon).ammo : std::string_view();
}

bool WeaponData::mag_fits(std::string_view weapon, std::string_view kind) {
    return !kind.empty() && kind == mag_kind(weapon);
}

int WeaponData::mag_size(std::string_view weapon, bool extended) {
    int mag = get_def(weapon).mag;
    return extended && mag_ext_fits(weapon) ? round_i(static_cast<double>(mag) * MAG_EXT_MULT) : mag;
}

int WeaponData::optic_zoom(std::string_view optic) {
    const OpticKind* kind = OPTICS.find(optic);
    return kind ? kind->zoom : 0;
}

std::string_view WeaponData::optic_name(std::string_view optic) {
    const OpticKind* kind = OPTICS.find(optic);
    return kind ? kind->name : std::string_view();
}

std::string_view WeaponData::usual_optic(std::string_view weapon) {
    const WeaponDef& def = get_def(weapon);
    return def.fixed_optic.empty() && def.model == "sniper" ? "8x" : def.fixed_optic;
}

bool WeaponData::optic_fits(std::string_view weapon, std::string_view optic) {
    int zoom = optic_zoom(optic);
    return zoom > 0 && zoom <= get_def(weapon).optic_max;
}

std::string_view WeaponData::skin_name(std::string_view skin) {
    const SkinDef* def = SKINS.find(skin);
    return def ? def->name : std::string_view();
}

std::string_view WeaponData::family_named(std::string_view shown) {
    if (const auto it = std::ranges::find(DEFS, shown, &WeaponDef::name); it != DEFS.end()) return it->model;
    const auto it = std::ranges::find(GRENADES, shown, &GrenadeKind::name);
    return it != GRENADES.end() && it->work == GrenadeKind::Work::blast ? "grenade" : "";
}

int WeaponData::wire_index(std::string_view weapon) { return std::max(DEFS.index_of(weapon), 0); }

std::string_view WeaponData::from_wire(int index) {
    return DEFS.at(std::clamp(index, 0, DEFS.size() - 1)).id;
}

}  // namespace game
