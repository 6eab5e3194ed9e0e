#pragma once
// One picture with all glyphs, shared by all faces and games. It fills as sizes are used, and grows by whole pages.
// Each page also has a white spot for plain shapes, so that shapes and texts share a batch.
#include <vector>

#include "engine/data/image.h"

namespace engine {

class Atlas {
public:
    static Atlas& shared();

    static constexpr int kSide = 2048;  // pixels of a page
    struct Place {
        int page = 0;
        Rect uv;
    };
    // Copies a mask of w by h bytes; one that is larger than a page gives an empty place.
    Place add(int w, int h, const uint8_t* mask, int bytes_a_row);
    const TexturePtr& page(int number) { return pages_[size_t(number)].texture; }
    int pages() const { return int(pages_.size()); }
    Vec2 white() const { return Vec2(2.0f / kSide); }

private:
    struct Shelf {  // a row of masks of about one height
        int y, height, used;
    };
    struct Page {
        TexturePtr texture;
        std::vector<Shelf> shelves;
        int used = 0;
    };
    void add_page();
    std::vector<Page> pages_;
};

}  // namespace engine
