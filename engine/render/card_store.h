#pragma once
// Room on the graphics card that many meshes share, so that one call can draw several of them.
#include <cstdint>
#include <map>
#include <vector>

#include "engine/render/gl.h"

namespace engine {

class CardStore {
public:
    explicit CardStore(size_t item_bytes) : item_(item_bytes) {}

    struct Room {
        uint32_t shelf = 0, first = 0, count = 0;  // in items
    };
    Room put(const void* items, size_t count);
    void give_back(Room room);
    GLuint buffer(const Room& room) { return shelves_[room.shelf].buffer.get(); }

private:
    struct Shelf {
        gl::Buffer buffer;
        uint32_t size = 0;                  // 0: there is none any more
        std::map<uint32_t, uint32_t> free;  // free places: where each begins, and its length; no two touch
    };
    size_t item_;
    std::vector<Shelf> shelves_;
    size_t next_ = 0;  // [bytes] size of the last shelf that was made
    Room last_;
};

}  // namespace engine
