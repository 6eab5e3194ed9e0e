// Pictures that the game itself has taken, in the places they show. To take one again:
//     build/bin/snapshot menu_background standin/photos/menu_bg.jpg --size 1920x1080
// The mode cards come from the scene mode_cards, one a second: --size 600x900 --each 7.
// Those of loading screens are stops of the scenes vila_tour, galpao_tour, industrial_tour, deserto_tour, colonia_tour
// and their nights, and views of the scene ilha (EYE="-140,+15,197" AT="-155,+2,253" WEATHER=sol for the valley's village).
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

struct Photos {
    Photos() {
        add("menu_bg");
        for (const char* mode : {"br", "resurgencia", "tdm", "senhor", "bomba", "online", "treino"})
            add(std::string("card_") + mode);
        for (const char* arena : {"tdm", "galpao", "industrial", "deserto", "colonia"})
            for (const char* view : {"_1", "_2", "_3", "_noite"}) add(std::string("loading_") + arena + view);
        for (const char* place : {"vale", "cidade", "favela", "estadio", "castelo", "amanhecer", "praia",
                                  "londres", "destruida", "vila_antiga", "noite"})
            add(std::string("loading_") + place);
    }
    static void add(const std::string& name) {
        Asset("assets/ui/" + name + ".png", [name] { return photo(name); });
    }
} photos;

}  // namespace
}  // namespace standin
