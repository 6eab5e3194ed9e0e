#include "game/menu/shop_page.h"

namespace game {

void ShopPage::fill() {
    MenuKit::_label(contents(), "LOJA", kit_._fs(58), white(1), true).place(kit_.rect(40, 90, 900, 76));
}

}  // namespace game
