/*
 * Reads the coast and the feature picture in two jobs; without the coast both are dropped, and the
 * empty result makes the island use its formula.
 */
#include "game/maps/played/island_images.h"

#include "engine/base/jobs.h"
#include "engine/base/log.h"
#include "engine/data/image.h"
#include "engine/files/file_tree.h"

namespace game {
namespace {

// Its side in pixels, 0 for none. What is no square is cut to one by its width.
int read(const char* path, std::vector<uint8_t>& pixels) {
    const auto file = Files::read(path);
    if (!file) return 0;
    auto image = read_image(*file);
    if (!image) return 0;
    const Image full = with_four_channels(std::move(*image));
    // Copying width by width pixels needs at least as many rows as columns, so a wider picture
    // counts as none. A taller one keeps its top rows.
    if (full.format != PixelFormat::rgba8 || full.width < 2 || full.height < full.width) return 0;
    pixels.assign(full.at(0, 0), full.at(0, 0) + size_t(full.width) * size_t(full.width) * 4);
    return full.width;
}

}  // namespace

IslandImages read_island_images() {
    IslandImages images;
    // Each job writes only its own two fields, so no lock is needed.
    Jobs::each(2, [&](size_t i) {
        if (i == 0)
            images.coast_side = read(COAST_MASK, images.coast);
        else
            images.feature_side = read(FEAT_MASK, images.features);
    });
    if (images.coast_side > 0) return images;
    complain("Mapa: sem {}; costa de quadrado arredondado.", COAST_MASK);
    return {};
}

}  // namespace game
