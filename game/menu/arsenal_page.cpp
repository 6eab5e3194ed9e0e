#include "game/menu/arsenal_page.h"

namespace game {

void ArsenalPage::fill() {
    MenuKit::_label(contents(), "ARMAS", kit_._fs(58), white(1), true).place(kit_.rect(40, 90, 900, 76));
}

}  // namespace game
