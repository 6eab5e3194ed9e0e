#pragma once
// Texts over the view of a camera: they stand above the HUD, but never above a map, a table, a shop or a menu.
#include "engine/ui/control.h"
#include "game/shared/screens.h"

namespace game {
using namespace engine;

class BelowMenus : public Layer {
public:
    using Layer::Layer;
    void animate(float) override {  // also while the game is paused
        for (Object* it : children())
            if (auto* control = dynamic_cast<Control*>(it))
                control->set_visible(Screens::current().may_draw_texts() && !Screens::current().in_menu());
    }
};

}  // namespace game
