#pragma once
// What lies in the world to be taken, comes out of chests and is dropped by the dead.
#include <optional>
#include <string>
#include <string_view>

namespace game {

struct LootItem {
    static constexpr int FULL = -1;  // as many rounds as the gun's own magazine holds
    // "weapon", "ammo", "armor", "bandage", "frag", "optic", "mag", ...; empty: no item
    std::string type = {};
    std::string id = {};  // of a weapon, an optic, a kind of ammunition or magazine
    int n = 0;            // 0: what its type comes with
    // Of weapons:
    int rarity = 0;   // to 4
    int ammo = FULL;  // rounds in the magazine
    int reserve = 0;  // rounds beside it
    std::string optic = {}, skin = {};
    bool mag = false;  // an extended magazine
    bool silencer = false;
    bool largado = false;  // dropped by its owner: nobody takes it without asking for it
    explicit operator bool() const { return !type.empty(); }
    bool operator==(const LootItem&) const = default;
};

inline constexpr float RARITY_DAMAGE[] = {1.0f, 1.05f, 1.1f, 1.16f, 1.22f};
int rarity_of(std::string_view weapon, std::optional<int> rarity);

}  // namespace game
