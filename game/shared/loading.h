#pragma once
// The screen over a match that is being built, as the builders report to it. The mode opens it; it closes by itself
// once the mode plays.
#include <cstdint>
#include <string_view>

#include "game/shared/seam.h"

namespace game {

constexpr int64_t WARM_UP_TIME = 20'000;  // [µs] of a frame behind that screen, for whatever is made ready

class Loading : public Seam<Loading> {
public:
    virtual ~Loading() = default;
    virtual void set_progress(float /*share*/, std::string_view /*stage*/) {}  // the bar never falls back
    virtual void passo(std::string_view /*part of a long stage*/) {}           // into the loading trail
    // From now on the world is drawn behind the screen; before that it is not drawn at all.
    virtual void show_world() {}
};

}  // namespace game
