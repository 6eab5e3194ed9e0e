#pragma once
#include "game/menu/menu_page.h"

namespace game {

class OperatorPage : public MenuPage {
protected:
    void fill() override;
};

}  // namespace game
