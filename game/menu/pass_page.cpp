#include "game/menu/pass_page.h"

namespace game {

void PassPage::fill() {
    MenuKit::_label(contents(), "PASSE DE BATALHA", kit_._fs(58), white(1), true)
        .place(kit_.rect(40, 90, 900, 76));
}

}  // namespace game
