#pragma once
// How subsystems reach one another without knowing each other (interfaces, found by a service locator). A seam is a
// small class with neutral answers. A class that knows better derives from it, and answers for as long as it lives:
//
//     void Hud::enter() { HudCalls::make_current(); }      // anywhere: HudCalls::current().flash_blind(2);
//
// Callers need not ask first whether there is one. Where it matters, `present()` says so.
#include "engine/base/math.h"
#include "engine/tree/game.h"

namespace game {
using namespace engine;

// Scene: a new match begins without one; game: it outlives the match.
enum class Lasts : uint8_t { scene, game };

template <class T, Lasts lasts = Lasts::scene>
class Seam {
public:
    Seam() = default;
    Seam(const Seam&) = delete;

    static T& current() {
        Place& here = place();
        return here.now ? *here.now : here.neutral;
    }
    static bool present() { return place().now != nullptr; }
    void make_current() {
        step_down();
        Place& here = place();
        if (here.now) here.now->Seam::step_down();
        here.now = static_cast<T*>(this);
        place_ = &here;
    }
    void step_down() {  // happens by itself when the object ends
        if (place_) place_->now = nullptr;
        place_ = nullptr;
    }

protected:
    ~Seam() { step_down(); }

private:
    struct Place {
        T neutral;
        T* now = nullptr;
        ~Place() {
            if (now) now->Seam::place_ = nullptr;
        }
    };
    static Place& place() {
        Game& game = Game::current();
        if constexpr (lasts == Lasts::scene)
            return game.scene_state<Place>();
        else
            return game.state<Place>();
    }
    Place* place_ = nullptr;
};

}  // namespace game
