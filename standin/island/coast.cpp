// Where the island ends: red and green hold the distance to the coast, blue how marshy it is, alpha how sandy.
#include "engine/data/image.h"
#include "standin/island/kit/shore.h"
#include "standin/textures/sheet.h"

namespace standin {
namespace {

Bytes make_coast() {
    const Shore& shore = Shore::get();
    Image image(Shore::kSide, Shore::kSide);
    each_row(Shore::kSide, [&](int j) {
        for (int i = 0; i < Shore::kSide; ++i) {
            const double x = Shore::metres(i), z = Shore::metres(j), coast = shore.coast(i, j);
            const int steps = std::clamp(round_i((coast + 512) * 64), 0, 65535);
            uint8_t* pixel = image.at(i, j);
            pixel[0] = uint8_t(steps >> 8), pixel[1] = uint8_t(steps & 255);
            pixel[2] = uint8_t(round_i(255 * shore.marsh(x, z, coast)));
            pixel[3] = uint8_t(round_i(255 * shore.sand(x, z, coast)));
        }
    });
    return write_png(image);
}

const Asset coast("assets/mapa/costa_sdf.png", make_coast);

}  // namespace
}  // namespace standin
