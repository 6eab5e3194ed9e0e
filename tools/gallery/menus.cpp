// The pause menu, the banners at the end of a match, and the settings screen.
#include "game/hud/pause_menu.h"
#include "game/menu/settings/settings_menu.h"
#include "tools/gallery/gallery.h"

// Opens the pause menu, the banners at the end of a match and the settings screen without a match
// behind them. PauseMenu serves both the pause and the end: it is added to a layer first, and
// open_pause or open_end then decides what it shows. Only the pause page has a scene beneath it.
GALLERY("pause", "The pause menu over a match") {
    gallery::look_from(root, {3, 2.6f, 4.5f}, {0, 0.5f, 0});
    gallery::sunshine(root);
    gallery::floor(root, 8);
    root.add<engine::Layer>(1).add<game::PauseMenu>().open_pause();
}
GALLERY("victory", "The banner of a match that was won") {
    root.add<engine::Layer>(1).add<game::PauseMenu>().open_end(
        "VITORIA ROYALE!",
        "Colocacao: #1 de 60\nAbates: 11   Tempo: 18:42\n\n+9850 XP nesta partida\nSUBIU PARA O NIVEL 12!\n"
        "MISSAO CUMPRIDA: Venca uma partida\nMISSAO CUMPRIDA: Abata 10 inimigos\nNOVA PATENTE: Cabo\n"
        "PASSE: nivel 31 liberado\nNivel 12  -  Cabo   (1250 / 3400 XP)");
}
GALLERY("defeat", "The banner of a match that was lost") {
    root.add<engine::Layer>(1).add<game::PauseMenu>().open_end("DERROTA", "Time Azul venceu\n+320 XP");
}
GALLERY("settings", "The settings screen") { root.add<engine::Layer>(1).add<game::SettingsMenu>(); }
