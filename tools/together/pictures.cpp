/*
 * Draws several games in turn with one shared offscreen renderer and writes their views as a
 * single PNG sheet, in the order in which they are given.
 */
#include "tools/together/pictures.h"

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "engine/ui/control.h"

namespace game {

Pictures::Pictures(std::string folder, IVec2 size)
    : folder_(std::move(folder)),
      size_(size),
      app_(screen_, {.sound = false, .offscreen = true, .size = size}) {
    std::filesystem::create_directories(folder_);
    // The renderer exists only with a display, and draw() and take() need it.
    if (can_draw()) renderer_.emplace(RenderKind::desktop);
}

void Pictures::draw(Game& one) {
    one.state<Graphics>().window = one.state<Controls>().window = size_;
    renderer_->draw(one, size_);
}

void Pictures::take(const std::vector<Game*>& all, const std::string& name) {
    ++taken_;
    constexpr int kSettle = 4;  // frames: what was drawn before is another's
    // Three games at 640 by 360 make a sheet of 640 by 1080. Since all are equally wide, copying
    // their pixels one after another stacks them.
    Image sheet(size_.x, size_.y * int(all.size()));
    auto row = sheet.pixels.begin();
    for (Game* one : all) {
        for (int i = 0; i < kSettle; ++i) draw(*one);
        row = std::ranges::copy(renderer_->picture().pixels, row).out;
    }
    const std::vector<std::byte> bytes = write_png(sheet);
    std::ofstream(folder_ + "/" + name + ".png", std::ios::binary)
        .write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size()));
}

}  // namespace game
