#pragma once
// A picture with clear parts, painted shape by shape from the back to the front. Places in pixels, colours linear.
#include <vector>

#include "engine/data/image.h"
#include "standin/textures/noise.h"
#include "standin/textures/sheet.h"

namespace standin {

class Canvas {
public:
    Canvas(int width, int height) : width_(width), height_(height), v_(size_t(width) * size_t(height)) {}
    int width() const { return width_; }
    int height() const { return height_; }

    // brush(p) gives the colour at a point and how much it covers, 0 to 1. Pixels outside are skipped.
    template <class Brush>
    void paint(Vec2 low, Vec2 high, Brush brush) {
        each(low, high, [&](Vec4& there, Vec2 p) {
            Vec4 c = brush(p);
            if (c.w > 0) there = Vec4(Vec3(c) * c.w, c.w) + there * (1 - c.w);
        });
    }
    // Darkens what is there already, as a shadow does.
    template <class Shade>
    void shade(Vec2 low, Vec2 high, Shade shade) {
        each(low, high, [&](Vec4& there, Vec2 p) {
            float light = shade(p);
            there = Vec4(Vec3(there) * light, there.w);
        });
    }
    // columns x rows cells; colours reach into the clear parts of each.
    Image image(int columns, int rows) const;

private:
    template <class Change>
    void each(Vec2 low, Vec2 high, Change change) {
        int left = std::max(0, floor_i(double(low.x))), right = std::min(width_ - 1, floor_i(double(high.x)));
        int top = std::max(0, floor_i(double(low.y))),
            bottom = std::min(height_ - 1, floor_i(double(high.y)));
        auto row = [&](int y) {
            for (int x = left; x <= right; ++x)
                change(v_[size_t(y) * size_t(width_) + size_t(x)], Vec2(float(x) + 0.5f, float(y) + 0.5f));
        };
        if ((right - left) * (bottom - top) > 20000)
            return each_row(bottom + 1 - top, [&](int y) { row(top + y); });
        for (int y = top; y <= bottom; ++y) row(y);
    }

    int width_, height_;
    std::vector<Vec4> v_;  // colours darkened by their alpha
};

}  // namespace standin
