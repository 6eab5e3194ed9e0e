/*
 * Adapts the general column shop to bomb rounds by overriding its hooks for stock, prices,
 * purchase and texts.
 */
#pragma once
// The shop of bomb rounds.
#include "game/hud/column_shop.h"

namespace game {

class BombBuyMenu : public ColumnShop {
public:
    using ColumnShop::ColumnShop;

protected:
    static constexpr Color T_COLOR{0.95f, 0.6f, 0.25f}, CT_COLOR{0.35f, 0.65f, 1};  // attackers, defenders
    std::vector<ShopColumn> _columns() const override;
    Color _side_color() const override;
    Item _info(std::string_view id) const override;
    bool _buy(std::string_view id) override;
    void _draw_header(const Sheet& sheet, Rect r) const override;
    Hint _empty_hint() const override;
    std::string _close_label() const override;
    void _on_close() override;
    std::string _weapon_line(const WeaponDef& def) const override;

private:
    // Compares the round's attackers with the player's team on every call, so colours and texts
    // follow a change of sides.
    bool attacks() const;
    std::string _status_text() const;
};

}  // namespace game
