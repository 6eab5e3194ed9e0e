/*
 * Reads, blurs, rescales and draws on square sheets. Sampling, blurring and drawing wrap round the
 * edges, so a sheet that tiles still does so afterwards. blurred works on a copy, first along rows
 * and then along columns, with buffers of its own for each line because lines run in parallel.
 * draw_max changes the sheet in place.
 */
#include "standin/textures/sheet.h"

namespace standin {

float Sheet::sample(float x, float y) const {
    float fx = std::floor(x), fy = std::floor(y);
    // Values sit at whole coordinates: on a side of 1024, x = -0.25 blends pixel 1023 with weight
    // 0.25 and pixel 0 with 0.75.
    int x0 = pos_mod(int(fx), side_), y0 = pos_mod(int(fy), side_);
    int x1 = x0 + 1 == side_ ? 0 : x0 + 1, y1 = y0 + 1 == side_ ? 0 : y0 + 1;
    return lerp(lerp(at(x0, y0), at(x1, y0), x - fx), lerp(at(x0, y1), at(x1, y1), x - fx), y - fy);
}

namespace {

// Three passes of a running mean come close to a bell curve. The widths are whole; the sum stays exact
// because it is rebuilt for every row.
void smooth_line(std::vector<float>& line, std::vector<float>& spare, int reach) {
    int n = int(line.size());
    float share = 1.0f / float(2 * reach + 1);
    for (int pass = 0; pass < 3; ++pass) {
        double sum = 0;
        for (int i = -reach; i <= reach; ++i) sum += double(line[size_t(pos_mod(i, n))]);
        for (int i = 0; i < n; ++i) {
            spare[size_t(i)] = float(sum) * share;
            // Moves the window on by one: with reach 2, going from pixel 0 to 1 adds pixel 3 and
            // drops pixel -2.
            sum +=
                double(line[size_t(pos_mod(i + reach + 1, n))]) - double(line[size_t(pos_mod(i - reach, n))]);
        }
        // Hands the result to the next pass, and after the last one leaves it in line, where the
        // caller reads it.
        line.swap(spare);
    }
}

}  // namespace

Sheet Sheet::blurred(float radius_x, float radius_y) const {
    Sheet out = *this;
    // Radius 10 gives reach 6, a mean over 13 pixels; three passes of it have a standard deviation
    // of about 6.5. A reach of 0 leaves that direction as it is.
    int reach_x = round_i(radius_x * 0.6), reach_y = round_i(radius_y * 0.6);
    if (reach_x > 0) {
        each_row(side_, [&](int y) {
            std::vector<float> line(size_t(side_), 0.0f), spare(size_t(side_), 0.0f);
            for (int x = 0; x < side_; ++x) line[size_t(x)] = out.at(x, y);
            smooth_line(line, spare, reach_x);
            for (int x = 0; x < side_; ++x) out.at(x, y) = line[size_t(x)];
        });
    }
    if (reach_y > 0) {
        // Here each_row counts columns. It reads what the row pass wrote, so it must follow it.
        each_row(side_, [&](int x) {
            std::vector<float> line(size_t(side_), 0.0f), spare(size_t(side_), 0.0f);
            for (int y = 0; y < side_; ++y) line[size_t(y)] = out.at(x, y);
            smooth_line(line, spare, reach_y);
            for (int y = 0; y < side_; ++y) out.at(x, y) = line[size_t(y)];
        });
    }
    return out;
}

void Sheet::stretch(float lowest, float highest) {
    float low = v_[0], high = v_[0];
    for (float v : v_) low = std::min(low, v), high = std::max(high, v);
    // Values from 2 to 6 stretched to 0 to 1 turn 3 into 0.25. A flat sheet gets scale 0 and
    // becomes lowest throughout. Needs at least one pixel.
    float scale = high > low ? (highest - lowest) / (high - low) : 0;
    for (float& v : v_) v = lowest + (v - low) * scale;
}

float Sheet::mean() const {
    double sum = 0;
    for (float v : v_) sum += double(v);
    return float(sum / double(v_.size()));
}

void draw_max(Sheet& sheet, const Stroke& s) {
    float reach = std::max(s.from_width, s.to_width) / 2 + 1;
    int x0 = floor_i(std::min(s.from.x, s.to.x) - reach),
        x1 = floor_i(std::max(s.from.x, s.to.x) + reach) + 1;
    int y0 = floor_i(std::min(s.from.y, s.to.y) - reach),
        y1 = floor_i(std::max(s.from.y, s.to.y) + reach) + 1;
    Vec2 way = s.to - s.from;
    float length = way.x * way.x + way.y * way.y;
    for (int y = y0; y <= y1; ++y) {
        for (int x = x0; x <= x1; ++x) {
            Vec2 p = Vec2(float(x) + 0.5f, float(y) + 0.5f) - s.from;
            // length is the square, as the projection needs it. A stroke without length keeps t at
            // 0 and becomes a round spot.
            float t = length > 0 ? clamp01((p.x * way.x + p.y * way.y) / length) : 0;
            Vec2 d = p - way * t;
            float half = lerp(s.from_width, s.to_width, t) / 2;
            // Fades over one pixel across the edge. Lines thinner than a pixel grow paler instead:
            // width 0.4 covers 0.4 at most.
            float cover =
                std::clamp(half + 0.5f - std::sqrt(d.x * d.x + d.y * d.y), 0.0f, std::min(1.0f, 2 * half));
            float& at = sheet.at(pos_mod(x, sheet.side()), pos_mod(y, sheet.side()));
            at = std::max(at, cover * lerp(s.from_value, s.to_value, t));
        }
    }
}

}  // namespace standin
