#pragma once
// Replays the recorded strokes of the interface over the picture.
#include <vector>

#include "engine/render/graphics_card.h"
#include "engine/ui/control.h"

namespace engine {

class Interface {
public:
    explicit Interface(GraphicsCard& card) : card_(card) {}
    // Draws onto the target that is bound. `whole`: waits until all pictures are read.
    void draw(const std::vector<Controls::Painted>& painted, IVec2 window, bool whole);

private:
    struct Run {  // neighbouring strokes with the same picture and clip, drawn together
        const Texture* texture;
        TexturePtr held;
        bool alpha_only;
        Rect clip;
        uint32_t first, count;
    };
    void add(const Controls::Painted& it);

    GraphicsCard& card_;
    gl::Array array_;
    gl::Stream vertex_buffer_{GL_ARRAY_BUFFER}, index_buffer_{GL_ELEMENT_ARRAY_BUFFER};
    std::vector<PaintVertex> vertices_;
    std::vector<uint32_t> indices_;
    std::vector<Run> runs_;
};

}  // namespace engine
