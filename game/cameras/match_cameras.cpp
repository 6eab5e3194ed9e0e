#include "game/cameras/match_cameras.h"

#include "engine/scene/graphics.h"
#include "engine/scene/resources.h"
#include "game/cameras/death_cam.h"
#include "game/cameras/intro_cam.h"
#include "game/cameras/spectator.h"
#include "game/cameras/victory_cam.h"
#include "game/player/body/fp_arms.h"
#include "game/player/body/skins.h"
#include "game/player/player.h"
#include "game/shared/mode.h"
#include "game/shared/mode_events.h"

namespace game {

void MatchCameras::enter() {
    Cameras::make_current();
    recorder_ = &add<Recorder>();
    ModeEvents::current().killed.connect(*this, [this](const Kill& kill) {
        if (spectator_) spectator_->on_kill(kill.killer, kill.victim);
    });
    if (!Graphics::has_display()) return;
    for (const std::string& skin : Skins::available())  // any fighter may be watched through their own eyes
        request(FPArms::path_for(skin));
}

// --- the kill cam ------------------------------------------------------------------------------------------

void MatchCameras::show_kill_cam(Object* killer, std::string_view weapon, bool headshot) {
    auto* who = dynamic_cast<Placed*>(killer);
    if (Mode::current().state != Mode::State::PLAYING || !who || who->freed() || !who->inside() ||
        who == &player_)
        return;
    if (kill_cam_) kill_cam_->_finish();
    kill_cam_ = &add<DeathCam>(player_, *who, weapon, headshot, *recorder_);
}

void MatchCameras::after_kill_cam(std::function<void()> then) {
    if (!kill_cam_ || kill_cam_->done()) return then();
    kill_cam_->finished.connect(*this, std::move(then), ++waiting_);
}

// --- the spectator -----------------------------------------------------------------------------------------

bool MatchCameras::spectate() {
    if (kill_cam_) kill_cam_->_finish();  // calls that waited for it may have begun already
    if (!spectator_) spectator_ = &add<Spectator>(player_);
    if (!spectator_->target) stop_spectating();
    return watched();
}

void MatchCameras::stop_spectating() {
    if (!spectator_) return;
    spectator_->free();
    spectator_ = nullptr;
    player_.camera->make_current();
}

Fighter* MatchCameras::watched() const { return spectator_ ? spectator_->target.get() : nullptr; }

// --- the beginning and the end -----------------------------------------------------------------------------

void MatchCameras::show_intro() {
    if (player_.camera->is_current()) add<IntroCam>(player_);
}

void MatchCameras::show_victory(std::function<void()> then) { add<VictoryCam>(player_, std::move(then)); }

}  // namespace game
