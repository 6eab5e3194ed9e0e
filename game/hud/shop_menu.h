#pragma once
// What all shops on the screen have in common: while one is open, the pointer is free and the soldier stands still.
#include "engine/ui/control.h"
#include "game/shared/screens.h"
#include "game/shared/shop.h"

namespace game {

class Player;

class ShopMenu : public Control, public ShopScreen {
public:
    explicit ShopMenu(Player& player) : player(player) {}
    Player& player;  // outlives the shop

    void open() override;
    void close() override;

    void enter() override;
    void leave() override;
    void animate(float dt) override;
    bool early_input(const InputEvent& event) override;

protected:
    virtual void _refresh() = 0;  // in every frame while it is shown
    OpenScreen screen_{Screen::shop};
};

}  // namespace game
