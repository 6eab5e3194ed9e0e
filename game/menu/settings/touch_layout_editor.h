#pragma once
// Here the player moves and resizes the buttons of the touch screen. It covers the window until the player saves or
// gives up.
#include "engine/ui/controls.h"
#include "game/core/touch_layout.h"
#include "game/shared/screens.h"

namespace game {

class TouchLayoutEditor : public Control, public TouchLayout {
public:
    static constexpr float STEP = 1.12f;  // of a size

    Signal<> closed;  // before it goes

    void enter() override;
    void paint(Painter& p) override;
    bool pointer_event(const InputEvent& event, Vec2 at) override;
    void press_lost() override { drags_ = false; }
    bool leftover_input(const InputEvent& event) override;

private:
    float u() const { return ui()->window.y / 100; }  // before it has its place, too
    std::vector<TouchButton> buttons() const;
    Change change_of(std::string_view id) const;
    void store(std::string_view id, const Change& change) { changes_[id] = entry(change); }
    void arrange();
    void tell();
    void resize(float factor);
    void close();

    OpenScreen screen_{Screen::touch_layout, [this] { return close(), true; }};
    Record changes_;  // until they are saved
    std::string_view selected_;
    bool drags_ = false;
    Vec2 grip_{0};  // of the pointer, from the button's middle
    Row* bar_ = nullptr;
    Label* info_ = nullptr;
};

}  // namespace game
