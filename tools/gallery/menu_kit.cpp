// The style kit of the menus: a panel as the pause menu uses it, over sparks.
#include "game/core/ui.h"
#include "tools/gallery/gallery.h"

GALLERY("menu_kit", "Panel, labels, buttons and sparks of the menus") {
    using game::UI;
    engine::Control& page = root.add<engine::Layer>(1);
    page.fill_parent();
    UI::backdrop(page, 0.8f);
    UI::plaxens_overlay(page);
    engine::Column& rows = UI::panel(page);
    UI::label(rows, "JOGO PAUSADO", 34, UI::BRASA);
    UI::label(rows, "Aperte [F] para usar a municao");
    UI::button(rows, "Continuar", [] {});
    UI::button(rows, "Configuracoes", [] {});
    UI::button(rows, "Reiniciar", [] {}).set_disabled(true);
    UI::button(rows, "Sair para o menu", [] {});
}
