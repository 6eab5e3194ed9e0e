#pragma once
#include <vector>

#include "engine/ui/control.h"

namespace engine {

// What the renderer does with the strokes of every frame, kept or new, up to the graphics card.
struct Frame {
    std::vector<PaintVertex> vertices;
    std::vector<uint32_t> indices;
    void gather(const Controls& ui) {
        vertices.clear(), indices.clear();
        for (const Controls::Painted& it : ui.painted()) {
            size_t base = vertices.size(), first = indices.size();
            vertices.insert(vertices.end(), it.strokes->vertices.begin(), it.strokes->vertices.end());
            indices.insert(indices.end(), it.strokes->indices.begin(), it.strokes->indices.end());
            for (size_t i = first; i < indices.size(); ++i) indices[i] += uint32_t(base);
        }
    }
};

}  // namespace engine
