#pragma once
// A hash of values that is the same on every machine and in every version. Cached worlds and the choice of looks
// depend on it: callers use its low decimal digits.
#include <concepts>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "engine/base/math.h"

namespace engine {

class StableHash {
public:
    StableHash& add(std::string_view text);
    StableHash& add(const char* text) { return add(std::string_view(text)); }
    template <std::integral T>
    StableHash& add(T whole) {
        return add_whole(static_cast<int64_t>(whole));
    }
    StableHash& add(double real);
    StableHash& add(Vec2 v);
    StableHash& add(Vec3 v);
    StableHash& add(IVec2 v);
    StableHash& add(IVec3 v);
    StableHash& add(const Transform& t);
    StableHash& add(Color c);
    template <class T>
    StableHash& add(const std::vector<T>& list) {
        begin_list(list.size());
        for (const T& item : list) add(item);
        return *this;
    }
    StableHash& add_bytes(std::span<const std::byte> bytes);

    int64_t value() const;  // never negative

private:
    StableHash& add_whole(int64_t whole);
    void begin_list(size_t length);
    void mix(uint64_t word);
    uint64_t state_ = 0x243f6a8885a308d3ull;
};

template <class... T>
int64_t stable_hash(const T&... values) {
    StableHash h;
    (h.add(values), ...);
    return h.value();
}

}  // namespace engine
