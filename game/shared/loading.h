#pragma once
// The screen over a match that is being built, as the builders report to it. The mode opens it; it closes by
// itself once the mode plays.
#include <cstdint>
#include <string_view>

#include "game/shared/seam.h"

namespace game {

constexpr int64_t WARM_UP_TIME = 20'000;  // [µs] of a frame behind that screen, for whatever is made ready

class Loading : public Seam<Loading> {
public:
    virtual ~Loading() = default;
    virtual void set_progress(float /*share*/, std::string_view /*stage*/) {}  // never falls back
    virtual void passo(std::string_view /*part of a long stage*/) {}           // into the loading trail
    virtual void show_world() {}  // it is drawn behind the screen from now on; before, nobody draws it
};

}  // namespace game
