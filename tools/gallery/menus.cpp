// The pause menu, the banners at the end of a match, and the settings screen.
#include "game/hud/pause_menu.h"
#include "game/menu/settings/settings_menu.h"
#include "tools/gallery/gallery.h"

GALLERY("pause", "The pause menu over a match") {
    gallery::look_from(root, {3, 2.6f, 4.5f}, {0, 0.5f, 0});
    gallery::sunshine(root);
    gallery::floor(root, 8);
    root.add<engine::Layer>(1).add<game::PauseMenu>().open_pause();
}
GALLERY("victory", "The banner of a match that was won") {
    root.add<engine::Layer>(1).add<game::PauseMenu>().open_end("VITORIA!", "Time Verde venceu\n+850 XP");
}
GALLERY("defeat", "The banner of a match that was lost") {
    root.add<engine::Layer>(1).add<game::PauseMenu>().open_end("DERROTA", "Time Azul venceu\n+320 XP");
}
GALLERY("settings", "The settings screen") { root.add<engine::Layer>(1).add<game::SettingsMenu>(); }
