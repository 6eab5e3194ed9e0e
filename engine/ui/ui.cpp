// What happens to all controls in a frame: layout, news, painting.
#include <algorithm>

#include "engine/ui/finger_scroll.h"
#include "engine/ui/font.h"

namespace engine {

namespace {

constexpr float kTipAfter = 0.45f;  // seconds of rest over a control
constexpr int kMostPasses = 6;  // of the layout: wrapped texts know their height only once they have a width

// Without an overlap the width or height is 0 or negative, so callers test for <= 0.
Rect common(Rect a, Rect b) {
    float x0 = std::max(a.x, b.x), y0 = std::max(a.y, b.y);
    return {x0, y0, std::min(a.x + a.w, b.x + b.w) - x0, std::min(a.y + a.h, b.y + b.h) - y0};
}

}  // namespace

Controls& Controls::of_current() { return Game::current().state<Controls>(); }

Controls::Controls(Game& game) : game_(game) {
    // The handler holds this, so it may be called only while the object lives.
    game.state<Input>().controls = [this](const InputEvent& event) { return handle(event); };
}

Controls::~Controls() = default;

void Controls::attach(Control& top) {
    // Layers stay in rising order, and among equals the new one goes on top: with 0, 1, 1, 2
    // another 1 is put right before the 2.
    auto above = std::upper_bound(tops_.begin(), tops_.end(), top.layer(),
                                  [](int number, Control* c) { return number < c->layer(); });
    tops_.insert(above, &top);
}

void Controls::detach(Control& control) {
    // For a control that is not a top this changes nothing. The marks below are cleared without a
    // call to shown or pointer_left.
    std::erase(tops_, &control);
    control.ui_ = nullptr;
    control.was_on_screen_ = control.hovered_ = false;
    visibility_stale_ = true;
}

void Controls::retranslate() {
    auto renew = [](Control& control) { control.relayout(); };
    for (Control* top : tops_) {
        renew(*top);
        top->walk([&](Object& object) {
            if (auto* control = dynamic_cast<Control*>(&object)) renew(*control);
            return true;
        });
    }
}

void Controls::arrange() {
    if (arranged_for_ != window) unplaced_ = true;
    arranged_for_ = window;
    // put may raise unplaced_ again, which is why it is cleared before the pass. If six passes do
    // not settle the layout, the flag stays and the next call goes on.
    for (int pass = 0; unplaced_ && pass < kMostPasses; ++pass) {
        unplaced_ = false;
        for (size_t i = 0; i < tops_.size(); ++i) tops_[i]->put({0, 0, window.x, window.y});
    }
}

// Layout, news of visibility and hovering come first, as their callbacks may change what has to be
// painted. Then the list is filled from the bottom up, with the dragged picture and the tooltip
// last.
void Controls::repaint(float dt) {
    arrange();
    game_.state<FingerScroll>().frame(dt);
    if (has_resized_) {  // pages rebuild themselves for their new size, so that no frame shows the old one
        has_resized_ = false;
        game_.run_queue();
        arrange();
    }
    if (visibility_stale_) {
        visibility_stale_ = false;
        // A copy, as listeners may attach or detach tops meanwhile.
        for (const Ref<Control>& top : std::vector<Ref<Control>>(tops_.begin(), tops_.end()))
            if (top) tell_visibility(*top, true);
    }
    // A captured pointer is over nothing. While a button is held or something is dragged, the
    // hovered controls stay as they are.
    if (game_.state<Input>().pointer_mode() == Input::Pointer::captured)
        meet(nullptr);
    else if (!held_ && !drag_)
        meet(at_pointer());  // things move under a resting pointer too

    // The entries point to strokes inside the controls, so they hold only as long as those
    // controls live.
    painted_.clear();
    for (size_t i = 0; i < tops_.size(); ++i)
        paint(*tops_[i], Vec2(0), 1, {0, 0, window.x, window.y}, false, dt);
    if (drag_ && drag_.preview) {
        preview_.clear();
        Painter painter(preview_);
        drag_.preview(painter);
        painted_.push_back({&preview_, glm::round(pointer_), 1, {}});
    }
    paint_tip(dt);
}

// Inner controls are told before the outer one. A control that was hidden and stays so is passed
// over with all that is below it.
void Controls::tell_visibility(Control& control, bool above) {
    bool now = above && control.visible_;
    if (!now && !control.was_on_screen_) return;
    const Ref<Control> self(&control);  // a listener may free other controls, or this one
    std::vector<Ref<Control>> inner;
    for (Object* child : control.children())
        if (auto* it = dynamic_cast<Control*>(child)) inner.emplace_back(it);
    for (const Ref<Control>& it : inner)
        if (it) tell_visibility(*it, now);
    if (!self || now == control.was_on_screen_) return;
    // Set before the call, so that a round started by the listener does not tell the same news
    // again.
    control.was_on_screen_ = now;
    control.shown(now);
}

// Strokes are kept in the control's own coordinates, so moving or fading it needs no new painting.
// Opacities multiply on the way down: 0.5 within 0.5 gives 0.25.
void Controls::paint(Control& control, Vec2 at, float opacity, Rect clip, bool clipped, float dt) {
    opacity *= control.opacity_;
    if (!control.visible_ || opacity <= 0) return;
    at += Vec2(control.rect_.x, control.rect_.y);
    if (control.clips) {
        clip = common(clip, {at.x, at.y, control.rect_.w, control.rect_.h});
        clipped = true;
    }
    if (clip.w <= 0 || clip.h <= 0) return;
    Rect seen = common(clip, {at.x, at.y, control.rect_.w, control.rect_.h});
    // Skipped only without children, as these may reach beyond the rectangle of their parent.
    if (clipped && (seen.w <= 0 || seen.h <= 0) && control.children().empty()) return;

    // Comes before the test of stale_, so that a change made here is painted in the same frame.
    control.animate(dt);
    if (control.stale_) {
        control.stale_ = false;
        control.strokes_.clear(), control.strokes_over_.clear();
        Painter below(control.strokes_), over(control.strokes_over_);
        control.paint(below), control.paint_over(over);
    }
    // An empty rectangle stands for no clip.
    Rect cut = clipped ? clip : Rect();
    if (!control.strokes_.indices.empty()) painted_.push_back({&control.strokes_, at, opacity, cut});
    // Children lie between the two sets of strokes, so what paint_over draws covers them.
    for (size_t i = 0; i < control.children().size(); ++i)
        if (auto* child = dynamic_cast<Control*>(control.children()[i]))
            paint(*child, at - control.scrolled_, opacity, clip, clipped, dt);
    if (!control.strokes_over_.indices.empty())
        painted_.push_back({&control.strokes_over_, at, opacity, cut});
}

void Controls::paint_tip(float dt) {
    Control* about = under_.get();
    while (about && about->tooltip.empty()) about = about->above_;
    still_ = about && !held_ && !drag_ ? still_ + dt : 0;
    if (still_ < kTipAfter) {
        // With the text forgotten, the next tip is built anew even if it says the same.
        tip_text_.clear();
        return;
    }
    const Font& font = Font::standard();
    int size = font_size(18);
    float pad = std::round(float(size) * 0.6f), line = font.line_height(size);
    std::string text = translated(about->tooltip);
    if (text != tip_text_) {
        tip_text_ = text;
        tip_.clear();
        Painter painter(tip_);
        std::vector<std::string> lines = font.wrap(text, size, float(size) * 24);
        float width = 0;
        for (const std::string& it : lines) width = std::max(width, font.width(it, size));
        Box box{
            .fill = {0.05f, 0.06f, 0.07f, 0.97f}, .radius = 4, .shadow = {0, 0, 0, 0.5f}, .shadow_size = 10};
        painter.box({0, 0, width + 2 * pad, line * float(lines.size()) + 2 * pad},
                    box.with_border(1, {1, 1, 1, 0.18f}));
        for (size_t i = 0; i < lines.size(); ++i)
            painter.text({pad, font.baseline(pad + line * float(i), line, size)}, lines[i], size,
                         {1, 1, 1, 0.92f});
    }
    Vec2 extent(0);
    // The vertices of the shadow count too, so it is also kept within the window.
    for (const PaintVertex& vertex : tip_.vertices) extent = glm::max(extent, vertex.position);
    Vec2 at = pointer_ + Vec2(12, 22);
    if (at.y + extent.y > window.y) at.y = pointer_.y - extent.y - 4;
    // The corner of the window has the last word, so a tip larger than the window still shows its
    // beginning.
    at = glm::max(glm::min(at, window - extent), Vec2(0));
    // Fades in within a tenth of a second: after 0.5 seconds of rest it has half its strength.
    painted_.push_back({&tip_, glm::round(at), clamp01((still_ - kTipAfter) / 0.1f), {}});
}

}  // namespace engine
