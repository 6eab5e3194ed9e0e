// In place of font.cpp in programs that paint nothing: their texts take no room.
#include "engine/ui/font.h"

namespace engine {

// The unique_ptr in the header needs a complete Faces wherever it is destroyed, so this empty
// definition has to stand before the constructor and destructor.
struct Font::Faces {};
Font::Font() = default;
Font::~Font() = default;

// Even damaged bytes give a font here, never null. The constructor is private, which rules out
// make_shared.
std::shared_ptr<Font> Font::load(Bytes, Bytes) { return std::shared_ptr<Font>(new Font); }
const Font& Font::standard() {
    static const Font none;
    return none;
}
void Font::set_standard(std::shared_ptr<Font>) {}

float Font::width(std::string_view, int, bool) const { return 0; }
float Font::ascent(int) const { return 0; }
float Font::descent(int) const { return 0; }
float Font::capital_height(int) const { return 0; }
float Font::advance(char32_t, int, bool) const { return 0; }
float Font::kerning(char32_t, char32_t, int, bool) const { return 0; }
std::vector<std::string> Font::wrap(std::string_view text, int, float, bool) const {
    // Exactly one line, uncut, even for an empty text.
    return {std::string(text)};
}
std::string Font::shortened(std::string_view text, int, float, bool) const { return std::string(text); }

// Static, so the references handed out stay valid.
static const Glyph kNone;
const Glyph& Font::glyph(char32_t, int, bool, float, int) const { return kNone; }
const Glyph& Font::apart(const Glyph&, const Before (&)[2]) const { return kNone; }

}  // namespace engine
