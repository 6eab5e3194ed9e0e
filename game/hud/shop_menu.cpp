#include "game/hud/shop_menu.h"

#include "game/core/pad_pointer.h"
#include "game/player/player.h"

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

bool ShopMenu::early_input(const InputEvent& event) {
    if (!screen_.on_top() || !player.alive || !PadPointer::steps_back(event)) return false;
    close();
    return true;
}

void ShopMenu::animate(float) { _refresh(); }

}  // namespace game
