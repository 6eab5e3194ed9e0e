// The interface's two faces, made from an open family of the same squared and narrow build. Its digits differ
// in width, which would make ammunition and clocks jump, so each gets the cell of the widest; and its curves
// become quadratic, as the files' names promise. The licence allows this and travels in the name table.
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_TRUETYPE_TABLES_H

#include <array>
#include <fstream>
#include <map>

#include "standin/kit/assets.h"

namespace standin {
namespace {

// Collects the bytes of one font table, with the high byte first as the format wants.
struct Table {
    Bytes bytes;
    void byte(uint32_t v) { bytes.push_back(std::byte(v & 255)); }
    // Keeps the low 16 bits, so negative numbers go out as two's complement: -1 becomes ff ff.
    void word(int v) { byte(uint32_t(v) >> 8), byte(uint32_t(v)); }
    void longer(uint32_t v) { word(int(v >> 16)), word(int(v & 0xffff)); }
    // Overwrites two bytes that must already be there; it does not make the table longer.
    void set_word(size_t at, int v) {
        bytes[at] = std::byte((uint32_t(v) >> 8) & 255);
        bytes[at + 1] = std::byte(uint32_t(v) & 255);
    }
    void pad() {
        while (bytes.size() % 4) byte(0);
    }
};

struct Point {
    int x, y;
    // True for a point on the outline, false for a control point that only pulls the curve.
    bool on;
};

// The four bounds hold only after measure, and go stale when the points move.
struct Glyph {
    std::vector<std::vector<Point>> contours;
    int advance = 0;
    int left = 0, right = 0, low = 0, high = 0;
};

// Follows an outline and turns each cubic curve into quadratic ones that stay within half a unit.
struct Tracer {
    Glyph& glyph;
    Vec2 at{0};

    // Adds to the newest contour, so a move must have opened one first.
    void add(Vec2 p, bool on) {
        glyph.contours.back().push_back({round_i(double(p.x)), round_i(double(p.y)), on});
    }
    void curve(Vec2 a, Vec2 b, Vec2 end) {
        // The measure is zero for a cubic that is already quadratic, and the error falls with the
        // cube of the parts: a bend of 10 gives 1.25 with two and 0.37 with three, so three are
        // used. Six is the limit.
        float bend = glm::length(end - 3.0f * b + 3.0f * a - at) * 0.0481f;
        int parts = 1;
        while (parts < 6 && bend / float(parts * parts * parts) > 0.5f) ++parts;
        auto on_curve = [&](float t) {
            float s = 1 - t;
            return s * s * s * at + 3 * s * s * t * a + 3 * s * t * t * b + t * t * t * end;
        };
        auto slope = [&](float t) {
            float s = 1 - t;
            return 3 * s * s * (a - at) + 6 * s * t * (b - a) + 3 * t * t * (end - b);
        };
        Vec2 from = at;
        for (int i = 1; i <= parts; ++i) {
            float t0 = float(i - 1) / float(parts), t1 = float(i) / float(parts);
            Vec2 to = on_curve(t1);
            // The control point follows from the two ends and the slopes there. For a piece that
            // is truly quadratic this gives exactly its own control point.
            add((from + to) * 0.5f + (slope(t0) - slope(t1)) * (0.25f / float(parts)), false);
            add(to, true);
            from = to;
        }
        // Moved only now, since on_curve and slope read it as the start of the whole cubic.
        at = end;
    }

    static Vec2 vec(const FT_Vector* v) { return {float(v->x), float(v->y)}; }
    // FreeType calls plain functions and hands the tracer back as self; returning 0 lets the walk
    // go on.
    static int move(const FT_Vector* to, void* self) {
        auto* t = static_cast<Tracer*>(self);
        t->glyph.contours.emplace_back();
        t->at = vec(to);
        t->add(t->at, true);
        return 0;
    }
    static int line(const FT_Vector* to, void* self) {
        auto* t = static_cast<Tracer*>(self);
        t->at = vec(to);
        t->add(t->at, true);
        return 0;
    }
    static int conic(const FT_Vector* control, const FT_Vector* to, void* self) {
        auto* t = static_cast<Tracer*>(self);
        t->add(vec(control), false);
        t->at = vec(to);
        t->add(t->at, true);
        return 0;
    }
    static int cubic(const FT_Vector* a, const FT_Vector* b, const FT_Vector* to, void* self) {
        static_cast<Tracer*>(self)->curve(vec(a), vec(b), vec(to));
        return 0;
    }
};

Glyph read_glyph(FT_Face face, uint32_t index) {
    Glyph glyph;
    // Unscaled, so the points stay in font units. A glyph that fails to load comes back empty with
    // no advance, but still takes its place in the list.
    if (FT_Load_Glyph(face, index, FT_LOAD_NO_SCALE)) return glyph;
    Tracer tracer{glyph};
    FT_Outline_Funcs steps{Tracer::move, Tracer::line, Tracer::conic, Tracer::cubic, 0, 0};
    FT_Outline_Decompose(&face->glyph->outline, &steps, &tracer);
    glyph.advance = int(face->glyph->metrics.horiAdvance);
    for (std::vector<Point>& contour : glyph.contours) {
        // Contours close by themselves in this format, so a last point that repeats the first
        // would be a double.
        if (contour.size() > 1 && contour.back().on && contour.back().x == contour[0].x &&
            contour.back().y == contour[0].y)
            contour.pop_back();
        std::reverse(contour.begin(), contour.end());  // filled on the other side than where it came from
    }
    return glyph;
}

// Shifts the points but not the bounds; made_from measures again before it writes.
void move_glyph(Glyph& glyph, int by) {
    for (auto& contour : glyph.contours)
        for (Point& p : contour) p.x += by;
}

void measure(Glyph& glyph) {
    // The first point replaces the old bounds, so measuring twice is right. A glyph without points
    // keeps its zeros.
    bool first = true;
    for (const auto& contour : glyph.contours) {
        for (const Point& p : contour) {
            glyph.left = first ? p.x : std::min(glyph.left, p.x),
            glyph.right = first ? p.x : std::max(glyph.right, p.x);
            glyph.low = first ? p.y : std::min(glyph.low, p.y),
            glyph.high = first ? p.y : std::max(glyph.high, p.y);
            first = false;
        }
    }
}

void write_glyph(Table& out, const Glyph& glyph) {
    // A blank such as the space adds no bytes. Its place then equals the next one's, which is how
    // the format marks an empty shape.
    if (glyph.contours.empty()) return;
    out.word(int(glyph.contours.size()));
    out.word(glyph.left), out.word(glyph.low), out.word(glyph.right), out.word(glyph.high);
    // Starts at -1 because the index of each contour's last point is stored: contours of 4 and 3
    // points give 3 and 6.
    int last = -1;
    for (const auto& contour : glyph.contours) out.word(last += int(contour.size()));
    out.word(0);  // no instructions
    // With the other flag bits at 0, each coordinate is a signed 16-bit step and no flag is
    // repeated.
    for (const auto& contour : glyph.contours)
        for (const Point& p : contour) out.byte(p.on ? 1 : 0);
    // All x steps come first, then all y steps. The steps run on from one contour to the next.
    for (int Point::*axis : {&Point::x, &Point::y}) {
        int before = 0;
        for (const auto& contour : glyph.contours)
            for (const Point& p : contour) out.word(p.*axis - before), before = p.*axis;
    }
    out.pad();
}

// Letters to places in the font, as runs of neighbours.
Table letter_table(const std::map<uint32_t, int>& letters) {
    struct Run {
        uint32_t first, last;
        int glyph;
    };
    std::vector<Run> runs;
    // The map hands the letters out in rising order, which the search in this table relies on. 65
    // to 5 and 66 to 6 share a run; 68 to 7 opens a new one.
    for (auto [letter, glyph] : letters) {
        if (!runs.empty() && runs.back().last + 1 == letter &&
            runs.back().glyph + int(letter - runs.back().first) == glyph)
            runs.back().last = letter;
        else
            runs.push_back({letter, letter, glyph});
    }
    // The format demands a closing run at 0xffff. Its step wraps around to glyph 0.
    runs.push_back({0xffff, 0xffff, 0});
    // Readers search by halves and want the largest power of two within the count: 10 runs give 8
    // and 3.
    int count = int(runs.size()), power = 1, log = 0;
    while (power * 2 <= count) power *= 2, ++log;
    Table out;
    out.word(0), out.word(1);
    out.word(3), out.word(1), out.longer(12);  // Unicode
    // 16 bytes of fixed fields, and four words for each run.
    out.word(4), out.word(16 + 8 * count), out.word(0);
    out.word(count * 2), out.word(power * 2), out.word(log), out.word((count - power) * 2);
    for (const Run& r : runs) out.word(int(r.last));
    out.word(0);
    for (const Run& r : runs) out.word(int(r.first));
    // The step from letter to glyph is taken modulo 65536, so a negative one works: letter 65 at
    // glyph 5 stores -60.
    for (const Run& r : runs) out.word(r.glyph - int(r.first));
    for (int i = 0; i < count; ++i) out.word(0);
    return out;
}

// Asks for the length first, with no buffer, then fetches the bytes. A table the face lacks comes
// back empty.
Table copied(FT_Face face, uint32_t tag) {
    FT_ULong length = 0;
    Table out;
    if (FT_Load_Sfnt_Table(face, tag, 0, nullptr, &length)) return out;
    out.bytes.resize(length);
    FT_Load_Sfnt_Table(face, tag, 0, reinterpret_cast<FT_Byte*>(out.bytes.data()), &length);
    return out;
}

// Adds the bytes as 32-bit numbers, high byte first, and wraps on overflow. A short end counts as
// if filled with zeros.
uint32_t sum_of(const Bytes& bytes) {
    uint32_t sum = 0;
    for (size_t i = 0; i < bytes.size(); ++i) sum += uint32_t(bytes[i]) << (24 - 8 * (i % 4));
    return sum;
}

// Writes the directory, then the tables in the same order. The map sorts by tag, as the directory
// must be, with capitals first. A head table has to be among them.
Bytes assembled(std::map<std::string, Table> tables) {
    int count = int(tables.size()), power = 1, log = 0;
    while (power * 2 <= count) power *= 2, ++log;
    Table out;
    out.longer(0x00010000), out.word(count), out.word(power * 16), out.word(log),
        out.word((count - power) * 16);
    uint32_t at = 12 + 16 * uint32_t(count);
    for (const auto& [tag, table] : tables) {
        for (char letter : tag) out.byte(uint32_t(letter));
        out.longer(sum_of(table.bytes)), out.longer(at), out.longer(uint32_t(table.bytes.size()));
        // Rounds up exactly as pad does below: 54 bytes take 56. If the two differed, the later
        // tables would be looked for in the wrong place.
        at += uint32_t((table.bytes.size() + 3) / 4 * 4);
    }
    size_t head = 0;
    for (const auto& [tag, table] : tables) {
        if (tag == "head") head = out.bytes.size();
        out.bytes.insert(out.bytes.end(), table.bytes.begin(), table.bytes.end());
        out.pad();
    }
    // Makes the sum of the whole file come to the fixed number the format asks for. The field must
    // still be zero when the sum is taken.
    uint32_t rest = 0xb1b0afbau - sum_of(out.bytes);
    out.set_word(head + 8, int(rest >> 16)), out.set_word(head + 10, int(rest & 0xffff));
    return out.bytes;
}

Bytes made_from(FT_Face face) {
    // Glyph 0 stands for letters the font lacks, so it has to come first.
    std::vector<Glyph> glyphs{read_glyph(face, 0)};
    std::map<uint32_t, int> letters;
    FT_UInt index = 0;
    for (FT_ULong letter = FT_Get_First_Char(face, &index); index;
         letter = FT_Get_Next_Char(face, letter, &index)) {
        if (letter > 0xfffe || (letter >= 0x0d80 && letter <= 0x0dff)) continue;  // letters of another script
        // Each letter gets a glyph of its own, even where the source shares one, so moving a digit
        // shifts no other letter.
        letters[uint32_t(letter)] = int(glyphs.size());
        glyphs.push_back(read_glyph(face, index));
    }
    constexpr int kBetweenDigits = 36;  // font units
    int widest = 0;
    for (uint32_t digit = '0'; digit <= '9'; ++digit) {
        Glyph& glyph = glyphs[size_t(letters[digit])];
        measure(glyph);
        widest = std::max(widest, glyph.right - glyph.left);
    }
    // Needs a second pass, as the widest must be known first. With a widest of 400 the cell is
    // 436; a digit from 50 to 250 moves by 68 and has 118 free on both sides.
    for (uint32_t digit = '0'; digit <= '9'; ++digit) {
        Glyph& glyph = glyphs[size_t(letters[digit])];
        glyph.advance = widest + kBetweenDigits;
        move_glyph(glyph, (glyph.advance - glyph.left - glyph.right) / 2);
    }

    Table shapes, places, widths, limits, post;
    size_t most_points = 0, most_contours = 0;
    for (Glyph& glyph : glyphs) {
        measure(glyph);
        places.longer(uint32_t(shapes.bytes.size()));
        write_glyph(shapes, glyph);
        widths.word(glyph.advance), widths.word(glyph.left);
        size_t points = 0;
        for (const auto& contour : glyph.contours) points += contour.size();
        most_points = std::max(most_points, points),
        most_contours = std::max(most_contours, glyph.contours.size());
    }
    // One more place than there are glyphs, so the last one's length can be told too.
    places.longer(uint32_t(shapes.bytes.size()));
    limits.longer(0x00010000), limits.word(int(glyphs.size())), limits.word(int(most_points)),
        limits.word(int(most_contours));
    for (int v : {0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 0}) limits.word(v);
    post.longer(0x00030000);
    // The second entry packs two words: the underline's position, -100, and its thickness, 50.
    for (int i = 0; i < 7; ++i) post.longer(i == 1 ? 0xff9c0032u : 0);  // the underline

    Table head = copied(face, FT_MAKE_TAG('h', 'e', 'a', 'd')),
          line = copied(face, FT_MAKE_TAG('h', 'h', 'e', 'a'));
    // A face without these two tables gives an empty result; past this point the words set below
    // lie inside them.
    if (head.bytes.size() < 54 || line.bytes.size() < 36) return {};
    head.set_word(8, 0), head.set_word(10, 0);
    head.set_word(50, 1);  // long places
    // Every glyph has its own width entry, so the count covers all of them.
    line.set_word(34, int(glyphs.size()));
    return assembled({{"cmap", letter_table(letters)},
                      {"glyf", std::move(shapes)},
                      {"head", std::move(head)},
                      {"hhea", std::move(line)},
                      {"hmtx", std::move(widths)},
                      {"loca", std::move(places)},
                      {"maxp", std::move(limits)},
                      {"name", copied(face, FT_MAKE_TAG('n', 'a', 'm', 'e'))},
                      {"OS/2", copied(face, FT_MAKE_TAG('O', 'S', '/', '2'))},
                      {"post", std::move(post)}});
}

Bytes font(const std::string& cut) {
    std::string path = std::string(FONT_FOLDER) + "/GemunuLibre-" + cut + ".otf";
    FT_Library library = nullptr;
    FT_Face face = nullptr;
    if (FT_Init_FreeType(&library)) return {};
    Bytes out;
    // FreeType returns 0 on success. If the face does not open, the bytes stay empty.
    if (!FT_New_Face(library, path.c_str(), 0, &face)) out = made_from(face);
    // Closing the library also closes the face, so out must be finished by now.
    FT_Done_FreeType(library);
    return out;
}

const Asset text("assets/fonts/Rajdhani-SemiBold.ttf", [] { return font("SemiBold"); });
const Asset titles("assets/fonts/Rajdhani-Bold.ttf", [] { return font("Bold"); });

}  // namespace
}  // namespace standin
