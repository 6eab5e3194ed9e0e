#pragma once
// Faces of text. The widths are those that are drawn: advances are not rounded, and each letter stands on the
// nearest quarter of a pixel.
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "engine/files/file_tree.h"

namespace engine {

struct Glyph {
    Rect box;      // relative to the pen on the baseline, in pixels; empty for blanks
    Rect uv;       // of the atlas
    int page = 0;  // of the atlas
    float advance = 0;
};

class Font {
public:
    // A missing bold face is made from the regular one. Null for a damaged file, with a line in the error log.
    static std::shared_ptr<Font> load(Bytes regular, Bytes bold = {});
    static const Font& standard();  // the interface's face; it is built in
    static void set_standard(std::shared_ptr<Font> font);

    // Sizes are whole pixels.
    float width(std::string_view text, int size, bool bold = false) const;
    float ascent(int size) const;
    float descent(int size) const;
    float line_height(int size) const { return ascent(size) + descent(size); }
    float capital_height(int size) const;
    // The baseline at which capitals stand in the middle of a line that begins at `top` and is `height` pixels high.
    float baseline(float top, float height, int size) const {
        return std::round(top + (height + capital_height(size)) / 2);
    }

    // Lines no wider than `width`, broken at blanks; a word that is too long for a line is cut.
    std::vector<std::string> wrap(std::string_view text, int size, float width, bool bold = false) const;
    // Ends in "..." if it is too long.
    std::string shortened(std::string_view text, int size, float width, bool bold = false) const;

    // `quarter` moves the letter right by so many quarters of a pixel; `stroke` is the width of an outline's
    // stroke along the letter's edge, of which half is outside.
    const Glyph& glyph(char32_t letter, int size, bool bold, float stroke = 0, int quarter = 0) const;
    // An outline without what the outlines of the two letters before it cover: where two half clear outlines
    // lie over each other they would make dark spots.
    struct Before {
        const Glyph* glyph = nullptr;  // by glyph()
        int way = 0;                   // so many pixels to the left
    };
    const Glyph& apart(const Glyph& outline, const Before (&before)[2]) const;
    float advance(char32_t letter, int size, bool bold) const;
    float kerning(char32_t left, char32_t right, int size, bool bold) const;

    ~Font();

private:
    Font();
    static const Font& built_in();
    struct Faces;
    std::unique_ptr<Faces> faces_;
};

}  // namespace engine
