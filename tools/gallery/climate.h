#pragma once
#include "game/worldkit/scene/built_map.h"

namespace gallery {

// Weather over a map as a match has it, with the lamps of its nights, seen through the player's lens.
class Climate : public engine::Placed {
public:
    explicit Climate(const game::BuiltMap& map) : map_(map) {}
    void enter() override;
    void change(const std::string& state);

private:
    const game::BuiltMap& map_;
    engine::Placed* now_ = nullptr;
};

}  // namespace gallery
