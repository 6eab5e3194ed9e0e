#pragma once
// The kill cam: turns to the killer, shows the last seconds through the killer's eyes, and then follows the killer
// until the time is up. The player may skip it, or report the killer.
#include <functional>

#include "game/cameras/recorder.h"
#include "game/cameras/unseen.h"
#include "game/cameras/watched_hands.h"

namespace game {

class Player;

class DeathCam : public Object {
public:
    static constexpr float LOOK_TIME = 0.9f, REPLAY_TIME = 4, LIVE_TIME = 2.5f;  // [s]
    static constexpr float TIME = LOOK_TIME + REPLAY_TIME + LIVE_TIME;
    // [s] of LIVE_TIME for which the replay still runs on, so that the last thing it shows is the shot that killed.
    static constexpr float HIT_TIME = 0.5f;

    DeathCam(Player& victim, Placed& killer, std::string_view weapon, bool headshot,
             const Recorder& recorder);

    Player& victim;
    const Ref<Placed> killer;
    const std::string weapon_name;
    const bool headshot;
    bool reported = false;
    float left() const { return clamp01(1 - t_ / TIME); }  // 1 to 0
    float time() const { return t_; }
    bool in_replay() const;
    bool done() const { return done_; }

    Signal<> finished;  // announced once, however it ends; the player's camera is back by then
    void _finish();

    void enter() override;
    void leave() override;
    void frame(float dt) override;

private:
    bool is_over() const;
    Vec3 head_point() const;
    void turn();
    void _replay(float dt);
    void show_drive(const Moment& seen);
    void show_hit(const Moment& seen, bool fired, float dt);
    void _end_replay();
    void follow(float dt);
    void report();

    const Recorder& recorder_;
    const float _death_t;  // [s] of the recorder's clock at the death
    History _rec_k, _rec_v;
    float t_ = 0;
    bool done_ = false;
    Camera* camera_ = nullptr;
    Transform _from;           // the dead player's eyes
    Vec3 _pos{0};              // of the camera that follows
    std::optional<Vec3> eye_;  // in the killer's space; none before the replay
    std::unique_ptr<WatchedHands> hands_;
    Unseen unseen_, unseen_car_;
    Placed* car_ = nullptr;  // the killer's car, as it drove then
    MeshObject *_ghost = nullptr, *_tracer = nullptr;
    float _tracer_t = 0;  // [s] that the tracer is still seen
};

}  // namespace game
