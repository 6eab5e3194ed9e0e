#include "game/shared/screens.h"

#include <algorithm>

#include "engine/tree/game.h"

namespace game {
namespace {

// What an open screen takes from the rest of the game.
enum : unsigned {
    kHands = 1,
    kFeet = 2,
    kHud = 4,
    kTexts = 8,
    kMarks = 16,
    kCorner = 32,   // where the small map lies
    kCameras = 64,  // their texts
    kPlayer = kHands | kFeet,
    kPicture = kHud | kTexts | kMarks | kCorner,
};

unsigned taken_by(Screen what) {
    switch (what) {
        case Screen::over: return kPlayer;
        case Screen::replay: return 0;
        case Screen::opening: return kPlayer;
        case Screen::victory: return kPlayer | kPicture;
        case Screen::map: return kTexts | kCorner;
        case Screen::table: return kTexts;
        case Screen::chat: return kPlayer;
        case Screen::bag: return kHands | kPicture;
        case Screen::shop: return kPlayer | kPicture;
        case Screen::pause:
        case Screen::end:
        case Screen::settings: return kPlayer | kCameras;  // the HUD shines through
    }
    return 0;
}

}  // namespace

Screens& Screens::current() { return engine::Game::current().scene_state<Screens>(); }

Screens::~Screens() {
    for (OpenScreen* it : open_) it->list_ = nullptr;
}

bool Screens::is_open(Screen what) const {
    return std::ranges::any_of(open_, [what](const OpenScreen* it) { return it->what == what; });
}

bool Screens::taken(unsigned what) const {
    return std::ranges::any_of(open_, [what](const OpenScreen* it) { return taken_by(it->what) & what; });
}

bool Screens::may_act() const { return !taken(kHands); }
bool Screens::may_walk() const { return !taken(kFeet); }
bool Screens::may_draw_hud() const { return !taken(kHud); }
bool Screens::may_draw_texts() const { return !taken(kTexts); }
bool Screens::may_draw_marks() const { return !taken(kMarks); }
bool Screens::corner_is_free() const { return !taken(kCorner); }
bool Screens::may_draw_cameras() const { return !taken(kCameras); }

void OpenScreen::open() {
    if (list_) return;
    list_ = &Screens::current();
    auto& all = list_->open_;
    all.insert(std::ranges::upper_bound(all, what, {}, &OpenScreen::what), this);
}

void OpenScreen::close() {
    if (!list_) return;
    std::erase(list_->open_, this);
    list_ = nullptr;
}

}  // namespace game
