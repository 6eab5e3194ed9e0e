#pragma once
// What can be heard. Players are objects; engine/audio gives the audible ones a voice of the card, and without a sound
// card all calls work.
#include <string>
#include <vector>

#include "engine/data/sound.h"
#include "engine/tree/game.h"
#include "engine/tree/placed.h"

namespace engine {

struct SoundBus {
    std::string name;
    float volume_db = 0;
    float low_pass = 0;                  // Hz; 0: open
    bool low_pass_on = true;
};

// Sounds without a place; also the base of those that have one.
class SoundPlayer : public Placed {
public:
    SoundPtr sound;
    float volume_db = 0;                 // up to +8
    float pitch = 1;
    std::string bus;                     // empty: the main one
    int most_voices = 1;                 // playing again past them cuts the oldest
    bool frees_itself = false;           // at the end of its sound

    void play(float from = 0);           // seconds
    void stop();
    bool playing() const { return !voices_.empty(); }

    struct Voice {
        SoundPtr sound;
        double position;                 // seconds; goes on while nobody hears it
        uint64_t number;
    };
    const std::vector<Voice>& voices() const { return voices_; }
    void enter() override;
    void leave() override;

private:
    friend class Hearing;
    std::vector<Voice> voices_;
    bool plays_when_ready_ = false;
};

class SoundPlayer3D : public SoundPlayer {
public:
    float reference_distance = 6;        // loudness falls as reference / distance
    float largest_distance = 60;         // silent from there on
    float damping_db = 12;               // above 6,000 Hz, with distance
};

class Hearing : public System {
public:
    Hearing();
    static Hearing& of_current() { return Game::current().state<Hearing>(); }
    SoundBus& bus(const std::string& name);      // made at its first use, into the main one
    SoundBus& main() { return buses_.front(); }
    const std::vector<SoundBus>& buses() const { return buses_; }
    std::vector<SoundPlayer*> players;
    Transform listener() const;                  // the current camera
    void draw(float dt) override;                // moves the voices on; frees what has ended

private:
    std::vector<SoundBus> buses_;
};

}  // namespace engine
