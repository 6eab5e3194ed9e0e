#pragma once
// Bakes the ways of bots over a map that stands, and finds the edges in them that nobody steps up: the side of a ramp,
// the rim of a quay.
#include "engine/nav/nav.h"
#include "engine/tree/placed.h"
#include "game/worldkit/builder/map_builder.h"

namespace gallery {
using namespace engine;

class WaysTrial : public Object {
public:
    WaysTrial(const Placed& root, const game::MapBuilder& b, float cell) : root_(root), b_(b), cell_(cell) {}
    void step(float dt) override;  // the first, when all bodies are there

private:
    const Placed& root_;
    const game::MapBuilder& b_;
    float cell_;
    bool done_ = false;
};

}  // namespace gallery
