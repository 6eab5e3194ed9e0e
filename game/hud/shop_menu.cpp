#include "game/hud/shop_menu.h"

namespace game {

void ShopMenu::enter() {
    fill_parent();
    set_visible(false);
    ShopScreen::make_current();
}

void ShopMenu::leave() { ShopScreen::step_down(); }

void ShopMenu::open() {
    screen_.open();
    set_visible(true);
    _refresh();
}

void ShopMenu::close() {
    screen_.close();
    set_visible(false);
}

void ShopMenu::animate(float) { _refresh(); }

}  // namespace game
