// snapshot SCENE OUT.png [--size WxH] [--input FILE] [--after SECONDS] [--es] [--save FOLDER]
// Runs a scene without a display, plays a file of timed input into it (see script.h) and writes what a player would see.
// Its clock gives 60 frames to a second of the game whatever the machine does, and only what the pictures need is drawn.
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>

#include "engine/app/app.h"
#include "engine/base/log.h"
#include "engine/files/file_tree.h"
#include "engine/scene/packs.h"
#include "tools/scenes.h"
#include "tools/script.h"

using namespace engine;

namespace {

int usage(const Game& game) {
    std::cerr << "snapshot SCENE OUT.png [--size WxH] [--input FILE] [--after SECONDS] [--es]\nScenes:";
    for (const std::string& name : game.scenes()) std::cerr << ' ' << name;
    std::cerr << '\n';
    return 2;
}

bool write_picture(App& app, const std::string& path) {
    Image picture = app.picture();
    auto png = write_png(picture);
    std::ofstream out(path, std::ios::binary);
    out.write(reinterpret_cast<const char*>(png.data()), std::streamsize(png.size()));
    if (!out || picture.width == 0) {
        std::cerr << "snapshot: cannot write " << path << '\n';
        return false;
    }
    return true;
}

}  // namespace

int main(int count, char** words) {
    Game game;
    tools::register_scenes(game);
    if (count < 3) return usage(game);
    std::string scene = words[1], out = words[2], input, folder = (std::filesystem::temp_directory_path() / "plaxentor-snapshot").string();
    AppOptions options;
    options.offscreen = true;
    options.sound = false;
    double after = 0.5;
    for (int i = 3; i < count; ++i) {
        std::string word = words[i], value = i + 1 < count ? words[i + 1] : "";
        if (word == "--es") options.kind = RenderKind::phone;
        else if (word == "--size" && std::sscanf(value.c_str(), "%dx%d", &options.size.x, &options.size.y) == 2) ++i;
        else if (word == "--input" && !value.empty()) input = value, ++i;
        else if (word == "--after" && !value.empty()) after = std::stod(value), ++i;
        else if (word == "--save" && !value.empty()) folder = value, ++i;
        else return usage(game);
    }
    auto names = game.scenes();
    if (std::find(names.begin(), names.end(), scene) == names.end()) return usage(game);

    tools::Script script;
    if (!input.empty()) {
        std::ifstream in(input);
        std::stringstream text;
        text << in.rdbuf();
        if (!in) return std::cerr << "snapshot: cannot read " << input << '\n', 1;
        if (std::string wrong = script.parse(text.str()); !wrong.empty()) return std::cerr << input << ": " << wrong << '\n', 1;
    }

    UserFiles::set_folder(folder);
    mount_packaged_files();
    Machine::set_development_run(true);
    App app(game, options);
    if (!app.has_display()) return std::cerr << "snapshot: no offscreen context\n", 1;
    tools::start_services(game);
    game.change_scene(scene);

    // What changes from frame to frame (temporal antialiasing, exposure) settles over the last frames before a picture.
    constexpr int kSettle = 4;
    std::vector<std::string> pictures;
    int64_t frame = 0, end = int64_t(after * 60 + 0.5);
    for (;; ++frame) {
        script.frame(game, double(frame) / 60, pictures);
        bool last = script.done() && frame >= end;
        bool draw = last || !pictures.empty() || (script.done() && frame > end - kSettle);
        app.advance(1.0 / 60, draw);
        for (const std::string& name : pictures)
            if (!write_picture(app, name)) return 1;
        pictures.clear();
        if (last || game.wants_to_quit()) break;
    }
    return write_picture(app, out) ? 0 : 1;
}
