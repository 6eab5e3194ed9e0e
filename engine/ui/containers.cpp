/*
 * Lays out children for the container controls. Sizes go up through content_size(), which gathers
 * what the children want; places come down through layout(), which divides the actual size into
 * cells and puts each child in its own. ScrollArea adds an offset: wanted_offset_ is the goal,
 * shown_ follows it, and scrolled_ is the shift in whole pixels.
 */
#include "engine/ui/controls.h"

namespace engine {

namespace {

// The children share one space, so each direction takes its own maximum; without children the
// result is zero.
Vec2 largest(const Control& parent) {
    Vec2 size(0);
    for (Control* child : parent.controls()) size = glm::max(size, child->wanted_size());
    return size;
}

// A child in its cell, as it wants to lie there.
void put_in_cell(Control& child, Rect cell) {
    Vec2 wanted = child.wanted_size();
    auto lie = [](Control::Lie how, float& at, float& length, float wanted) {
        // A child that fills, or wants more than the cell has, gets the whole length and so never
        // sticks out. Otherwise, with a cell of 100 and a wish of 31, centring moves it by 34,
        // rounded down to a whole pixel.
        if (how == Control::Lie::fill || wanted >= length) return;
        if (how == Control::Lie::center) at += std::floor((length - wanted) / 2);
        if (how == Control::Lie::end) at += length - wanted;
        length = wanted;
    };
    lie(child.lie_x, cell.x, cell.w, wanted.x), lie(child.lie_y, cell.y, cell.h, wanted.y);
    child.put(cell);
}

}  // namespace

Vec2 Panel::content_size() const { return largest(*this) + 2.0f * Vec2(style.pad_x, style.pad_y); }
void Panel::layout() {
    for (Control* child : controls())
        put_in_cell(*child,
                    {style.pad_x, style.pad_y, size().x - 2 * style.pad_x, size().y - 2 * style.pad_y});
}

Vec2 Margin::content_size() const { return largest(*this) + Vec2(left + right, top + bottom); }
void Margin::layout() {
    for (Control* child : controls())
        put_in_cell(*child, {left, top, size().x - left - right, size().y - top - bottom});
}

Vec2 Center::content_size() const { return largest(*this); }
void Center::layout() {
    for (Control* child : controls()) {
        // Children keep their wanted size even when it exceeds the container's: a wish of 140 in
        // 100 starts at -20 and overhangs both sides equally.
        Vec2 wanted = child->wanted_size(), at = glm::floor((size() - wanted) / 2.0f);
        child->put({at.x, at.y, wanted.x, wanted.y});
    }
}

// --- rows and columns --------------------------------------------------------------------------------------

Vec2 Line::content_size() const {
    // axis_ indexes the vectors: 0 runs along x, 1 along y, and across is the other one.
    int across = 1 - axis_;
    Vec2 size(0);
    int count = 0;
    for (Control* child : controls()) {
        Vec2 wanted = child->wanted_size();
        size[axis_] += wanted[axis_], size[across] = std::max(size[across], wanted[across]);
        ++count;
    }
    // Gaps lie only between children; the maximum keeps an empty line from getting a negative
    // size.
    size[axis_] += gap * float(std::max(count - 1, 0));
    return size;
}

void Line::layout() {
    std::vector<Control*> all = controls();
    int across = 1 - axis_;
    auto grows = [&](const Control& c) { return by_ratio || (axis_ == 0 ? c.grows_x : c.grows_y); };
    float spare = size()[axis_] - gap * float(std::max(int(all.size()) - 1, 0)), shares = 0;
    for (Control* child : all) {
        // By ratio, wanted sizes are ignored and the whole length apart from the gaps is shared
        // out.
        if (!by_ratio) spare -= child->wanted_size()[axis_];
        if (grows(*child)) shares += child->grow_share;
    }
    spare = std::max(spare, 0.0f);
    // Growing children use up the spare length, so `along` matters only when there are no shares.
    float at = shares > 0 || along == Lie::begin || along == Lie::fill ? 0
               : along == Lie::center                                  ? std::floor(spare / 2)
                                                                       : spare;
    for (Control* child : all) {
        float length = by_ratio ? 0 : child->wanted_size()[axis_];
        // For example, a length of 320 with gaps of 10 and wishes of 100, 50 and 50 leaves 100
        // spare; shares of 1 and 3 add 25 and 75.
        if (grows(*child) && shares > 0) length += spare * child->grow_share / shares;
        Vec2 corner(0), extent(0);
        corner[axis_] = at, extent[axis_] = length, extent[across] = size()[across];
        put_in_cell(*child, {corner.x, corner.y, extent.x, extent.y});
        at += length + gap;
    }
}

void Grid::measure(std::vector<float>& widths, std::vector<float>& heights) const {
    std::vector<Control*> all = controls();
    size_t across = size_t(std::max(columns, 1));
    // Fewer children than columns make fewer columns, and the row count is rounded up: 7 children
    // in 3 columns need 3 rows.
    widths.assign(std::min(across, all.size()), 0);
    heights.assign((all.size() + across - 1) / across, 0);
    for (size_t i = 0; i < all.size(); ++i) {
        Vec2 wanted = all[i]->wanted_size();
        widths[i % across] = std::max(widths[i % across], wanted.x);
        heights[i / across] = std::max(heights[i / across], wanted.y);
    }
}

Vec2 Grid::content_size() const {
    std::vector<float> widths, heights;
    measure(widths, heights);
    Vec2 size =
        gap * Vec2(std::max(float(widths.size()) - 1, 0.0f), std::max(float(heights.size()) - 1, 0.0f));
    for (float w : widths) size.x += w;
    for (float h : heights) size.y += h;
    return size;
}

void Grid::layout() {
    std::vector<float> widths, heights;
    measure(widths, heights);
    std::vector<Control*> all = controls();
    std::vector<bool> growing(widths.size());
    int shares = 0;
    // One growing child makes its whole column grow, and the column is counted once however many
    // there are. All growing columns get equal parts of the spare width.
    for (size_t i = 0; i < all.size(); ++i)
        if (all[i]->grows_x && !growing[i % widths.size()]) growing[i % widths.size()] = true, ++shares;
    float spare = std::max(size().x - content_size().x, 0.0f);
    Vec2 at(0);
    for (size_t i = 0; i < all.size(); ++i) {
        size_t column = i % widths.size(), row = i / widths.size();
        float width = widths[column] + (growing[column] ? spare / float(shares) : 0);
        put_in_cell(*all[i], {at.x, at.y, width, heights[row]});
        at.x += width + gap.x;
        if (column + 1 == widths.size()) at = {0, at.y + heights[row] + gap.y};
    }
}

// --- scrolling ---------------------------------------------------------------------------------------------

Vec2 ScrollArea::content_size() const {
    Vec2 inner = largest(*this);
    // Asks for nothing along the scrolling direction, so the area can be smaller than its content.
    // The gutter is included even if no bar turns out to be needed.
    return horizontal ? Vec2(0, inner.y + gutter()) : Vec2(inner.x + gutter(), 0);
}

void ScrollArea::layout() {
    Vec2 inner = largest(*this), extent = glm::max(inner, size());
    length_ = horizontal ? inner.x : inner.y;
    // Along the scrolling direction children get at least the area's size; across it they give up
    // the gutter only when there is something to scroll.
    extent[horizontal ? 1 : 0] = (horizontal ? size().y : size().x) - (farthest() > 0 ? gutter() : 0);
    for (Control* child : controls()) child->put({0, 0, extent.x, extent.y});
    // A new layout shows the wanted offset at once instead of gliding there.
    jumps_ = true;
    move(wanted_offset_);
}

void ScrollArea::move(float to) {
    // Takes the goal over only for a jump or within half a pixel of it; otherwise shown_ stays
    // where animate() has put it.
    if (jumps_ || std::abs(to - shown_) < 0.5f) shown_ = std::clamp(to, 0.0f, farthest());
    jumps_ = false;
    scrolled_[horizontal ? 0 : 1] = std::round(shown_);
    repaint();
}

void ScrollArea::scroll_to(float offset) {
    // The upper end is not clamped here but in move(), so an offset beyond the present content is
    // remembered and applied again at the next layout.
    wanted_offset_ = std::max(offset, 0.0f);
    jumps_ = true;
    move(wanted_offset_);
}

void ScrollArea::show(const Control& child) {
    // Positions must be up to date before they are compared.
    if (ui()) ui()->arrange();
    // Adding the scroll back gives the child's place in the content: an area at 100, a child at 40
    // and a scroll of 200 give 140.
    Vec2 way = child.on_screen() - on_screen() + scrolled_;
    float begin = horizontal ? way.x : way.y, length = horizontal ? child.size().x : child.size().y;
    // Scrolls no further than needed, and not at all if the child is already in view.
    if (begin < wanted_offset_)
        scroll_to(begin);
    else if (begin + length > wanted_offset_ + room())
        scroll_to(begin + length - room());
}

void ScrollArea::animate(float dt) {
    float to = std::clamp(wanted_offset_, 0.0f, farthest());
    if (shown_ == to) return;
    shown_ += (to - shown_) * ease(22, dt);
    move(to);
}

Rect ScrollArea::thumb() const {
    // The thumb's share of the bar is the visible share of the content: a room of 200 and a length
    // of 800 give 50. It stays at least 24 long, or as long as the room if that is less.
    float whole = room(), part = std::max(whole * whole / std::max(length_, 1.0f), std::min(24.0f, whole));
    float at = farthest() > 0 ? (whole - part) * shown_ / farthest() : 0;
    float wide = bar_width();
    return horizontal ? Rect{at, size().y - wide, part, wide} : Rect{size().x - wide, at, wide, part};
}

void ScrollArea::paint_over(Painter& p) {
    if (farthest() <= 0) return;
    Box box{.fill = grabbed_ ? bar_color.with_alpha(std::min(bar_color.a * 2, 1.0f)) : bar_color,
            .radius = bar_width() / 2};
    p.box(thumb(), box);
}

bool ScrollArea::pointer_event(const InputEvent& event, Vec2 at) {
    if (event.is_wheel()) {
        if (farthest() <= 0) return false;
        float notch =
            std::clamp(room() * 0.16f, 48.0f, 220.0f) * (event.code == mouse::wheel_up ? -1.0f : 1.0f);
        // Clamping the old goal first makes a notch back take effect at once when the goal lay
        // beyond the end. A room of 500 gives 80 pixels a notch; animate() then glides there.
        wanted_offset_ = std::clamp(std::min(wanted_offset_, farthest()) + notch, 0.0f, farthest());
        return true;
    }
    // `across` is measured from the far edge, so it is negative inside the area and the bar lies
    // just below zero.
    float along = horizontal ? at.x : at.y, across = horizontal ? at.y - size().y : at.x - size().x;
    if (event.is_button(mouse::left)) {
        grabbed_ = event.pressed && farthest() > 0 && across > -gutter();
        if (grabbed_) {
            Rect part = thumb();
            float begin = horizontal ? part.x : part.y, length = horizontal ? part.w : part.h;
            // Pressing on the thumb keeps the point under the pointer; pressing beside it brings
            // the thumb's middle there.
            grabbed_at_ = along >= begin && along < begin + length ? along - begin : length / 2;
        }
    }
    if (!grabbed_) {
        repaint();
        return false;
    }
    Rect part = thumb();
    float way = room() - (horizontal ? part.w : part.h);
    // Reverses thumb(): with 150 to travel, a pointer at 95 that holds the thumb at 20 gives half
    // of farthest().
    if (way > 0) scroll_to(std::clamp((along - grabbed_at_) / way, 0.0f, 1.0f) * farthest());
    return true;
}

}  // namespace engine
