// The charge of the bomb rounds: a finger types its code, pliers cut its wires.
#include <algorithm>

#include "game/content/assets.h"
#include "game/weapons/action_hands.h"
#include "game/weapons/arms.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

constexpr Vec3 kHeld{-0.01f, -0.165f, -0.4f}, kOnGround{-0.02f, -0.18f, -0.42f};
constexpr float kTilt = 0.55f, kSize = 0.72f;

// On the charge, whose top is a box with a display and twelve keys. Its long side runs from left to right.
constexpr Vec3 kHalf{0.129f, 0.08f, 0.08f};  // its sides and its height
constexpr Vec3 kKeys[] = {{0.06f, 0.08f, 0.0155f}, {0.084f, 0.08f, 0},       {0.072f, 0.08f, 0.031f},
                          {0.072f, 0.08f, 0},      {0.06f, 0.08f, -0.0155f}, {0.084f, 0.08f, 0.0155f}};
constexpr int kStrokes = 14;
constexpr float kWireGap = 0.04f, kWireTop = 0.024f;  // [m] between them; of their arches over the top

float fraction(float x) { return x - std::floor(x); }

// The left hand holds the end of the charge between palm, fingers and thumb.
HandPose at_left_end(Placed& charge) {
    return {&charge, false, {0, 1, 0}, {0, 0, -1}, {-12, -70, -45}, {-kHalf.x - 0.026f, 0.018f, 0.012f}};
}

}  // namespace

void ActionHands::build_charge(Vec3 at, Color lit) {
    Placed& charge = heal_root_->add<Placed>();
    charge.set_position(at);
    charge.set_rotation({kTilt, 0, 0});
    charge.set_scale(kSize);
    Placed& model = charge.add(Assets::instance("r_c4"));
    model.set_yaw(kPi / 2);
    const float top = Assets::bounds(model).max.y;
    MaterialPtr glow = make_material(lit);
    glow->unshaded = true;
    parts_.screen = &Arms::_part(charge, {0.06f, 0.002f, 0.018f}, {0, top + 0.002f, -0.03f}, glow);
    parts_.c4 = &charge;
}

// --- arming ------------------------------------------------------------------------------------------------

void ActionHands::build_arming() {
    build_charge(kHeld, {1.0f, 0.25f, 0.15f});
    Placed& finger = heal_root_->add<Placed>();
    parts_.finger = &finger;
    const Vec3 y = normalise(Vec3(-0.5f, 0.45f, -0.75f)), back = normalise(Vec3(0.15f, 0.9f, 0.4f));
    FingerBend points = FingerBend::all({-70, -85, -50});
    points.f[0] = {-22, -22, -10};
    HandPose right{&finger, true, glm::cross(y, back), y, Vec3(0)};
    right.fingers = points;
    right.at = -(Mat3(normalise(glm::cross(y, back)), y, normalise(glm::cross(glm::cross(y, back), y))) *
                 Vec3(-0.026f, 0.1f, -0.03f));
    heal_arms({at_left_end(*parts_.c4), right});
    const Placed* arms = heal_root_->find<Placed>("BracosFP");
    Placed* palm = finger.find<Placed>("MaoRight");
    if (arms && palm) palm->set_position(-(palm->local().basis * FPArms::index_tip(*arms, true)));
}

void ActionHands::arm_charge(float p) {
    const float typed = clamp01((p - 0.08f) / 0.76f) * kStrokes, stroke = fraction(typed);
    const float down = smoothstep(0.82f, 1, p);
    parts_.c4->set_position(kHeld + Vec3(0, -0.2f, -0.05f) * down);
    const auto key = [](int i) { return kKeys[size_t(i) % std::size(kKeys)]; };
    const int now = int(typed);
    // It comes down, and moves to the next key while it is up.
    const Vec3 at = lerp(key(now), key(now + 1), smoothstep(0.6f, 0.95f, stroke));
    const float lift = 0.022f * (1 - smoothstep(0.1f, 0.3f, stroke) * (1 - smoothstep(0.45f, 0.7f, stroke)));
    parts_.finger->set_position(parts_.c4->local()(at + Vec3(0, 0.006f + lift, 0)) +
                                Vec3(0.14f, -0.12f, 0.05f) * smoothstep(0.84f, 0.95f, p));
    parts_.screen->set_visible(fraction(8 * p) < 0.75f);
}

// --- defusing ----------------------------------------------------------------------------------------------

void ActionHands::build_defusing() {
    build_charge(kOnGround, {0.3f, 1.0f, 0.4f});
    build_wires();
    build_pliers();
    // A fist whose thumb lies toward the jaws.
    heal_arms({at_left_end(*parts_.c4),
               {parts_.pliers,
                true,
                {0.5f, 0, 0.87f},
                {0.87f, 0, -0.5f},
                {-62, -75, -45},
                {-0.03f, 0.034f, 0.11f}}});
}

// Each runs over the top from back to front, high enough for a jaw below it.
void ActionHands::build_wires() {
    const Color colors[] = {{0.85f, 0.12f, 0.1f}, {0.15f, 0.35f, 0.85f}, {0.9f, 0.8f, 0.15f}};
    constexpr float kRadius = 0.0028f, kEnd = 0.05f, kBend = 0.026f;
    for (int i = 0; i < 3; ++i) {
        const MaterialPtr look = Arms::_poly(colors[i]);
        Placed& wire = parts_.c4->add<Placed>();
        wire.set_position({float(i - 1) * kWireGap - 0.02f, kHalf.y, 0.006f});
        for (float side : {-1.0f, 1.0f})
            Arms::_seg(wire, {0, 0, side * kEnd}, {0, kWireTop, side * kBend}, kRadius, look);
        Placed &whole = wire.add<Placed>(), &cut = wire.add<Placed>();
        Arms::_seg(whole, {0, kWireTop, -kBend}, {0, kWireTop, kBend}, kRadius, look);
        for (float side : {-1.0f, 1.0f})
            Arms::_seg(cut, {0, kWireTop, side * kBend}, {0, kWireTop + 0.012f, side * 0.01f}, kRadius, look);
        parts_.wires[i] = {&whole, &cut};
    }
}

// Their jaws point along -z and meet where the wire is; they open upward and downward.
void ActionHands::build_pliers() {
    Placed& pliers = heal_root_->add<Placed>();
    const MaterialPtr steel = Arms::_metal({0.6f, 0.6f, 0.63f}), handle = Arms::_poly({0.75f, 0.1f, 0.08f});
    constexpr Vec3 kHinge{0, 0, 0.035f};
    for (int i = 0; i < 2; ++i) {
        const float up = i ? -1.0f : 1.0f;
        Placed& jaw = pliers.add<Placed>();
        jaw.set_position(kHinge);
        Arms::_seg(jaw, {0, 0.004f * up, 0.004f}, {0, 0.003f * up, -0.042f}, 0.0065f, steel, 0.003f);
        parts_.jaws[i] = &jaw;
        const Vec3 bend = kHinge + Vec3(0, 0.01f * up, 0.025f);
        Arms::_seg(pliers, kHinge, bend, 0.0065f, handle, 0.0065f);
        Arms::_seg(pliers, bend, bend + Vec3(0, 0, 0.095f), 0.0065f, handle);
    }
    Arms::_cyl(pliers, 0.009f, 0.012f, kHinge, steel).set_rotation({0, kPi / 2, 0});
    parts_.pliers = &pliers;
}

// Three wires, cut in turn.
void ActionHands::defuse_charge(float p) {
    const float sweep = fraction(3 * std::min(p, 0.9999f));
    const int wire = std::min(int(3 * p), 2);
    for (int i = 0; i < 3; ++i) {
        const bool gone = i < wire || (i == wire && sweep > 0.82f);
        parts_.wires[i].whole->set_visible(!gone);
        parts_.wires[i].cut->set_visible(gone);
    }
    const auto spot = [](int i) { return Vec3(float(i - 1) * kWireGap - 0.02f, kHalf.y + kWireTop, 0.006f); };
    const Vec3 before = spot(std::max(wire - 1, 0)),
               at = lerp(before, spot(wire), smoothstep(0, 0.35f, sweep));
    const float away =
        wire == 0 ? 1 - smoothstep(0, 0.4f, sweep) : 0.5f * std::sin(kPi * clamp01(sweep / 0.45f));
    const Transform charge = parts_.c4->local();
    const Vec3 place = charge(at) + Vec3(0.05f, 0.02f, 0.02f) * away;
    parts_.pliers->set_local({looking_along(Vec3(-0.85f, -0.3f, -0.35f), charge.basis[1]), place});
    const float open = 0.3f * (1 - smoothstep(0.6f, 0.82f, sweep) * (1 - smoothstep(0.9f, 1, sweep)));
    for (int i = 0; i < 2; ++i) parts_.jaws[i]->set_rotation({i ? -open : open, 0, 0});
    parts_.screen->set_visible(fraction(12 * p) < 0.6f);
}

}  // namespace game
