#pragma once
// Takes a fighter out of the sight of the cameras that look through his eyes. All others see him as before, and he
// gets every layer back that he had.
#include <vector>

#include "engine/scene/drawable.h"

namespace game {
using namespace engine;

class Unseen {
public:
    static constexpr DrawLayers HIDE_LAYER = draw_layers::not_for_spectators;

    ~Unseen() { give_back(); }
    void hide(const Object& who);  // in each frame: he may have taken up another gun
    void give_back();

private:
    struct Part {
        Ref<Drawable> what;
        DrawLayers before;
    };
    std::vector<Part> parts_;
    Ref<const Object> who_;
};

}  // namespace game
