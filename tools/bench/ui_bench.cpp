// The interface: a HUD painted anew against the same one replayed, and menus that are torn down and rebuilt.
#include <benchmark/benchmark.h>

#include "engine/ui/controls.h"
#include "tools/bench/gathered.h"

using namespace engine;

namespace {

// About what the heads-up display of a match shows: 800 shapes and 120 outlined texts.
void paint_hud(Painter& p, Vec2 size) {
    // The layout is drawn for a height of 900, so at 1080 each measure grows by 1.2.
    float u = size.y / 900;
    Box panel{.fill = {0.02f, 0.03f, 0.03f, 0.42f}, .radius = 1};
    panel.with_border(1, {1, 1, 1, 0.06f});
    // Ten to a row: i = 37 stands in column 7 of row 3. The loops below lay out their grids the
    // same way.
    for (int i = 0; i < 100; ++i)
        p.box({float(i % 10) * 120 * u, float(i / 10) * 50 * u, 110 * u, 40 * u}, panel);
    for (int i = 0; i < 400; ++i)
        p.rect({float(i % 40) * 28 * u, float(i / 40) * 60 * u, 20 * u, 6 * u}, {1, 0.55f, 0.2f, 0.8f});
    for (int i = 0; i < 200; ++i)
        p.line({float(i) * 5 * u, 20}, {float(i) * 5 * u + 3, 30}, {1, 1, 1, 0.6f}, 1.5f);
    for (int i = 0; i < 50; ++i) p.disc({float(i) * 20 * u, 300 * u}, 5 * u, {1, 0.2f, 0.1f, 1});
    for (int i = 0; i < 50; ++i) p.arc({float(i) * 20 * u, 400 * u}, 12 * u, 0, 4, {1, 1, 1, 1}, 3 * u);
    // Size and weight both hang on i, so there are eight kinds of text, not sixteen: 13 to 20
    // before scaling, which is 15 to 24 at a height of 1080.
    for (int i = 0; i < 120; ++i)
        p.text({float(i % 6) * 200 * u, 30 + float(i / 6) * 40 * u}, "Inimigo abatido 128 m",
               {.size = int(float(13 + i % 8) * u),
                .color = {1, 1, 1, 1},
                .outline = 4,
                .outline_color = {0, 0, 0, 0.55f},
                .bold = i % 2 == 0});
}

struct Hud : Control {
    Hud() { fill_parent(), pointer = Pointer::ignored; }
    void paint(Painter& p) override { paint_hud(p, size()); }
};

// With `repaints` the control is marked in every frame and paint_hud runs again; without it the
// frame is put together from what was painted before. Gathering is timed in both, so the
// difference between them is the cost of painting.
void hud(benchmark::State& state, bool repaints) {
    Game game;
    Controls& ui = game.state<Controls>();
    ui.window = {1920, 1080};
    Hud& hud = game.root().add<Layer>(1).add<Hud>();
    // Paints once before the clock starts, so the replayed case has something to replay from its
    // first round.
    ui.repaint(1.0f / 144);
    Frame frame;
    for (auto _ : state) {
        if (repaints) hud.repaint();
        ui.repaint(1.0f / 144);
        frame.gather(ui);
        benchmark::DoNotOptimize(frame.vertices.data());
    }
    state.counters["vertices"] = double(frame.vertices.size());
}
BENCHMARK_CAPTURE(hud, recorded, true)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(hud, replayed, false)->Unit(benchmark::kMicrosecond);

void menu_rebuilt(benchmark::State& state) {
    Game game;
    Controls& ui = game.state<Controls>();
    ui.window = {1920, 1080};
    Layer& layer = game.root().add<Layer>(1);
    size_t controls = 0;
    for (auto _ : state) {
        // Freed at once, not later: controls()[0] below must be the new scroll area. In the first
        // round there is nothing to free.
        for (Control* old : layer.controls()) old->free_now();
        Column& page = layer.add<ScrollArea>().add<Column>(5);
        layer.controls()[0]->fill_parent();
        // Each turn adds four controls, a panel, a row, a label and a button, so an argument of
        // 100 makes 25 rows. The scroll area and its column come on top.
        for (int i = 0; i < int(state.range(0)) / 4; ++i) {
            Row& row = page.add<Panel>(Box{.fill = {1, 1, 1, 0.035f}}).add<Row>(10);
            row.add<Label>("Sincronização vertical " + std::to_string(i), 19).grows_x = true;
            row.add<Button>("Medir e escolher gráficos");
        }
        // Within the timed round, so the first repaint of the new page counts along with building
        // it.
        ui.repaint(1.0f / 60);
        controls = layer.find_all<Control>().size();
    }
    state.counters["controls"] = double(controls);
}
BENCHMARK(menu_rebuilt)->Arg(100)->Arg(300)->Unit(benchmark::kMicrosecond);

}  // namespace
