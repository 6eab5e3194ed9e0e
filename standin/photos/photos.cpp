// Pictures that the game itself has taken, in the places they show. To take one again:
//     build/bin/snapshot menu_background standin/photos/menu_bg.jpg --size 1920x1080
// Those of loading screens show the scenes vila_plaza, vila_east, galpao_deck and galpao_floor.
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
const Asset plaza("assets/ui/loading_tdm_2.png", [] { return photo("loading_tdm_2"); });
const Asset streets("assets/ui/loading_tdm_3.png", [] { return photo("loading_tdm_3"); });
const Asset shelves("assets/ui/loading_galpao_1.png", [] { return photo("loading_galpao_1"); });
const Asset containers("assets/ui/loading_galpao_3.png", [] { return photo("loading_galpao_3"); });

}  // namespace
}  // namespace standin
