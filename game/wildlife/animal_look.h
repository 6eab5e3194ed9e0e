#pragma once
// How an animal is seen, and how it moves its legs: a model with clips, one without, or boxes where there is none.
//
//     AnimalLook& look = cow.add(AnimalLook::of("vaca"));
//     look.stride(0.6f, dt);                                  // [m/s], each frame
#include <memory>
#include <string_view>
#include <vector>

#include "engine/anim/anim.h"
#include "engine/scene/drawable.h"

namespace game {
using namespace engine;

class AnimalLook : public Placed {
public:
    static std::unique_ptr<AnimalLook> of(std::string_view kind);
    // With its clips, as long (or, without any, as high) as `size`; null where the file is missing.
    static std::unique_ptr<AnimalLook> _real_model(std::string_view path, float size);

    ClipPlayer* anim = nullptr;
    void stride(float speed, float dt);
    void play(std::string_view clip, float dt, float speed = 1);
    void rest();  // it is dead

private:
    static std::unique_ptr<AnimalLook> _box_model(std::string_view kind, bool white_hen);
    void _fit_static(Placed& model, float size);
    void swing_legs(float speed, float dt);
    std::string_view idle_anim_ = "Pastar";  // the clip in which it stands until it has walked again
    std::vector<MeshObject*> legs_;
    float leg_ = 0;    // [m] how long they are, of a model
    float phase_ = 0;  // [rad] of its gait
};

}  // namespace game
