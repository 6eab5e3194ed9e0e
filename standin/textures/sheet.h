#pragma once
// Square pictures of one number a pixel whose edges join: everything that a surface is made of. Positions are
// given in pixels or, as u and v, in shares of the side; both wrap round.
#include <cmath>
#include <cstdint>
#include <vector>

#include "engine/base/jobs.h"
#include "engine/base/math.h"

namespace standin {

using namespace engine;

// Calls work(y) for every row, on all cores.
template <class Work>
void each_row(int rows, Work work) {
    constexpr int kBand = 16;
    Jobs::each(static_cast<size_t>((rows + kBand - 1) / kBand), [&](size_t band) {
        int first = static_cast<int>(band) * kBand;
        for (int y = first; y < std::min(rows, first + kBand); ++y) work(y);
    });
}

class Sheet {
public:
    explicit Sheet(int side = 0, float value = 0) : side_(side), v_(size_t(side) * size_t(side), value) {}

    int side() const { return side_; }
    float& at(int x, int y) { return v_[size_t(y) * size_t(side_) + size_t(x)]; }
    float at(int x, int y) const { return v_[size_t(y) * size_t(side_) + size_t(x)]; }
    float wrapped(int x, int y) const { return at(pos_mod(x, side_), pos_mod(y, side_)); }
    float sample(float x, float y) const;  // between pixels

    // Sets every pixel to make(u, v).
    template <class Make>
    Sheet& fill(Make make) {
        each_row(side_, [&](int y) {
            float v = (float(y) + 0.5f) / float(side_);
            for (int x = 0; x < side_; ++x) at(x, y) = make((float(x) + 0.5f) / float(side_), v);
        });
        return *this;
    }
    // Sets every pixel to change(value, x, y).
    template <class Change>
    Sheet& change(Change change) {
        each_row(side_, [&](int y) {
            for (int x = 0; x < side_; ++x) at(x, y) = change(at(x, y), x, y);
        });
        return *this;
    }

    Sheet blurred(float radius_x, float radius_y) const;  // pixels
    Sheet blurred(float radius) const { return blurred(radius, radius); }
    void stretch(float lowest = 0, float highest = 1);  // so that all values lie between
    float mean() const;

private:
    int side_;
    std::vector<float> v_;
};

// Marks drawn on a sheet: thin lines and spots that overlap the edges.
struct Stroke {
    Vec2 from, to;  // pixels
    float from_width, to_width;
    float from_value, to_value;
};
void draw_max(Sheet& sheet, const Stroke& stroke);  // soft edges, keeps the larger value

}  // namespace standin
