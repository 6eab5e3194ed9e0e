#pragma once
// A thing on the backpack screen: an icon with its name and number, to be clicked, dragged and dropped on.
#include <functional>
#include <string>

#include "engine/ui/control.h"
#include "game/hud/backpack_moves.h"

namespace game {

class ItemTile : public Control {
public:
    static constexpr Color ACCENT{1, 0.62f, 0.18f};

    struct Item {
        std::string id = {}, text = {};
        int count = 0, max_count = 0;
        Color color{};
        std::string tip = {};
        TexturePtr picture = {};  // in place of the icon
        bool disabled = false;    // it cannot be dragged
        bool operator==(const Item&) const = default;
    };
    struct Actions {
        std::function<void()> click = {}, right_click = {};
        std::function<void(const std::string& tip)> hover;
        std::function<bool(BagSpot to, BagSpot from)> accepts;
        std::function<void(BagSpot to, BagSpot from)> take;
    };
    ItemTile(BagSpot spot, bool wide, Actions actions) : spot_(spot), wide_(wide), do_(std::move(actions)) {}

    void set_item(Item item);
    std::string empty_text = "VAZIO";

    void animate(float dt) override;
    void paint(Painter& p) override;
    void hover_changed() override;
    bool pointer_event(const InputEvent& event, Vec2 at) override;
    void press_lost() override { armed_ = false; }
    Drag drag_from(Vec2) override;
    bool can_drop(const Drag& drag, Vec2) override;
    void drop(const Drag& drag, Vec2) override;
    void drag_ended() override;

    static BagSpot spot_of(const Drag& drag) { return {BagPlace(drag.kind), int(drag.index)}; }

private:
    // Where a drop on this tile goes: a gun's part stands for the gun, a row for the whole ground.
    BagSpot as_target() const;
    bool filled() const { return !item_.id.empty() || (wide_ && !item_.text.empty()); }
    void paint_item(Painter& p, Vec2 size, bool lit) const;
    void paint_row(Painter& p, Vec2 size) const;
    void paint_square(Painter& p, Vec2 size) const;
    void write(Painter& p, Vec2 at, std::string_view text, float pixels, Color color, Align align,
               float width) const;

    BagSpot spot_;
    bool wide_;
    Actions do_;
    Item item_;
    bool armed_ = false, drop_ok_ = false;
};

}  // namespace game
