/*
 * Draws and runs buttons, switches, drop-downs, sliders and text lines, and puts a choice list or
 * a message box over the rest. Input changes a few fields, repaint asks for a new picture, and
 * paint derives the look from them; animate moves values such as the glow over time. Setters such
 * as set_on, choose and set_value stay silent; signals follow from input once the new state is
 * stored. Both overlays hang on the game's root, not on the control that opened them, so they
 * watch it and free themselves when it goes or is hidden.
 */
#include "engine/base/text.h"
#include "engine/scene/window.h"
#include "engine/ui/controls.h"
#include "engine/ui/font.h"

namespace engine {

namespace {

constexpr Color kAccent{1, 0.54f, 0.16f, 1};

// A text size of 20 gives round(3.33) = 3 for the corners and round(0.91) = 1 for the border, 44
// gives 7 and 2. The floor of 1 keeps a border on small text.
Box glass(Color fill, Color border, int text_size) {  // borders and corners grow with the text
    Box box{.fill = fill, .radius = std::round(float(text_size) / 6)};
    return box.with_border(std::max(std::round(float(text_size) / 22), 1.0f), border);
}

}  // namespace

// --- buttons -----------------------------------------------------------------------------------------------

ButtonStyle::ButtonStyle(int size_px) : size_px(size_px) {
    normal = glass({1, 1, 1, 0.07f}, {1, 1, 1, 0.12f}, size_px)
                 .with_pad(float(size_px) * 0.7f, float(size_px) * 0.35f);
    // All four boxes start as copies and then differ in colour alone, so the pads that
    // content_size() takes from normal hold in each state and the text does not jump.
    hover = pressed = disabled = normal;
    hover.fill = kAccent.with_alpha(0.26f), hover.border = kAccent.with_alpha(0.9f);
    pressed.fill = kAccent.with_alpha(0.55f), pressed.border = kAccent;
    disabled.fill.a = 0.025f, disabled.border.a = 0.05f;
}

void Button::set_text(std::string text) {
    if (text == text_) return;
    text_ = std::move(text);
    relayout();
}

void Button::set_disabled(bool disabled) {
    if (disabled == disabled_) return;
    disabled_ = disabled;
    if (disabled) press_lost();
    repaint();
}

void Button::set_on(bool on) {
    if (on == on_) return;
    on_ = on;
    repaint();
}

// The icon is a square as high as the text line, with a gap of 0.4 lines before the text. With a
// line of 25, text 100 wide and pads of 14 and 7, the size is 100 + 25 + 10 + 28 = 163 by 25 + 14
// = 39.
Vec2 Button::content_size() const {
    const Font& font = Font::standard();
    std::string text = ui() && translated ? ui()->translated(text_) : text_;
    float line = font.line_height(style.size_px), width = font.width(text, style.size_px, style.bold);
    if (icon) width += line + (text.empty() ? 0 : line * 0.4f);
    // Such a button asks for no width beyond its pads, not even for the icon; paint_text()
    // shortens the text to the room it gets.
    if (clips_text) width = 0;
    return Vec2(width, line) + 2.0f * Vec2(style.normal.pad_x, style.normal.pad_y);
}

Box Button::box() const {
    if (disabled_) return style.disabled;
    // held_ says that the press began here, down_ that the pointer is still inside, so a press
    // dragged off the button looks released until it comes back.
    if ((held_ && down_) || on_) return style.pressed;
    return blend(style.normal, style.hover, glow_);
}

Color Button::text_color() const {
    if (disabled_) return style.text_disabled;
    if ((held_ && down_) || on_) return style.text_pressed;
    return lerp(style.text, style.text_hover, glow_);
}

void Button::animate(float dt) {
    const float to = lit() ? 1 : 0;
    // One that comes to lie under the pointer, since its page was filled anew, does not blink.
    if (!std::exchange(seen_, true) && to > 0) glow_ = to, repaint();
    if (glow_ == to) return;
    glow_ = toward(glow_, to, dt * (to > 0 ? 16 : 8));
    repaint();
}

void Button::paint_text(Painter& p, Rect inside) const {
    const Font& font = Font::standard();
    float line = font.line_height(style.size_px);
    std::string text = ui() && translated ? ui()->translated(text_) : text_;
    // Picture and text are aligned as one piece. In 200 pixels with a line of 20 and text 60 wide,
    // width is 8 + 60 = 68 and spare 200 - 20 - 68 = 112, so a centred pair starts 56 further
    // right. Text too long for the room leaves no spare.
    if (icon) {
        float width = text.empty() ? 0
                                   : line * 0.4f + std::min(font.width(text, style.size_px, style.bold),
                                                            inside.w - line * 1.4f);
        float spare = std::max(inside.w - line - width, 0.0f);
        inside.x += align == Align::left ? 0 : align == Align::center ? spare / 2 : spare;
        p.picture(icon, {inside.x, inside.y + (inside.h - line) / 2, line, line}, text_color(),
                  Painter::Fit::fitted);
        inside.x += line * 1.4f, inside.w = width;
    }
    text = font.shortened(text, style.size_px, inside.w + 1, style.bold);
    p.text({inside.x, font.baseline(inside.y, inside.h, style.size_px)}, text,
           {.size = style.size_px,
            .color = text_color(),
            .align = icon ? Align::left : align,
            .width = inside.w,
            .bold = style.bold});
}

void Button::paint(Painter& p) {
    Box now = box();
    p.box({0, 0, size().x, size().y}, now);
    paint_text(p, {now.pad_x, 0, size().x - 2 * now.pad_x, size().y});
}

bool Button::pointer_event(const InputEvent& event, Vec2 at) {
    if (disabled_) return false;
    if (event.kind == InputEvent::Kind::mouse_motion) {
        bool inside = Rect{0, 0, size().x, size().y}.contains(at);
        if (held_ && inside != down_) down_ = inside, repaint();
        return held_;
    }
    if (!event.is_button(mouse::left)) return false;
    if (event.pressed) {
        held_ = down_ = true;
        repaint();
        return true;
    }
    // Settled before press_lost(), so that nothing this call resets can change the answer. A
    // release outside is still consumed but clicks nothing.
    bool clicks = held_ && Rect{0, 0, size().x, size().y}.contains(at);
    press_lost();
    if (!clicks) return true;
    // The flip comes before click(), since Switch::click() copies on_ for its listeners.
    if (toggles) on_ = !on_;
    click();
    later([this] { clicked(); });
    return true;
}

Switch::Switch() {
    toggles = true;
    min_size = {52, 28};
}

void Switch::click() {
    later([this, now = on_] { switched(now); });
}

void Switch::animate(float dt) {
    // Comes first and without a condition, because the glow must go on while the knob already
    // rests.
    Button::animate(dt);
    float to = on_ ? 1 : 0;
    if (way_ == to) return;
    // A negative way_ means that the knob has no place yet: it goes straight to its end instead of
    // sliding there.
    way_ = way_ < 0 ? to : toward(way_, to, dt * 9);
    repaint();
}

void Switch::paint(Painter& p) {
    float h = std::min(size().y, size().x * 0.55f), w = std::min(size().x, h * 1.9f),
          way = std::max(way_, 0.0f);
    // k eases in and out of the way: 0.25 becomes 0.0625 * 2.5 = 0.156, while 0, 0.5 and 1 stay.
    // Colour and knob both use it and so arrive together.
    float k = way * way * (3 - 2 * way), pale = disabled_ ? 0.35f : 1;
    Rect r{size().x - w, (size().y - h) / 2, w, h};
    Box track{.fill = lerp(Color{1, 1, 1, 0.1f + 0.08f * glow_}, accent.with_alpha(0.85f + 0.15f * glow_), k),
              .radius = h / 2};
    track.fill.a *= pale;
    p.box(r, track.with_border(1, {1, 1, 1, (0.2f + 0.2f * glow_) * pale}));
    p.disc({r.x + h / 2 + (w - h) * k, r.y + h / 2}, h / 2 - std::max(h * 0.14f, 2.0f),
           {1, 1, 1, (0.75f + 0.25f * k) * pale});
}

// --- drop-down ---------------------------------------------------------------------------------------------

namespace {

// Something over all that stands on the owner's layer, as long as the owner is there.
class Overlay : public Layer {
public:
    explicit Overlay(Control& owner) : Layer(owner.layer()), owner_(&owner) { set_runs_when_paused(true); }
    void animate(float) override {
        // Asked in each frame, since the overlay is no child of its owner. This is free() and not
        // close(): a message box that goes with its owner does not run its closed_.
        if (!owner_ || !owner_->visible_on_screen()) free();
    }
    bool early_input(const InputEvent& event) override {
        // free() leaves the object standing for a while, so input can still arrive for an overlay
        // that is done.
        if (freed() || !event.is_key(key::escape) || !event.pressed) return false;
        close();
        return true;
    }
    virtual void close() { free(); }

protected:
    Ref<Control> owner_;
};

struct Shade : Control {  // what lies behind waits
    Overlay& over;
    Color color;
    bool closes;
    Shade(Overlay& over, Color color, bool closes) : over(over), color(color), closes(closes) {
        fill_parent();
    }
    void paint(Painter& p) override { p.rect({0, 0, size().x, size().y}, color); }
    bool pointer_event(const InputEvent& event, Vec2) override {
        if (closes && event.pressed && !over.freed()) over.close();
        return event.pressed;
    }
};

}  // namespace

class ChoiceList : public Overlay {
public:
    explicit ChoiceList(DropDown& from) : Overlay(from), from_(&from) {
        Vec2 window = from.ui()->window;
        Rect at = from.screen_rect();
        int text = from.style.size_px;
        float line = std::ceil(std::max(Font::standard().line_height(text) * 1.3f, at.h * 0.9f)),
              pad = std::round(float(text) / 5);
        float height = std::min(line * float(from.choices.size()) + 2 * pad, window.y * 0.6f);
        float top = at.y + at.h + 2;
        // No room below moves the list above the drop-down. With y = 900, h = 39, a list of 188
        // and a window of 1080, 941 + 188 = 1129 is too far down, so top becomes 900 - 188 - 2 =
        // 710.
        if (top + height > window.y) top = std::max(at.y - height - 2, 0.0f);
        add<Shade>(*this, Color{0, 0, 0, 0}, true);
        Box ground = glass({0.07f, 0.08f, 0.1f, 1}, {1, 1, 1, 0.2f}, text).with_pad(pad, pad);
        ground.shadow = {0, 0, 0, 0.5f}, ground.shadow_size = float(text) * 0.8f;
        Panel& panel = add<Panel>(ground);
        panel.place(Rect{at.x, top, at.w, height});
        scroll_ = &panel.add<ScrollArea>();
        Column& column = scroll_->add<Column>(0);
        for (int i = 0; i < int(from.choices.size()); ++i) {
            ButtonStyle style(text);
            style.bold = i == from.chosen();
            // The panel already insets the rows by pad, so taking it off here puts their text
            // right under that of the drop-down.
            style.normal = Box{}.with_pad(from.style.normal.pad_x - pad, 0);
            style.hover = style.pressed = style.normal;
            style.hover.fill = kAccent.with_alpha(0.3f), style.pressed.fill = kAccent.with_alpha(0.55f);
            style.hover.radius = style.pressed.radius = ground.radius;
            if (i == from.chosen()) style.text = kAccent.lightened(0.2f);
            Button& button = column.add<Button>(from.choices[size_t(i)], style);
            // clips_text keeps a long choice from asking for more than the width of the list; it
            // is shortened instead.
            button.align = Align::left, button.translated = from.translated, button.clips_text = true;
            button.min_size.y = line;
            button.clicked.connect(*this, [this, i] { take(i); });
            if (i == from.chosen()) chosen_ = &button;
        }
    }
    void ready() override {
        if (chosen_) scroll_->show(*chosen_);
    }

private:
    void take(int index) {
        if (freed()) return;
        // The list is freed before a listener runs, and choose() goes before chose so that a
        // listener finds the new choice in place. Taking the row already chosen only closes the
        // list.
        free();
        if (!from_ || index == from_->chosen()) return;
        from_->choose(index);
        from_->chose(index);
    }
    Ref<DropDown> from_;
    ScrollArea* scroll_ = nullptr;
    Button* chosen_ = nullptr;
};

DropDown::DropDown(std::vector<std::string> choices, ButtonStyle style)
    : Button({}, style), choices(std::move(choices)) {
    align = Align::left;
    choose(0);
}

void DropDown::choose(int index) {
    if (index < 0 || index >= int(choices.size())) return;
    chosen_ = index;
    set_text(choices[size_t(index)]);
}

// Measures all the choices and not just the current one, so the width stays put when another is
// chosen.
Vec2 DropDown::content_size() const {
    const Font& font = Font::standard();
    float width = 0;
    if (!clips_text)
        for (const std::string& it : choices)
            width = std::max(
                width, font.width(translated && ui() ? ui()->translated(it) : it, style.size_px, style.bold));
    return Vec2(width + float(style.size_px) * 1.6f, font.line_height(style.size_px)) +
           2.0f * Vec2(style.normal.pad_x, style.normal.pad_y);
}

void DropDown::paint(Painter& p) {
    Box now = box();
    p.box({0, 0, size().x, size().y}, now);
    float arrow = float(style.size_px) * 0.28f, x = size().x - now.pad_x - arrow,
          y = std::round(size().y / 2);
    Vec2 points[] = {{x - arrow, y - arrow / 2}, {x, y + arrow / 2}, {x + arrow, y - arrow / 2}};
    p.polyline(points, text_color(), std::max(float(style.size_px) * 0.1f, 1.5f));
    paint_text(p, {now.pad_x, 0, x - arrow * 2 - now.pad_x, size().y});
}

void DropDown::open() {
    if (ui() && !choices.empty()) game().root().add<ChoiceList>(*this);
}

// --- slider ------------------------------------------------------------------------------------------------

void Slider::set_value(float value) {
    // Steps count from `from`, and the clamp must come after: from 0 to 10 in steps of 4, 10
    // rounds to 3 steps = 12 and is brought back to 10.
    if (step_size > 0) value = from + std::round((value - from) / step_size) * step_size;
    value = std::clamp(value, std::min(from, to), std::max(from, to));
    if (value == value_) return;
    value_ = value;
    repaint();
}

void Slider::set_disabled(bool disabled) {
    disabled_ = disabled;
    // Drops the drag directly, so released does not run as it would through press_lost().
    if (disabled) dragged_ = false;
    repaint();
}

void Slider::press_lost() {
    if (!std::exchange(dragged_, false)) return;
    repaint();
    released(value_);
}

bool Slider::pointer_event(const InputEvent& event, Vec2 at) {
    if (disabled_) return false;
    if (event.is_button(mouse::left)) {
        if (!event.pressed) {
            press_lost();
            return true;
        }
        dragged_ = true;
        repaint();
    }
    if (!dragged_ || event.is_wheel()) return false;
    // The knob's centre travels between margins of radius. At 200 by 25 radius is 9, so x = 9
    // gives 0 and x = 100 gives 91 / 182 = 0.5; the floor of 1 prevents division by zero on a very
    // narrow slider.
    float radius = size().y * 0.36f, way = clamp01((at.x - radius) / std::max(size().x - 2 * radius, 1.0f)),
          before = value_;
    set_value(lerp(from, to, way));
    if (value_ != before) changed(value_);
    return true;
}

void Slider::paint(Painter& p) {
    float pale = disabled_ ? 0.35f : 1, radius = size().y * 0.36f, middle = size().y / 2;
    // The same margins as in pointer_event(), or the knob would not lie under the pointer. Equal
    // ends put it at the start instead of dividing by zero.
    float way = to != from ? (value_ - from) / (to - from) : 0, x = radius + (size().x - 2 * radius) * way,
          thick = std::max(std::round(size().y * 0.17f), 2.0f);
    float top = std::round(middle - thick / 2);
    p.box({radius, top, size().x - 2 * radius, thick},
          Box{.fill = track.with_alpha(track.a * pale), .radius = thick / 2});
    if (x > radius + 1)
        p.box({radius, top, x - radius, thick},
              Box{.fill = fill.with_alpha(fill.a * pale), .radius = thick / 2});
    if (dragged_ || (hovered() && !disabled_))
        p.disc({x, middle}, radius * 1.38f, fill.with_alpha(dragged_ ? 0.35f : 0.2f));
    p.disc({x, middle}, radius * 0.8f, knob.with_alpha(knob.a * pale));
}

// --- text line ---------------------------------------------------------------------------------------------

TextLine::TextLine(int size_px) : size_px(size_px) {
    style = glass({0, 0, 0, 0.4f}, {1, 1, 1, 0.16f}, size_px)
                .with_pad(float(size_px) * 0.55f, float(size_px) * 0.35f);
    focus_style = style;
    focus_style.fill.a = 0.6f, focus_style.border = kAccent;
}

void TextLine::set_text(std::string text) {
    text_ = first_letters(text, most_letters);
    // cursor_ counts bytes of UTF-8 text, not letters, and must lie where a letter begins or the
    // text ends.
    cursor_ = text_.size();
    repaint();
}

Vec2 TextLine::content_size() const {
    return Vec2(float(size_px) * 8, Font::standard().line_height(size_px)) +
           2.0f * Vec2(style.pad_x, style.pad_y);
}

float TextLine::inner() const { return size().x - 2 * style.pad_x; }

void TextLine::focus_changed() {
    Vec2 at = on_screen();
    if (ui())  // it may have left the tree already
        Input::of_current().set_typing(has_focus(), {at.x, at.y, size().x, size().y});
    blink_ = 0;
    repaint();
}

void TextLine::animate(float dt) {
    if (!has_focus()) return;
    float before = blink_;
    blink_ = std::fmod(blink_ + dt, 1.0f);
    if ((before < 0.5f) != (blink_ < 0.5f)) repaint();
}

void TextLine::paint(Painter& p) {
    const Font& font = Font::standard();
    p.box({0, 0, size().x, size().y}, has_focus() ? focus_style : style);
    float pen = font.width(std::string_view(text_).substr(0, cursor_), size_px), room = inner();
    // With room for 100 and the cursor at 150, a shift_ of 0 rises to 52, which puts the cursor at
    // 98; a shift_ beyond pen falls back to pen.
    shift_ = std::clamp(shift_, std::max(pen - room + 2, 0.0f), pen);  // the cursor stays in sight
    // Once text is deleted, this brings the rest back into the free room: 120 pixels of text in
    // 100 allow a shift of 22 at most.
    shift_ = std::min(shift_, std::max(font.width(text_, size_px) - room + 2, 0.0f));
    float baseline = font.baseline(0, size().y, size_px);
    p.push_clip({style.pad_x, 0, room, size().y});
    if (text_.empty() && !placeholder.empty())
        p.text({style.pad_x, baseline}, ui() ? ui()->translated(placeholder) : placeholder, size_px,
               color.with_alpha(color.a * 0.4f));
    p.text({style.pad_x - shift_, baseline}, text_, size_px, color);
    if (has_focus() && blink_ < 0.5f && !read_only) {
        float high = float(size_px) * 1.15f;
        p.rect({style.pad_x + pen - shift_, (size().y - high) / 2, std::max(float(size_px) / 12, 1.0f), high},
               color);
    }
    p.pop();
}

bool TextLine::pointer_event(const InputEvent& event, Vec2 at) {
    if (!event.is_button(mouse::left)) return false;
    if (!event.pressed) return true;
    if (!read_only) take_focus();
    const Font& font = Font::standard();
    float x = at.x - style.pad_x + shift_, nearest = kInfinity;
    // Tries the start of the text and the end of each letter for the one nearest to the click. end
    // moves by whole letters, so the cursor does not split one.
    for (size_t end = 0;;) {
        float way = std::abs(font.width(std::string_view(text_).substr(0, end), size_px) - x);
        if (way < nearest) nearest = way, cursor_ = end;
        if (end >= text_.size()) break;
        next_letter(text_, end);
    }
    blink_ = 0;
    repaint();
    return true;
}

// Must be the last thing a path does with this object: insert and the erasing keys return right
// after it.
void TextLine::edited() {
    blink_ = 0;
    repaint();
    changed(std::string(text_));  // a listener may free this line
}

bool TextLine::key_event(const InputEvent& event) {
    auto back = [this] {  // the letter before the cursor
        size_t at = cursor_;
        // Steps back over the bytes 10xxxxxx that continue a letter. In "aé" (61 C3 A9) the cursor
        // goes from 3 past A9 to 1, where C3 begins the letter; at 0 it stays.
        while (at > 0 && (uint8_t(text_[--at]) & 0xC0) == 0x80) {
        }
        return at;
    };
    auto insert = [this](std::string_view text) {
        if (read_only) return;
        // The limit counts letters. With most_letters 10 and 8 present, free is 2 and a paste of 5
        // adds the first 2. The inner min keeps the unsigned difference from wrapping.
        size_t free = most_letters - std::min(letters(text_), most_letters);
        std::string typed;
        for (size_t at = 0; at < text.size() && free > 0;) {
            char32_t letter = next_letter(text, at);
            // Control characters, line breaks among them, are left out and do not use up the
            // limit: "a", a line break and "b" go in as "ab".
            if (letter >= 32 && letter != 127) append_letter(typed, letter), --free;
        }
        if (typed.empty()) return;
        text_.insert(cursor_, typed);
        cursor_ += typed.size();
        edited();
    };
    if (event.kind == InputEvent::Kind::text) {
        insert(event.text);
        return true;
    }
    const Input& input = Input::of_current();
    const bool control = input.key_held(key::control) || input.key_held(key::right_control),
               shift = input.key_held(key::shift) || input.key_held(key::right_shift);
    if (event.pressed && ((control && event.is_key('V')) || (shift && event.is_key(key::insert)))) {
        insert(Window::of_current().copied_text());
        return true;
    }
    // These keys stay free for others even while typing; the rest is claimed below, releases and
    // keys without a use included.
    if (event.code == key::escape || (event.code >= key::f1 && event.code <= key::f12)) return false;
    if (!event.pressed) return true;
    size_t before = cursor_, next = cursor_;
    if (next < text_.size()) next_letter(text_, next);
    switch (event.code) {
        case key::left: cursor_ = back(); break;
        case key::right: cursor_ = next; break;
        case key::home: cursor_ = 0; break;
        case key::end: cursor_ = text_.size(); break;
        case key::backspace:
        case key::del: {
            size_t from = event.code == key::del ? cursor_ : back(),
                   to = event.code == key::del ? next : cursor_;
            if (read_only || from == to) return true;
            text_.erase(from, to - from);
            cursor_ = from;
            edited();
            return true;
        }
        case key::enter:
        case key::pad_enter:
            if (!event.repeat) submitted(std::string(text_));
            return true;
    }
    if (cursor_ != before) blink_ = 0, repaint();
    return true;
}

// --- message box -------------------------------------------------------------------------------------------

namespace {

class MessageBox : public Overlay {
public:
    MessageBox(Control& owner, const std::string& title, const std::string& text,
               std::function<void()> closed)
        : Overlay(owner), closed_(std::move(closed)) {
        const Controls& ui = *owner.ui();
        float k = ui.menu_scale();
        add<Shade>(*this, Color{0, 0, 0, 0.6f}, false);
        Center& center = add<Center>();
        center.fill_parent();
        Box ground = glass({0.05f, 0.06f, 0.07f, 0.98f}, kAccent.with_alpha(0.5f), ui.font_size(20))
                         .with_pad(28 * k, 22 * k);
        ground.shadow = {0, 0, 0, 0.5f}, ground.shadow_size = 24 * k;
        Column& column = center.add<Panel>(ground).add<Column>(16 * k);
        column.min_size.x = 560 * k;
        column.add<Label>(title, ui.font_size(28)).bold = true;
        Label& body = column.add<Label>(text, ui.font_size(20), Color{1, 1, 1, 0.85f});
        body.wraps = true;
        Button& button = column.add<Button>("OK", ButtonStyle(ui.font_size(20)));
        button.min_size = {140 * k, 44 * k}, button.lie_x = Lie::end;
        button.clicked.connect(*this, [this] { close(); });
    }
    void close() override {
        // Button, Escape and Enter all lead here, and the check makes closed_ run once at most.
        if (freed()) return;
        free();
        if (closed_) closed_();
    }
    bool early_input(const InputEvent& event) override {
        if (Overlay::early_input(event)) return true;
        // A repeat does not count, so an Enter still held from before the box opened cannot close
        // it.
        bool enter =
            event.pressed && !event.repeat && (event.is_key(key::enter) || event.is_key(key::pad_enter));
        if (enter && !freed()) close();
        return enter;
    }

private:
    std::function<void()> closed_;
};

}  // namespace

void message_box(Control& owner, std::string title, std::string text, std::function<void()> closed) {
    // Without a ui() no box appears and closed is not run.
    if (owner.ui()) owner.game().root().add<MessageBox>(owner, title, text, std::move(closed));
}

}  // namespace engine
