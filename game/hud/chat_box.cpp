/*
 * Keeps the last chat lines in a deque, ages them in animate and lays them out upwards from a
 * fixed baseline. A typed line goes from the text field's signal to send, which cleans it, hands
 * it to Replication and adds it locally; then the chat closes. enter creates the text field, so it
 * has to run before open. The words are drawn either by draw, among the HUD's texts, or by paint,
 * over the backpack; is_over_bag decides which. moved_ ties the field, a control of its own, to
 * the place that the HUD's column gives it.
 */
#include "game/hud/chat_box.h"

#include "engine/base/text.h"
#include "engine/ui/controls.h"
#include "engine/ui/font.h"
#include "engine/ui/shades.h"
#include "game/player/player.h"
#include "game/shared/replication.h"

namespace game {
namespace {

constexpr float kLeft = 28,
                kNewest = 340;     // of a screen 1080 pixels high: the newest line's baseline from below
constexpr float kInput = 430;      // likewise: the width of the line to type in
constexpr float kOverBag = 0.94f;  // how dark it is behind words, so that the backpack's do not shine through

// Cut to whole pixels, but at least 10: a screen 720 high gives 19 * 0.667 = 12, while one 480
// high would give 8 and gets 10.
int text_size(float k) { return std::max(int(19 * k), 10); }

}  // namespace

std::string ChatBox::clean_chat(std::string_view text) {
    std::string kept;
    // Goes byte by byte. The cast matters: where char is signed, bytes above 127 are negative and
    // would fall below 32, which would drop accented letters. A line break vanishes without
    // leaving a space.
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
    if (!player_.alive || !Screens::current().may_walk()) return;
    screen_.open();
    place_input();
    input_->set_text("");
    input_->set_visible(true);
    input_->take_focus();
}

void ChatBox::close() {
    // animate calls this on every frame in which typing is impossible, so a closed chat must pass
    // through untouched.
    if (!is_open()) return;
    screen_.close();
    input_->give_up_focus();
    input_->set_visible(false);
}

void ChatBox::place_input() {
    // On 1080 pixels the field's top is at 1080 - 334 = 746, six below the newest baseline at 740.
    // draw_rows reserves the same place, so change both together.
    const float k = size().y / 1080;
    input_->size_px = text_size(k);
    input_->place(Rect{kLeft * k, size().y - (kNewest - 6) * k + moved_, kInput * k, 34 * k});
}

bool ChatBox::early_input(const InputEvent& event) {
    if (event.kind != InputEvent::Kind::key || !event.pressed) return false;
    if (is_open()) return Screens::current().escape(event);  // before the text takes the key
    const bool enter = event.code == key::enter || event.code == key::pad_enter;
    // Another control that has the focus keeps its Enter, and an Enter still held after sending
    // does not open the chat again.
    if (!enter || event.repeat || ui()->focused()) return false;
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
}

void ChatBox::animate(float dt) {
    for (Line& it : lines_) it.age += dt;
    if (!player_.alive || !screen_.on_top() || ui()->focused() != input_) close();
    const bool over_bag = is_over_bag();
    // The exchange stands first so that it runs on each frame. It yields one more repaint after
    // the overlap ends, which wipes the words painted there.
    if (std::exchange(was_over_bag_, over_bag) || over_bag) repaint();
}

bool ChatBox::is_over_bag() const { return is_open() && Screens::current().is_open(Screen::bag); }

std::vector<ChatBox::Row> ChatBox::shown_rows(float widest) const {
    const int size_px = text_size(size().y / 1080);
    std::vector<Row> shown;
    int count = 0;
    // Counts rows, but looks at the limit between messages: with 6 rows taken, a message of 3
    // still comes whole and makes 9.
    for (auto it = lines_.rbegin(); it != lines_.rend() && count < MAX_LINES; ++it, ++count) {
        const float alpha = is_open() ? 1 : it->opacity();
        // Older lines have aged at least as long, so the first faded one ends the search. Opacity
        // is 1 up to 9 s, 0.5 at 9.75 s and 0 from 10.5 s.
        if (alpha <= 0) break;
        const std::string who = it->who + ": ";
        const std::vector<std::string> rows = Font::standard().wrap(who + it->text, size_px, widest, true);
        count += int(rows.size()) - 1;
        // The last row goes first, since painting climbs from the newest. The name is cut off row
        // 0, which thus closes its message.
        for (size_t row = rows.size(); row-- > 0;) {
            const std::string name = row == 0 ? rows[0].substr(0, who.size()) : "";
            shown.push_back({name, rows[row].substr(name.size()), alpha, it->mine});
        }
    }
    return shown;
}

void ChatBox::paint(Painter& p) {
    if (is_over_bag()) draw_rows(HudPaint(p, size()));
}

void ChatBox::draw(const HudPaint& hud) {
    if (is_open() ? !is_over_bag() : Screens::current().may_draw_texts()) draw_rows(hud);
}

// The line to type in stands lowest, and above it the newest words.
void ChatBox::draw_rows(const HudPaint& hud) {
    const float k = hud.h / 1080, high = float(text_size(k)), pitch = high + 10 * k, left = (kLeft - 6) * k;
    float y = hud.h - kNewest * k;
    const Rect line{left, y + 6 * k, (kInput + 6) * k, 34 * k};
    if (is_open())
        hud.stand(HudColumn::over_map, Weight::danger, line, [this, &hud, line](float moved) {
            if (std::exchange(moved_, moved) != moved) place_input();
            if (is_over_bag()) hud.p.rect(line, black(kOverBag));
        });
    const float widest = std::min(620 * k, hud.w / 2 - 240 * k);  // beside what stands under the crosshair
    const std::vector<Row> rows = shown_rows(widest);
    float wide = 0;  // of all, so that they stay together
    for (const Row& row : rows)
        wide = std::max(wide, Font::standard().width(row.who + row.text, int(high), true) + 12 * k);
    for (auto last = rows.begin(); last != rows.end();) {  // of a message, all of which stays together
        // The rows up to the one with a name form one message; shown_rows adds a colon and a
        // space, so even an empty name marks its row.
        const auto first =
            std::ranges::find_if(last, rows.end(), [](const Row& it) { return !it.who.empty(); });
        const std::vector<Row> message(last, std::next(first));
        // Three rows at k = 1: pitch is 29 and more is 58, so the box reaches from y - 80 to y +
        // 5, and the next message's baseline lies 87 higher.
        const float more = pitch * float(message.size() - 1);
        // y and message go in as copies, since the loop moves on; hud goes in by reference and
        // must outlive the call.
        hud.stand(HudColumn::over_map, Weight::news,
                  {left, y - more - high - 3 * k, wide, more + high + 8 * k},
                  [this, &hud, message, y, pitch](float) {
                      for (size_t i = 0; i < message.size(); ++i)
                          draw_row(hud, message[i], y - pitch * float(i));
                  });
        y -= more + pitch;
        last = std::next(first);
    }
}

void ChatBox::draw_row(const HudPaint& hud, const Row& row, float baseline) const {
    const float k = hud.h / 1080, x = kLeft * k, a = row.alpha;
    const Font& font = Font::standard();
    Painter::TextStyle style;
    style.size = text_size(k);
    style.bold = true;
    // Name and words differ in color and are drawn apart, so the words start after the name's
    // measured width.
    const float high = float(style.size), after_name = font.width(row.who, style.size, true);
    const float wide = font.width(row.who + row.text, style.size, true);
    hud.p.rect({x - 6 * k, baseline - high - 3 * k, wide + 12 * k, high + 8 * k},
               black((is_over_bag() ? kOverBag : 0.42f) * a));
    style.color = row.mine ? Color{0.55f, 0.9f, 1, a} : Color{1, 0.85f, 0.4f, a};
    hud.p.text({x, baseline}, row.who, style);
    style.color = white(a);
    hud.p.text({x + after_name, baseline}, row.text, style);
}

}  // namespace game
