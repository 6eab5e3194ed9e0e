#pragma once
// Notes which steps of a match's start are done: in the loading trail, and with PLAXEN_TEMPOS also on the console,
// with their times.
#include <string>
#include <string_view>

#include "engine/base/clock.h"
#include "engine/base/printf_text.h"
#include "engine/scene/window.h"
#include "game/shared/loading.h"

namespace game {

class StartTrail {
public:
    void done(std::string_view stage) {
        Loading::current().passo("depois de: " + std::string(stage));
        const int64_t now = Clock::milliseconds();
        if (Machine::variable_set("PLAXEN_TEMPOS"))
            std::puts(printf_text("  [tempo] %-22s %d ms", stage, now - began_).c_str());
        began_ = now;
    }

private:
    int64_t began_ = Clock::milliseconds();
};

}  // namespace game
