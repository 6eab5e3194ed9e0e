#pragma once
// Stands in one place of a map after the other, a second each, and looks where it sees furthest: what a level's
// maker wants to know. Prints how far that is.
#include "engine/tree/game.h"
#include "game/worldkit/scene/built_map.h"
#include "tools/gallery/gallery.h"

namespace gallery {

class Tour : public Object {
public:
    // Over a field of so many metres each way from the middle. From `above` it comes down onto the ground, or onto
    // what lies over it.
    Tour(Camera& camera, Vec2 half, std::vector<float> above = {2.5f})
        : camera_(camera), half_(half), above_(std::move(above)) {}
    void step(float dt) override;

private:
    bool stand_at_next();
    Camera& camera_;
    Vec2 half_;
    std::vector<float> above_;
    int place_ = 0, tries_ = 0;
    float time_ = 0;
};

void make_night(Placed& root, game::BuiltMap& map);  // moonlight, and the map's lamps

}  // namespace gallery
