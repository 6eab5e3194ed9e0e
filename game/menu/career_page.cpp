#include "game/menu/career_page.h"

namespace game {

void CareerPage::fill() {
    MenuKit::_label(contents(), "CARREIRA", kit_._fs(58), white(1), true).place(kit_.rect(40, 90, 900, 76));
}

}  // namespace game
