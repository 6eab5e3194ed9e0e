#pragma once
// A left hand as soldiers have it: the wrist at the origin, fingers toward +y, its back toward +z, the thumb
// at +x. The right one is its mirror image. Metres.
#include <array>

#include "standin/kit/field.h"

namespace standin {

// Index, middle, ring, little finger, thumb.
inline constexpr int kDigits = 5;
inline constexpr std::array<const char*, kDigits> kDigitNames{"Index", "Middle", "Ring", "Pinky", "Thumb"};

struct Digit {
    std::array<Vec3, 4> joint;    // three joints and the tip
    std::array<float, 4> radius;  // there
    Vec3 across;                  // its bending axis
};

struct HandStyle {
    float bulk = 1;  // of the fingers
    float size = 1;  // of the whole hand
    // Degrees at the three joints of the fingers; below 0 they close.
    std::array<Vec3, 4> curl{Vec3{-5, -9, -5}, Vec3{-6, -10, -6}, Vec3{-7, -11, -6}, Vec3{-8, -12, -7}};
    Vec3 thumb_turn{0, 0, 0};  // at its root: about y, then about x; and the bend of its two joints
};

class Hand {
public:
    explicit Hand(const HandStyle& style = {});
    const std::array<Digit, kDigits>& digits() const { return digits_; }
    const HandStyle& style() const { return style_; }

    Field palm() const;
    Field digit(int which, float more = 0) const;  // more: metres thicker
    Field whole(float more = 0) const;             // webs between the fingers stay open

    // Where a point lies on the hand.
    struct Place {
        int digit = -1;            // -1: the palm
        float along = 0;           // from the knuckle to the tip, or from the wrist
        float length = 1;          // of the digit
        float across = 0, up = 0;  // from the middle line; up is toward the back of the hand
        float radius = 0.01f;
        int segment = 0;
        float in_segment = 0;  // 0 to 1
    };
    Place locate(Vec3 p) const;

    // How much the hand and each joint hold a point: [0] the hand, then 3 a digit. They sum up to 1.
    using Hold = std::array<float, 1 + 3 * kDigits>;
    Hold hold(Vec3 p) const;

private:
    HandStyle style_;
    std::array<Digit, kDigits> digits_;
};

}  // namespace standin
