#pragma once
// What the player carries, as the things that it comes to, and what becomes of a thing that he takes.
#include <string>
#include <vector>

#include "game/shared/loot_item.h"

namespace game {

class Player;

std::string pickup_sound(const LootItem& item);  // its id

namespace kit {

std::vector<LootItem> all_of(Player& me);   // guns, then the backpack slot by slot, then the backpack itself
std::vector<LootItem> left_by(Player& me);  // as he dies: what he was throwing still flies
bool can_take(const Player& me, const LootItem& item);
// What is left of it; nothing happens when that is all. What it replaces falls beside him.
LootItem take(Player& me, const LootItem& item);
void drop(Player& me, LootItem item);  // out of his own kit, beside him

}  // namespace kit
}  // namespace game
