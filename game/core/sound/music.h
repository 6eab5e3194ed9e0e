#pragma once
// The menu's track, the tension layer of a match and the piece at its end, on a bus of their own. One object, made
// by the settings service. Without it, without a track or without a display nothing plays.
#include <string>
#include <string_view>

#include "engine/scene/sound.h"
#include "engine/tree/timing.h"

namespace game {
using namespace engine;

class Music : public Object {
public:
    static constexpr float FADE = 2.5f;  // [s]
    static constexpr float TENSION_DB = -9;

    static void set_volume(float level);  // linear
    static void menu();
    static void stop();
    static void tension(bool on);  // may be called in every frame
    static void finish(bool won);

    void ready() override;

private:
    struct Channel {
        SoundPlayer* player = nullptr;
        std::string track;
        Running fade;
        bool ending = false;  // the fade ends in a stop

        void start(std::string_view name, bool loops, float volume_db);
        // Replaces a fade that is under way.
        void fade_to(float volume_db, float seconds, bool then_stop = false);
        void silence();
    };
    static Music* heard();  // null where nobody can hear it
    void play(std::string_view name, bool loops, float volume_db);
    void end_tension();

    Channel main_, tension_;
    bool tense_ = false;
};

}  // namespace game
