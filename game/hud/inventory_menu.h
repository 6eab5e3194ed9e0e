/*
 * A Control that ties one Player to the widgets that show what it has. The constructor only binds
 * the player, to BackpackMoves and to player_; the labels, bars and tiles stay null or empty until
 * something builds them. Things on show are ItemTile objects, each made for a BagSpot, and the two
 * guns have a GunCard each.
 */
#pragma once
// The backpack screen: what lies about, what the player wears and carries, and both guns. It shows the player's
// present state in every frame; backpack_moves.h has what clicks and drags do. The player may walk meanwhile.
#include <optional>
#include <vector>

#include "game/hud/item_tile.h"
#include "game/shared/screens.h"

namespace engine {
class Column;
class Label;
class Picture;
class ProgressBar;
class Row;
}  // namespace engine

namespace game {

class Player;

class InventoryMenu : public Control {
public:
    // player_ is a reference, so the player must outlive the menu.
    explicit InventoryMenu(Player& player) : moves(player), player_(player) {}
    BackpackMoves moves;

    void open();
    void close();

    void enter() override;
    void frame(float dt) override;
    void animate(float dt) override;
    void paint(Painter& p) override;
    bool early_input(const InputEvent& event) override;
    bool leftover_input(const InputEvent& event) override;

private:
    static constexpr int GROUND_ROWS = 8;
    struct GunCard {
        Label *name = nullptr, *rounds = nullptr, *reserve = nullptr, *skin = nullptr;
        ProgressBar* stripe = nullptr;
        Picture* picture = nullptr;
        ItemTile *optic = nullptr, *mag = nullptr;
    };

    void build();
    Column& area(Control& row, std::string title, float share, BagSpot spot);
    void build_ground(Control& row);
    void build_equipment(Control& row);
    void build_guns(Control& row);
    void build_gun(Column& column, int slot);
    // right_click may stay empty: ItemTile tests it before the call, and takes a right press all
    // the same.
    ItemTile& tile(Control& parent, BagSpot spot, bool wide, std::function<void()> click,
                   std::function<void()> right_click = {});
    Label& label(Control& parent, int size, Color color, bool bold = true);

    void _refresh();
    void refresh_hints();
    void refresh_body();
    void refresh_bag();
    void refresh_ground();
    void refresh_gun(int slot);
    // Writing struct here names GunSlot in this namespace without its header; a pointer needs no
    // more than that.
    void refresh_parts(const GunCard& card, const struct GunSlot* gun);

    Player& player_;
    OpenScreen screen_{Screen::bag};
    Vec2 built_for_{0};
    float ask_left_ = 0;  // [s]
    bool opened_wounded_ = false;
    Row* hints_ = nullptr;
    // Starts without a value, which compares unequal to both true and false.
    std::optional<bool> hints_for_pad_;
    Label *stats_ = nullptr, *tip_ = nullptr, *health_text_ = nullptr, *armor_text_ = nullptr,
          *counters_ = nullptr, *bag_title_ = nullptr, *nothing_ = nullptr;
    ProgressBar *health_ = nullptr, *armor_ = nullptr;
    std::vector<ItemTile*> tiles_, ground_rows_;
    GunCard cards_[2];
};

}  // namespace game
