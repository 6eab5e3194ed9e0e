#include "game/shared/screens.h"

#include <algorithm>
#include <ranges>

namespace game {
namespace {

// What an open screen takes from the rest of the game.
enum : unsigned {
    kPointer = 1,  // the mouse points
    kHands = 2,
    kFeet = 4,
    kHud = 8,
    kTexts = 16,
    kMatch = 32,  // all of it
    kPlayer = kHands | kFeet,
    kPicture = kHud | kTexts,
    kMenu = kPointer | kPlayer | kMatch,  // the HUD shines through
};

unsigned taken_by(Screen what) {
    switch (what) {
        case Screen::over: return kPlayer;
        case Screen::opening: return kPlayer;
        case Screen::map: return kTexts;
        case Screen::table: return kTexts;
        case Screen::bag: return kPointer | kHands | kPicture;
        case Screen::chat: return kPlayer;
        case Screen::victory: return kPlayer | kPicture;
        case Screen::shop: return kPointer | kPlayer | kPicture;
        case Screen::pause: return kMenu;
        case Screen::end: return kMenu;
        case Screen::main_menu: return kMenu;
        case Screen::settings: return kMenu;
        case Screen::touch_layout: return kMenu;
    }
    return 0;
}

}  // namespace

Screens& Screens::current() { return Game::current().scene_state<Screens>(); }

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
bool Screens::in_menu() const { return taken(kMatch); }

bool Screens::escape(const InputEvent& event) const {
    if (!Input::of_current().presses(event, "toggle_mouse")) return false;
    for (const OpenScreen* it : open_ | std::views::reverse)
        if (it->what != Screen::map && it->what != Screen::table)  // which end with their keys
            return it->back_ && it->back_();
    return false;
}

void Screens::set_pointer() const {
    Input::of_current().set_pointer(taken(kPointer) ? Input::Pointer::free : Input::Pointer::captured);
}

OpenScreen::~OpenScreen() {  // the pointer is the next scene's
    if (list_) std::erase(list_->open_, this);
}

void OpenScreen::open() {
    if (list_) return;
    list_ = &Screens::current();
    auto& all = list_->open_;
    all.insert(std::ranges::upper_bound(all, what, {}, &OpenScreen::what), this);
    list_->set_pointer();
}

void OpenScreen::close() {
    if (!list_) return;
    std::erase(list_->open_, this);
    std::exchange(list_, nullptr)->set_pointer();
}

bool OpenScreen::on_top() const { return list_ && list_->open_.back() == this; }

}  // namespace game
