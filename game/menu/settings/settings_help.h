#pragma once
// What the settings screen says about each of its rows.
#include <array>
#include <span>
#include <string_view>
#include <utility>

#include "game/core/tables/catalogue.h"

namespace game {

enum class Weight : uint8_t { none, baixo, medio, alto };

struct HelpEntry {
    std::string_view id;                                                    // the row's help key
    std::string_view d;                                                     // what it is
    std::span<const std::pair<std::string_view, std::string_view>> v = {};  // its values
    std::array<Weight, 3> i = {};  // estimated: processor, graphics card, memory
    std::string_view n = {};       // a note
};

extern const Catalogue<HelpEntry> DETALHES;

}  // namespace game
