#pragma once
// The knives to choose from; the id is also the name of the model.
#include "game/core/tables/catalogue.h"

namespace game {

struct KnifeModel {
    std::string_view id, name;
};

inline constexpr KnifeModel kKnives[] = {{"r_faca2", "Faca tática"}, {"r_faca1", "Faca Huntsman"}};
inline constexpr Catalogue<KnifeModel> KNIVES{kKnives};

}  // namespace game
