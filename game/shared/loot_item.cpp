#include "game/shared/loot_item.h"

#include <algorithm>

#include "game/core/tables/weapon_data.h"

int game::rarity_of(std::string_view weapon, std::optional<int> rarity) {
    if (std::ranges::find(WeaponData::AIRDROP_WEAPONS, weapon) != std::end(WeaponData::AIRDROP_WEAPONS))
        return 4;
    return std::clamp(rarity.value_or(0), 0, 4);
}
