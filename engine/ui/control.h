#pragma once
// Interface objects (widgets) and their layout. A control has a rectangle inside its parent, set by its sides or by
// the container that holds it. Its painting is recorded, and replayed until it asks for a repaint.
//
// A control without another above it fills the window, as if it stood on layer 0. After changing a field that
// matters for the layout call relayout(), after one that is only seen call repaint().
#include <functional>
#include <string>
#include <vector>

#include "engine/data/image.h"
#include "engine/input/input.h"
#include "engine/tree/timing.h"
#include "engine/ui/painter.h"

namespace engine {

// ignored: the pointer meets what lies behind this control, but still its children. passes: what the control does
// not take goes to its parent. stops: the event goes no further, whether it was taken or not; only the wheel does.
enum class Pointer : uint8_t { stops, passes, ignored };

class Controls;

class Control : public Object {
public:
    ~Control() override;

    // --- place ---------------------------------------------------------------------------------------------
    // Each side is a share of the parent's size plus an offset in pixels. A control is never smaller than it
    // needs.
    struct Side {
        float share = 0, offset = 0;
    };
    void place(Side left, Side top, Side right, Side bottom);
    void place(Rect r);  // pixels from the parent's corner
    void fill_parent(float margin = 0);
    Rect rect() const { return rect_; }  // in the parent; always whole pixels
    Vec2 size() const { return {rect_.w, rect_.h}; }
    Vec2 on_screen() const;  // its corner in the window
    Rect screen_rect() const {
        Vec2 p = on_screen();
        return {p.x, p.y, rect_.w, rect_.h};
    }
    Signal<> resized;  // through the queue, before the next repaint

    Vec2 min_size{0};
    Vec2 wanted_size() const;  // the larger of min_size and what it needs
    virtual Vec2 content_size() const { return {0, 0}; }
    bool grows_x = false, grows_y = false;  // takes a share of the room that is left in its container
    float grow_share = 1;
    enum class Lie : uint8_t { fill, begin, center, end } lie_x = Lie::fill, lie_y = Lie::fill;  // in a larger cell

    // --- look ----------------------------------------------------------------------------------------------
    virtual void paint(Painter&) {}
    virtual void paint_over(Painter&) {}  // above the children
    virtual void animate(float) {}        // each frame while it is on the screen, also in a pause
    void repaint() { stale_ = true; }
    void relayout();  // its size, or one below it, has changed
    bool visible() const { return visible_; }
    void set_visible(bool on);
    bool visible_on_screen() const;  // this control and all above it are visible
    Signal<bool> shown;  // true when it appears on the screen, false when it goes; before the next repaint
    void set_opacity(float opacity) { opacity_ = clamp01(opacity); }  // with all below
    float opacity() const { return opacity_; }
    bool clips = false;  // cuts its children off at its rectangle

    // --- pointer -------------------------------------------------------------------------------------------
    Pointer pointer = Pointer::stops;
    std::string tooltip;
    bool hovered() const { return hovered_; }  // the pointer is on it or on something inside it
    Signal<> pointer_entered, pointer_left;
    virtual void hover_changed() {}
    // The place is relative to this control; true: it takes the event.
    virtual bool pointer_event(const InputEvent&, Vec2) { return false; }
    virtual void press_lost() {}  // no release will come: a drag has begun, or the control was hidden

    // --- keys ----------------------------------------------------------------------------------------------
    virtual bool key_event(const InputEvent&) { return false; }  // keys and text while it has the focus
    virtual void focus_changed() {}
    void take_focus();
    void give_up_focus();
    bool has_focus() const;

    // Drag and drop. An empty payload starts no drag. Targets are asked again and again while it goes on; if one
    // refuses and lets the pointer pass, those around it are asked too.
    struct Drag {
        int kind = 0;  // 0: nothing to drag
        int64_t index = 0;
        std::string what;
        std::function<void(Painter&)> preview;  // painted at the pointer
        Ref<Control> source;
        explicit operator bool() const { return kind != 0; }
    };
    virtual Drag drag_from(Vec2) { return {}; }
    virtual bool can_drop(const Drag&, Vec2) { return false; }
    virtual void drop(const Drag&, Vec2) {}
    virtual void drag_began(const Drag&) {}  // all controls are told
    virtual void drag_ended() {}

    // --- for containers ------------------------------------------------------------------------------------
    virtual void layout();  // places the children, by put()
    void put(Rect r);
    std::vector<Control*> controls() const;  // the children that are controls and visible
    Controls* ui() const { return ui_; }     // null outside a game's tree
    int layer() const;                       // the number of the layer that it stands on

protected:
    void parent_changed() override;
    Vec2 scrolled_{0};  // how far the children are moved up and left

private:
    friend class Controls;
    Rect rect_;
    Side sides_[4] = {{0, 0}, {0, 0}, {0, 0}, {0, 0}};
    Strokes strokes_, strokes_over_;
    Controls* ui_ = nullptr;
    Control* above_ = nullptr;
    mutable Vec2 wanted_{0};
    mutable bool measured_ = false;
    bool placed_ = false, stale_ = true, visible_ = true, hovered_ = false, was_on_screen_ = false;
    float opacity_ = 1;
};

// A numbered layer over the window: higher numbers lie above lower ones. Its children are placed in the whole
// window.
class Layer : public Control {
public:
    explicit Layer(int number) : number(number) { pointer = Pointer::ignored; }
    const int number;
};

// All controls of a game: their layout, what is under the pointer, the focus, tooltips, drags, and the list
// of strokes that the renderer draws.
class Controls : public System {
public:
    explicit Controls(Game& game);
    ~Controls() override;
    static Controls& of_current();

    Vec2 window{1280, 720};  // pixels; set by the window's side
    // Sizes of menus are meant for 1920 x 1080 and multiplied by this.
    float menu_scale() const { return std::min(window.x / 1920, window.y / 1080); }
    int font_size(float size) const { return std::max(int(std::round(size * menu_scale())), 11); }

    std::function<std::string(std::string_view)> translate;  // the text of every control goes through it
    std::string translated(std::string_view text) const {
        return translate ? translate(text) : std::string(text);
    }
    void retranslate();  // texts read differently now: another key, another language

    // What the renderer draws, from the back to the front.
    struct Painted {
        const Strokes* strokes;
        Vec2 at;
        float opacity;
        Rect clip;  // of the window; empty: none
    };
    const std::vector<Painted>& painted() const { return painted_; }

    Control* under_pointer() const { return under_.get(); }
    Control* focused() const { return focus_.get(); }
    const Control::Drag& drag() const { return drag_; }

    void arrange();  // places everything now; a repaint does it anyway
    void repaint(float dt) override;
    bool handle(const InputEvent& event);  // the second stage of input

private:
    friend class Control;
    void attach(Control& top);
    void detach(Control& control);
    bool pointer_moved(const InputEvent& event);
    bool button(const InputEvent& event);
    void meet(Control* control);  // it is under the pointer now
    void let_go();                // of the held control, without a release
    bool begin_drag();
    Control* drop_target() const;
    void end_drag(bool drops);
    void tell_visibility(Control& control, bool above);
    void paint(Control& control, Vec2 at, float opacity, Rect clip, bool clipped, float dt);
    void paint_tip(float dt);
    Control* at_pointer() const;
    static Control* find(Control& control, Vec2 at, Vec2 corner);

    Game& game_;
    std::vector<Control*> tops_;  // by layer, then by order
    std::vector<Painted> painted_;
    Ref<Control> under_, held_, focus_;
    std::vector<Ref<Control>> hovered_;
    int held_button_ = 0;
    Control::Drag drag_;
    Vec2 pointer_{-1}, pressed_at_{0}, arranged_for_{0};
    bool unplaced_ = false, visibility_stale_ = false, drag_refused_ = false, has_resized_ = false;
    float still_ = 0;  // [s] for which the pointer has not moved
    Strokes tip_, preview_;
    std::string tip_text_;
};

}  // namespace engine
