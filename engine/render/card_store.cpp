/*
 * Shares out large vertex buffers among many owners. put() takes the first free place that is long
 * enough, and makes a new shelf only when none has room. give_back() joins a place with its free
 * neighbours, which keeps free places from touching. Places are counted in items and become bytes
 * only for GL.
 */
#include "engine/render/card_store.h"

#include <algorithm>

namespace engine {

namespace {
// Bytes of a shelf; each new one is twice as large.
constexpr size_t kSmallest = 4 << 20, kLargest = 32 << 20;
}  // namespace

CardStore::Room CardStore::put(const void* items, size_t count) {
    auto place_on = [&](size_t number) {
        Shelf& shelf = shelves_[number];
        auto found = std::ranges::find_if(shelf.free, [&](const auto& it) { return it.second >= count; });
        if (found == shelf.free.end()) return false;
        const auto [first, room] = *found;
        shelf.free.erase(found);
        // The rest stays free behind the items: 100 items put into {0, 1000} leave {100, 900}.
        if (room > count) shelf.free[first + uint32_t(count)] = room - uint32_t(count);
        glBindBuffer(GL_ARRAY_BUFFER, shelf.buffer.get());
        glBufferSubData(GL_ARRAY_BUFFER, GLintptr(first * item_), GLsizeiptr(count * item_), items);
        last_ = {uint32_t(number), first, uint32_t(count)};
        return true;
    };
    for (size_t i = 0; i < shelves_.size(); ++i)
        if (place_on(i)) return last_;

    // An emptied shelf keeps its index, since Rooms refer to shelves by number; its slot is used
    // again first.
    auto gone = std::ranges::find(shelves_, 0u, &Shelf::size);
    if (gone == shelves_.end()) gone = shelves_.emplace(gone);
    // Starting from 0 this gives 4, 8, 16 and 32 MiB, then 32 again.
    next_ = std::clamp(next_ * 2, kSmallest, kLargest);
    gone->size = uint32_t(std::max(next_ / item_, count));
    gone->free = {{0, gone->size}};
    glBindBuffer(GL_ARRAY_BUFFER, gone->buffer.get());
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(gone->size * item_), nullptr, GL_STATIC_DRAW);
    place_on(size_t(gone - shelves_.begin()));
    return last_;
}

void CardStore::give_back(Room room) {
    if (room.count == 0) return;
    Shelf& shelf = shelves_[room.shelf];
    auto after = shelf.free.lower_bound(room.first);
    if (after != shelf.free.end() && after->first == room.first + room.count) {
        room.count += after->second;
        after = shelf.free.erase(after);
    }
    if (after != shelf.free.begin()) {
        auto before = std::prev(after);
        if (before->first + before->second == room.first) {
            room.first = before->first, room.count += before->second;
            shelf.free.erase(before);
        }
    }
    shelf.free[room.first] = room.count;
    // Wholly free: this deletes the buffer, and size 0 marks the slot.
    if (room.count == shelf.size) shelf = {};
}

}  // namespace engine
