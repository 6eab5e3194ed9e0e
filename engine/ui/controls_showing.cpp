/*
 * Measures and paints texts, and shows views and progress. The height of a wrapped text depends on
 * a width that is known only after placing. So content_size() measures for the present width and
 * keeps it in wrapped_for_, and layout() asks for another pass if the width given is a different
 * one. The second pass measures with the new width, and the exchange ends once both agree.
 */
#include "engine/base/text.h"
#include "engine/ui/controls.h"
#include "engine/ui/font.h"

namespace engine {

namespace {

std::string translated_by(const Controls* ui, const std::string& text, bool translated) {
    // A control outside a game's tree has no Controls to ask, so its text stays as it is.
    return ui && translated ? ui->translated(text) : text;
}

}  // namespace

// --- texts -------------------------------------------------------------------------------------------------

void Label::set_text(std::string text) {
    // The same text again costs no new layout, so this may be called each frame.
    if (text == text_) return;
    text_ = std::move(text);
    relayout();
}

std::string Label::shown_text() const { return translated_by(ui(), text_, translated); }

Vec2 Label::content_size() const {
    const Font& font = Font::standard();
    float line = font.line_height(size_px);
    std::string text = shown_text();
    if (wraps) {
        wrapped_for_ = size().x;
        // Asks for no width, as it takes what its parent gives. With no width yet it counts one
        // line, and layout() corrects that.
        return {0, line * float(wrapped_for_ > 0 ? font.wrap(text, size_px, wrapped_for_, bold).size() : 1)};
    }
    std::vector<std::string> lines = split(text, "\n");
    float width = 0;
    for (const std::string& it : lines) width = std::max(width, font.width(it, size_px, bold));
    return {width, line * float(lines.size())};
}

void Label::layout() {  // the height of a wrapped text follows from its width
    if (wraps && wrapped_for_ != size().x) relayout();
}

void Label::paint(Painter& p) {
    const Font& font = Font::standard();
    std::string text = shown_text();
    std::vector<std::string> lines = wraps ? font.wrap(text, size_px, size().x, bold) : split(text, "\n");
    // The spare height is shared out by drop: 40 pixels with two lines of 15 leave 10, and 0.5
    // puts the top at 5.
    float line = font.line_height(size_px), top = (size().y - line * float(lines.size())) * drop;
    Painter::TextStyle style{.size = size_px,
                             .color = color,
                             .outline = outline,
                             .outline_color = outline_color,
                             .align = align,
                             .width = size().x,
                             .bold = bold};
    for (const std::string& it : lines) {
        p.text({0, font.baseline(top, line, size_px)},
               wraps ? it : font.shortened(it, size_px, size().x + 1, bold), style);
        top += line;
    }
}

// Breaks the runs into lines, and paints them if there is a painter. Measuring and painting share
// this code, so the height asked for fits what is drawn at the same width.
float Paragraph::set(float width, Painter* p) const {
    const Font& font = Font::standard();
    struct Word {
        std::string text;
        const Run* run;
        float width;
    };
    std::vector<Word> line;
    float pen = 0, top = 0, height = 0;
    auto end_line = [&] {
        float x = 0;
        for (const Word& word : line) {
            if (p)
                p->text({x, font.baseline(top, height, word.run->size_px)}, word.text,
                        {.size = word.run->size_px, .color = word.run->color, .bold = word.run->bold});
            x += word.width;
        }
        line.clear();
        top += height, pen = 0;
    };
    for (const Run& run : runs) {
        std::string text = translated_by(ui(), run.text, translated);
        // Grows with the largest run so far and is not reset, so lines after a large run stay as
        // high.
        height = std::max(height, font.line_height(run.size_px));
        for (size_t at = 0; at < text.size();) {  // a word takes the blanks behind it along
            size_t end = std::min(text.find(' ', at), text.size());
            size_t next = std::min(text.find_first_not_of(' ', end), text.size());
            Word word{text.substr(at, next - at), &run, 0};
            word.width = font.width(word.text, run.size_px, run.bold);
            // The blanks behind a word do not count for the fit: in a width of 100 with the pen at
            // 88, a word of 12 stays, though its blank goes over. At pen 0 nothing breaks, so a
            // word that is too wide gets a line to itself.
            if (pen > 0 && pen + font.width(text.substr(at, end - at), run.size_px, run.bold) > width)
                end_line();
            pen += word.width;
            line.push_back(std::move(word));
            at = next;
        }
    }
    // The last line has no word after it to end it; without this it would be neither painted nor
    // counted.
    if (!line.empty()) end_line();
    return top;
}

Vec2 Paragraph::content_size() const {
    wrapped_for_ = size().x;
    return {0, set(wrapped_for_ > 0 ? wrapped_for_ : kInfinity, nullptr)};
}

void Paragraph::layout() {
    if (wrapped_for_ != size().x) relayout();
}

void Paragraph::paint(Painter& p) { set(size().x, &p); }

// --- pictures, bars ----------------------------------------------------------------------------------------

void ViewBox::layout() {
    // An empty rectangle, as before the first placing, leaves the view's size alone.
    if (view && size().x > 0 && size().y > 0) view->size = IVec2(size());
}

void ViewBox::animate(float) {
    // Compares with the texture last painted, so only another texture, or a view that is gone,
    // leads to a repaint.
    if ((view ? view->texture : nullptr) != painted_) repaint();
}

void ViewBox::paint(Painter& p) {
    painted_ = view ? view->texture : nullptr;
    p.picture(painted_, {0, 0, size().x, size().y});
}

ProgressBar::ProgressBar()
    : back{.fill = {0, 0, 0, 0.45f}, .radius = 2}, front{.fill = {1, 0.54f, 0.16f, 1}, .radius = 2} {
    pointer = Pointer::ignored;
    min_size = {60, 8};
}

void ProgressBar::set_value(float share) {
    // Clamped before the comparison, so that 1.2 on a full bar counts as no change.
    share = clamp01(share);
    if (share == value_) return;
    value_ = share;
    repaint();
}

void ProgressBar::paint(Painter& p) {
    p.box({0, 0, size().x, size().y}, back);
    if (value_ > 0) p.box({0, 0, size().x * value_, size().y}, front);
}

}  // namespace engine
