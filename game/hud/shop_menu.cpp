#include "game/hud/shop_menu.h"

#include "game/player/player.h"
#include "game/shared/match_menu.h"

namespace game {

void ShopMenu::enter() {
    fill_parent();
    set_visible(false);
    ShopScreen::make_current();
}

void ShopMenu::leave() {
    player.input_locked.let_go("loja");
    screen_.close();
    ShopScreen::step_down();
}

void ShopMenu::open() {
    screen_.open();
    set_visible(true);
    player.input_locked.hold("loja");
    Input::of_current().set_pointer(Input::Pointer::free);
    _refresh();
}

void ShopMenu::close(bool capture) {
    if (!is_open()) return;
    screen_.close();
    set_visible(false);
    player.input_locked.let_go("loja");
    if (capture) MatchMenu::capture_pointer();
}

void ShopMenu::animate(float) {
    MatchMenu::current().other_menu = this;
    _refresh();
}

}  // namespace game
