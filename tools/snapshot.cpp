// snapshot SCENE OUT.png [--size WxH] [--input FILE] [--after SECONDS] [--es] [--save FOLDER] [--sound
// OUT.wav]
//          [--stats] [--costs] [--slow MS] [--live] [--map ID] [--each COUNT] [--rate FRAMES]
// Runs a scene without a display, plays a file of timed input into it (see script.h) and writes what a player
// would see and hear. With --stats it also tells what the last view holds and what its steps and frames cost
// this side of the card; with --costs, what in each picture takes how many triangles and calls; with --slow, which
// frames took longer than that, and what was loading then; with --live too, each frame of the match is set up as for a
// player, and only the card draws nothing, so that those are found that hold up a game. Its clock gives 60 frames to a
// second of the game whatever the machine does, and only what the pictures need is drawn. With --rate 20 it gives fewer:
// whole matches go by twice as fast. With --each 12 it writes OUT_01.png to OUT_12.png, a second apart: so one run shows
// twelve points of a map (EYE and AT of the gallery name them).
#include <epoxy/gl.h>
#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <optional>
#include <thread>

#include "engine/app/app.h"
#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/files/file_tree.h"
#include "game/content/loading_trail.h"
#include "game/content/warm_up.h"
#include "game/shared/match_options.h"
#include "game/shared/mode.h"
#include "game/start/start.h"
#include "tools/call.h"
#include "tools/frame_costs.h"
#include "tools/gallery/gallery.h"
#include "tools/looker.h"
#include "tools/own_time.h"
#include "tools/script.h"
#include "tools/worlds/played/small_island_map.h"

using namespace engine;

namespace {

int usage(const Game& game) {
    std::cerr << "snapshot SCENE OUT.png [--size WxH] [--input FILE] [--after SECONDS] [--es] [--sound "
                 "OUT.wav] [--stats] [--costs] [--slow MS] [--live] [--map ID] [--each COUNT] [--rate "
                 "FRAMES]\nScenes:";
    for (const std::string& name : game.scenes()) std::cerr << ' ' << name;
    std::cerr << '\n';
    return 2;
}

bool write_file(const std::string& path, const std::vector<std::byte>& bytes) {
    std::ofstream out(path, std::ios::binary);
    out.write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size()));
    if (out.flush() && !bytes.empty()) return true;
    std::cerr << "snapshot: cannot write " << path << '\n';
    return false;
}
bool write_picture(App& app, const std::string& path) {
    Image picture = app.picture();
    if (!picture.width) return write_file(path, {});
    return write_file(path, path.ends_with(".jpg") ? write_jpeg(picture, 88) : write_png(picture));
}

std::string numbered(const std::string& path, int number) {  // out.png: out_07.png
    const size_t dot = std::min(path.rfind('.'), path.size());
    return path.substr(0, dot) + fmt::format("_{:02}", number) + path.substr(dot);
}

struct Recorder {
    AudioOutput card{"loopback"};
    Sound heard;
    void frame(Game& game) {
        card.play(game);
        auto some = card.render(1 / 60.0f);
        heard.samples.insert(heard.samples.end(), some.begin(), some.end());
    }
    bool write(const std::string& path) {
        heard.rate = 44100, heard.channels = 2;
        return write_file(path, write_wav(heard));
    }
};

// A picture that the game takes for itself, such as its map from above.
bool draws_for_itself(Game& game) {
    return std::ranges::any_of(game.state<Graphics>().views,
                               [](const View* view) { return !view->read_backs.empty(); });
}

// Workers read files in their own time: the game's must not run away from them.
void wait_for_readers(Game& game) {
    Game::Use use(game);
    constexpr int kTries = 4000;
    for (int i = 0; i < kTries && !game::all_ahead_loaded(); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
}

void print_picture(const std::string& name, const auto& stats, int64_t took) {
    static const int64_t began = Clock::milliseconds();
    std::printf(
        "%s after %.1f s on the clock: %d drawn in %d calls, %d triangles; set up in %.1f ms, %.1f ms with "
        "all\n",
        std::filesystem::path(name).filename().string().c_str(), double(Clock::milliseconds() - began) / 1000,
        stats.objects, stats.draw_calls, stats.triangles, double(stats.setup_microseconds) / 1000,
        double(took) / 1000);
}

// While it lives, frames are set up and told to the card as always, but it draws nothing.
class Undrawn {
    template <class Call>
    struct Off {
        Call& call;
        Call real;
        Off(Call& it, std::type_identity_t<Call> nothing) : call(it), real(std::exchange(it, nothing)) {}
        Off(const Off&) = delete;
        ~Off() { call = real; }
    };
    Off<PFNGLCLEARPROC> clear_{glClear, [](GLbitfield) {}};
    Off<PFNGLDRAWARRAYSPROC> arrays_{glDrawArrays, [](GLenum, GLint, GLsizei) {}};
    Off<PFNGLDRAWELEMENTSINSTANCEDBASEVERTEXPROC> elements_{
        glDrawElementsInstancedBaseVertex, [](GLenum, GLsizei, GLenum, const void*, GLsizei, GLint) {}};
    Off<PFNGLMULTIDRAWELEMENTSINDIRECTPROC> many_{glMultiDrawElementsIndirect,
                                                  [](GLenum, GLenum, const void*, GLsizei, GLsizei) {}};
    Off<PFNGLDISPATCHCOMPUTEPROC> compute_{glDispatchCompute, [](GLuint, GLuint, GLuint) {}};
    Off<PFNGLGENERATEMIPMAPPROC> smaller_{glGenerateMipmap, [](GLenum) {}};
    Off<PFNGLBLITFRAMEBUFFERPROC> copies_{
        glBlitFramebuffer, [](GLint, GLint, GLint, GLint, GLint, GLint, GLint, GLint, GLbitfield, GLenum) {}};
};

void print_stats(App& app, Game& game) {
    constexpr int kFrames = 240, kTogether = 4;  // far shadows are drawn in every fourth
    const Undrawn undrawn;
    std::vector<int64_t> setups, frames, steps;
    const Graphics& graphics = game.state<Graphics>();
    for (int i = 0; i < kFrames; ++i) {
        int64_t began = own_time();
        app.advance(1.0 / 60, false);
        steps.push_back(own_time() - began);
        if (i % kTogether == 0) setups.push_back(0), frames.push_back(0);
        app.advance(1.0 / 60, true);
        setups.back() += graphics.stats.setup_microseconds;
        frames.back() += graphics.stats.cpu_microseconds;
    }
    // The shortest: others may use the machine too.
    auto milliseconds = [](int64_t microseconds) { return double(microseconds) / 1000; };
    std::printf("%zu drawables, %zu lights; in view %d drawn in %d calls, %d triangles\n",
                graphics.world.drawables(), graphics.world.lights.size(), graphics.stats.objects,
                graphics.stats.draw_calls, graphics.stats.triangles);
    std::printf(
        "%.2f ms setting up a frame, %.2f ms with telling the card, %.2f ms for step and frame callbacks\n",
        milliseconds(std::ranges::min(setups)) / kTogether,
        milliseconds(std::ranges::min(frames)) / kTogether, milliseconds(std::ranges::min(steps)));
}

}  // namespace

// The first pictures of a match are there.
static bool settled(Game& game) {
    constexpr float kSettles = 0.5f;  // [s]
    Game::Use use(game);
    const game::Mode* mode = game::Mode::present() ? &game::Mode::current() : nullptr;
    return mode && mode->state == game::Mode::State::PLAYING && mode->match_time > kSettles;
}

static std::string loading_now() {
    const Result<std::string> trail = UserFiles::read_text(std::string(game::LoadingTrail::TRAIL_FILE));
    return trail ? *trail : std::string();
}

int main(int count, char** words) {
    Game game;
    gallery::register_all(game);
    game::register_scenes(game);
    std::string input, sound, map, folder = tools::own_folder("snapshot");
    AppOptions options;
    options.offscreen = true;
    options.sound = false;
    double after = 0.5, slow = 0;
    int each = 0, rate = 60;  // frames a second
    bool phone = false, stats = false, costs = false;
    std::optional<Undrawn> undrawn;
    if (count < 3 || !tools::read_words({words + 3, words + count}, {{"--es", &phone},
                                                                     {"--stats", &stats},
                                                                     {"--costs", &costs},
                                                                     {"--live", &options.hasty},
                                                                     {"--size", &options.size},
                                                                     {"--input", &input},
                                                                     {"--after", &after},
                                                                     {"--slow", &slow},
                                                                     {"--each", &each},
                                                                     {"--rate", &rate},
                                                                     {"--map", &map},
                                                                     {"--sound", &sound},
                                                                     {"--save", &folder}}))
        return usage(game);
    const std::string scene = words[1], out = words[2];
    if (phone) options.kind = RenderKind::phone;
    rate = std::max(rate, 1);
    if (map != "ilha") SmallIslandMap::serve(game);
    auto names = game.scenes();
    if (std::find(names.begin(), names.end(), scene) == names.end()) return usage(game);

    tools::Script script;
    if (const std::string wrong = input.empty() ? "" : script.read(input); !wrong.empty())
        return std::cerr << wrong << '\n', 1;

    tools::begin(folder);
    App app(game, options);
    if (!app.has_display()) return std::cerr << "snapshot: no offscreen context\n", 1;
    std::optional<Recorder> recorder;
    if (!sound.empty()) recorder.emplace();
    game::start_services(game);
    game.state<game::MatchOptions>().force_map = game.state<game::MatchOptions>().map_id = map;
    tools::Looker& looker = game.root().add<tools::Looker>();
    game.change_scene(scene);

    // What changes from frame to frame (temporal antialiasing, exposure) settles over the last frames before
    // a picture.
    constexpr int kSettle = 4, kBefore = 2;  // [frames]; the last before the second is over
    std::vector<std::string> pictures;
    tools::FrameCosts drawn;
    game.state<DrawnShares>().watchers += costs;
    int64_t frame = 0, end = int64_t(after * rate + 0.5), longest = 0, longest_frame = 0;
    if (each > 0) end = each * rate - kBefore;
    for (;; ++frame) {
        script.frame(game, double(frame) / rate, pictures);
        bool last = script.done() && frame >= end;
        const int64_t left = (end - frame) % (each > 0 ? rate : end + 1);  // until the next
        if (each > 0 && left == 0) pictures.push_back(numbered(out, int(frame / rate) + 1));
        bool draw = last || !pictures.empty() || (script.done() ? left < kSettle : script.settles()) ||
                    draws_for_itself(game) || options.hasty;
        if (options.hasty && !undrawn && settled(game)) undrawn.emplace();
        if (!options.hasty) wait_for_readers(game);
        const int64_t began = own_time();
        const auto next = std::chrono::steady_clock::now() + std::chrono::microseconds(1'000'000 / rate);
        app.advance(looker.pace(1.0 / rate), draw);
        const int64_t took = own_time() - began;
        if (!draw && took > longest) longest = took, longest_frame = frame;
        if (slow > 0 && double(took) > slow * 1000)
            std::printf("frame %d: %.1f ms%s  %s\n", int(frame), double(took) / 1000,
                        draw && !undrawn ? ", with drawing" : "", loading_now().c_str());
        if (undrawn) std::this_thread::sleep_until(next);  // workers have the time that players give them
        if (recorder) recorder->frame(game);
        if (costs && draw) drawn.add(game.state<DrawnShares>());
        for (const std::string& name : pictures) {
            if (!write_picture(app, name)) return 1;
            if (stats || costs) print_picture(name, game.state<Graphics>().stats, took);
            if (costs) drawn.print();
        }
        pictures.clear();
        if (const std::string view = std::exchange(script.measured, {}); !view.empty()) {
            std::printf("%s: ", view.c_str());
            print_stats(app, game);
        }
        if (last || game.wants_to_quit()) break;
    }
    if (recorder && !recorder->write(sound)) return 1;
    if (each == 0 && !write_picture(app, out)) return 1;
    if (each == 0 && costs) drawn.print();
    if (stats) {
        std::printf("the longest frame, without drawing: %.1f ms, number %d\n", double(longest) / 1000,
                    int(longest_frame));
        print_stats(app, game);
    }
    return 0;
}
