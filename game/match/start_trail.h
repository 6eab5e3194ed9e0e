#pragma once
// What of a match's start is done: the loading trail keeps it, and with PLAXEN_TEMPOS the console tells how long it took.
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
