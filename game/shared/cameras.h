#pragma once
// The cameras beside the player's own. Modes wait for them; without them everything goes on at once.
#include <functional>
#include <string_view>

#include "game/shared/seam.h"

namespace game {

class Fighter;

class Cameras : public Seam<Cameras> {
public:
    virtual ~Cameras() = default;
    // The player has just been killed; the mode is told of it afterwards.
    virtual void show_kill_cam(Object* /*killer*/, std::string_view /*weapon*/, bool /*headshot*/) {}
    virtual void after_kill_cam(std::function<void()> then) { then(); }  // at once when none runs
    virtual void show_intro() {}
    virtual void show_victory(std::function<void()> then) { then(); }
    virtual bool spectate() { return false; }  // false: there is nobody to watch
    virtual void stop_spectating() {}
    virtual Fighter* watched() const { return nullptr; }
};

}  // namespace game
