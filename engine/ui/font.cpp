/*
 * Draws letters with FreeType into a shared atlas and measures, wraps and shortens text. glyph()
 * looks a letter up by size, weight, stroke and quarter; a first request goes through face_of()
 * for a face that has it and draw() for its picture, and the result stays in a map. Measuring
 * takes unscaled advances and kerning, so widths grow in step with the size and need no picture.
 * The maps hand out references and use glyph addresses as keys, which works because an
 * unordered_map keeps its elements in place as it grows.
 */
#include "engine/ui/font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include <cstring>
#include <unordered_map>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/ui/atlas.h"
#include "engine/ui/built_in_font.h"

namespace engine {

namespace {

constexpr float kEmbolden = 0.6f;   // strength where a bold face is missing, in 24ths of the size
constexpr char32_t kUsual = 0x180;  // letters below have their glyph numbers at hand

FT_Library library() {
    static FT_Library it = [] {
        FT_Library made = nullptr;
        if (FT_Init_FreeType(&made)) complain("The font library does not start");
        return made;
    }();
    return it;
}

std::shared_ptr<Font>& standard_font() {
    static std::shared_ptr<Font> font;
    return font;
}

// Light hinting moves outlines only up and down: horizontal strokes are sharp, and widths stay as designed.
// But it flattens the tilde of "ã" to a bar, so accents keep their shape and stand free above the hinted
// letter.
bool load_sharp(FT_Face face, FT_UInt glyph, bool accented) {
    // The second load overwrites the outline in the face, so the designed points are copied out
    // before it.
    std::vector<FT_Vector> designed;
    if (accented && !FT_Load_Glyph(face, glyph, FT_LOAD_NO_BITMAP | FT_LOAD_NO_HINTING) &&
        face->glyph->format == FT_GLYPH_FORMAT_OUTLINE)
        designed.assign(face->glyph->outline.points,
                        face->glyph->outline.points + face->glyph->outline.n_points);
    if (FT_Load_Glyph(face, glyph, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT)) return false;
    FT_Outline& outline = face->glyph->outline;
    if (designed.empty() || size_t(outline.n_points) != designed.size()) return true;

    struct Span {
        int first, last;
        FT_Pos bottom, top, hinted_top;
    };
    std::vector<Span> contours;
    FT_Pos body_top = 0, body_hinted = 0;  // of the letter itself, which stands on the baseline
    for (int i = 0, first = 0; i < outline.n_contours; first = outline.contours[i++] + 1) {
        if (outline.contours[i] < first) continue;
        Span it{first, outline.contours[i], designed[size_t(first)].y, designed[size_t(first)].y,
                outline.points[first].y};
        for (int k = it.first; k <= it.last; ++k) {
            it.bottom = std::min(it.bottom, designed[size_t(k)].y),
            it.top = std::max(it.top, designed[size_t(k)].y);
            it.hinted_top = std::max(it.hinted_top, outline.points[k].y);
        }
        // Units are 64 to a pixel: a contour that begins less than half a pixel above the baseline
        // belongs to the letter, and the tallest such one gives its top.
        if (it.bottom < 32 && it.top > body_top) body_top = it.top, body_hinted = it.hinted_top;
        contours.push_back(it);
    }
    FT_Pos accent = std::numeric_limits<FT_Pos>::max();  // where it begins
    for (const Span& it : contours)
        if (body_top > 0 && it.bottom >= body_top - 16) accent = std::min(accent, it.bottom);
    if (accent == std::numeric_limits<FT_Pos>::max()) return true;
    // Whole pixels, so that the accent stands free.
    FT_Pos gap = std::max((accent - body_top + 32) / 64, FT_Pos(1)) * 64;
    // All accents move by one amount, so their places to each other stay. With body_hinted 704 and
    // a gap of 64, the lowest begins at 768, exactly 12 pixels up.
    for (const Span& it : contours)
        if (it.bottom >= accent)
            for (int k = it.first; k <= it.last; ++k)
                outline.points[k].y = designed[size_t(k)].y - accent + body_hinted + gap;
    return true;
}

}  // namespace

struct Font::Faces {
    struct Face {
        // FreeType does not copy these bytes, so they must live as long as face; the destructor
        // closes face before the members go.
        Bytes file;  // read from as glyphs are needed
        FT_Face face = nullptr;
        int size = 0;
        bool is_bold = false;
        std::vector<FT_UInt> usual;
        std::vector<float> advances;  // of the same letters, as a share of the size
        ~Face() {
            if (face) FT_Done_Face(face);
        }

        bool open(Bytes bytes) {
            file = std::move(bytes);
            if (FT_New_Memory_Face(library(), reinterpret_cast<const FT_Byte*>(file.data()),
                                   FT_Long(file.size()), 0, &face)) {
                // A null face is how a failed open() shows later: face_of() passes over bold then,
                // and the destructor has nothing to close.
                face = nullptr;
                return false;
            }
            if (!FT_IS_SCALABLE(face)) {
                FT_Done_Face(face);
                face = nullptr;
                return false;
            }
            for (char32_t letter = 0; letter < kUsual; ++letter) {
                usual.push_back(FT_Get_Char_Index(face, letter));
                advances.push_back(measure(usual.back()));
            }
            return true;
        }
        float measure(FT_UInt glyph) const {
            // An advance of 1229 units at 2048 to the em is about 0.6 of the size, whatever pixel
            // size the face is set to. A glyph that does not load counts as 0.
            return FT_Load_Glyph(face, glyph, FT_LOAD_NO_SCALE) ? 0
                                                                : scaled(face->glyph->metrics.horiAdvance, 1);
        }
        FT_UInt index(char32_t letter) const {
            return letter < kUsual ? usual[letter] : FT_Get_Char_Index(face, letter);
        }
        void set_size(int pixels) {
            if (size == pixels) return;
            FT_Set_Pixel_Sizes(face, 0, FT_UInt(pixels));
            size = pixels;
        }
        float scaled(FT_Long units, int pixels) const {
            return float(units) * float(pixels) / float(face->units_per_EM);
        }
    };
    Face regular, bold;
    std::unordered_map<uint64_t, Glyph> glyphs;
    // The key under which apart() keeps a trimmed outline; both neighbours and their distances
    // belong to it, since each changes what is cut away.
    struct Company {  // an outline and those before it
        const Glyph* glyph;
        Before before[2];
        bool operator==(const Company& other) const {
            return glyph == other.glyph && before[0].glyph == other.before[0].glyph &&
                   before[0].way == other.before[0].way && before[1].glyph == other.before[1].glyph &&
                   before[1].way == other.before[1].way;
        }
    };
    struct CompanyHash {
        size_t operator()(const Company& c) const {
            size_t sum = size_t(c.glyph);
            for (const Before& it : c.before)
                sum = (sum ^ sum >> 29) * 0xbf58476d1ce4e5b9 + size_t(it.glyph) * 64 + size_t(it.way);
            return sum ^ sum >> 32;
        }
    };
    std::unordered_map<Company, Glyph, CompanyHash> outlines;
    float capital = 0.7f;  // height of a capital, as a share of the size

    Face& face_of(char32_t letter, bool is_bold);
    Glyph draw(char32_t letter, int size, bool is_bold, float stroke, int quarter);
};

Font::Font() : faces_(std::make_unique<Faces>()) {}
Font::~Font() = default;

std::shared_ptr<Font> Font::load(Bytes regular, Bytes bold) {
    std::shared_ptr<Font> font(new Font);
    if (!font->faces_->regular.open(std::move(regular))) {
        complain("A font file is damaged");
        return nullptr;
    }
    font->faces_->bold.is_bold = true;
    // Not fatal: bold.face stays null, and bold text is drawn from the regular face, made thicker.
    if (!bold.empty() && !font->faces_->bold.open(std::move(bold)))
        complain("The file of a bold font is damaged");
    Faces::Face& face = font->faces_->regular;
    // Glyph 0 is the sign for a missing letter, and its height would say nothing about capitals;
    // 0.7 then stays.
    if (!FT_Load_Glyph(face.face, face.index('H'), FT_LOAD_NO_SCALE) && face.index('H'))
        font->faces_->capital = face.scaled(face.face->glyph->metrics.horiBearingY, 1);
    return font;
}

const Font& Font::built_in() {
    static const std::shared_ptr<Font> font = [] {
        std::span<const std::byte> file = built_in_font();
        return load(Bytes(file.begin(), file.end()));
    }();
    return *font;
}

const Font& Font::standard() {
    const auto& font = standard_font();
    return font ? *font : built_in();
}

// The old font goes with its last owner, so a reference from standard() should not be kept across
// this call.
void Font::set_standard(std::shared_ptr<Font> font) { standard_font() = std::move(font); }

// The face that has the letter: the wanted one, the other, or the built-in one.
Font::Faces::Face& Font::Faces::face_of(char32_t letter, bool is_bold) {
    if (is_bold && bold.face && bold.index(letter)) return bold;
    if (regular.index(letter)) return regular;
    Face& spare = built_in().faces_->regular;
    return spare.index(letter) ? spare : regular;
}

Glyph Font::Faces::draw(char32_t letter, int size, bool is_bold, float stroke, int quarter) {
    Face& from = face_of(letter, is_bold);
    FT_UInt index = from.index(letter);
    Glyph glyph;
    from.set_size(size);
    // A failure returns an empty glyph, which the map in glyph() keeps too, so the letter is not
    // tried again for each use.
    if (!load_sharp(from.face, index, letter >= 0xC0)) return glyph;
    FT_GlyphSlot slot = from.face->glyph;
    if (slot->format != FT_GLYPH_FORMAT_OUTLINE) return glyph;
    // In 64ths of a pixel: size 24 gives 0.6 / 24 * 24 * 64 = 38, just over half a pixel.
    // advance() adds the same share.
    if (is_bold && !from.is_bold)
        FT_Outline_Embolden(&slot->outline, FT_Pos(kEmbolden / 24 * float(size) * 64));

    FT_Glyph shape = nullptr;
    if (FT_Get_Glyph(slot, &shape)) return glyph;
    if (stroke > 0) {
        FT_Stroker stroker = nullptr;
        if (!FT_Stroker_New(library(), &stroker)) {
            // The outline grows by half the stroke, so 4 becomes 2 pixels, or 128 units, on the
            // outside.
            FT_Stroker_Set(stroker, FT_Fixed(stroke / 2 * 64), FT_STROKER_LINECAP_ROUND,
                           FT_STROKER_LINEJOIN_ROUND, 0);
            FT_Glyph_StrokeBorder(&shape, stroker, false, true);
            FT_Stroker_Done(stroker);
        }
    }
    FT_Outline& outline = reinterpret_cast<FT_OutlineGlyph>(shape)->outline;
    // A quarter pixel is 16 units, and the shift must come before the box is taken, as it may
    // reach into another pixel.
    FT_Outline_Translate(&outline, quarter * 16, 0);
    FT_BBox box;
    FT_Outline_Get_CBox(&outline, &box);
    // Opens the box to whole pixels: xMin -10 and xMax 650 give left -1, right 11 and w 12.
    int left = int(std::floor(double(box.xMin) / 64)), right = int(std::ceil(double(box.xMax) / 64));
    int bottom = int(std::floor(double(box.yMin) / 64)), top = int(std::ceil(double(box.yMax) / 64));
    int w = right - left, h = top - bottom;
    // A space has no area and keeps an empty box, yet glyph() still gives it an advance.
    if (w > 0 && h > 0 && w < Atlas::kSide && h < Atlas::kSide) {
        FT_Outline_Translate(&outline, -left * 64, -bottom * 64);
        std::vector<uint8_t> mask(size_t(w) * size_t(h));
        FT_Bitmap bitmap{};
        bitmap.width = unsigned(w), bitmap.rows = unsigned(h), bitmap.pitch = w;
        bitmap.buffer = mask.data(), bitmap.pixel_mode = FT_PIXEL_MODE_GRAY, bitmap.num_grays = 256;
        FT_Outline_Get_Bitmap(library(), &outline, &bitmap);
        Atlas::Place place = Atlas::shared().add(w, h, mask.data(), w);
        glyph.page = place.page, glyph.uv = place.uv;
        if (place.uv.w > 0) glyph.box = {float(left), float(-top), float(w), float(h)};
    }
    FT_Done_Glyph(shape);
    return glyph;
}

namespace {
// The fields must not overlap: 21 bits for the letter, 10 for the size, which glyph() holds to
// 1000, 1 for bold, 2 for the quarter, and the stroke in 16ths above them. 1.5 is stored as 24, so
// strokes that differ by less than a 16th can share a picture.
uint64_t key_of(char32_t letter, int size, bool bold, float stroke, int quarter) {
    return uint64_t(letter) | uint64_t(size) << 21 | uint64_t(bold) << 31 | uint64_t(quarter & 3) << 32 |
           uint64_t(std::clamp(stroke, 0.0f, 255.0f) * 16) << 34;
}
}  // namespace

const Glyph& Font::glyph(char32_t letter, int size, bool bold, float stroke, int quarter) const {
    size = std::clamp(size, 1, 1000);
    auto [it, is_new] = faces_->glyphs.try_emplace(key_of(letter, size, bold, stroke, quarter));
    if (is_new) {
        it->second = faces_->draw(letter, size, bold, stroke, quarter & 3);
        it->second.advance = advance(letter, size, bold);
    }
    return it->second;
}

// Takes off an outline what the two glyphs before it already cover, so that crossing edges are not
// laid over each other twice.
const Glyph& Font::apart(const Glyph& outline, const Before (&before)[2]) const {
    Faces::Company key{&outline, {}};
    for (int i = 0; i < 2; ++i) {
        const Glyph* it = before[i].glyph;
        // way is the distance from that glyph to this one. A right edge of 12 against a left edge
        // of -2 + 11 = 9 overlaps by 3 columns. Neighbours that do not reach it stay out of the
        // key, so more places share one picture.
        if (it && it->box.w > 0 && it->box.x + it->box.w > outline.box.x + float(before[i].way))
            key.before[i] = before[i];
    }
    if ((!key.before[0].glyph && !key.before[1].glyph) || outline.box.w <= 0) return outline;
    auto [found, is_new] = faces_->outlines.try_emplace(key);
    if (!is_new) return found->second;

    auto pixels = [](const Glyph& it) {
        return Atlas::shared().page(it.page)->image.at(int(it.uv.x * Atlas::kSide),
                                                       int(it.uv.y * Atlas::kSide));
    };
    int w = int(outline.box.w), h = int(outline.box.h);
    std::vector<uint8_t> mask(size_t(w) * size_t(h));
    for (int y = 0; y < h; ++y) std::copy_n(pixels(outline) + y * Atlas::kSide, w, &mask[size_t(y * w)]);
    for (const Before& it : key.before) {
        if (!it.glyph) continue;
        const Rect& box = it.glyph->box;
        int dx = int(outline.box.x - box.x) + it.way, dy = int(outline.box.y - box.y);
        const uint8_t* minus = pixels(*it.glyph);
        for (int y = std::max(-dy, 0); y < std::min(h, int(box.h) - dy); ++y)
            for (int x = std::max(-dx, 0); x < std::min(w, int(box.w) - dx); ++x) {
                uint8_t& left = mask[size_t(y * w + x)];
                left = uint8_t(std::max(left - minus[(y + dy) * Atlas::kSide + x + dx], 0));
            }
    }
    Atlas::Place place = Atlas::shared().add(w, h, mask.data(), w);
    found->second = outline;
    found->second.page = place.page, found->second.uv = place.uv;
    return found->second;
}

float Font::advance(char32_t letter, int size, bool bold) const {
    const Faces::Face& face = faces_->face_of(letter, bold);
    float share = letter < kUsual ? face.advances[letter] : face.measure(face.index(letter));
    // Makes room for the thickening in draw(): 0.025 of the size, half a pixel at 20.
    if (bold && !face.is_bold) share += kEmbolden / 24;
    return share * float(size);
}

float Font::kerning(char32_t left, char32_t right, int size, bool bold) const {
    // Both letters are looked up in the face of the left one, since kerning is known only within a
    // face.
    const Faces::Face& face = faces_->face_of(left, bold);
    if (!FT_HAS_KERNING(face.face)) return 0;
    FT_Vector way{};
    FT_Get_Kerning(face.face, face.index(left), face.index(right), FT_KERNING_UNSCALED, &way);
    return face.scaled(way.x, size);
}

float Font::ascent(int size) const {
    return std::ceil(faces_->regular.scaled(faces_->regular.face->ascender, size));
}
float Font::descent(int size) const {
    return std::ceil(-faces_->regular.scaled(faces_->regular.face->descender, size));
}
float Font::capital_height(int size) const { return faces_->capital * float(size); }

float Font::width(std::string_view text, int size, bool bold) const {
    float width = 0;
    char32_t before = 0;
    for (size_t at = 0; at < text.size();) {
        char32_t letter = next_letter(text, at);
        if (before) width += kerning(before, letter, size, bold);
        width += advance(letter, size, bold);
        before = letter;
    }
    return width;
}

std::vector<std::string> Font::wrap(std::string_view text, int size, float width, bool bold) const {
    std::vector<std::string> lines;
    for (const std::string& paragraph : split(text, "\n")) {
        std::string line;
        auto fits = [&](const std::string& more) { return this->width(more, size, bold) <= width; };
        for (const std::string& word : split(paragraph, " ")) {
            std::string longer = line.empty() ? word : line + " " + word;
            if (fits(longer)) {
                line = std::move(longer);
                continue;
            }
            if (!line.empty()) lines.push_back(std::exchange(line, {}));
            // Serves both for a word that starts a new line and for one longer than a line. If
            // five letters fit, "ab cdefghi" gives "ab", "cdefg" and "hi".
            for (size_t at = 0; at < word.size();) {
                size_t begin = at;
                next_letter(word, at);
                std::string more = line + word.substr(begin, at - begin);
                // An empty line takes a letter even if it is too wide, so no empty lines pile up
                // in a narrow room.
                if (!line.empty() && !fits(more))
                    lines.push_back(std::exchange(line, word.substr(begin, at - begin)));
                else
                    line = std::move(more);
            }
        }
        lines.push_back(std::move(line));
    }
    return lines;
}

std::string Font::shortened(std::string_view text, int size, float width, bool bold) const {
    if (this->width(text, size, bold) <= width) return std::string(text);
    width -= this->width("...", size, bold);
    size_t end = 0;
    // end trails at by one letter, so it marks the last cut that fits: with 41 pixels left and
    // letters 10 wide it stops after four. If not one fits, only the dots return.
    for (size_t at = 0; at < text.size(); end = at) {
        next_letter(text, at);
        if (this->width(text.substr(0, at), size, bold) > width) break;
    }
    return trimmed(text.substr(0, end)) + "...";
}

}  // namespace engine
