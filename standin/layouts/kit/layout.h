#pragma once
// The bomb arenas, drawn as text. The first row is north, a cell is 1.5 m wide:
//
//     #  a block          . street     , covered     d arch           T C  where attackers and defenders
//     start h  floor at 1.6 m   u at 3.2 m   / a stair     A B  bomb sites  p    a place where defenders wait
//     k  crates or a container   v car   c crate   b barrier   x sandbags   r barrel   o pillar   t tree   j
//     window
//
// Stairs climb along their run: two cells at least to h, three to u. Columns and rows of callouts, waypoints
// and holds count from 0.
#include <string_view>

#include "standin/kit/assets.h"

namespace standin {

inline Bytes written(std::string_view text) {
    auto* first = reinterpret_cast<const std::byte*>(text.data());
    return {first, first + text.size()};
}

}  // namespace standin
