// What the island is like: red is the height of cliffs in steps of 0.1 m, green rock, blue forest, alpha bare earth.
#include "engine/data/image.h"
#include "standin/island/kit/shore.h"
#include "standin/textures/sheet.h"

namespace standin {
namespace {

Bytes make_features() {
    const Shore& shore = Shore::get();
    Image image(Shore::kSide, Shore::kSide);
    each_row(Shore::kSide, [&](int j) {
        for (int i = 0; i < Shore::kSide; ++i) {
            const double x = Shore::metres(i), z = Shore::metres(j), coast = shore.coast(i, j);
            auto byte = [](double value) { return uint8_t(std::clamp(round_i(value), 0, 255)); };
            uint8_t* pixel = image.at(i, j);
            pixel[0] = byte(10 * shore.cliff(x, z, coast)), pixel[1] = byte(255 * shore.rock(x, z, coast));
            pixel[2] = byte(255 * shore.forest(x, z, coast)), pixel[3] = byte(255 * shore.dirt(x, z, coast));
        }
    });
    return write_png(image);
}

const Asset features("assets/mapa/feicoes.png", make_features);

}  // namespace
}  // namespace standin
