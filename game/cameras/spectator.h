#pragma once
// Watches the living for a player who is out of play: from behind a shoulder, which the mouse can circle, or through
// their eyes. People come first, then bots. When the watched fighter falls, the killer is watched instead, where
// that is allowed.
#include <deque>

#include "game/cameras/unseen.h"
#include "game/cameras/watched_hands.h"

namespace engine {
class Column;
class Label;
}  // namespace engine

namespace game {

class Player;

class Spectator : public Object {
public:
    // [s] by which the view through the eyes of another machine's fighter is late
    static constexpr float BUFFER = 0.15f;

    explicit Spectator(const Player& player) : player_(player) {}
    Ref<Fighter> target;
    void on_kill(Object* killer, const Fighter& victim);
    static bool& first_person();  // the player's choice, kept until the program ends

    void enter() override;
    void leave() override;
    void frame(float dt) override;
    bool leftover_input(const InputEvent& event) override;

private:
    std::vector<Fighter*> _candidates() const;
    void _pick(int step, const Fighter* preferred = nullptr);
    void next_after_death(float dt);
    void place_words();
    void tell();
    void _snap();
    void _mark(Fighter* who);

    // --- from behind ---------------------------------------------------------------------------------------
    struct Place {
        Vec3 eye{0}, look{0};
    };
    Place _rig() const;
    void third_person(float dt);

    // --- through a fighter's eyes --------------------------------------------------------------------------
    struct Eyes {
        float at = 0;  // [s]
        Vec3 feet{0};
        float yaw = 0, pitch = 0;
    };
    Eyes seen_now() const;
    Eyes _buffered(float t) const;
    void _first_person(float dt);
    bool aims() const;

    const Player& player_;
    Camera* camera_ = nullptr;
    Column* words_ = nullptr;
    Vec2 placed_for_{0};  // the window's size
    Label* status_ = nullptr;
    std::unique_ptr<WatchedHands> hands_;
    Unseen unseen_;
    Ref<Fighter> _marked;
    float _switch_t = 0;  // [s] since the watched fighter fell
    Ref<Fighter> _last_killer;
    Place now_;
    float _orbit_yaw = 0, _orbit_pitch = 0;
    Vec3 _eye{0};
    Vec3 _eye_at = shape_of(Posture::stands).leaning(0);  // in the space of who is watched
    float _yaw = 0, _pitch = 0;
    float _clock = 0;
    std::deque<Eyes> _buf;
};

}  // namespace game
