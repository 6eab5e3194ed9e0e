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
    Turntable() { pointer = Pointer::stops; }  // a drag over it turns the thing, also through what ignores it
    void enter() override;

    // Its place stands `right` of the middle by that share of the width, whatever the size.
    void look(float fov, Vec3 from, Vec3 at, float right = 0);
    void prize_light();  // for things that float before the page; the ground shows through
    // `make` puts it under the pivot, once the files are read; what is there stays for a moment meanwhile. The same key
    // changes nothing, so it turns on. An empty one takes it away.
    void show(std::string key, std::vector<std::string> files, std::function<void(Placed& pivot)> make);
    float spin = 0, tilt = 0;                 // [rad]
    float speed = 0.45f;                      // [rad/s]; it rests while the button is held
    float most_tilt = 0;                      // that a drag gives, either way
    std::function<void(Placed& pivot)> pose;  // each frame; else it turns by spin and tilt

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
    std::function<void(Placed&)> make_;  // until it is done
    float waited_ = 0;                   // [s] for the files
};

// Its middle comes to its parent's origin. Returns its size.
Vec3 center(Placed& model);
// The same, and the parent is scaled so that the largest side gets this size.
void fit(Placed& model, float size);

}  // namespace game
