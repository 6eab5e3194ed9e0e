#pragma once
// The screen between matches: the hangar behind a bar of tabs, each with its page.
#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "game/menu/menu_page.h"
#include "game/shared/screens.h"

namespace game {

class Hangar;

class MainMenu : public Control {
public:
    struct Tab {
        std::string_view name;
        std::unique_ptr<MenuPage> (*make_page)() = nullptr;  // null: there is no page yet, and the tab is off
    };
    static const std::span<const Tab> TABS;

    void enter() override;
    void leave() override;
    bool leftover_input(const InputEvent& event) override;

    void _select_tab(std::string_view tab);
    std::string_view tab() const { return _tab; }

private:
    void add_pages();
    void _build_shade();
    void _build_top_bar();
    void add_season(Control& bar);
    void add_tabs(Control& bar);
    void add_corner(Control& bar);
    void add_version();
    void quit();
    bool back();
    void _style_tabs();
    float tab_pad() const;
    void _on_viewport_resized();
    void show_changes();  // after a change of what the player wears, or of the level

    struct Open {  // the page of one row of TABS
        MenuPage* page = nullptr;
        Button* button = nullptr;
    };
    OpenScreen screen_{Screen::main_menu, [this] { return back(); }};
    Ref<Control> question_;
    std::vector<Open> open_;
    float tabs_from_ = 0;    // [px]
    MenuKit kit_, bar_kit_;  // on phones the bar is larger than the pages
    std::string_view _tab;
    Hangar* hangar_ = nullptr;
    Control *shade_ = nullptr, *bar_ = nullptr;
};

}  // namespace game
