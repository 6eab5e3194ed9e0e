// The HUD of a soldier on the training range, the panels and screens of matches, and the settings screen.
#include <benchmark/benchmark.h>

#include "engine/scene/packs.h"
#include "game/core/input_setup.h"
#include "game/core/settings.h"
#include "game/hud/bomb_panel.h"
#include "game/hud/buy_menu.h"
#include "game/hud/duel_panel.h"
#include "game/hud/hud.h"
#include "game/hud/inventory_menu.h"
#include "game/hud/tdm_buy_menu.h"
#include "game/hud/training_panel.h"
#include "game/hud/zone_panel.h"
#include "game/menu/settings/settings_menu.h"
#include "game/player/player.h"
#include "game/weapons/weapon.h"
#include "tools/bench/gathered.h"

namespace {

using namespace game;

// What each HUD benchmark starts from: a Game with packaged files, settings and input sounds, a
// fixed screen size and one layer. The layer belongs to the Game's tree, so the pointer is good as
// long as this object.
struct Shown {
    Game game;
    Layer* layer;
    Shown() {
        mount_packaged_files();
        game.root().add<GameSettings>();
        game.root().add<GameInputSounds>();
        game.state<Controls>().window = {1920, 1080};
        layer = &game.root().add<Layer>(1);
    }
};

// Repainted with a medal showing, or only replayed, up to the list that the renderer draws.
void range_hud(benchmark::State& state, bool repaints) {
    Shown screen;
    Player& player = screen.game.root().add<Player>();
    Hud& hud = screen.layer->add<Hud>(player);
    hud.add_panel<TrainingPanel>();
    // The mark is set and moved on by 0.3 s, so that the medal is in view. The first repaint stays
    // outside the loop: it makes the strokes that the replayed variant uses again.
    hud.kill_mark(true, "AK-47", "Soldado 12", 48);
    hud.frame(0.3f);
    Controls& ui = screen.game.state<Controls>();
    ui.repaint(1.0f / 60);
    Frame frame;
    for (auto _ : state) {
        if (repaints) {
            // No time passes here, so the medal stays at the same moment and every round paints
            // the same picture.
            hud.frame(0);  // also asks the soldier anew
            hud.repaint();
        }
        ui.repaint(1.0f / 60);
        frame.gather(ui);
        benchmark::DoNotOptimize(frame.vertices.data());
    }
    state.counters["vertices"] = double(frame.vertices.size());
}
BENCHMARK_CAPTURE(range_hud, repainted, true)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(range_hud, replayed, false)->Unit(benchmark::kMicrosecond);

// The panel of a mode, asked anew and painted.
template <class P>
void mode_panel(benchmark::State& state) {
    Shown screen;
    Hud& hud = screen.layer->add<Hud>(screen.game.root().add<Player>());
    P panel;
    Strokes strokes;
    for (auto _ : state) {
        // Cleared each round, or the strokes would pile up and the count of vertices would be that
        // of all rounds together.
        strokes.clear();
        Painter painter(strokes);
        panel.fill(hud);
        panel.draw(HudPaint(painter, {1920, 1080}));
    }
    state.counters["vertices"] = double(strokes.vertices.size());
}
BENCHMARK(mode_panel<ZonePanel>)->Unit(benchmark::kMicrosecond);
BENCHMARK(mode_panel<DuelPanel>)->Unit(benchmark::kMicrosecond);
BENCHMARK(mode_panel<BombPanel>)->Unit(benchmark::kMicrosecond);

// The frame in which a screen of the match appears.
template <class Menu>
void menu_opened(benchmark::State& state) {
    Shown screen;
    Controls& ui = screen.game.state<Controls>();
    Menu& menu = screen.layer->add<Menu>(screen.game.root().add<Player>());
    for (auto _ : state) {
        menu.open();
        ui.repaint(1.0f / 60);
        // Closing is not timed, nor is the repaint after it; both are needed so that the next
        // round opens a menu that is closed.
        state.PauseTiming();
        menu.close();
        ui.repaint(1.0f / 60);
        state.ResumeTiming();
    }
}
BENCHMARK(menu_opened<BuyMenu>)->Unit(benchmark::kMicrosecond);
BENCHMARK(menu_opened<TdmBuyMenu>)->Unit(benchmark::kMicrosecond);
BENCHMARK(menu_opened<InventoryMenu>)->Unit(benchmark::kMicrosecond);

// The same in a match: once, as the player meets it.
template <class Menu>
void menu_first_opened(benchmark::State& state) {
    Shown screen;
    // Set for the whole program and not for this Game, so it is taken back at the end; otherwise
    // the benchmarks that follow would run with it.
    Graphics::set_has_display(true);
    Controls& ui = screen.game.state<Controls>();
    Menu& menu = screen.layer->add<Menu>(screen.game.root().add<Player>());
    // Paints the layer with the menu still closed, so that the loop times the opening and not the
    // first frame of everything else.
    ui.repaint(1.0f / 60);
    for (auto _ : state) {
        menu.open();
        ui.repaint(1.0f / 60);
    }
    Graphics::set_has_display(false);
}
// One round only: the menu is not closed in the loop, and a second opening would no longer be the
// first.
BENCHMARK(menu_first_opened<BuyMenu>)->Unit(benchmark::kMicrosecond)->Iterations(1);
BENCHMARK(menu_first_opened<TdmBuyMenu>)->Unit(benchmark::kMicrosecond)->Iterations(1);
BENCHMARK(menu_first_opened<InventoryMenu>)->Unit(benchmark::kMicrosecond)->Iterations(1);

void settings_opened(benchmark::State& state) {
    Shown screen;
    Controls& ui = screen.game.state<Controls>();
    Frame frame;
    for (auto _ : state) {
        // The menu is built anew each round, so its construction is part of the time, as are the
        // painting and the gathering for the renderer.
        SettingsMenu& menu = screen.layer->add<SettingsMenu>();
        for (ScrollArea* page : menu.find_all<ScrollArea>()) page->set_opacity(1);  // not yet faded in
        ui.repaint(1.0f / 60);
        frame.gather(ui);
        state.PauseTiming();
        // Removed at once and outside the timing; menus left in the layer would be painted along
        // with the next one.
        menu.free_now();
        state.ResumeTiming();
    }
    state.counters["vertices"] = double(frame.vertices.size());
}
BENCHMARK(settings_opened)->Unit(benchmark::kMillisecond);

}  // namespace
