#include "game/net/bot_record.h"

#include <algorithm>
#include <cmath>

#include "game/shared/doing.h"

namespace game {
namespace {

constexpr int kDown = 128;   // in the byte of the weapon
constexpr int kSwims = 128;  // in that of the flags, where people tell of a streak, which no bot has

void put(Bytes& to, int value) { to.push_back(std::byte(value & 255)); }

}  // namespace

void BotRecord::write(Bytes& to, float step) const {
    for (int axis = 0; axis < 3; ++axis) {
        const int steps = int(std::lround(std::clamp(pos[axis] / step, -32768.0f, 32767.0f)));
        put(to, steps);
        put(to, steps >> 8);
    }
    put(to, int(std::lround(std::remainder(yaw, 2 * kPi) / (2 * kPi) * 256)));
    put(to, (flags & 127) | (flags & NF_SWIM ? kSwims : 0));
    put(to, weapon | (flags & NF_DOWN ? kDown : 0));
}

BotRecord BotRecord::read(std::span<const std::byte> from, float step) {
    const auto byte = [&](size_t at) { return std::to_integer<int>(from[at]); };
    BotRecord it;
    for (int axis = 0; axis < 3; ++axis) {
        const size_t at = 2 * size_t(axis);
        it.pos[axis] = step * float(int16_t(byte(at) | byte(at + 1) << 8));
    }
    it.yaw = float(byte(6)) / 256 * 2 * kPi;
    it.flags = uint16_t(byte(7) & 127);
    if (byte(7) & kSwims) it.flags |= NF_SWIM;
    if (byte(8) & kDown) it.flags |= NF_DOWN;
    it.weapon = byte(8) & (kDown - 1);
    return it;
}

}  // namespace game
