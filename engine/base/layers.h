#pragma once
// Up to 32 layers at once, as a set of bits. What is drawn and what collides have layers of their own, which do
// not mix.
#include <cstdint>

namespace engine {

template <class Of>
struct LayerSet {
    uint32_t bits = 0;

    constexpr LayerSet() = default;
    constexpr LayerSet(uint32_t bits) : bits(bits) {}
    constexpr explicit operator bool() const { return bits != 0; }
    constexpr bool operator==(const LayerSet&) const = default;
    friend constexpr LayerSet operator|(LayerSet a, LayerSet b) { return a.bits | b.bits; }
    friend constexpr LayerSet operator&(LayerSet a, LayerSet b) { return a.bits & b.bits; }
    constexpr LayerSet operator~() const { return ~bits; }
};

using BodyLayers = LayerSet<class Body>;  // the layers on which a body lies, and those that stop it
// The layers on which a drawable lies, and those that a camera sees.
using DrawLayers = LayerSet<class Drawable>;

}  // namespace engine
