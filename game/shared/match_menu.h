#pragma once
// How a match ends on the screen: the mode says so here, the pause menu shows it.
#include <functional>
#include <string>

#include "engine/tree/ref.h"
#include "game/shared/seam.h"

namespace engine {
class Control;
}

namespace game {

class MatchMenu : public Seam<MatchMenu> {
public:
    virtual ~MatchMenu() = default;
    Ref<Control> other_menu;  // the mode's shop or backpack: the mouse stays free while that is open
    // Lets the dead player watch others, which the end view then offers; may be empty.
    std::function<void()> spectate_cb;
    std::string end_title, end_subtitle;  // with spectate_cb: the key swaps between end view and watching

    // A title that begins with VITORIA, VENCEU or CAMPE gets the banner of a victory.
    virtual void open_end(std::string /*title*/, std::string /*subtitle*/) {}
    virtual bool is_open() const { return false; }  // this menu is open, or the settings in its place

    // The mouse turns the view again, unless this menu or a shop needs its pointer.
    static void capture_pointer();
};

}  // namespace game
