#pragma once
// Pictures of guns for the HUD and the menus, each drawn once a run, one after the other.
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/view.h"

namespace game {
using namespace engine;

class WeaponPortrait : public Object {
public:
    static constexpr IVec2 SIZE{400, 150};  // pixels
    // Null while it is being drawn: ask again in the next frame and show the vector icon meanwhile. Null for
    // ever for what is no gun, or when there is no display.
    static TexturePtr get_tex(std::string_view weapon, std::string_view optic = {},
                              std::string_view skin = {});

    static size_t left();  // that are still to be drawn

    void frame(float dt) override;

private:
    struct Job {
        std::string key, weapon, optic, skin;
        int tries_left = 3;
    };
    void shoot(const Job& job);
    void take(Image picture);

    std::vector<Job> queue_;
    Ref<View> view_;  // of the first in the queue
};

}  // namespace game
