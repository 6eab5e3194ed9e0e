#pragma once
// Short lines between the people of an online match. Enter opens the line to type in; what has been said fades out.
#include <deque>
#include <string>
#include <string_view>

#include "engine/ui/control.h"
#include "game/hud/hud_paint.h"
#include "game/shared/screens.h"

namespace engine {
class TextLine;
}

namespace game {
using namespace engine;

class Player;

class ChatBox : public Control {
public:
    static constexpr float SHOW_TIME = 9, FADE_TIME = 1.5f;  // [s]
    static constexpr int MAX_LINES = 7;                      // shown
    static constexpr size_t MAX_CHARS = 120, KEPT = 30;

    explicit ChatBox(Player& player) : player_(player) { pointer = Pointer::ignored; }
    static std::string clean_chat(std::string_view text);  // one line without control characters

    bool is_open() const { return screen_.is_open(); }
    void open();
    void close();
    void send(std::string_view text);
    void add_line(std::string_view who, std::string_view text, bool mine = false);
    struct Line {
        std::string who, text;
        float age = 0;  // [s]
        bool mine = false;
        float opacity() const { return 1 - clamp01((age - SHOW_TIME) / FADE_TIME); }
    };
    const std::deque<Line>& lines() const { return lines_; }  // the oldest first

    void enter() override;
    void animate(float dt) override;
    void draw(const HudPaint& hud);   // with the HUD's texts, among which it finds its place
    void paint(Painter& p) override;  // over the backpack, which hides them
    bool early_input(const InputEvent& event) override;

private:
    void place_input();
    bool is_over_bag() const;
    void draw_rows(const HudPaint& hud);
    struct Row {  // of a line that may be too long for one
        std::string who, text;
        float alpha = 1;
        bool mine = false;
    };
    std::vector<Row> shown_rows(float widest) const;  // the newest first
    void draw_row(const HudPaint& hud, const Row& row, float baseline) const;

    Player& player_;
    std::deque<Line> lines_;
    TextLine* input_ = nullptr;
    float moved_ = 0;  // pixels, from its own place
    bool was_over_bag_ = false;
    OpenScreen screen_{Screen::chat, [this] { return close(), true; }};
};

}  // namespace game
