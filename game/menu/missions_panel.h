#pragma once
#include "game/menu/menu_kit.h"

namespace game {

// The day's missions; those that are not done can be swapped for others.
class MissionsPanel : public Panel {
public:
    explicit MissionsPanel(const MenuKit& kit) : Panel(MenuKit::_flat(MenuKit::GLASS)), kit_(kit) {}
    void enter() override { build(); }
    void build();  // as Progress has them now
    static std::string _como_ganhar_xp();

private:
    void add_header(Control& inside);
    MenuKit kit_;
};

}  // namespace game
