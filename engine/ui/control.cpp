/*
 * Keeps a control's rectangle, visibility and focus in step with the tree it hangs in. relayout()
 * clears the marks up to the top control; the next placing runs down again, with put() setting a
 * rectangle and layout() putting the children by their wanted_size(). parent_changed() sets ui_
 * and above_, on which the rest relies; ui_ is null outside a game.
 */
#include "engine/ui/control.h"

namespace engine {

Control::~Control() {
    if (ui_) ui_->detach(*this);
}

// Called whenever it hangs elsewhere, before its enter callback.
void Control::parent_changed() {
    if (above_) above_->relayout();
    above_ = dynamic_cast<Control*>(parent());
    const Object* root = this;
    while (root && !root->inside()) root = root->parent();
    // Read before detach() and set again after it, so a move within a game keeps what was last
    // known. Without a ui_, shown(false) is sent at once instead.
    bool was_on_screen = was_on_screen_;
    if (ui_) ui_->detach(*this);
    ui_ = root ? &root->game().state<Controls>() : nullptr;
    if (ui_ && !above_) ui_->attach(*this);
    if (ui_)
        was_on_screen_ = was_on_screen, ui_->visibility_stale_ = true;
    else if (was_on_screen)
        shown(false);
    relayout();
    Object::parent_changed();
}

// --- place -------------------------------------------------------------------------------------------------

void Control::place(Side left, Side top, Side right, Side bottom) {
    sides_[0] = left, sides_[1] = top, sides_[2] = right, sides_[3] = bottom;
    relayout();
}

void Control::place(Rect r) { place({0, r.x}, {0, r.y}, {0, r.x + r.w}, {0, r.y + r.h}); }

void Control::fill_parent(float margin) { place({0, margin}, {0, margin}, {1, -margin}, {1, -margin}); }

Vec2 Control::on_screen() const {
    Vec2 corner{rect_.x, rect_.y};
    for (const Control* c = above_; c; c = c->above_) corner += Vec2(c->rect_.x, c->rect_.y) - c->scrolled_;
    return corner;
}

Vec2 Control::wanted_size() const {
    // The size is kept until relayout() clears measured_, so a new min_size has no effect before
    // that.
    if (!measured_) wanted_ = glm::max(glm::ceil(min_size), glm::ceil(content_size()));
    measured_ = true;
    return wanted_;
}

void Control::relayout() {
    // put() stops at a placed control whose size stays the same, so those above must be cleared
    // too, or the pass would not get down to this one.
    for (Control* c = this; c; c = c->above_) c->measured_ = c->placed_ = false;
    stale_ = true;
    if (ui_) ui_->unplaced_ = true;
}

void Control::put(Rect r) {
    // Rounds the edges, not the width, so neighbours meet: x 10.4 and w 20.2 give 10 to 31, and
    // the next one, from 30.6, starts at 31.
    Vec2 low = glm::round(Vec2(r.x, r.y)), high = glm::round(Vec2(r.x + r.w, r.y + r.h));
    Rect whole{low.x, low.y, std::max(high.x - low.x, 0.0f), std::max(high.y - low.y, 0.0f)};
    bool other_size = whole.w != rect_.w || whole.h != rect_.h, is_first = rect_.w <= 0 && rect_.h <= 0;
    rect_ = whole;
    // A mere move ends here, since the children's rectangles are relative to this one.
    if (!other_size && placed_) return;
    stale_ |= other_size;
    if (other_size && !is_first && !resized.empty() && ui_) {
        ui_->has_resized_ = true;
        later([this] { resized(); });
    }
    // Set before layout(), which may clear it again through relayout(), as a wrapped Label does.
    placed_ = true;
    layout();
}

void Control::layout() {
    for (Control* child : controls()) {
        const Side* s = child->sides_;
        Vec2 low{s[0].share * rect_.w + s[0].offset, s[1].share * rect_.h + s[1].offset};
        Vec2 high{s[2].share * rect_.w + s[2].offset, s[3].share * rect_.h + s[3].offset};
        // With fill_parent(8) in a width of 200 the sides lie at 8 and 192, so 184 wide; a child
        // that wants 190 reaches to 198.
        Vec2 size = glm::max(high - low, child->wanted_size());
        child->put({low.x, low.y, size.x, size.y});
    }
}

std::vector<Control*> Control::controls() const {
    std::vector<Control*> found;
    found.reserve(children().size());
    for (Object* child : children())
        if (auto* control = dynamic_cast<Control*>(child); control && control->visible_)
            found.push_back(control);
    return found;
}

int Control::layer() const {
    const Control* top = this;
    while (top->above_) top = top->above_;
    auto* layer = dynamic_cast<const Layer*>(top);
    return layer ? layer->number : 0;
}

// --- look --------------------------------------------------------------------------------------------------

void Control::set_visible(bool on) {
    if (visible_ == on) return;
    visible_ = on;
    relayout();
    if (!ui_) return;
    ui_->visibility_stale_ = true;
    // put() does not announce the first size after an empty rectangle, so listeners are told from
    // here.
    if (!on || resized.empty() || rect_.w > 0 || rect_.h > 0) return;
    ui_->has_resized_ = true;  // it has not been shown before, and may have been made for another window
    later([this] { resized(); });
}

bool Control::visible_on_screen() const {
    for (const Control* c = this; c; c = c->above_)
        if (!c->visible_) return false;
    return ui_ != nullptr;
}

// --- focus -------------------------------------------------------------------------------------------------

void Control::take_focus() {
    if (!ui_ || has_focus()) return;
    const Ref<Control> self(this);  // a control that loses the focus may free this one
    if (Control* before = ui_->focus_.get()) before->give_up_focus();
    if (!self || !ui_) return;
    ui_->focus_ = this;
    focus_changed();
}

void Control::give_up_focus() {
    if (!has_focus()) return;
    // Cleared before the callback, so that has_focus() is already false in there.
    ui_->focus_ = nullptr;
    focus_changed();
}

bool Control::has_focus() const { return ui_ && ui_->focus_ == this; }

}  // namespace engine
