#pragma once
// Faces of text, drawn from one atlas of glyphs that grows as sizes are used.
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "engine/data/image.h"
#include "engine/files/file_tree.h"

namespace engine {

struct Glyph {
    Rect box;        // relative to the pen on the baseline, in pixels
    Rect uv;         // of the atlas
    float advance = 0;
};

class Font {
public:
    // A missing bold is the regular one emboldened.
    static std::shared_ptr<Font> load(Bytes regular, Bytes bold = {});
    static const Font& standard();                       // the interface's
    static void set_standard(std::shared_ptr<Font> font);

    float width(std::string_view text, int size, bool bold = false) const;  // equal to what is drawn
    float ascent(int size) const;
    float descent(int size) const;
    float line_height(int size) const { return ascent(size) + descent(size); }
    // Lines no wider than `width`, broken at blanks; the height is lines * line_height.
    std::vector<std::string> wrap(std::string_view text, int size, float width, bool bold = false) const;

    const Glyph& glyph(char32_t letter, int size, bool bold, float outline) const;
    TexturePtr atlas() const;

    ~Font();

private:
    Font();
    struct Faces;
    std::unique_ptr<Faces> faces_;
};

}  // namespace engine
