// Pictures that the game itself has taken, in the places they show. To take one again:
//     build/bin/snapshot menu_background standin/photos/menu_bg.jpg --size 1920x1080
#include <fstream>
#include <iterator>

#include "engine/data/image.h"
#include "standin/kit/assets.h"

namespace standin {
namespace {

Bytes photo(const std::string& name) {
    std::ifstream file("standin/photos/" + name + ".jpg", std::ios::binary);
    std::string bytes{std::istreambuf_iterator<char>(file), {}};
    Result<Image> image = read_image(std::as_bytes(std::span(bytes)));
    return image ? write_png(*image) : Bytes{};
}

const Asset menu("assets/ui/menu_bg.png", [] { return photo("menu_bg"); });

}  // namespace
}  // namespace standin
