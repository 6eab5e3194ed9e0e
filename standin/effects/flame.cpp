/*
 * Simulates a flat flame on a grid of 160 x 256 cells and stores 36 moments of it as a looping
 * sheet. Fire keeps heat, two speed components and pressure from step to step; its steps depend on
 * each other and run one after another. flames lets the fire settle, copies the heat grids it
 * needs, and only then colours the cells in parallel from those copies. Extra grids from before
 * the first frame are blended into the last ones to close the loop.
 */
#include "engine/base/exact.h"
#include "engine/data/image.h"
#include "standin/kit/assets.h"
#include "standin/textures/cloud.h"
#include "standin/textures/noise.h"
#include "standin/textures/sheet.h"

namespace standin {
namespace {

constexpr int kCells = 6, kWide = 160, kHigh = 256;  // a quad of 0.95 x 1.6 m
constexpr int kFrames = kCells * kCells, kJoin = 14, kWarmUp = 110;

// Numbers on the flat grid of one flame, row 0 at its foot.
class Grid {
public:
    float& at(int x, int y) { return v_[size_t(y) * kWide + size_t(x)]; }
    float at(int x, int y) const { return v_[size_t(y) * kWide + size_t(x)]; }
    float sample(float x, float y) const {
        // Stopping just short of the last cell keeps i + 1 and j + 1 on the grid; at() checks
        // nothing, and x = 160 would read the next row.
        x = std::clamp(x, 0.0f, kWide - 1.001f), y = std::clamp(y, 0.0f, kHigh - 1.001f);
        int i = int(x), j = int(y);
        float fx = x - float(i), fy = y - float(j);
        return lerp(lerp(at(i, j), at(i + 1, j), fx), lerp(at(i, j + 1), at(i + 1, j + 1), fx), fy);
    }

private:
    std::vector<float> v_ = std::vector<float>(size_t(kWide) * kHigh);
};

// Hot gas that rises, curls and burns out. Speeds are in pixels a step.
class Fire {
public:
    const Grid& heat() const { return heat_; }

    // The order matters: the first three calls change the speeds, hold_volume then removes the
    // piling up they caused, and carry moves everything with the corrected speeds. Carrying
    // earlier would squeeze or thin the gas.
    void step() {
        feed();
        lift();
        curl();
        hold_volume();
        carry();
        ++now_;
    }

private:
    void feed() {
        float t = float(now_) * 0.011f;
        TileNoise tongues{401, 7, 16, 3, 0.6f}, sway{403, 3, 9, 2};
        for (int y = 0; y < 14; ++y) {
            for (int x = 0; x < kWide; ++x) {
                // 0 in the middle and 1 at 64 pixels from it. The sway is the same for the whole
                // row, so the bed shifts as one piece.
                float across = (float(x) - kWide / 2 + 0.5f) / (kWide * 0.4f) + 0.2f * sway.at(0.5f, t);
                float bed = ramp(1.0f, 0.45f, std::fabs(across)) * ramp(14, 3, float(y));
                float fuel = bed * clamp01(0.5f + 1.1f * tongues.at(float(x) / kWide, t));
                float& heat = heat_.at(x, y);
                // Taking the larger value instead of adding keeps the bed's heat from growing step
                // after step.
                heat = std::max(heat, fuel);
                up_.at(x, y) += 0.5f * fuel;
            }
        }
    }

    void lift() {
        for (int y = 1; y < kHigh - 1; ++y)
            for (int x = 1; x < kWide - 1; ++x) {
                up_.at(x, y) += 0.15f * heat_.at(x, y);
                // Air is drawn in towards the middle of the fire.
                side_.at(x, y) -= 0.004f * (float(x) - kWide / 2.0f) / kWide * ramp(0, 60, float(y));
            }
    }

    // Gives back the small whirls that the coarse grid swallows.
    void curl() {
        Grid turn;
        for (int y = 1; y < kHigh - 1; ++y)
            for (int x = 1; x < kWide - 1; ++x)
                turn.at(x, y) =
                    (up_.at(x + 1, y) - up_.at(x - 1, y) - side_.at(x, y + 1) + side_.at(x, y - 1)) / 2;
        // Starts at 2 because the slopes read turn one cell further out, and its outermost cells
        // were never filled.
        for (int y = 2; y < kHigh - 2; ++y) {
            for (int x = 2; x < kWide - 2; ++x) {
                float gx = std::fabs(turn.at(x + 1, y)) - std::fabs(turn.at(x - 1, y));
                float gy = std::fabs(turn.at(x, y + 1)) - std::fabs(turn.at(x, y - 1));
                // The small addend avoids dividing by zero in still air. The push is at right
                // angles to the slope of the whirl's strength, so it spins the whirl up.
                float length = std::sqrt(gx * gx + gy * gy) + 1e-4f;
                float force = 0.2f * turn.at(x, y);
                side_.at(x, y) += force * gy / length;
                up_.at(x, y) -= force * gx / length;
            }
        }
    }

    // Pressure keeps the gas from piling up; it expands where it burns.
    void hold_volume() {
        Grid excess;
        for (int y = 1; y < kHigh - 1; ++y)
            for (int x = 1; x < kWide - 1; ++x)
                excess.at(x, y) =
                    (side_.at(x + 1, y) - side_.at(x - 1, y) + up_.at(x, y + 1) - up_.at(x, y - 1)) / 2 -
                    0.02f * heat_.at(x, y);
        // Solves for the pressure whose slopes cancel the excess. Cells are visited like the two
        // colours of a chessboard, so each update reads only neighbours of the other colour. The
        // factor 1.7 overshoots to converge faster and must stay below 2. pressure_ still holds
        // the last step's result as a first guess.
        for (int round = 0; round < 24; ++round) {
            for (int color = 0; color < 2; ++color)
                for (int y = 1; y < kHigh - 1; ++y)
                    for (int x = 1 + (y + color) % 2; x < kWide - 1; x += 2) {
                        float around = pressure_.at(x + 1, y) + pressure_.at(x - 1, y) +
                                       pressure_.at(x, y + 1) + pressure_.at(x, y - 1);
                        float& p = pressure_.at(x, y);
                        p += 1.7f * ((around - excess.at(x, y)) / 4 - p);
                    }
            // Equal pressure in both rows means no push through the ground. The side and top edges
            // stay at zero, so gas can leave there.
            for (int x = 0; x < kWide; ++x) pressure_.at(x, 0) = pressure_.at(x, 1);  // the ground
        }
        for (int y = 1; y < kHigh - 1; ++y)
            for (int x = 1; x < kWide - 1; ++x) {
                side_.at(x, y) -= (pressure_.at(x + 1, y) - pressure_.at(x - 1, y)) / 2;
                up_.at(x, y) -= (pressure_.at(x, y + 1) - pressure_.at(x, y - 1)) / 2;
            }
    }

    void carry() {
        Grid heat, side, up;
        for (int y = 0; y < kHigh; ++y) {
            for (int x = 0; x < kWide; ++x) {
                float draught = 1.5f * ramp(0.5f, 0.1f, std::fabs(float(x) / kWide - 0.5f));
                // Looks back to where the gas now at this cell came from. The draught helps to
                // carry it but is not added to up_, so it does not build up.
                float fx = float(x) - side_.at(x, y), fy = float(y) - up_.at(x, y) - draught;
                side.at(x, y) = 0.996f * side_.sample(fx, fy);
                up.at(x, y) = y == 0 ? 0 : 0.996f * up_.sample(fx, fy);
                // Nothing hot comes from below the ground; sample would clamp to row 0 and return
                // its heat.
                float h = fy < 0 ? 0 : heat_.sample(fx, fy);
                // What the mixing along the way blurs is sharpened again by burning out from the rim.
                heat.at(x, y) = std::max(
                    0.0f, h - 0.0042f - 0.014f * h * (1 - h) - 0.008f * ramp(0.3f, 0.9f, float(y) / kHigh));
            }
        }
        heat_ = std::move(heat), side_ = std::move(side), up_ = std::move(up);
    }

    Grid heat_, side_, up_, pressure_;
    int now_ = 0;
};

Bytes flames() {
    Fire fire;
    std::vector<Grid> seen;
    // 330 steps pass before the first copy. The 50 kept grids are 14 for the join, then the 36
    // frames.
    for (int i = 0; i < kWarmUp + kFrames + kJoin; ++i) {
        for (int part = 0; part < 3; ++part) fire.step();
        if (i >= kWarmUp) seen.push_back(fire.heat());
    }
    Image image(kCells * kWide, kCells * kHigh);
    Jobs::each(kFrames, [&](size_t i) {
        int left = int(i) % kCells * kWide, top = int(i) / kCells * kHigh;
        // The last frames pass over into those that came before the first one.
        float over = clamp01(float(int(i) - (kFrames - kJoin) + 1) / (kJoin + 1));
        for (int y = 0; y < kHigh; ++y) {
            for (int x = 0; x < kWide; ++x) {
                float heat = seen[i + kJoin].at(x, y);
                if (over > 0) {
                    // Frame 22 mixes in seen[0] with weight 1/15 and frame 35 seen[13] with 14/15,
                    // which leads on to seen[14], frame 0. The test above also protects the index,
                    // which would wrap below zero for earlier frames.
                    float other = seen[i + kJoin - kFrames].at(x, y);
                    // Mixing squares keeps the flame from dimming in the join: 0.8 and 0 at half
                    // weight give 0.57, not 0.4.
                    heat = std::sqrt((1 - over) * heat * heat + over * other * other);
                }
                float rim =
                    ramp(0, 0.1f, (float(x) + 0.5f) / kWide) * ramp(1, 0.9f, (float(x) + 0.5f) / kWide);
                heat *= rim * ramp(1, 0.82f, float(y) / kHigh);
                float shine = heat * (0.55f + 0.45f * ramp(4, 60, float(y)));
                Vec3 c = linear_to_srgb(
                    glm::min(heat_color(0.36f + 0.75f * shine) * (0.9f + 0.9f * shine), Vec3(1)));
                // Grid rows count up from the foot, image rows down from the top.
                uint8_t* to = image.at(left + x, top + kHigh - 1 - y);
                for (int k = 0; k < 3; ++k) to[k] = uint8_t(std::clamp(c[k], 0.0f, 1.0f) * 255 + 0.5f);
                to[3] = uint8_t(ramp(0.015f, 0.42f, heat) * ramp(-3, 22, float(y)) * 255 + 0.5f);
            }
        }
    });
    return write_png(image);
}

const Asset flame("assets/realistic/textures/fx_chama.png", flames);

}  // namespace
}  // namespace standin
