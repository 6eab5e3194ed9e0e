#pragma once
// The style of the menus that are built from controls. Sizes are meant for a screen of 1920 x 1080 and grow
// with it.
#include <functional>
#include <string>

#include "engine/ui/controls.h"

namespace game {
using namespace engine;

class UI {
public:
    static constexpr Color BRASA{1.0f, 0.45f, 0.12f};
    static constexpr Color GRAFITE{0.05f, 0.06f, 0.07f, 0.94f};

    // A panel alone in the middle of the screen needs no whole page's width: so much larger than a page's are its letters on
    // narrow screens, and in the hand.
    static float alone();
    static bool on_phone();              // a screen for the fingers that is low and wide, and small
    static float in_hand();              // the menus' scale; on phones settings and the menu's bar are larger
    static constexpr float FINGER = 92;  // pixels of a row that a finger hits, of a phone's 1080: 6 mm

    // A flat box whose top right and bottom left corners are cut.
    static Box cut_box(Color fill = GRAFITE, Color border = {1, 1, 1, 0.1f}, float cut = 8,
                       float border_width = 1);

    // Each of these adds what it makes under the parent, and returns it.
    static Column& panel(Control& parent, float min_width = 460);  // centred; the column takes the rows
    static Label& label(Control& parent, std::string text, int size = 18, Color color = {});
    static Button& button(Control& parent, std::string text, std::function<void()> action, int size = 20);
    static Control& backdrop(Control& parent, float opacity = 0.55f);  // lets the pointer through
    static Control& plaxens_overlay(Control& parent);                  // sparks rising from below
    // With the fingers one easily touches what one does not mean: only a second touch does it. Returns the panel.
    static Control& question(Control& parent, std::string text, std::function<void()> yes,
                             std::function<void()> no);
};

}  // namespace game
