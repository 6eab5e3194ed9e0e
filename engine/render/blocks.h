#pragma once
// Texture compression. Pictures as the graphics cards of desktops can keep them: packed in blocks of 4 x 4 pixels,
// in a quarter of the room or less.
#include <vector>

#include "engine/data/image.h"
#include "engine/render/gl.h"

namespace engine {

enum class Shows : uint8_t {
    colors,
    relief,   // a normal map; its blue is lost, and programs don't need it
    numbers,  // occlusion, roughness, metalness: green is kept best
};

struct Blocks {
    struct Level {
        int width, height;
        std::vector<uint8_t> bytes;
    };
    GLenum format = 0;  // 0: packing is not worth it, or would lose the alpha channel
    std::vector<Level> levels;
};
// For colours, since patterns would otherwise get darker with distance.
Image halved_as_light(const Image& image);
Blocks pack(const Image& image, Shows shows);  // any thread
bool card_takes_blocks();
// Fills the texture that is bound, or an array with a layer for each of them; all must have one size and format.
// Returns the number of bytes.
int64_t upload(GLenum target, const std::vector<Blocks>& layers);

}  // namespace engine
