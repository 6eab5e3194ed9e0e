#pragma once
#include "game/menu/menu_kit.h"

namespace game {

// The people who play together. Friends come by the online lobby.
class PartyPanel : public Panel {
public:
    explicit PartyPanel(const MenuKit& kit) : Panel(MenuKit::_flat(MenuKit::GLASS)), kit_(kit) {}
    void enter() override;

private:
    MenuKit kit_;
};

}  // namespace game
