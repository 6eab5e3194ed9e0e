/*
 * Passes each build step on to the map's progress callback and times it for the console; starting
 * one step reports the one before.
 */
#include "game/maps/played/build_steps.h"

#include <fmt/format.h>

#include "engine/base/clock.h"
#include "engine/scene/window.h"

namespace game {

void BuildTimes::begin(std::string_view text) {
    tell();
    text_ = text;
    began_ = Clock::milliseconds();
}

// An empty text means that nothing has begun, so the first begin prints nothing.
void BuildTimes::tell() const {
    if (!text_.empty() && Machine::variable_set("PLAXEN_TEMPOS"))
        fmt::print("  [tempo] {:<34} {} ms\n", text_, Clock::milliseconds() - began_);
}

void BuildSteps::_step(float share, std::string_view text) {
    times_.begin(text);
    if (map_.on_progress) map_.on_progress(share, text);
}

}  // namespace game
