#pragma once
// What can be heard. Players are objects; engine/audio gives the audible ones a voice of the sound card, and without
// a sound card all calls still work.
//
//     auto engine = make<SoundPlayer3D>();
//     engine->sound = ..., engine->reference_distance = 8, engine->largest_distance = 170;
//     car.add(std::move(engine)).play();
#include <deque>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/sound.h"
#include "engine/tree/game.h"
#include "engine/tree/placed.h"

namespace engine {

struct SoundBus {
    std::string name;
    float volume_db = 0;
    float low_pass = 0;  // [Hz] 0: open
    bool low_pass_on = true;
};

// A sound without a place; also the base of those that have one. Volume, pitch and bus may change while it plays; a
// new `sound` is taken by the next play().
class SoundPlayer : public Placed {
public:
    SoundPtr sound;
    float volume_db = 0;  // up to +8
    float pitch = 1;
    std::string bus;            // empty: the main one
    int most_voices = 1;        // playing beyond that number cuts the oldest one
    bool frees_itself = false;  // once the sound has ended or was stopped

    void play(float from = 0);  // seconds; outside the tree it waits until it is added
    void stop();
    bool playing() const { return !voices_.empty(); }

    struct Voice {
        SoundPtr sound;
        double position;  // [s]; goes on while it cannot be heard
        uint64_t number;
        bool begins = true;  // no frame has passed yet
    };
    const std::vector<Voice>& voices() const { return voices_; }
    void enter() override;
    void leave() override;

private:
    friend class Hearing;
    std::vector<Voice> voices_;
    std::optional<float> waits_from_;
};

class SoundPlayer3D : public SoundPlayer {
public:
    float reference_distance = 6;  // loudness falls as reference / distance
    float largest_distance = 60;   // silent from there on
    float damping_db = 12;         // that high tones lose on the way to largest_distance

    float loudness_at(float distance) const;
};

class Hearing : public System {
public:
    static Hearing& of_current();
    SoundBus& bus(std::string_view name);  // made at its first use, into the main one
    SoundBus& main() { return buses_.front(); }
    const std::deque<SoundBus>& buses() const { return buses_; }
    const std::vector<SoundPlayer*>& players() const { return players_; }
    static std::optional<Transform>
    listener();                    // the current camera; without one only sounds without a place are heard
    void draw(float dt) override;  // moves the voices on, and frees the players that have ended

private:
    friend class SoundPlayer;
    std::deque<SoundBus> buses_{SoundBus{}};  // a deque, since callers keep references to it
    std::vector<SoundPlayer*> players_;
};

}  // namespace engine
