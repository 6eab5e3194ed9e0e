#pragma once
// A wide turn high over the island while the planes come in. It ends at the player's own eyes.
#include "engine/scene/view.h"
#include "game/shared/screens.h"

namespace game {
using namespace engine;

class Player;

class IntroCam : public Object {
public:
    static constexpr float TIME = 6, BLEND = 1.4f;  // [s]

    explicit IntroCam(Player& player) : player_(player) {}
    void enter() override;
    void frame(float dt) override;
    bool leftover_input(const InputEvent& event) override;

private:
    bool skip();  // by a click or Esc; not at once, when the player may still be pressing something
    void _finish();

    OpenScreen screen_{Screen::opening, [this] { return skip(); }};
    Player& player_;
    Camera* camera_ = nullptr;
    float _a0 = 0, t_ = 0;
    bool done_ = false;
};

}  // namespace game
