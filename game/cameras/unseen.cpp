#include "game/cameras/unseen.h"

#include <algorithm>

namespace game {

void Unseen::hide(const Object& who) {
    if (who_ != &who) give_back();
    who_ = &who;
    for (Drawable* part : who.find_all<Drawable>()) {
        if (part->look().layers == HIDE_LAYER) continue;
        std::erase_if(parts_, [part](const Part& it) { return !it.what || it.what == part; });
        parts_.push_back({part, part->look().layers});
        part->change().layers = HIDE_LAYER;
    }
}

void Unseen::give_back() {
    for (const Part& part : parts_)
        if (part.what) part.what->change().layers = part.before;
    parts_.clear();
    who_ = nullptr;
}

}  // namespace game
