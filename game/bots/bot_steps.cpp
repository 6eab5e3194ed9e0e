// What is heard of a bot's feet: each strike in its clip, or one every so many metres where no clip tells.
#include "game/bots/bot.h"
#include "game/core/sound/sfx.h"
#include "game/player/body/player_rules.h"
#include "game/shared/luck.h"
#include "game/shared/mode.h"
#include "game/shared/network.h"
#include "game/weapons/combat.h"
#include "game/worldkit/ground_marks.h"

namespace game {
namespace {

struct Strikes {
    std::string_view clip;
    float first, second;  // shares of the clip
};
constexpr Strikes STEP_PHASES[] = {
    {"Run_F", 0.15f, 0.65f},    {"Run_B", 0.13f, 0.65f},    {"Run_FL", 0.47f, 0.97f},
    {"Run_FR", 0.43f, 0.93f},   {"Run_BL", 0.13f, 0.65f},   {"Run_BR", 0.47f, 0.97f},
    {"Run_L", 0.08f, 0.58f},    {"Run_R", 0.05f, 0.55f},    {"Sprint_F", 0.45f, 0.95f},
    {"Walk_F", 0.38f, 0.88f},   {"Walk_B", 0.2f, 0.7f},     {"Walk_FL", 0.38f, 0.88f},
    {"Walk_FR", 0.38f, 0.88f},  {"Walk_BL", 0.2f, 0.7f},    {"Walk_BR", 0.2f, 0.7f},
    {"Walk_L", 0.48f, 0.98f},   {"Walk_R", 0.25f, 0.75f},   {"Crouch_F", 0.4f, 0.9f},
    {"Crouch_B", 0.15f, 0.65f}, {"Crouch_L", 0.15f, 0.65f}, {"Crouch_R", 0.45f, 0.95f},
};

bool passed(float mark, float before, float now) {
    return now >= before ? mark > before && mark <= now : mark > before || mark <= now;
}

}  // namespace

// No message says whether a fighter of another machine touches the ground. But one that jumps or falls rises and
// sinks faster than on any stairs.
bool Bot::treads() const {
    if (!puppet) return is_on_floor();
    const Posture posture = posture_of(*this);
    return (posture == Posture::stands || posture == Posture::crouches) && !is_skydiving() &&
           std::abs(velocity.y) < 0.5f + 0.8f * flat_speed();
}

void Bot::footsteps(float dt) {
    const float speed = flat_speed(), quiet = Mode::current().quiet_speed;
    if (_lod_div >= 4 || !treads() || speed < 1 || Network::current().dedicated()) return;
    if (quiet > 0 && (speed < quiet || is_crouching)) return;

    const BotBody::Phase phase = body->phase();
    const auto* strikes = std::ranges::find(STEP_PHASES, phase.clip, &Strikes::clip);
    if (_lod_div == 1 && body->has_rifle_anims() && strikes != std::end(STEP_PHASES)) {
        if (phase.clip == steps_.clip && (passed(strikes->first, steps_.phase, phase.at) ||
                                          passed(strikes->second, steps_.phase, phase.at)))
            play_step(speed);
        steps_ = {0, strikes->clip, phase.at};
        return;
    }
    steps_.clip = {};
    steps_.way += speed * dt;
    if (steps_.way < (speed > 4.5f ? 2.2f : 1.7f)) return;
    steps_.way = 0;
    play_step(speed);
}

void Bot::play_step(float speed) {
    if (to_camera() > 61) return;
    if (!steps_player_) {
        steps_player_ = &add<SoundPlayer3D>();
        steps_player_->reference_distance = 12, steps_player_->largest_distance = 60;
        steps_player_->most_voices = 2;
    }
    const bool runs = speed > 3.2f && !is_crouching;
    const std::string ground = Sfx::surface_at(*this, feet());
    left_foot_ = !left_foot_;
    if (to_camera() < 50) GroundMarks::foot(*this, ground, forward(), left_foot_ ? -1 : 1);
    steps_player_->sound = Sfx::step(ground, runs);
    if (!steps_player_->sound) steps_player_->sound = Combat::step_sound();
    steps_player_->volume_db = (is_crouching ? -1.0f : speed > 4.5f ? 10.0f : 7.0f) + PlayerRules::PASSOS_DB;
    steps_player_->pitch = luck(0.94f, 1.06f);
    Sfx::spatial(*steps_player_, feet());
    steps_player_->play();
}

}  // namespace game
