#pragma once
// Hides a fighter from the cameras that look through the fighter's own eyes. Other cameras see them as before, and
// at the end each part gets back the layers that it had.
#include <vector>

#include "engine/scene/drawable.h"

namespace game {
using namespace engine;

class Unseen {
public:
    static constexpr DrawLayers HIDE_LAYER = draw_layers::not_for_spectators;

    ~Unseen() { give_back(); }
    void hide(const Object& who);  // to be called in each frame: the fighter may have taken up another gun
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
