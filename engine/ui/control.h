#pragma once
// Interface objects. A control has a rectangle inside its parent, set by anchors and offsets or by the container that
// holds it. It paints into its own strokes, which are replayed until it asks for a repaint.
#include <functional>
#include <string>
#include <vector>

#include "engine/data/image.h"
#include "engine/input/input.h"
#include "engine/tree/timing.h"
#include "engine/ui/painter.h"

namespace engine {

enum class Pointer : uint8_t { stops, passes, ignored };

class Control : public Object {
public:
    // --- place ---------------------------------------------------------------------------------------------
    // Each side is a share of the parent's size plus an offset in pixels.
    struct Side { float share = 0, offset = 0; };
    void place(Side left, Side top, Side right, Side bottom);
    void place(Rect r);                                  // pixels from the parent's corner
    void fill_parent(float margin = 0);
    Rect rect() const { return rect_; }                  // in the parent
    Vec2 size() const { return {rect_.w, rect_.h}; }
    Vec2 on_screen() const;                              // its corner in the window
    Rect screen_rect() const { Vec2 p = on_screen(); return {p.x, p.y, rect_.w, rect_.h}; }

    Vec2 min_size{0};                                    // asked of containers
    Vec2 wanted_size() const;                            // the larger of min_size and what it needs
    virtual Vec2 content_size() const { return {0, 0}; }
    bool grows_x = false, grows_y = false;               // takes the room that is left in a container
    float grow_share = 1;
    enum class Lie : uint8_t { fill, begin, center, end } lie_x = Lie::fill, lie_y = Lie::fill;  // in a larger cell

    // --- look ----------------------------------------------------------------------------------------------
    virtual void paint(Painter&) {}
    void repaint() { stale_ = true; }
    void relayout();                                     // sizes below have changed
    bool visible() const { return visible_; }
    void set_visible(bool on);
    bool visible_on_screen() const;                      // all above too
    Signal<bool> shown;                                  // visible on screen or not any more
    void set_opacity(float opacity);
    float opacity() const { return opacity_; }
    bool clips = false;                                  // children to its rectangle

    // --- pointer -------------------------------------------------------------------------------------------
    Pointer pointer = Pointer::stops;
    std::string tooltip;
    bool hovered() const { return hovered_; }
    virtual bool pointer_event(const InputEvent&, Vec2) { return false; }  // position inside it; true takes it
    virtual bool key_event(const InputEvent&) { return false; }                 // while it has the focus
    virtual void hover_changed() {}
    Signal<> pointer_entered, pointer_left;
    void take_focus();
    void give_up_focus();
    bool has_focus() const;

    // Drag and drop: an empty payload starts none. Targets are asked again and again while it goes on.
    struct Drag {
        int kind = 0;                                    // 0: nothing to drag
        int64_t index = 0;
        std::string what;
        std::function<void(Painter&)> preview;           // painted at the pointer
        Ref<Control> source;
        explicit operator bool() const { return kind != 0; }
    };
    virtual Drag drag_from(Vec2) { return {}; }
    virtual bool can_drop(const Drag&, Vec2) { return false; }
    virtual void drop(const Drag&, Vec2) {}
    virtual void drag_began(const Drag&) {}
    virtual void drag_ended() {}

    virtual void layout();                               // places the children
    void enter() override;
    void leave() override;

protected:
    friend class Ui;
    Rect rect_;
    Side sides_[4] = {{0, 0}, {0, 0}, {0, 0}, {0, 0}};
    bool in_container_ = false;
    Strokes strokes_;
    bool stale_ = true, visible_ = true, hovered_ = false, was_on_screen_ = false;
    float opacity_ = 1;
};

// A numbered layer over the window; its children are placed in the whole window.
class Layer : public Control {
public:
    explicit Layer(int number) : number(number) { pointer = Pointer::ignored; }
    const int number;
};

class Ui : public System {
public:
    explicit Ui(Game& game);
    static Ui& of_current() { return Game::current().state<Ui>(); }
    Vec2 window{1280, 720};
    std::vector<Layer*> layers;                          // by number, then by order
    std::function<std::string(std::string_view)> translate;  // every text of a control passes it

    // What the renderer draws, from the back to the front.
    struct Painted {
        const Strokes* strokes;
        Vec2 at;
        float opacity;
        Rect clip;                                       // empty: none
    };
    const std::vector<Painted>& painted() const { return painted_; }

    Control* under_pointer() const { return under_.get(); }
    Control* focused() const { return focus_.get(); }
    void repaint(float dt) override;
    bool handle(const InputEvent& event);                // the second stage of input

private:
    friend class Control;
    Game& game_;
    std::vector<Painted> painted_;
    Ref<Control> under_, held_, focus_;
    Control::Drag drag_;
    Vec2 pointer_{0}, pressed_at_{0};
    float hover_time_ = 0;
};

}  // namespace engine
