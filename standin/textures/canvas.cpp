/*
 * Turns the painted canvas into an sRGB image, row by row, then lets colours bleed into clear
 * parts.
 */
#include "standin/textures/canvas.h"

#include "standin/textures/cloud.h"

namespace standin {

Image Canvas::image(int columns, int rows) const {
    Image out(width_, height_);
    each_row(height_, [&](int y) {
        for (int x = 0; x < width_; ++x) {
            Vec4 c = v_[size_t(y) * size_t(width_) + size_t(x)];
            // Undoes the darkening by alpha before the conversion; the floor keeps clear pixels
            // from dividing by zero.
            Vec3 color = linear_to_srgb(Vec3(c) / std::max(c.w, 1e-4f));
            out.set(x, y, {color.r, color.g, color.b, c.w});
        }
    });
    bleed_colors(out, columns, rows);
    return out;
}

}  // namespace standin
