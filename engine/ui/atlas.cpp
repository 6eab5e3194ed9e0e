/*
 * Packs glyph masks into square pages, each split into shelves that fill from left to right. add()
 * picks or opens a shelf on the newest page, copies the mask, and records the changed rows and a
 * new revision on the texture.
 */
#include "engine/ui/atlas.h"

#include <cstring>

namespace engine {

namespace {
constexpr int kGap = 2;  // empty pixels between masks: texts in the world blend over a wider place
}

Atlas& Atlas::shared() {
    static Atlas atlas;
    if (atlas.pages_.empty()) atlas.add_page();
    return atlas;
}

void Atlas::add_page() {
    Page page;
    page.texture = make_texture("glyphs " + std::to_string(pages_.size() + 1),
                                Image(kSide, kSide, PixelFormat::r8), false, false);
    page.texture->mipmaps = false;
    // A white square of 4 by 4 pixels. white() points at its middle, so filtering between
    // neighbouring pixels still gives pure white; shelves begin below it.
    for (int y = 0; y < 4; ++y) std::memset(page.texture->image.at(0, y), 255, 4);
    page.used = 5;
    pages_.push_back(std::move(page));
}

Atlas::Place Atlas::add(int w, int h, const uint8_t* mask, int bytes_a_row) {
    if (w <= 0 || h <= 0 || w + kGap > kSide || h + 6 > kSide) return {};
    // Only the newest page takes masks.
    for (size_t number = pages_.size() - 1;; number = pages_.size() - 1) {
        Page& page = pages_[number];
        Shelf* shelf = nullptr;
        // The lowest shelf that fits wins, within a limit on waste: a mask 20 high accepts shelves
        // from 20 to 27.
        for (Shelf& it : page.shelves)
            if (it.height >= h && it.height <= h + h / 4 + 2 && it.used + w + kGap <= kSide &&
                (!shelf || it.height < shelf->height))
                shelf = &it;
        if (!shelf && page.used + h + kGap <= kSide) {
            // Some headroom lets slightly taller masks share the shelf: 16 gives 18.
            int height = std::min(h + h / 8, kSide - page.used - kGap);
            page.shelves.push_back({page.used, height, 0});
            page.used += height + kGap;
            shelf = &page.shelves.back();
        }
        if (!shelf) {
            add_page();
            continue;
        }
        Image& image = page.texture->image;
        for (int y = 0; y < h; ++y)
            std::memcpy(image.at(shelf->used, shelf->y + y), mask + size_t(y) * size_t(bytes_a_row),
                        size_t(w));
        ++page.texture->revision;
        page.texture->changed_rows.push_back({shelf->y, shelf->y + h - 1});
        Rect uv{float(shelf->used) / kSide, float(shelf->y) / kSide, float(w) / kSide, float(h) / kSide};
        shelf->used += w + kGap;
        return {int(number), uv};
    }
}

}  // namespace engine
