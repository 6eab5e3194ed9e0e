#pragma once
// The shop of zone control: weapons, accessories and equipment with their prices, and the way back into the match.
#include <functional>
#include <string>
#include <vector>

#include "game/hud/shop_menu.h"

namespace engine {
class Button;
class Grid;
class Label;
}  // namespace engine

namespace game {

class BuyMenu : public ShopMenu {
public:
    using ShopMenu::ShopMenu;
    void enter() override;

private:
    struct Line {
        std::string text;
        bool can = false;  // be bought now
    };
    struct Offer {
        Button* button;
        std::function<Line()> line;
    };
    void build();
    Grid& section(Control& rows, std::string title, int columns);
    void offer(Grid& grid, int size, std::function<void()> buy, std::function<Line()> line);
    void add_weapons(Control& rows);
    void add_accessories(Control& rows);
    void add_equipment(Control& rows);
    void _refresh() override;
    static int px(int size);   // of letters, which grow where there is room
    float row_height() const;  // pixels
    void refresh_deploy();
    void deploy();

    std::vector<Offer> offers_;
    Label *title_ = nullptr, *money_ = nullptr, *status_ = nullptr;
    Button* deploy_ = nullptr;
    Vec2 built_for_{0};
    bool in_hand_ = false;  // on a phone
};

}  // namespace game
