#pragma once
// The cameras of a match for this machine's player: the kill cam, the spectator's, the opening and the victory. One
// of them has the view at a time, and gives it back to the player's own camera.
#include "game/cameras/recorder.h"
#include "game/shared/cameras.h"

namespace game {

class DeathCam;
class IntroCam;
class Player;
class Spectator;
class VictoryCam;

class MatchCameras : public Object, public Cameras {
public:
    explicit MatchCameras(Player& player) : player_(player) {}

    void show_kill_cam(Object* killer, std::string_view weapon, bool headshot) override;
    void after_kill_cam(std::function<void()> then) override;
    void show_intro() override;
    void show_victory(std::function<void()> then) override;
    bool spectate() override;
    void stop_spectating() override;
    Fighter* watched() const override;

    void enter() override;

private:
    Player& player_;
    Recorder* recorder_ = nullptr;
    Ref<DeathCam> kill_cam_;
    Ref<Spectator> spectator_;
    int waiting_ = 0;  // numbers the calls that wait for the kill cam
};

}  // namespace game
