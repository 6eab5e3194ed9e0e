// What the main menu's pages are made of, and the screen over a match that loads.
#include "game/content/loading_screen.h"
#include "game/content/rank_icon.h"
#include "game/core/career/progress.h"
#include "game/menu/card.h"
#include "game/menu/retratos.h"
#include "game/player/body/skins.h"
#include "tools/gallery/gallery.h"

using namespace game;

GALLERY("ranks", "The insignia of all ranks") {
    Layer& layer = root.add<Layer>(1);
    layer.add<Panel>(Box().with_fill({0.06f, 0.07f, 0.08f, 1})).fill_parent();
    for (int rank = 0; rank < int(Progress::RANKS.size()); ++rank) {
        const float x = 40 + 135 * float(rank % 9), y = 60 + 320 * float(rank / 9);
        layer.add<RankIcon>(rank).place(Rect{x, y, 110, 170});
        layer.add<RankIcon>(rank).place(Rect{x + 40, y + 190, 26, 36});
        layer.add<engine::Label>(std::string(Progress::rank_name(rank)), 15)
            .place(Rect{x - 5, y + 235, 130, 20});
    }
}

GALLERY("portraits_menu", "Soldiers, vehicles and knives as the menu's pages show them") {
    Layer& layer = root.add<Layer>(1);
    layer.add<Panel>(Box().with_fill({0.06f, 0.07f, 0.08f, 1})).fill_parent();
    float x = 20;
    auto show = [&](std::string_view kind, std::string_view a, std::string_view b, float y, float wide) {
        layer.add<PortraitTile>([kind, a = std::string(a), b] { return Retratos::get_tex(kind, a, b); })
            .place(Rect{x, y, wide, 240});
        x += wide + 10;
    };
    for (const std::string& skin : Skins::available()) show("rosto", skin, "", 20, 192);
    x = 20;
    for (const std::string& skin : Skins::available()) show("corpo", skin, "", 270, 192);
    x = 20;
    for (std::string_view kind : {"carro", "jetski"}) show("veiculo", kind, "", 520, 320);
    for (std::string_view strokes : {"", "chamas"}) show("faca", "r_faca2", strokes, 520, 192);
}

GALLERY("loading", "The screen over a match that is being built") {
    LoadingScreen& screen = LoadingScreen::create(root, "MATA-MATA", "Vila", "tdm");
    screen.info = "10 jogadores, cada um por si  -  50 abates vence";
    screen.set_progress(0.62f, "Juntando o cenario");
}
