#pragma once
// The weapons that a player chose, kept over deaths until the player chooses others.
#include <array>
#include <map>
#include <optional>
#include <string>

namespace game {

class Weapon;

class SavedLoadout {
public:
    bool empty() const { return !saved_; }
    void _save_loadout(const Weapon& weapon, bool new_grenades = false);
    void _restore_loadout(Weapon& weapon) const;  // after a new life has begun with the pistol alone
    static void cap_rounds(Weapon& weapon, const std::string& id);  // leaves two magazines beside the gun

private:
    struct Gun {
        std::string id, optic;
        bool mag = false, quick = false;
    };
    bool saved_ = false;
    std::array<std::optional<Gun>, 2> guns_;
    std::map<std::string, int> grenades_;
};

}  // namespace game
