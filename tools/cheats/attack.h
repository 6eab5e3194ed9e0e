#pragma once
// What a changed client may try, and how much an honest player gets in the same way.
#include <functional>
#include <span>

#include "tools/cheats/table.h"

namespace game::cheats {

struct Attack {
    std::string_view name, mode;
    std::function<void(Table&, int step)> act;
    std::function<int(Table&)> got;
    std::string_view of;  // what
    int most;             // that is fair
    int least = 0;        // that an honest player gets in the same way
};
std::span<const Attack> plain_attacks();
std::span<const Attack> attacks_out_of_reach();  // of those who strike and cannot be struck

inline SentDamage with(std::string_view weapon, Zone zone = Zone::cabeca) {
    return SentDamage(damage_of(WeaponData::get_def(weapon)), zone);
}
inline float chest_hit(std::string_view weapon) { return WeaponData::get_def(weapon).dmg.peito; }
inline int kills(Table& table) { return table.kills_of(table.cheat); }

std::vector<int> on_the_ground(Table& table);  // the living bots that have come down from their planes
bool sees(Table& table, Vec3 feet, Vec3 other);
Vec3 best_view(Table& table);  // beside the bot that sees most of the others

}  // namespace game::cheats
