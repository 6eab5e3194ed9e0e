#pragma once
// How the arsenal sorts its guns, and what it says about them.
#include <string_view>
#include <vector>

#include "game/core/tables/catalogue.h"

namespace game {

struct WeaponClass {
    std::string_view title;
    std::vector<std::string_view> weapons;
};
extern const std::vector<WeaponClass> CATS;
std::vector<std::string_view> arsenal_weapons();  // all guns of the arsenal, in that order

struct WeaponText {
    std::string_view id, role, text;
};
extern const Catalogue<WeaponText> WEAPON_TEXTS;

}  // namespace game
