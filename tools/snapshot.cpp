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
    int64_t calls = 0, triangles = 0;
    const Graphics& graphics = game.state<Graphics>();
    for (int i = 0; i < kFrames; ++i) {
        int64_t began = own_time();
        app.advance(1.0 / 60, false);
        steps.push_back(own_time() - began);
        if (i % kTogether == 0) setups.push_back(0), frames.push_back(0);
        app.advance(1.0 / 60, true);
        setups.back() += graphics.stats.setup_microseconds;
        frames.back() += graphics.stats.cpu_microseconds;
        calls += graphics.stats.draw_calls;
        triangles += graphics.stats.triangles;
    }
    // The shortest: others may use the machine too.
    auto milliseconds = [](int64_t microseconds) { return double(microseconds) / 1000; };
    std::printf("%zu drawables, %zu lights; in view %d drawn in %lld calls, %lld triangles a frame\n",
                graphics.world.drawables(), graphics.world.lights.size(), graphics.stats.objects,
                (long long)(calls / kFrames), (long long)(triangles / kFrames));
    std::printf(
        "%.2f ms setting up a frame, %.2f ms with telling the card, %.2f ms for step and frame callbacks\n",
        milliseconds(std::ranges::min(setups)) / kTogether,
        milliseconds(std::ranges::min(frames)) / kTogether, milliseconds(std::ranges::min(steps)));
}

// The first pictures of a match are there.
bool settled(Game& game) {
    constexpr float kSettles = 0.5f;  // [s]
    Game::Use use(game);
    const game::Mode* mode = game::Mode::present() ? &game::Mode::current() : nullptr;
    return mode && mode->state == game::Mode::State::PLAYING && mode->match_time > kSettles;
}

std::string loading_now() {
    const Result<std::string> trail = UserFiles::read_text(std::string(game::LoadingTrail::TRAIL_FILE));
    return trail ? *trail : std::string();
}

struct Order {
    std::string scene, out, input, sound, map, folder = tools::own_folder("snapshot");
    AppOptions app;
    double after = 0.5, slow = 0;  // [s], [ms]
    int each = 0, rate = 60;       // pictures a second apart; frames a second
    bool stats = false, costs = false;

    bool read(int count, char** words) {
        bool phone = false;
        app.offscreen = true;
        app.sound = false;
        if (count < 3 || !tools::read_words({words + 3, words + count}, {{"--es", &phone},
                                                                         {"--stats", &stats},
                                                                         {"--costs", &costs},
                                                                         {"--live", &app.hasty},
                                                                         {"--size", &app.size},
                                                                         {"--input", &input},
                                                                         {"--after", &after},
                                                                         {"--slow", &slow},
                                                                         {"--each", &each},
                                                                         {"--rate", &rate},
                                                                         {"--map", &map},
                                                                         {"--sound", &sound},
                                                                         {"--save", &folder}}))
            return false;
        scene = words[1], out = words[2];
        if (phone) app.kind = RenderKind::phone;
        rate = std::max(rate, 1);
        return true;
    }
};

// Runs the scene to its last picture.
class Shooting {
public:
    Shooting(const Order& order, tools::Script& script, App& app, Game& game, tools::Looker& looker)
        : order_(order), script_(script), app_(app), game_(game), looker_(looker) {
        constexpr int kBefore = 2;  // [frames] the last is before the second is over
        end_ = order.each > 0 ? order.each * order.rate - kBefore : int64_t(order.after * order.rate + 0.5);
        if (!order.sound.empty()) recorder_.emplace();
        game.state<DrawnShares>().watchers += order.costs;
    }
    bool run() {
        for (bool last = false; !last && !game_.wants_to_quit(); ++frame_) {
            script_.frame(game_, double(frame_) / order_.rate, pictures_);
            last = script_.done() && frame_ >= end_;
            // Frames until the next picture.
            const int64_t left = (end_ - frame_) % (order_.each > 0 ? order_.rate : end_ + 1);
            if (order_.each > 0 && left == 0)
                pictures_.push_back(numbered(order_.out, int(frame_ / order_.rate) + 1));
            advance(last || is_drawn(left));
            if (!write_pictures()) return false;
            if (const std::string view = std::exchange(script_.measured, {}); !view.empty()) {
                std::printf("%s: ", view.c_str());
                print_stats(app_, game_);
            }
        }
        if (recorder_ && !recorder_->write(order_.sound)) return false;
        if (order_.each == 0 && !write_picture(app_, order_.out)) return false;
        if (order_.each == 0 && order_.costs) drawn_.print();
        if (order_.stats) {
            std::printf("the longest frame, without drawing: %.1f ms, number %d\n", double(longest_) / 1000,
                        int(longest_frame_));
            print_stats(app_, game_);
        }
        return true;
    }

private:
    // What changes from frame to frame (temporal antialiasing, exposure) settles over the last frames before a picture.
    bool is_drawn(int64_t left) {
        constexpr int kSettle = 4;  // [frames]
        if (game_.state<Graphics>().options.antialiasing == Antialiasing::temporal) return true;
        return !pictures_.empty() || (script_.done() ? left < kSettle : script_.settles()) ||
               draws_for_itself(game_) || order_.app.hasty;
    }
    void advance(bool draw) {
        if (order_.app.hasty && !undrawn_ && settled(game_)) undrawn_.emplace();
        if (!order_.app.hasty) wait_for_readers(game_);
        const int64_t began = own_time();
        const auto next =
            std::chrono::steady_clock::now() + std::chrono::microseconds(1'000'000 / order_.rate);
        app_.advance(looker_.pace(1.0 / order_.rate), draw);
        took_ = own_time() - began;
        if (!draw && took_ > longest_) longest_ = took_, longest_frame_ = frame_;
        if (order_.slow > 0 && double(took_) > order_.slow * 1000)
            std::printf("frame %d: %.1f ms%s  %s\n", int(frame_), double(took_) / 1000,
                        draw && !undrawn_ ? ", with drawing" : "", loading_now().c_str());
        if (undrawn_) std::this_thread::sleep_until(next);  // workers have the time that players give them
        if (recorder_) recorder_->frame(game_);
        if (order_.costs && draw) drawn_.add(game_.state<DrawnShares>());
    }
    bool write_pictures() {
        for (const std::string& name : std::exchange(pictures_, {})) {
            if (!write_picture(app_, name)) return false;
            if (order_.stats || order_.costs) print_picture(name, game_.state<Graphics>().stats, took_);
            if (order_.costs) drawn_.print();
        }
        return true;
    }

    const Order& order_;
    tools::Script& script_;
    App& app_;
    Game& game_;
    tools::Looker& looker_;
    std::optional<Recorder> recorder_;
    tools::FrameCosts drawn_;
    std::vector<std::string> pictures_;  // to take after this frame
    int64_t frame_ = 0, end_ = 0;
    int64_t took_ = 0, longest_ = 0, longest_frame_ = 0;  // [µs], [µs], its number
    std::optional<Undrawn> undrawn_;
};

}  // namespace

int main(int count, char** words) {
    Game game;
    gallery::register_all(game);
    game::register_scenes(game);
    Order order;
    if (!order.read(count, words)) return usage(game);
    if (order.map != "ilha") SmallIslandMap::serve(game);
    const auto names = game.scenes();
    if (std::find(names.begin(), names.end(), order.scene) == names.end()) return usage(game);

    tools::Script script;
    if (const std::string wrong = order.input.empty() ? "" : script.read(order.input); !wrong.empty())
        return std::cerr << wrong << '\n', 1;

    tools::begin(order.folder);
    App app(game, order.app);
    if (!app.has_display()) return std::cerr << "snapshot: no offscreen context\n", 1;
    game::start_services(game);
    game.state<game::MatchOptions>().force_map = game.state<game::MatchOptions>().map_id = order.map;
    tools::Looker& looker = game.root().add<tools::Looker>();
    game.change_scene(order.scene);
    return Shooting(order, script, app, game, looker).run() ? 0 : 1;
}
