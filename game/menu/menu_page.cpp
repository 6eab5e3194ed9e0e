/*
 * Opens a page, fills it and closes it, with contents_ as the sign that it is open. open() lets
 * opened() add what stays, then renew() makes the contents; once the fade, if there is one, has
 * ended, cover() counts the hall as covered in Graphics. close() has keep() read the contents,
 * takes that count back and then frees them.
 */
#include "game/menu/menu_page.h"

#include <map>

#include "engine/scene/graphics.h"

namespace game {

constexpr float kFade = 0.16f;  // [s]

void MenuPage::build(const MenuKit& kit) {
    kit_ = kit;
    if (is_open()) renew();
}

void MenuPage::open() {
    if (is_open()) return reopened();
    set_visible(true);
    opened();
    renew();
    if (!fades()) return cover();
    set_opacity(0);
    fade_ = Tween(*this)
                .run(kFade, Curve::linear, [this](float shown) { set_opacity(shown); })
                .then([this] { cover(); })
                .running();
}

void MenuPage::close() {
    if (!is_open()) return;
    keep();
    fade_.stop();
    uncover();
    empty();
    closed();
    set_visible(false);
}

void MenuPage::renew() {
    std::map<std::string, float> offsets;
    if (contents_) {
        keep();
        for (const ScrollArea* area : contents_->find_all<ScrollArea>()) offsets[area->name] = area->offset();
        contents_->free_now();
    }
    contents_ = &add<Control>();
    contents_->pointer = Pointer::ignored;
    contents_->fill_parent();
    fill();
    for (ScrollArea* area : contents_->find_all<ScrollArea>())
        if (const auto before = offsets.find(area->name); before != offsets.end())
            area->scroll_to(before->second);
}

void MenuPage::empty() {
    while (!children().empty()) children().back()->free_now();
    contents_ = nullptr;
}

void MenuPage::cover() {
    // The exchange comes last, so the flag is set only when the count really goes up, and a page
    // adds at most one.
    if (!is_open() || !hides_hall() || std::exchange(covers_, true)) return;
    ++Graphics::of_current().covered;
}

void MenuPage::uncover() {
    if (std::exchange(covers_, false)) --Graphics::of_current().covered;
}

}  // namespace game
