#pragma once
#include "game/menu/menu_kit.h"

namespace game {

// What one tab of the main menu shows; seen only while the tab is chosen.
class MenuPage : public Control {
public:
    MenuPage() { pointer = Pointer::ignored; }
    virtual void build(const MenuKit& kit) = 0;  // anew for every size of the window
};

}  // namespace game
