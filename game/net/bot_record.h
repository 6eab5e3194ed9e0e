#pragma once
// A bot's state in nine bytes, least byte first: three coordinates in steps of two bytes, the direction, the flags
// of doing.h, the weapon. The highest bit of the weapon says that the bot is down.
#include <span>

#include "engine/base/bytes.h"
#include "engine/base/math.h"

namespace game {
using namespace engine;

struct BotRecord {
    static constexpr size_t SIZE = 9;           // [bytes]
    static constexpr float LEAST_STEP = 0.02f;  // [m]

    Vec3 pos{0};
    float yaw = 0;
    uint16_t flags = 0;
    int weapon = 0;

    // The step for a map that reaches `half` metres from its middle, with a margin.
    static float step_for(float half) { return std::max(LEAST_STEP, half * 1.2f / 32767); }
    void write(Bytes& to, float step) const;  // a place outside the map is sent as one at its edge
    static BotRecord read(std::span<const std::byte> from, float step);
};

}  // namespace game
