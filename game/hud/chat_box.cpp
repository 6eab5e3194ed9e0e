#include "game/hud/chat_box.h"

#include "engine/base/text.h"
#include "engine/ui/controls.h"
#include "engine/ui/font.h"
#include "engine/ui/shades.h"
#include "game/player/player.h"
#include "game/shared/replication.h"

namespace game {
namespace {

// Of a screen 1080 pixels high. The newest line stands above all that the HUD has over its small map: a contract, the
// drone's clock, the charge.
constexpr float kLeft = 28, kNewest = 426;

int text_size(float k) { return std::max(int(19 * k), 10); }

}  // namespace

std::string ChatBox::clean_chat(std::string_view text) {
    std::string kept;
    for (char letter : text)
        if (const auto code = static_cast<unsigned char>(letter); code >= 32 && code != 127) kept += letter;
    return first_letters(trimmed(kept), MAX_CHARS);
}

void ChatBox::enter() {
    fill_parent();
    input_ = &add<TextLine>();
    input_->placeholder = "Mensagem para todos (Enter envia, Esc fecha)";
    input_->most_letters = MAX_CHARS;
    input_->pointer = Pointer::ignored;
    input_->set_visible(false);
    resized.connect(*this, [this] { place_input(); });
    input_->submitted.connect(*this, [this](const std::string& text) {
        send(text);
        close();
    });
}

void ChatBox::open() {
    if (!player_.alive || !Screens::current().may_act()) return;
    screen_.open();
    place_input();
    input_->set_text("");
    input_->set_visible(true);
    input_->take_focus();
    repaint();
}

void ChatBox::close() {
    if (!is_open()) return;
    screen_.close();
    input_->give_up_focus();
    input_->set_visible(false);
    repaint();
}

void ChatBox::place_input() {
    const float k = size().y / 1080;
    input_->size_px = text_size(k);
    input_->place(Rect{kLeft * k, size().y - (kNewest - 6) * k, 430 * k, 34 * k});
}

bool ChatBox::early_input(const InputEvent& event) {
    if (event.kind != InputEvent::Kind::key || !event.pressed) return false;
    if (is_open()) return Screens::current().escape(event);  // before the text takes the key
    const bool enter = event.code == key::enter || event.code == key::pad_enter;
    if (!enter || event.repeat || ui()->focused() || !Screens::current().may_act()) return false;
    open();
    return true;
}

void ChatBox::send(std::string_view text) {
    const std::string line = clean_chat(text);
    if (line.empty()) return;
    Replication::current().chat_send(line);
    add_line(player_.display_name, line, true);
}

void ChatBox::add_line(std::string_view who, std::string_view text, bool mine) {
    lines_.push_back({std::string(who), std::string(text), 0, mine});
    if (lines_.size() > KEPT) lines_.pop_front();
    repaint();
}

void ChatBox::animate(float dt) {
    if (!lines_.empty() && (is_open() || lines_.back().age < SHOW_TIME + FADE_TIME + 0.2f)) repaint();
    for (Line& it : lines_) it.age += dt;
    if (!player_.alive || !screen_.on_top() || ui()->focused() != input_) close();
}

void ChatBox::paint(Painter& p) {
    if (!is_open() && !Screens::current().may_draw_texts()) return;
    const float k = size().y / 1080, x = kLeft * k;
    const float widest = std::min(620 * k, size().x / 2 - 100 * k);  // nobody's words lie on the crosshair
    const Font& font = Font::standard();
    Painter::TextStyle style;
    style.size = text_size(k);
    style.bold = true;
    const float high = float(style.size);
    float y = size().y - kNewest * k;
    int shown = 0;
    for (auto it = lines_.rbegin(); it != lines_.rend() && shown < MAX_LINES; ++it, ++shown) {
        const float a = is_open() ? 1 : it->opacity();
        if (a <= 0) break;
        const std::string who = it->who + ": ";
        std::vector<std::string> rows = font.wrap(who + it->text, style.size, widest, true);
        shown += int(rows.size()) - 1;
        for (size_t row = rows.size(); row-- > 0; y -= high + 10 * k) {
            const std::string_view name = row == 0 ? std::string_view(rows[0]).substr(0, who.size()) : "";
            const float after_name = font.width(name, style.size, true);
            p.rect(
                {x - 6 * k, y - high - 3 * k, font.width(rows[row], style.size, true) + 12 * k, high + 8 * k},
                black(0.42f * a));
            style.color = it->mine ? Color{0.55f, 0.9f, 1, a} : Color{1, 0.85f, 0.4f, a};
            p.text({x, y}, name, style);
            style.color = white(a);
            p.text({x + after_name, y}, std::string_view(rows[row]).substr(name.size()), style);
        }
    }
}

}  // namespace game
