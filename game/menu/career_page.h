#pragma once
#include "game/menu/menu_page.h"

namespace game {

class CareerPage : public MenuPage {
protected:
    void fill() override;
};

}  // namespace game
