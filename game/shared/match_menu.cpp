#include "game/shared/match_menu.h"

#include "engine/input/input.h"
#include "game/shared/shop.h"

namespace game {

void MatchMenu::capture_pointer() {
    if (!current().is_open() && !ShopScreen::current().is_open())
        Input::of_current().set_pointer(Input::Pointer::captured);
}

}  // namespace game
