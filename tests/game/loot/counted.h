/*
 * Makes loot, picks random spots of the backpack and adds up what a player holds and what lies
 * nearby. The sum goes by name, with rounds in a gun, its reserve and loose rounds under one ammo
 * name. Two sums, taken before and after a move, can thus be compared as a whole.
 */
#pragma once
// Things to move about at random, and how much there is of each: no move may change that.
#include <map>

#include "game/core/loot_names.h"
#include "game/hud/backpack_moves.h"
#include "game/loot/kit.h"
#include "game/player/player.h"
#include "game/shared/world_items.h"
#include "game/weapons/weapon.h"

namespace game {

inline std::vector<LootItem> some_of_everything() {
    std::vector<LootItem> things;
    // A "1x" goes only on guns that it fits, and the larger magazine only on those whose id begins
    // with m, here mp5 and magnum.
    for (const char* gun : {"ak47", "awm", "awm_ouro", "shotgun", "mp5", "rpg", "magnum", "groza"})
        things.push_back({.type = "weapon",
                          .id = gun,
                          .reserve = 30,
                          .optic = WeaponData::optic_fits(gun, "1x") ? "1x" : "",
                          .mag = gun[0] == 'm'});
    for (const ItemInfo& it : Inventory::ITEMS)
        for (int i = 0; i < 5; ++i) things.push_back(from_inv(it.id, it.stack));
    for (const char* type : {"mochila", "mochila", "mochila_militar", "revida", "revida"})
        things.push_back({.type = type});
    return things;
}

// The index may be -1, which names no item, so moves from and to nowhere are tried as well.
inline BagSpot any_spot(Rng& rng, const BackpackMoves& moves) {
    const auto place = BagPlace(rng.whole(1, 5));
    return {place, place == BagPlace::mochila ? rng.whole(-1, 19)
                   : place == BagPlace::chao  ? rng.whole(-1, int(moves.ground.size()))
                                              : rng.whole(0, 1)};
}

using Sum = std::map<std::string, int>;

inline void add(Sum& sum, const LootItem& it) {
    if (it.type != "weapon") {
        sum[inv_id(it).empty() ? it.type : inv_id(it)] += inv_count(it);
        return;
    }
    const WeaponDef& gun = WeaponData::get_def(it.id);
    // FULL is a mark and not a number of rounds. It has to become the magazine's size before it is
    // added.
    const int full = it.ammo == LootItem::FULL ? gun.mag : it.ammo;
    ++sum[it.id];
    sum[Inventory::ammo_id(it.id)] += full + it.reserve;
    // A sight that is part of the gun is no thing of its own and is left out.
    if (!it.optic.empty() && gun.fixed_optic.empty()) ++sum["optic_" + it.optic];
    if (it.mag) ++sum["mag_" + std::string(WeaponData::mag_kind(it.id))];
}

// In the fighter's hands and within some metres of the place.
inline Sum counted(Player& me, const WorldItems& ground, Vec3 place) {
    // Whatever a move throws down must land within this distance, or it would seem lost.
    constexpr float kWithin = 6;
    Sum sum;
    for (const LootItem& it : kit::all_of(me)) add(sum, it);
    for (const WorldItem* it : ground.near(place, kWithin)) add(sum, it->item);
    if (me.has_revida) ++sum["revida"];
    // An empty gun enters its ammo with 0. Without this step a sum with that entry would differ
    // from one without it, though nothing was lost.
    std::erase_if(sum, [](const auto& it) { return it.second == 0; });
    return sum;
}

}  // namespace game
