#pragma once
// Counts what a frame draws of each thing in each pass: to find out what is worth making simpler.
#include <map>
#include <string>
#include <string_view>

namespace engine {

struct DrawnShares {  // the state of a game
    int watchers = 0;
    struct Share {
        int draw_calls = 0, objects = 0, triangles = 0;
    };
    // Of the last frame, while `shares` is asked for: by the pass, then by the mesh's name or its material's
    // program.
    std::map<std::pair<std::string, std::string>, Share> shares;
    std::string_view pass;  // that is being drawn now
};

}  // namespace engine
