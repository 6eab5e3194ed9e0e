#pragma once
// Circles the winner, who is put where the player stands, and then calls back. A click ends it early.
#include <functional>

#include "engine/scene/view.h"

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
    void leave() override;
    void frame(float dt) override;
    bool leftover_input(const InputEvent& event) override;

private:
    void _give_gun();
    void _finish();
    static void show_hud(bool on);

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
