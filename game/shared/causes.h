#pragma once
// What a fighter can die of besides weapons and vehicles, as the news and the kill cam call it.
#include <string_view>

namespace game::cause {

inline constexpr std::string_view air_raid = "Bombardeio", charge = "C4", storm = "Fogo", fall = "Queda",
                                  drowned = "Afogado", crash = "Batida", explosion = "Explosao",
                                  bear = "Urso";
inline constexpr std::string_view ALL[] = {air_raid, charge, storm, fall, drowned, crash, explosion, bear};

}  // namespace game::cause
