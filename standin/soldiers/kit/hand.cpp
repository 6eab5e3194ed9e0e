/*
 * Builds the bones of a left hand once, in the constructor, and answers questions about them.
 * palm, digit and whole turn the bones into distance fields, locate tells where a point lies on
 * the hand, and hold shares a point out among the joints that move it. These methods only read
 * digits_ and style_, so they work in any order and agree with each other. Sizes in the code are
 * for a hand of size 1 and are scaled where they are used.
 */
#include "standin/soldiers/kit/hand.h"

#include <algorithm>

namespace standin {
namespace {

// Measures before style is applied: the constructor scales knuckles and lengths by size, and radii
// by size and bulk.
struct Plan {
    Vec3 knuckle;
    float spread;  // degrees toward the thumb
    Vec3 lengths;
    std::array<float, 4> radius;
};
// A glove of middle size. The knuckles stand in a shallow arc.
const std::array<Plan, 4> kFingers{{
    {{0.0265f, 0.0865f, 0.0005f}, 4.5f, {0.042f, 0.0255f, 0.0180f}, {0.0112f, 0.0104f, 0.0097f, 0.0086f}},
    {{0.0040f, 0.0880f, 0.0020f}, 0.5f, {0.0460f, 0.0285f, 0.0185f}, {0.0114f, 0.0106f, 0.0099f, 0.0088f}},
    {{-0.0180f, 0.0835f, 0.0010f}, -3.5f, {0.0430f, 0.0270f, 0.0180f}, {0.0110f, 0.0102f, 0.0095f, 0.0085f}},
    {{-0.0375f, 0.0755f, -0.0015f}, -8.5f, {0.0345f, 0.0200f, 0.0165f}, {0.0101f, 0.0092f, 0.0087f, 0.0078f}},
}};

// Share of the way from a to b at the foot of p, held within 0 to 1. The lower bound on the
// divisor gives 0 for a segment without length instead of dividing by zero.
float segment_at(Vec3 p, Vec3 a, Vec3 b) {
    Vec3 d = b - a;
    return clamp01(glm::dot(p - a, d) / std::max(glm::dot(d, d), 1e-12f));
}

// Distance from p to the nearest of three tapering bones, below 0 inside. The radius is taken at
// the foot of p. segment and t report that foot, and at equal distances the inner bone wins.
float to_digit(Vec3 p, const Digit& d, int& segment, float& t) {
    float best = kInfinity;
    for (int k = 0; k < 3; ++k) {
        float s = segment_at(p, d.joint[size_t(k)], d.joint[size_t(k) + 1]);
        float r = lerp(d.radius[size_t(k)], d.radius[size_t(k) + 1], s);
        float far = glm::distance(p, lerp(d.joint[size_t(k)], d.joint[size_t(k) + 1], s)) - r;
        if (far < best) best = far, segment = k, t = s;
    }
    return best;
}

// How far a point is past a joint, seen along the digit.
float past(Vec3 p, const Digit& d, int joint, Vec3 before) {
    // The plane through the joint halves the bend, so both bones meet it at the same angle. before
    // must have length 1, and the bone must not fold straight back on it, as the sum would vanish.
    Vec3 after = normalise(d.joint[size_t(joint) + 1] - d.joint[size_t(joint)]);
    return glm::dot(p - d.joint[size_t(joint)], normalise(before + after));
}

}  // namespace

Hand::Hand(const HandStyle& style) : style_(style) {
    for (size_t i = 0; i < 4; ++i) {
        const Plan& plan = kFingers[i];
        Digit& d = digits_[i];
        // A positive turn about z would lead away from the thumb, hence the minus.
        Mat3 turn = about_axis({0, 0, 1}, radians(-plan.spread));
        d.joint[0] = plan.knuckle;
        for (size_t k = 0; k < 3; ++k) {
            // Bends add up from the knuckle outward: the default index finger points 5, then 14,
            // then 19 degrees toward the palm.
            turn = turn * about_axis({1, 0, 0}, radians(style.curl[i][int(k)]));
            d.joint[k + 1] = d.joint[k] + turn * Vec3(0, plan.lengths[int(k)], 0);
        }
        d.radius = plan.radius;
        // Curling turns about this very axis, so it is the same for all three bones and square to
        // each.
        d.across = turn * Vec3(1, 0, 0);
    }
    // The thumb lies before the palm, so that its two outer joints close about the same axis as the fingers.
    Digit& thumb = digits_[4];
    Mat3 turn = about_axis({0, 1, 0}, radians(style.thumb_turn.x)) *
                about_axis({1, 0, 0}, radians(style.thumb_turn.y));
    std::array<Vec3, 3> ways{normalise(Vec3(0.58f, 0.68f, -0.45f)), normalise(Vec3(0.00f, 0.98f, 0.00f)),
                             normalise(Vec3(-0.26f, 0.95f, 0.02f))};
    std::array<float, 3> lengths{0.045f, 0.034f, 0.022f};
    thumb.joint[0] = {0.0185f, 0.013f, -0.0085f};
    for (size_t k = 0; k < 3; ++k) {
        // The bend is applied at both outer joints and adds up: -10 tilts the middle bone by 10
        // degrees and the last one by 20.
        if (k > 0) turn = turn * about_axis({1, 0, 0}, radians(style.thumb_turn.z));
        thumb.joint[k + 1] = thumb.joint[k] + turn * ways[k] * lengths[k];
    }
    thumb.radius = {0.0140f, 0.0124f, 0.0112f, 0.0094f};
    // Its nail looks up and outward.
    thumb.across = normalise(glm::cross(ways[1], Vec3(0.75f, -0.2f, 0.62f)));
    // Scaling comes last, so everything above works in unscaled metres. across is a direction and
    // must not be scaled.
    for (Digit& d : digits_) {
        for (Vec3& j : d.joint) j *= style.size;
        for (float& r : d.radius) r *= style.bulk * style.size;
    }
}

Field Hand::palm() const {
    float s = style_.size, b = style_.bulk;
    std::vector<Ring> rings{{{0, -0.052f, 0}, {0.0300f, 0.0225f}, 2.3f},
                            {{0, -0.02f, 0}, {0.0290f, 0.0210f}, 2.4f},
                            {{0, 0.004f, 0}, {0.0310f, 0.0200f}, 2.6f},
                            {{-0.001f, 0.025f, 0}, {0.0370f, 0.0180f}, 2.8f},
                            {{-0.003f, 0.05f, 0}, {0.0425f, 0.0160f}, 2.9f},
                            {{-0.005f, 0.072f, 0.0005f}, {0.0435f, 0.0140f}, 2.9f},
                            {{-0.0055f, 0.088f, 0}, {0.0420f, 0.0122f}, 2.8f},
                            {{-0.0055f, 0.098f, -0.0005f}, {0.0385f, 0.0098f}, 2.7f}};
    // Width takes half of the change in bulk and depth all of it: bulk 0.9 gives 0.95 of the width
    // and 0.9 of the depth. The knuckles do not move with bulk.
    for (Ring& r : rings) r.centre *= s, r.radii *= s * Vec2(lerp(1.0f, b, 0.5f), b);
    const Digit& thumb = digits_[4];
    Field body = limb_field(rings);
    // The thumb's joints are scaled already, so just the radii take s here; the heel's constants
    // need it for both.
    Field ball_of_thumb = capsule_field(thumb.joint[0], lerp(thumb.joint[0], thumb.joint[1], 0.8f),
                                        0.0165f * s * b, 0.0125f * s * b);
    Field heel = capsule_field(Vec3(-0.021f, 0.016f, -0.0085f) * s, Vec3(-0.034f, 0.055f, -0.0050f) * s,
                               0.0130f * s * b, 0.0105f * s * b);
    return join({body, ball_of_thumb, heel}, 0.014f * s);
}

// One digit as a limb through rings on its bones, with a ball to round off the tip.
Field Hand::digit(int which, float more) const {
    const Digit& d = digits_[size_t(which)];
    // Slim between the joints, flat on the side of the palm.
    std::vector<Ring> rings;
    auto ring = [&](size_t k, float t, float wide, float deep) {
        float r = lerp(d.radius[k], d.radius[k + 1], t);
        rings.push_back({lerp(d.joint[k], d.joint[k + 1], t), {r * wide + more, r * deep + more}, 2.4f});
    };
    // A negative t puts rings behind the knuckle, about 26 mm for the index finger, so the root is
    // buried in the palm when whole joins them.
    ring(0, -0.62f, 0.62f, 0.48f), ring(0, -0.25f, 0.88f, 0.80f), ring(0, 0.25f, 1.0f, 0.98f),
        ring(0, 0.62f, 0.97f, 0.96f);
    ring(1, 0, 1.03f, 1.0f), ring(1, 0.5f, 0.98f, 0.95f), ring(2, 0, 1.02f, 0.97f),
        ring(2, 0.5f, 1.03f, 1.0f);
    ring(2, 1, 0.90f, 0.86f);
    Field tip = ball_field(lerp(d.joint[2], d.joint[3], 0.98f), d.radius[3] * 0.97f + more);
    return join(limb_field(rings, d.across), tip, 0.002f);
}

Field Hand::whole(float more) const {
    struct Finger {
        Field shape;
        Aabb box;
        float blend;
    };
    // The palm is used directly when there is nothing to add.
    Field body = more == 0 ? palm() : grown(palm(), more);
    Aabb box = body.box();
    std::vector<Finger> fingers;
    for (int i = 0; i < kDigits; ++i) {
        Field shape = digit(i, more);
        float blend = i == 4 ? 0.016f : 0.012f;
        // Growing the box by the blend width means that a point outside it is more than that width
        // from the finger.
        fingers.push_back({shape, shape.box().grown(blend), blend});
        box.add(shape.box());
    }
    // Each finger flows into the palm, but not into its neighbour.
    return Field(
        [body, fingers](Vec3 p) {
            float rest = body(p), best = rest;
            for (const Finger& f : fingers) {
                // Far fingers cost just a box test. The value used is never more than the true
                // distance, so the field stays usable for stepping toward the surface.
                if (!f.box.contains(p)) {
                    best = std::min(
                        best, glm::length(glm::max(glm::max(f.box.min - p, p - f.box.max), 0.0f)) + f.blend);
                    continue;
                }
                // h is 1 where palm and finger are equally far and 0 once they differ by blend.
                // The fillet adds at most a quarter of blend: 3 mm for fingers and 4 mm for the
                // thumb, which is the margin added to the outer box. Blending with best instead of
                // rest would fill the gaps between fingers.
                float d = f.shape(p), h = std::max(f.blend - std::abs(rest - d), 0.0f) / f.blend;
                best = std::min(best, std::min(rest, d) - h * h * f.blend * 0.25f);
            }
            return best;
        },
        box.grown(0.004f));
}

// Finds the nearest digit, then decides whether the point belongs to the palm after all.
Hand::Place Hand::locate(Vec3 p) const {
    Place at;
    float best = kInfinity;
    for (int i = 0; i < kDigits; ++i) {
        int segment = 0;
        float t = 0, far = to_digit(p, digits_[size_t(i)], segment, t);
        if (far < best) best = far, at.digit = i, at.segment = segment, at.in_segment = t;
    }
    const Digit& d = digits_[size_t(at.digit)];
    size_t k = size_t(at.segment);
    Vec3 way = normalise(d.joint[k + 1] - d.joint[k]);
    // A finger begins 4 mm past its knuckle. The thumb's first bone runs through the palm, so it
    // claims just points inside its own radius or within 1 mm of it.
    bool on_palm = at.digit == 4 ? at.segment == 0 && best > 0.001f
                                 : at.segment == 0 && glm::dot(p - d.joint[0], way) < 0.004f;
    if (on_palm) {
        at.digit = -1;
        // Palm coordinates are those of the hand itself. segment and in_segment keep the values of
        // the nearest digit, so look at digit first.
        at.along = p.y, at.length = 0.088f * style_.size;
        at.across = p.x, at.up = p.z;
        at.radius = 0.016f * style_.size;
        return at;
    }
    // across need not be square to each of the thumb's bones, so its part along the bone is
    // removed before it serves as an axis.
    Vec3 foot = lerp(d.joint[k], d.joint[k + 1], at.in_segment),
         side = normalise(d.across - way * glm::dot(d.across, way));
    // Place starts with length 1, which must go before the bones are added up.
    at.length = 0;
    for (size_t j = 0; j < 3; ++j) {
        float piece = glm::distance(d.joint[j], d.joint[j + 1]);
        if (j < k) at.along += piece;
        // Not clamped, so along keeps growing past the last joint. A point 10 mm into the index
        // finger's second bone has 42 + 10 = 52 mm.
        if (j == k) at.along += glm::dot(p - d.joint[k], way);
        at.length += piece;
    }
    at.radius = lerp(d.radius[k], d.radius[k + 1], at.in_segment);
    // Includes the rounded end: 85.5 + 8.6 = 94.1 mm for the index finger.
    at.length += d.radius[3];
    at.across = glm::dot(p - foot, side);
    at.up = glm::dot(p - foot, glm::cross(side, way));
    return at;
}

// Weights for bending the hand, built so that they sum to 1 at each step.
Hand::Hold Hand::hold(Vec3 p) const {
    Hold w{};
    // The fingers share the flesh between them.
    std::array<float, kDigits> far;
    for (int i = 0; i < kDigits; ++i) {
        int segment = 0;
        float t = 0;
        far[size_t(i)] = to_digit(p, digits_[size_t(i)], segment, t);
    }
    float nearest = *std::min_element(far.begin(), far.begin() + 4), sum = 0;
    std::array<float, 4> share;
    for (size_t i = 0; i < 4; ++i) {
        // The nearest finger has share 1, so sum can't be 0. One that is 2.5 mm further away at
        // size 1 has 0.5 squared, 0.25, and ends up with 0.25 / 1.25 = 0.2.
        float k = clamp01(1 - (far[i] - nearest) / (0.005f * style_.size));
        sum += share[i] = k * k;
    }
    float s = style_.size;
    for (size_t i = 0; i < 4; ++i) {
        if (share[i] <= 0) continue;
        const Digit& d = digits_[i];
        Vec3 first = normalise(d.joint[1] - d.joint[0]);
        float a = smoothstep(-0.010f * s, 0.0125f * s, past(p, d, 0, {0, 1, 0}));
        // The min keeps a >= b >= c, so none of the differences below can be negative.
        float b = std::min(a, smoothstep(-0.0072f * s, 0.0072f * s, past(p, d, 1, first)));
        float c = std::min(
            b, smoothstep(-0.0062f * s, 0.0062f * s, past(p, d, 2, normalise(d.joint[2] - d.joint[1]))));
        float part = share[i] / sum;
        // The four parts are 1 - a, a - b, b - c and c, which add up to 1 for each finger before
        // its share is applied.
        w[0] += part * (1 - a);
        w[1 + i * 3] += part * (a - b), w[2 + i * 3] += part * (b - c), w[3 + i * 3] += part * c;
    }
    // The thumb takes its ball along.
    const Digit& d = digits_[4];
    float away = kInfinity;
    for (size_t k = 0; k < 3; ++k)
        away = std::min(away, glm::distance(p, lerp(d.joint[k], d.joint[k + 1],
                                                    segment_at(p, d.joint[k], d.joint[k + 1]))));
    // The thumb holds points near its bones, and lets go where a finger is clearly nearer: full at
    // 3 mm closer than the fingers, none at 5 mm further.
    float grip =
        smoothstep(0.026f * s, 0.0125f * s, away) * smoothstep(0.005f * s, -0.003f * s, far[4] - nearest);
    Vec3 first = normalise(d.joint[1] - d.joint[0]), second = normalise(d.joint[2] - d.joint[1]);
    float a = smoothstep(-0.012f * s, 0.030f * s, past(p, d, 0, first));
    float b = std::min(a, smoothstep(-0.009f * s, 0.009f * s, past(p, d, 1, first)));
    float c = std::min(b, smoothstep(-0.007f * s, 0.007f * s, past(p, d, 2, second)));
    // Everything else gives up grip * a, and the next line hands exactly that amount to the
    // thumb's joints. Scaling must come first, or the thumb's own weights would shrink as well.
    for (float& x : w) x *= 1 - grip * a;
    w[13] += grip * (a - b), w[14] += grip * (b - c), w[15] += grip * c;
    return w;
}

}  // namespace standin
