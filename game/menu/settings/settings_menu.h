#pragma once
// The settings screen, opened over the main menu or in place of the pause menu: tabs, rows that change the settings
// at once, and a panel that explains the row under the pointer.
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/controls.h"
#include "game/shared/screens.h"

namespace game {
using namespace engine;

class SettingsMenu : public Control {
public:
    static constexpr std::string_view CATEGORIES[] = {"VIDEO",    "GRAFICOS", "CONTROLES", "TECLAS",
                                                      "CONTROLE", "AUDIO",    "JOGO"};
    static std::vector<std::string_view> _categorias();  // with touch controls "TOQUE" comes first

    Signal<> closed;  // announced once, before it goes

    void enter() override;
    void leave() override;
    void frame(float dt) override;
    bool early_input(const InputEvent& event) override;  // while a key is captured
    bool leftover_input(const InputEvent& event) override;

    std::string_view tab() const { return aba_; }
    void _show(std::string_view tab);
    void _refresh();  // shows the stored value in every control; stores nothing
    void _refresh_binds();
    void _help(std::string_view title, std::string_view help_key);

private:
    struct Page {
        std::string_view tab;
        ScrollArea* area;
        Column* rows;
        Button* button;
        std::string first_title, first_help;
        Control* above = nullptr;  // stays while the rows are scrolled
    };
    struct Setting {  // a control and what it shows; one of the three
        std::string_view key;
        DropDown* choice = nullptr;
        Switch* toggle = nullptr;
        Slider* slider = nullptr;
        Label* value = nullptr;
        std::string_view format = {};
        float shown_times = 1;
    };
    struct BindButton {
        std::string_view action;
        Button* button;
    };

    void _monta();
    void add_tabs(float k);
    void add_help_panel(float k);
    void _close();
    bool back();
    Page& page(std::string_view tab);

    // --- rows (settings_rows.cpp) --------------------------------------------------------------------------
    void _build_pages();
    void _secao(Page& page, std::string title);
    Row& _row(Page& page, std::string title, std::string_view help_key);
    DropDown& _option(Page& page, std::string_view key, std::string title, std::vector<std::string> choices,
                      std::function<void(int)> own = {});
    void _check(Page& page, std::string_view key, std::string title);
    void _slider(Page& page, std::string_view key, std::string title, float from, float to, float step,
                 std::string_view format, float shown_times = 1);
    void _bind_row(Page& page, std::string_view action, std::string title);
    void video_page();
    void graphics_page();
    void benchmark_row(Page& page);
    void mouse_page();
    void keys_page();
    void pad_page();
    void sound_page();
    void game_page();
    void touch_page();
    void explain(Control& control, const std::string& title, std::string_view help_key);
    static void show_value(const Setting& setting, float value);

    OpenScreen screen_{Screen::settings, [this] { return back(); }};
    float k_ = 1;
    int px(float size) const { return std::max(int(std::round(size * k_)), 11); }
    Vec2 built_for_{0};
    std::string_view aba_ = "VIDEO";
    std::string_view capture_;  // the action whose key is awaited
    std::vector<Page> pages_;
    std::vector<Setting> settings_;
    std::vector<BindButton> binds_;
    Ref<Control> pages_area_;
    Ref<Column> help_;
    Ref<Label> memory_, note_;
    float memory_left_ = 0;
    std::function<void()> dragged_;  // stores what the slider under the pointer has changed
};

}  // namespace game
