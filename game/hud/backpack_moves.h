#pragma once
// What clicks and drags on the backpack screen do: things go between the bag, the two guns and the ground, and none
// is doubled or lost on the way.
#include <string>
#include <string_view>
#include <vector>

#include "game/core/loot_names.h"
#include "game/shared/world_items.h"

namespace game {

class Player;

// The last two are parts of a gun.
enum class BagPlace : uint8_t { none, mochila, chao, arma, mira, carregador };

struct BagSpot {
    BagPlace place = BagPlace::none;
    int i = -1;  // slot of the bag, row of the ground, or gun slot; -1: anywhere there
    bool operator==(const BagSpot&) const = default;
};

class BackpackMoves {
public:
    static constexpr float REACH = 3;  // [m] to what lies about

    explicit BackpackMoves(Player& player) : player_(player) {}
    std::vector<Ref<WorldItem>> ground;  // in the order of the screen's list
    void look_around();

    bool can_drop(BagSpot to, BagSpot from) const;
    bool do_drop(BagSpot to, BagSpot from);  // false: refused

    bool _on_use_slot(int i);  // true: the player is busy with it now
    void _on_drop_slot(int i);
    void _on_detach_optic(int gun);
    void _on_detach_mag(int gun);
    void _on_pick_ground(int row);

private:
    const struct GunSlot* gun(int slot) const;  // or null
    std::string _dragged_id(BagSpot from) const;
    bool fits(int slot, std::string_view id) const;
    std::string take_part(BagSpot from);  // off that gun; returns its id
    void _equip_dragged(std::string_view id, BagSpot from, int slot);
    void mount(std::string_view id, int slot);
    void _drop_gun(int slot);
    bool take_mag_off(int slot);
    void take_into_bag(BagSpot part);
    bool room_for(std::string_view kind, std::string_view id) const;  // in the bag or on the ground
    void _stash(std::string_view id);
    void _drop(const LootItem& item);

    Player& player_;
};

}  // namespace game
