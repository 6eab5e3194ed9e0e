#pragma once
// The pause screen during play, and the end screen when the match is decided.
#include <string>

#include "engine/ui/controls.h"
#include "game/shared/match_menu.h"
#include "game/shared/screens.h"

namespace game {
using namespace engine;

class EndScreen;

class PauseMenu : public Control, public MatchMenu {
public:
    bool ended() const { return ended_; }
    void open_pause();
    void resume();
    void open_end(std::string title, std::string subtitle) override;

    void enter() override;
    void frame(float dt) override;
    bool leftover_input(const InputEvent& event) override;

private:
    void build();
    Button& button(Control& on, std::string text, std::function<void()> action, int size = 20);
    void ask(std::string question, void (PauseMenu::*yes)());
    void take_back();  // the question
    void show_end(std::string title, std::string subtitle);
    void show_view();  // builds the pause view or the end view
    void make_room();
    void watch();
    bool may_watch() const;  // the match goes on without the player
    bool back();             // one step, with Esc
    void open_settings();
    void restart();
    void quit();
    void leave_match();
    bool alone() const;

    OpenScreen pause_{Screen::pause, [this] { return back(); }}, end_{Screen::end, [this] { return back(); }};
    bool ended_ = false;
    bool at_end_ = false;  // the match is over, so the end view is shown
    float panel_due_ = 0;  // [s] until the end's buttons are there
    std::string title_, subtitle_text_;
    Vec2 built_for_{0};
    Ref<EndScreen> banner_;
    Ref<Control> panel_;
    Ref<Control> question_;
    float top_ = 0;  // [px] free room above the panel
    Ref<Label> title_label_, subtitle_, next_note_;
    Ref<Button> play_again_, resume_, watch_, rematch_;
};

}  // namespace game
