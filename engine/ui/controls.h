#pragma once
// Containers and the usual controls. Each looks well by itself and has a style to change. Sizes are pixels, so menus
// multiply theirs by Controls::menu_scale().
//
//     Center& middle = layer.add<Center>();
//     middle.fill_parent();                    // until it is placed, a control stands in its parent's corner
//     Column& menu = middle.add<Column>(8);
//     menu.add<Label>("PAUSA", ui.font_size(40)).bold = true;
//     menu.add<Button>("Continuar").clicked.connect(menu, [this] { resume(); });
#include <memory>

#include "engine/scene/view.h"
#include "engine/ui/control.h"

namespace engine {

// --- containers --------------------------------------------------------------------------------------------
// Containers place their children, and let the pointer meet what lies behind; only a panel and a scroll area stop
// it.
class Panel : public Control {  // a styled box around its children
public:
    explicit Panel(Box style = {}) : style(style) {}
    Box style;
    void paint(Painter& p) override { p.box({0, 0, size().x, size().y}, style); }
    Vec2 content_size() const override;
    void layout() override;
};

class Margin : public Control {
public:
    explicit Margin(float all = 0) : Margin(all, all, all, all) {}
    Margin(float left, float top, float right, float bottom)
        : left(left), top(top), right(right), bottom(bottom) {
        pointer = Pointer::ignored;
    }
    float left, top, right, bottom;
    Vec2 content_size() const override;
    void layout() override;
};

// Children one after another. Those that grow share the room that is left, by their grow_share.
class Line : public Control {
public:
    float gap;
    Lie along = Lie::begin;  // where the children stand if none grows
    bool by_ratio = false;   // lengths in the ratio of grow_share, whatever they hold
    Vec2 content_size() const override;
    void layout() override;

protected:
    Line(int axis, float gap) : gap(gap), axis_(axis) { pointer = Pointer::ignored; }

private:
    int axis_;
};
class Row : public Line {
public:
    explicit Row(float gap = 4) : Line(0, gap) {}
};
class Column : public Line {
public:
    explicit Column(float gap = 4) : Line(1, gap) {}
};

// Columns as wide as their widest cell; those with a growing cell share the rest.
class Grid : public Control {
public:
    explicit Grid(int columns = 2, Vec2 gap = Vec2(4)) : columns(columns), gap(gap) {
        pointer = Pointer::ignored;
    }
    int columns;
    Vec2 gap;
    Vec2 content_size() const override;
    void layout() override;

private:
    void measure(std::vector<float>& widths, std::vector<float>& heights) const;
};

class Center : public Control {  // gives its children the size that they need, in its middle
public:
    Center() { pointer = Pointer::ignored; }
    Vec2 content_size() const override;
    void layout() override;
};

// Shows a part of its child. The wheel moves it, also sideways, and so does its bar.
class ScrollArea : public Control {
public:
    explicit ScrollArea(bool horizontal = false) : horizontal(horizontal) { clips = true; }
    const bool horizontal;
    float bar = 0;  // its width; 0: as wide as fits the menu's scale
    Color bar_color{1, 1, 1, 0.28f};
    float offset() const { return wanted_offset_; }
    // At once; the offset is kept while the content is too small for it, as in a rebuild.
    void scroll_to(float offset);
    void show(const Control& child);  // scrolls only as far as is needed to see it
    bool pointer_event(const InputEvent& event, Vec2 at) override;
    void press_lost() override { grabbed_ = false; }
    Vec2 content_size() const override;
    void layout() override;
    void animate(float dt) override;
    void paint_over(Painter& p) override;

private:
    float bar_width() const {
        return bar > 0 || !ui() ? bar : std::max(std::round(8 * ui()->menu_scale()), 5.0f);
    }
    float gutter() const { return std::round(bar_width() * 1.6f); }
    float room() const { return horizontal ? size().x : size().y; }
    float farthest() const { return std::max(length_ - room(), 0.0f); }
    Rect thumb() const;
    void move(float to);
    float wanted_offset_ = 0, length_ = 0, shown_ = 0, grabbed_at_ = 0;
    bool grabbed_ = false, jumps_ = true;
};

// --- showing -----------------------------------------------------------------------------------------------
class Label : public Control {
public:
    explicit Label(std::string text = {}, int size = 16, Color color = {})
        : size_px(size), color(color), text_(std::move(text)) {
        pointer = Pointer::ignored;
    }
    void set_text(std::string text);
    void set_color(Color c) { color = c, repaint(); }
    const std::string& text() const { return text_; }
    int size_px;
    Color color;
    float outline = 0;
    Color outline_color{0, 0, 0, 0.55f};
    Align align = Align::left;
    float drop = 0.5f;  // where it lies in a rectangle that is higher: 0 at the top, 1 at the bottom
    bool bold = false;
    bool wraps = false;      // false: a text that is too long is cut, and ends in "..."
    bool translated = true;  // false for texts that players typed
    Vec2 content_size() const override;
    void layout() override;
    void paint(Painter& p) override;

private:
    std::string shown_text() const;
    std::string text_;
    mutable float wrapped_for_ = -1;
};

// Words in several looks, wrapped together.
class Paragraph : public Control {
public:
    struct Run {
        std::string text;
        int size_px = 16;
        Color color{};
        bool bold = false;
    };
    explicit Paragraph(std::vector<Run> runs = {}) : runs(std::move(runs)) { pointer = Pointer::ignored; }
    std::vector<Run> runs;
    bool translated = true;
    Vec2 content_size() const override;
    void layout() override;
    void paint(Painter& p) override;

private:
    float set(float width, Painter* p) const;  // gives the height
    mutable float wrapped_for_ = -1;
};

class Picture : public Control {
public:
    explicit Picture(TexturePtr texture = {}, Painter::Fit fit = Painter::Fit::fitted)
        : texture(std::move(texture)), fit(fit) {
        pointer = Pointer::ignored;
    }
    TexturePtr texture;
    Color tint{};
    Painter::Fit fit;
    void paint(Painter& p) override { p.picture(texture, {0, 0, size().x, size().y}, tint, fit); }
};

class ViewBox : public Control {  // shows a view, which takes the size of this control
public:
    explicit ViewBox(View* view = nullptr) : view(view) { pointer = Pointer::ignored; }
    Ref<View> view;
    void paint(Painter& p) override;
    void layout() override;
    void animate(float) override;

private:
    TexturePtr painted_;
};

class ProgressBar : public Control {
public:
    ProgressBar();
    Box back, front;
    void set_value(float share);
    float value() const { return value_; }
    void paint(Painter& p) override;

private:
    float value_ = 0;
};

class Canvas : public Control {  // painted by a function
public:
    explicit Canvas(std::function<void(Painter&, Vec2 size)> painting = {}) : painting(std::move(painting)) {
        pointer = Pointer::ignored;
    }
    std::function<void(Painter&, Vec2 size)> painting;
    void paint(Painter& p) override {
        if (painting) painting(p, size());
    }
};

// --- using -------------------------------------------------------------------------------------------------
struct ButtonStyle {
    // Dark glass that lights up in orange; its room and its borders follow the size of the text.
    explicit ButtonStyle(int size_px = 18);
    Box normal, hover, pressed, disabled;
    Color text{1, 1, 1, 0.92f}, text_hover{1, 1, 1, 1}, text_pressed{1, 1, 1, 1},
        text_disabled{1, 1, 1, 0.35f};
    int size_px;
    bool bold = false;
};

class Button : public Control {
public:
    explicit Button(std::string text = {}, ButtonStyle style = ButtonStyle())
        : style(style), text_(std::move(text)) {}
    Signal<> clicked;  // announced through the queue, so that the action may rebuild the layer
    ButtonStyle style;
    TexturePtr icon;
    Align align = Align::center;
    bool translated = true;
    bool clips_text = false;  // a long text is cut instead of widening it
    bool toggles = false;     // each click turns it on or off; it looks pressed while on
    void set_on(bool on);
    bool on() const { return on_; }
    void set_text(std::string text);
    const std::string& text() const { return text_; }
    void set_disabled(bool disabled);
    bool disabled() const { return disabled_; }

    Vec2 content_size() const override;
    void paint(Painter& p) override;
    void animate(float dt) override;
    bool pointer_event(const InputEvent& event, Vec2 at) override;
    void press_lost() override { held_ = down_ = false, repaint(); }

protected:
    virtual void click() {}  // runs before `clicked` is announced
    bool lit() const { return hovered() && !disabled_; }
    Box box() const;
    Color text_color() const;
    void paint_text(Painter& p, Rect inside) const;

    std::string text_;
    bool disabled_ = false, on_ = false;
    bool held_ = false, down_ = false;  // pressed here, and still on it
    float glow_ = 0;                    // 0 to 1 while the pointer is on it

private:
    bool seen_ = false;
};

class Switch : public Button {  // on or off
public:
    Switch();
    Signal<bool> switched;  // only by the player, through the queue
    Color accent{1, 0.54f, 0.16f};
    void paint(Painter& p) override;
    void animate(float dt) override;
    Vec2 content_size() const override { return {0, 0}; }

protected:
    void click() override;

private:
    float way_ = -1;  // of the knob
};

class DropDown : public Button {
public:
    explicit DropDown(std::vector<std::string> choices = {}, ButtonStyle style = ButtonStyle());
    std::vector<std::string> choices;
    Signal<int> chose;       // only by the player, through the queue
    void choose(int index);  // without a notification
    int chosen() const { return chosen_; }
    Vec2 content_size() const override;
    void paint(Painter& p) override;
    void open();

protected:
    void click() override { open(); }

private:
    friend class ChoiceList;
    int chosen_ = 0;
};

class Slider : public Control {
public:
    Slider(float from = 0, float to = 1, float step = 0.01f) : from(from), to(to), step_size(step) {
        min_size = {120, 24};
    }
    float from, to, step_size;
    Signal<float> changed;   // each step while dragged, at once
    Signal<float> released;  // once, when the drag ends
    Color track{1, 1, 1, 0.18f}, fill{1, 0.54f, 0.16f}, knob{};
    void set_value(float value);  // without a notification
    float value() const { return value_; }
    void set_disabled(bool disabled);
    void paint(Painter& p) override;
    bool pointer_event(const InputEvent& event, Vec2 at) override;
    void hover_changed() override { repaint(); }
    void press_lost() override;

private:
    float value_ = 0;
    bool dragged_ = false, disabled_ = false;
};

class TextLine : public Control {
public:
    explicit TextLine(int size_px = 18);
    std::string placeholder;
    size_t most_letters = 200;
    bool read_only = false;
    int size_px;
    Box style, focus_style;
    Color color{1, 1, 1, 0.95f};
    Signal<const std::string&> changed, submitted;
    void set_text(std::string text);  // without a notification
    const std::string& text() const { return text_; }
    void paint(Painter& p) override;
    void animate(float dt) override;
    bool pointer_event(const InputEvent& event, Vec2 at) override;
    bool key_event(const InputEvent& event) override;
    void focus_changed() override;
    Vec2 content_size() const override;

private:
    void edited();
    float inner() const;  // room for the text
    std::string text_;
    size_t cursor_ = 0;  // in bytes
    float shift_ = 0, blink_ = 0;
};

// Stands above everything on the owner's layer, until the player closes it or the owner is gone.
void message_box(Control& owner, std::string title, std::string text, std::function<void()> closed = {});

}  // namespace engine
