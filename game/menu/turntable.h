#pragma once
// One thing, turning before its own camera: the stage of the menu's pages.
//
//     Turntable& stage = add<Turntable>();
//     stage.look(28, {0, 0.1f, -4.2f}, Vec3(0), 0.08f);
//     stage.prize_light();
//     stage.show("carro|brasa", {}, [](Placed& pivot) { fit(pivot.add(vehicle_model("carro", "brasa")), 2.1f); });
#include <functional>
#include <string>
#include <vector>

#include "engine/ui/controls.h"

namespace game {
using namespace engine;

class Turntable : public ViewBox {
public:
    // A drag over it turns the thing, even where a control lies over it that ignores the pointer.
    Turntable() { pointer = Pointer::stops; }
    void enter() override;

    // The thing stands `right` of the middle by that share of the width, at any size of the window.
    void look(float fov, Vec3 from, Vec3 at, float right = 0);
    void prize_light();  // for things that float before the page; the ground behind stays visible
    // `make` puts the thing under the pivot once the files are read; the old thing stays until then. The same key
    // changes nothing, so the thing turns on. An empty key takes it away.
    void show(std::string key, std::vector<std::string> files, std::function<void(Placed& pivot)> make);
    float spin = 0, tilt = 0;  // [rad]
    float speed = 0.45f;       // [rad/s]; it rests while the button is held
    float most_tilt = 0;       // [rad] up or down to which a drag may tilt it
    // Called in each frame; without it the thing turns by spin and tilt.
    std::function<void(Placed& pivot)> pose;

    View& stage() const { return *view; }

    bool pointer_event(const InputEvent& event, Vec2 at) override;
    void layout() override;
    void animate(float dt) override;

private:
    void aim();
    void put_there();

    Camera* camera_ = nullptr;
    Placed* pivot_ = nullptr;
    Vec3 from_{0, 0, -4.2f}, at_{0};
    float right_ = 0;
    std::string key_;
    std::vector<std::string> files_;
    std::function<void(Placed&)> make_;  // empty once it has been called
    float waited_ = 0;                   // [s] for the files
};

// Moves its middle to the parent's origin. Returns its size.
Vec3 center(Placed& model);
// The same, and scales the parent so that the largest side gets this size.
void fit(Placed& model, float size);

}  // namespace game
