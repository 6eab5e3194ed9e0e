#pragma once
// One thing that can be taken, as a record: it lies in the world, comes out of a chest or is dropped by the dead.
#include <optional>
#include <string>
#include <string_view>

namespace game {

struct LootItem {
    static constexpr int FULL = -1;  // as many rounds as the gun's own magazine holds
    // "weapon", "ammo", "armor", "bandage", "frag", "optic", "mag", ...; empty: no item
    std::string type = {};
    std::string id = {};  // which weapon, optic, kind of ammunition or magazine
    int n = 0;            // how many; 0: the usual number for its type
    // Of weapons:
    int rarity = 0;   // to 4
    int ammo = FULL;  // rounds in the magazine
    int reserve = 0;  // rounds beside it
    std::string optic = {}, skin = {};
    bool mag = false;  // an extended magazine
    bool silencer = false;
    bool largado = false;  // dropped by its owner: only a player who asks for it takes it
    explicit operator bool() const { return !type.empty(); }
    bool operator==(const LootItem&) const = default;
};

inline constexpr float RARITY_DAMAGE[] = {1.0f, 1.05f, 1.1f, 1.16f, 1.22f};
int rarity_of(std::string_view weapon, std::optional<int> rarity);

}  // namespace game
