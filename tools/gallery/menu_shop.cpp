// The main menu with offers in its shop.
#include "game/menu/menu.h"
#include "game/menu/shop_page.h"
#include "tools/gallery/gallery.h"

using namespace game;

// Puts four offers into the shop's shared list before the menu is built, then opens the shop tab
// so that they are on show.
GALLERY("menu_shop", "The shop with things to buy") {
    ShopPage::itens() = {{"arma", "dragao", 1200},
                         {"roupa", "cacador_mato", 800},
                         {"carro", "brasa", 600},
                         {"arma", "selva", 300}};
    MainMenu& menu = root.add<MainMenu>();
    menu._select_tab("LOJA");
}
