/*
 * Folds values into one 64-bit state, word by word, so the order of the calls counts. Each kind of
 * value first mixes in a tag, and lists and bytes their length too, so that neighbouring values
 * cannot run into each other unnoticed. Reading the value leaves the state alone, and more can be
 * added afterwards.
 */
#include "engine/base/hash.h"

#include <bit>

namespace engine {

namespace {

// The numbers are part of the hash: a new tag goes at the end, as renumbering would change stored
// results. The 64-bit type lets a tag be shifted into the top byte.
enum Tag : uint64_t {
    kText = 1,
    kWhole,
    kReal,
    kVec2,
    kVec3,
    kIVec2,
    kIVec3,
    kTransform,
    kColor,
    kList,
    kBytes
};

// Both zeros must give one hash, since numbers compare them as equal.
uint64_t bits(float x) { return std::bit_cast<uint32_t>(x + 0.0f); }
uint64_t bits(float a, float b) { return bits(a) << 32 | bits(b); }
// Going through 32 unsigned bits stops a negative b from spreading its sign over a: (0, -1) gives
// 0x00000000ffffffff.
uint64_t bits(int a, int b) { return uint64_t{static_cast<uint32_t>(a)} << 32 | static_cast<uint32_t>(b); }

// Each of the steps can be undone, so two different words never come out the same.
uint64_t mixed(uint64_t z) {
    z = (z ^ (z >> 30)) * 0xbf58476d1ce4e5b9ull;
    z = (z ^ (z >> 27)) * 0x94d049bb133111ebull;
    return z ^ (z >> 31);
}

}  // namespace

void StableHash::mix(uint64_t word) { state_ = mixed(state_ ^ word) + 0x9e3779b97f4a7c15ull; }

// Mixes once more to spread the last word over the low digits too, then clears the sign bit.
int64_t StableHash::value() const { return static_cast<int64_t>(mixed(state_) & 0x7fffffffffffffffull); }

StableHash& StableHash::add_bytes(std::span<const std::byte> bytes) {
    // The length tells apart what the padding would not: the bytes 01 and 01 00 both pack into the
    // word 1.
    mix(kBytes << 56 | bytes.size());
    for (size_t at = 0; at < bytes.size(); at += 8) {
        uint64_t word = 0;  // put together by hand: the same on machines of either byte order
        for (size_t i = at; i < std::min(at + 8, bytes.size()); ++i)
            word |= std::to_integer<uint64_t>(bytes[i]) << (i - at) * 8;
        mix(word);
    }
    return *this;
}

StableHash& StableHash::add(std::string_view text) {
    mix(kText << 56);
    return add_bytes(std::as_bytes(std::span(text)));
}

// Integers of all widths arrive here as 64 bits, so a 5 hashes alike whatever its type.
StableHash& StableHash::add_whole(int64_t whole) {
    mix(kWhole << 56);
    mix(static_cast<uint64_t>(whole));
    return *this;
}

StableHash& StableHash::add(double real) {
    mix(kReal << 56);
    mix(std::bit_cast<uint64_t>(real + 0.0));
    return *this;
}

StableHash& StableHash::add(Vec2 v) {
    mix(kVec2 << 56);
    mix(bits(v.x, v.y));
    return *this;
}

StableHash& StableHash::add(Vec3 v) {
    mix(kVec3 << 56 | bits(v.x));
    mix(bits(v.y, v.z));
    return *this;
}

StableHash& StableHash::add(IVec2 v) {
    mix(kIVec2 << 56);
    mix(bits(v.x, v.y));
    return *this;
}

StableHash& StableHash::add(IVec3 v) {
    mix(kIVec3 << 56 | static_cast<uint32_t>(v.x));
    mix(bits(v.y, v.z));
    return *this;
}

StableHash& StableHash::add(const Transform& t) {
    mix(kTransform << 56);
    for (int i = 0; i < 3; ++i) add(t.basis[i]);
    return add(t.origin);
}

StableHash& StableHash::add(Color c) {
    mix(kColor << 56);
    mix(bits(c.r, c.g));
    mix(bits(c.b, c.a));
    return *this;
}

void StableHash::begin_list(size_t length) { mix(kList << 56 | length); }

}  // namespace engine
