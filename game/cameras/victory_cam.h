#pragma once
// Circles the winner, who is put where the player stands, and then calls back. A click ends it early.
#include <functional>

#include "engine/scene/view.h"
#include "game/shared/screens.h"

namespace engine {
class Label;
}

namespace game {
using namespace engine;

class Player;
class SkinModel;

class VictoryCam : public Object {
public:
    static constexpr float TIME = 6.5f;  // [s]

    VictoryCam(Player& player, std::function<void()> on_done)
        : player_(player), on_done_(std::move(on_done)) {}
    void enter() override;
    void frame(float dt) override;
    bool leftover_input(const InputEvent& event) override;

private:
    void _give_gun();
    bool skip();  // by a click or Esc; not at once, when the player may still be pressing something
    void _finish();
    static void show_hud(bool on);

    OpenScreen screen_{Screen::victory, [this] { return skip(); }};
    Player& player_;
    std::function<void()> on_done_;
    Camera* camera_ = nullptr;
    SkinModel* _hero = nullptr;
    Label* _label = nullptr;
    Vec3 _center{0};  // where the winner stands
    float _a0 = 0, t_ = 0;
    bool done_ = false;
};

}  // namespace game
