#pragma once
// The most that a player on another machine can have: everything given to that player, less what was dropped and
// thrown. The host does not hear what is used up.
#include <map>
#include <string>

#include "game/shared/loot_item.h"

namespace game {

class Belongings {
public:
    void add(const LootItem& item);
    bool take(const LootItem& item);  // false: the player cannot have it, and nothing changes
    bool has_gun(std::string_view id) const;
    int count(const std::string& id) const;  // by its name in the backpack

private:
    std::map<std::string, int> parts_;  // guns with their rarity, and what a backpack calls the rest
};

}  // namespace game
