#pragma once
// The shop of deathmatch: weapons cost nothing, and are chosen for every life to come.
#include "game/hud/column_shop.h"

namespace game {

class TdmBuyMenu : public ColumnShop {
public:
    using ColumnShop::ColumnShop;

protected:
    std::vector<ShopColumn> _columns() const override;
    Color _side_color() const override { return {1, 0.75f, 0.3f}; }
    Item _info(std::string_view id) const override;
    bool _buy(std::string_view id) override;
    void _draw_header(const Sheet& sheet, Rect r) const override;
    Hint _empty_hint() const override;
    std::string _close_label() const override;
    bool _close_enabled() const override;
    void _on_close() override;
    std::string _weapon_line(const WeaponDef& def) const override;

private:
    std::string status() const;
};

}  // namespace game
