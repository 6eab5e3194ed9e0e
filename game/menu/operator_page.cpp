#include "game/menu/operator_page.h"

namespace game {

void OperatorPage::fill() {
    MenuKit::_label(contents(), "OPERADOR", kit_._fs(58), white(1), true).place(kit_.rect(40, 90, 900, 76));
}

}  // namespace game
