#pragma once
// The short-lived lines of kills and news at the edge of the screen.
#include <string>

#include "engine/base/math.h"

namespace game {
using namespace engine;

inline constexpr Color NEWS{1, 0.9f, 0.4f}, GOOD_NEWS{0.6f, 1, 0.6f};  // colours of messages

struct KillFeedEntry {
    float time = 0;            // of the match [s]
    std::string message = {};  // either this
    Color mcolor = {};
    std::string killer = {}, victim = {}, weapon = {};  // or a kill; no killer: empty
    Color kcolor = {}, vcolor = {};
    bool headshot = false;
};

}  // namespace game
