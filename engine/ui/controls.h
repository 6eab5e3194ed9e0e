#pragma once
// Containers and the usual controls. Their looks come from the theme of the nearest control above that has one.
#include <memory>

#include "engine/scene/view.h"
#include "engine/ui/control.h"

namespace engine {

// --- containers --------------------------------------------------------------------------------------------
class Panel : public Control {  // a styled box; children get its inside
public:
    Box style;
    void paint(Painter& p) override { p.box({0, 0, rect_.w, rect_.h}, style); }
    Vec2 content_size() const override;
    void layout() override;
};

class Margin : public Control {
public:
    float left = 0, top = 0, right = 0, bottom = 0;
    Vec2 content_size() const override;
    void layout() override;
};

class Row : public Control {
public:
    float gap = 4;
    Lie along = Lie::begin;
    Vec2 content_size() const override;
    void layout() override;
};

class Column : public Control {
public:
    float gap = 4;
    Lie along = Lie::begin;
    Vec2 content_size() const override;
    void layout() override;
};

class Grid : public Control {
public:
    int columns = 2;
    Vec2 gap{4, 4};
    Vec2 content_size() const override;
    void layout() override;
};

class Center : public Control {
public:
    Vec2 content_size() const override;
    void layout() override;
};

class ScrollArea : public Control {
public:
    ScrollArea() { clips = true; }
    bool horizontal = false;             // by the wheel too
    float offset() const { return offset_; }
    void scroll_to(float offset);        // survives a rebuild: applied once the content has its size
    void show(const Control& child);
    bool pointer_event(const InputEvent& event, Vec2 at) override;
    void layout() override;
    void paint(Painter& p) override;

private:
    float offset_ = 0, wanted_ = -1;
};

// --- showing -----------------------------------------------------------------------------------------------
class Label : public Control {
public:
    explicit Label(std::string text = {}, int size = 16, Color color = {}) : size_px(size), color(color), text_(std::move(text)) {}
    void set_text(std::string text);
    const std::string& text() const { return text_; }
    int size_px;
    Color color;
    float outline = 0;
    Color outline_color{0, 0, 0, 1};
    Align align = Align::left;
    bool bold = false, wraps = false, translated = true;  // false for what players typed
    Vec2 content_size() const override;
    void paint(Painter& p) override;

private:
    std::string text_;
};

class Picture : public Control {
public:
    TexturePtr texture;
    Color tint;
    Painter::Fit fit = Painter::Fit::fitted;
    void paint(Painter& p) override { if (texture) p.picture(texture, {0, 0, rect_.w, rect_.h}, tint, fit); }
};

class ViewBox : public Control {         // shows a view; its size follows
public:
    Ref<View> view;
    void paint(Painter& p) override;
    void layout() override;
};

class ProgressBar : public Control {
public:
    Box back, front;
    void set_value(float share);
    float value() const { return value_; }
    void paint(Painter& p) override;

private:
    float value_ = 0;
};

class Canvas : public Control {          // painted by a function
public:
    std::function<void(Painter&, Vec2 size)> painting;
    void paint(Painter& p) override { if (painting) painting(p, size()); }
};

// --- using -------------------------------------------------------------------------------------------------
struct ButtonStyle {
    Box normal, hover, pressed, disabled;
    Color text, text_hover, text_pressed, text_disabled{1, 1, 1, 0.4f};
    int size_px = 16;
    bool bold = false;
};

class Button : public Control {
public:
    explicit Button(std::string text = {}) : text_(std::move(text)) {}
    Signal<> clicked;                    // delivered through the queue: the action may rebuild its layer
    ButtonStyle style;
    TexturePtr icon;
    Align align = Align::center;
    bool toggles = false;
    bool on = false;
    void set_text(std::string text);
    const std::string& text() const { return text_; }
    void set_disabled(bool disabled);
    bool disabled() const { return disabled_; }
    Vec2 content_size() const override;
    void paint(Painter& p) override;
    bool pointer_event(const InputEvent& event, Vec2 at) override;
    void hover_changed() override { repaint(); }

protected:
    std::string text_;
    bool disabled_ = false, held_ = false;
};

class Switch : public Button {           // on or off
public:
    Signal<bool> switched;
    void paint(Painter& p) override;
    Vec2 content_size() const override;
};

class DropDown : public Button {
public:
    std::vector<std::string> choices;
    int chosen = 0;
    Signal<int> chose;
    void paint(Painter& p) override;
    bool pointer_event(const InputEvent& event, Vec2 at) override;
    void open();
};

class Slider : public Control {
public:
    float from = 0, to = 1, step_size = 0.01f;
    Signal<float> changed;               // each step while dragged
    Signal<float> released;              // once, when the drag ends
    Color track{1, 1, 1, 0.2f}, fill, knob;
    void set_value(float value);         // without a notification
    float value() const { return value_; }
    void paint(Painter& p) override;
    bool pointer_event(const InputEvent& event, Vec2 at) override;
    Vec2 content_size() const override { return {120, 20}; }

private:
    float value_ = 0;
    bool dragged_ = false;
};

class TextLine : public Control {
public:
    std::string placeholder;
    size_t most_letters = 200;
    bool read_only = false;
    int size_px = 16;
    Box style;
    Color color;
    Signal<const std::string&> changed, submitted;
    void set_text(std::string text);
    const std::string& text() const { return text_; }
    void paint(Painter& p) override;
    bool pointer_event(const InputEvent& event, Vec2 at) override;
    bool key_event(const InputEvent& event) override;
    Vec2 content_size() const override;

private:
    std::string text_;
    size_t cursor_ = 0;
};

void message_box(Object& owner, std::string title, std::string text, std::function<void()> closed = {});

}  // namespace engine
