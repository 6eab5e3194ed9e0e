// crowded MODE|training|all [--seconds N] [--seed N] [--pictures FOLDER]
// Plays with random keys through the worst moments that a match can have, on windows of several sizes, and says which texts
// have lain on one another: no two ever should. The seconds are those of each mode's matches. With --pictures it draws the
// interface each time that it finds a new pair, and now and then. PLAXEN_TOQUE=1 before it plays on phones.
#include <fmt/core.h>

#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>

#include "engine/data/card_only.h"
#include "engine/scene/graphics.h"
#include "engine/ui/seen_texts.h"
#include "game/bots/bot_pace.h"
#include "game/shared/loading.h"
#include "game/shared/matches.h"
#include "game/shared/mode.h"
#include "game/shared/shop.h"
#include "game/shared/touch.h"
#include "game/start/start.h"
#include "tests/support/paint_raster.h"
#include "tools/call.h"
#include "tools/crowded/worst_moments.h"
#include "tools/worlds/played/small_island_map.h"

using namespace game;

namespace {

constexpr Vec2 kWindows[] = {{1024, 768}, {1366, 768}, {1920, 1080}, {3440, 1440}};
constexpr Vec2 kPhones[] = {{1280, 720}, {1600, 720}, {2400, 1080}, {2000, 1200}};

struct Order {
    double seconds = 60;
    uint64_t seed = 1;
    std::string pictures;
};

class Reader {  // of the screen
public:
    Reader(std::string mode, const Order& order) : mode_(std::move(mode)), order_(order) {}
    int found() const { return int(pairs_.size()); }
    int looks = 0;
    size_t texts = 0;

    // Pairs are told from the second look on: one picture may still show what has just been moved.
    void look(const Controls& ui, float when) {
        ++looks;
        for (const Controls::Painted& it : ui.painted()) texts += it.strokes->writings.size();
        std::map<std::string, int> now;
        for (const TextsThatOverlap& it : texts_that_overlap(ui.painted())) {
            const std::string name =
                without_numbers(it.below.text) + "  |  " + without_numbers(it.above.text);
            if (const auto before = last_.find(name); before != last_.end() && pairs_[name]++ == 0)
                tell(ui, name, it, when);
            now[name] = 1;
        }
        last_ = std::move(now);
        constexpr int kBetween = 110;  // looks, so that each window has its turn
        if (looks % kBetween == 0) draw(ui, fmt::format("{}_at_{:.0f}", mode_, when));
    }

private:
    static std::string without_numbers(std::string text) {
        std::string kept;
        for (const char it : text)
            if (it < '0' || it > '9')
                kept += it;
            else if (!kept.ends_with('#'))
                kept += '#';
        return kept;
    }
    void tell(const Controls& ui, const std::string& name, const TextsThatOverlap& it, float when) const {
        const Rect &a = it.below.r, &b = it.above.r;
        fmt::print("{} {}x{} after {:.1f} s: {}   at {:.0f} {:.0f} and {:.0f} {:.0f}\n", mode_, ui.window.x,
                   ui.window.y, when, name, a.x, a.y, b.x, b.y);
        draw(ui, fmt::format("{}_pair_{}", mode_, pairs_.size()));
    }
    void draw(const Controls& ui, const std::string& name) const {
        if (order_.pictures.empty()) return;
        PaintRaster picture(int(ui.window.x), int(ui.window.y));
        for (const Controls::Painted& layer : ui.painted()) {
            for (const PaintBatch& it : layer.strokes->batches)
                pixels_of(it.texture);  // some wait in their files
            picture.draw(*layer.strokes, layer.at, layer.opacity, layer.clip);
        }
        const std::vector<std::byte> bytes = write_png(picture.image);
        std::ofstream file(order_.pictures + "/" + name + ".png", std::ios::binary);
        file.write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size()));
    }

    std::string mode_;
    const Order& order_;
    std::map<std::string, int> pairs_, last_;
};

int play(std::string_view id, const Order& order) {
    constexpr double kFrame = 1.0 / 30;      // [s]
    constexpr int kLook = 3, kWindow = 150;  // frames
    Game game;
    Game::Use use(game);
    register_scenes(game);
    start_services(game);
    SmallIslandMap::serve(game);
    game.fx_rng.set_state(order.seed);
    game.root().add<WorstMoments>(order.seed);
    const MatchKind* kind = find_match(id);
    if (kind) kind->choose(MatchOptions::current(), 1, 9);
    const std::string scene(kind ? kind->scene : id);
    Reader reader{std::string(id), order};
    Controls& ui = game.state<Controls>();
    const auto& windows = touch_wanted() ? kPhones : kWindows;
    int frames = 0, matches = 0;
    for (; frames * kFrame < order.seconds; ++frames) {
        const bool over = frames == 0 || (Mode::present() && Mode::current().state == Mode::State::ENDED &&
                                          frames % (2 * kWindow) == 0);
        if (over || !game.scene()) game.change_scene(scene), ++matches;
        if (frames % kWindow == 0) {
            ui.window = windows[size_t(frames / kWindow) % std::size(windows)];
            game.state<Graphics>().window = IVec2(ui.window);
        }
        game.finish_jobs();
        game.turn(kFrame);
        const bool fades = Loading::present() && Mode::current().state != Mode::State::LOADING;
        if (frames % kLook == 0 && !fades) reader.look(ui, float(frames * kFrame));
    }
    fmt::print("{}: {} matches, {:.0f} s, {} pictures with {} texts: {} pairs lay on one another\n", id,
               matches, frames * kFrame, reader.looks, reader.texts, reader.found());
    return reader.found();
}

}  // namespace

int main(int count, char** words) {
    std::vector<std::string_view> modes{"training"};
    for (const MatchKind& it : MATCHES) modes.push_back(it.id);
    Order order;
    const std::string_view wanted = count > 1 ? words[1] : "";
    if (wanted != "all") std::erase_if(modes, [&](std::string_view it) { return it != wanted; });
    if (modes.empty() || !tools::read_words({words + 2, words + count}, {{"--seconds", &order.seconds},
                                                                         {"--seed", &order.seed},
                                                                         {"--pictures", &order.pictures}})) {
        std::cerr << "crowded MODE|training|all [--seconds N] [--seed N] [--pictures FOLDER]\n";
        return 2;
    }
    tools::begin(tools::own_folder("crowded"));
    if (!order.pictures.empty()) std::filesystem::create_directories(order.pictures);
    Strokes::keeps_writings = true;
    int found = 0;
    for (const std::string_view it : modes) found += play(it, order);
    return found > 0;
}
