/*
 * Turns a word into one distance picture per letter with FreeType and answers how deep a point
 * lies inside the word. The constructor does all the font work and keeps nothing of FreeType; the
 * at methods only read the stored letters. If the library or the font does not open, there are no
 * letters, the width stays 0 and every point counts as far outside.
 */
#include "standin/textures/lettering.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_MODULE_H

#include "engine/base/text.h"

namespace standin {

Lettering::Lettering(const std::string& word, float tall, float apart, int reach)
    : tall_(tall), reach_(float(reach)) {
    FT_Library library = nullptr;
    FT_Face face = nullptr;
    if (FT_Init_FreeType(&library)) return;
    FT_Int spread = reach;
    FT_Property_Set(library, "sdf", "spread", &spread);
    if (!FT_New_Face(library, FONT_FOLDER "/GemunuLibre-Bold.otf", 0, &face)) {
        // A trial at size 1000 measures the capital H, in 64ths of a pixel. If it is 700 pixels
        // high, capital is 0.7, and a tall of 70 asks for size 100.
        FT_Set_Pixel_Sizes(face, 0, 1000);
        FT_Load_Char(face, 'H', FT_LOAD_NO_HINTING);
        float capital = float(face->glyph->metrics.height) / 64 / 1000;
        FT_Set_Pixel_Sizes(face, 0, FT_UInt(round_i(double(tall / capital))));
        float x = 0;
        for (size_t i = 0; i < word.size();) {
            const char32_t c = next_letter(word, i);
            // Non-zero means failure in FreeType: the letter is left out and takes no room.
            if (FT_Load_Char(face, c, FT_LOAD_NO_HINTING)) continue;
            float step = float(face->glyph->advance.x) / 64 + apart;
            if (c != ' ' && !FT_Render_Glyph(face->glyph, FT_RENDER_MODE_SDF)) {
                const FT_Bitmap& bitmap = face->glyph->bitmap;
                // bitmap_top counts upward from the baseline, which lies tall pixels below the
                // word's top. The bitmap includes the margin of reach, so left and top can be
                // negative.
                Letter letter{round_i(double(x)) + face->glyph->bitmap_left,
                              round_i(double(tall)) - face->glyph->bitmap_top,
                              int(bitmap.width),
                              int(bitmap.rows),
                              reach_,
                              {}};
                // Byte 128 is the edge: with a reach of 32, 0 becomes -32 and 255 becomes 31.75.
                // Rows are pitch bytes apart, which may differ from the width.
                for (int row = 0; row < letter.height; ++row)
                    for (int column = 0; column < letter.width; ++column)
                        letter.inside.push_back((float(bitmap.buffer[row * bitmap.pitch + column]) - 128) /
                                                128 * reach_);
                letters_.push_back(std::move(letter));
            }
            x += step;
        }
        width_ = x - apart;
    }
    // Also frees the face, which belongs to the library.
    FT_Done_FreeType(library);
}

float Lettering::at(const Letter& letter, Vec2 p) {
    // Values sit at pixel centres, hence the half; beyond the bitmap a point counts as -reach.
    float x = p.x - float(letter.left) - 0.5f, y = p.y - float(letter.top) - 0.5f;
    int column = floor_i(double(x)), row = floor_i(double(y));
    auto one = [&](int i, int j) {
        if (i < 0 || j < 0 || i >= letter.width || j >= letter.height) return -letter.reach;
        return letter.inside[size_t(j) * size_t(letter.width) + size_t(i)];
    };
    float across = x - float(column), down = y - float(row);
    return lerp(lerp(one(column, row), one(column + 1, row), across),
                lerp(one(column, row + 1), one(column + 1, row + 1), across), down);
}

float Lettering::at(Vec2 p) const {
    // The larger of two signed distances belongs to the union of the shapes, so overlapping
    // margins do no harm.
    float most = -reach_;
    for (const Letter& letter : letters_) most = std::max(most, at(letter, p));
    return most;
}

}  // namespace standin
