#pragma once
#include "game/menu/menu_page.h"

namespace game {

class PassPage : public MenuPage {
protected:
    void fill() override;
};

}  // namespace game
