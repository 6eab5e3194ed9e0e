// The great wheel by the river. Its wheel and its cabins turn in one clip, the cabins against the wheel, so that they
// hang upright; legs and platform stand still.
#include "engine/base/exact.h"
#include "standin/kit/assets.h"
#include "standin/london/kit/town.h"

namespace standin {
namespace {

constexpr float kHub = 27.5f, kRim = 23.4f, kInner = 21.6f, kHalf = 0.95f;  // [m] high; radii; half as thick
constexpr int kCabins = 24, kSpans = 48;
constexpr float kRound = 90;  // [s] once round

// Turn 0 gives (0, -radius), 0.25 gives (radius, 0) and 0.5 the top, so a growing share runs the
// same way as a positive rotation about z.
Vec3 about(float radius, float turn, float z = 0) {  // turn: a share of the whole, from the lowest point on
    const double angle = 2 * double{kPi} * double(turn);
    return {radius * float(exact::sin(angle)), -radius * float(exact::cos(angle)), z};
}

struct Wheel {
    Model model;
    Town t;
    const MaterialPtr white = t.look("aco_branco", {0.82f, 0.84f, 0.85f}, 0.35f, 0.1f),
                      steel = t.look("aco", {0.35f, 0.37f, 0.39f}, 0.4f, 0.6f),
                      dark = t.look("aco_escuro", {0.06f, 0.07f, 0.08f}, 0.5f, 0.4f),
                      glass = t.look("vidro", {0.35f, 0.45f, 0.5f}, 0.05f, 0, 0.35f),
                      seats = t.look("banco", {0.35f, 0.04f, 0.04f}, 0.6f),
                      lamps = t.look("lampada", {0.95f, 0.55f, 0.75f}, 0.4f),
                      floor = t.look("piso__concreto", {0.66f, 0.63f, 0.57f});

    int node(const std::string& name, int parent, Vec3 at) {
        ModelNode& it = model.nodes.emplace_back();
        it.name = name, it.parent = parent, it.local.origin = at;
        return int(model.nodes.size()) - 1;
    }
    // What has been drawn since, as meshes of that node.
    void hang(int parent) {
        // The parent of these nodes is overwritten, so what was drawn becomes direct children of
        // the given node; -1 leaves them as roots. One group must be hung before the next is
        // drawn, or both end up under the same node.
        for (ModelNode& it : t.model("roda").nodes) {
            it.parent = parent;
            model.nodes.push_back(std::move(it));
        }
    }
    // One turn in nine keys, 45 degrees and 11.25 s apart. Two keys would not do: between two
    // quaternions the shorter way is taken, and a whole turn ends in the attitude it began with,
    // which is also why the loop closes without a jump.
    static Track turning(const std::string& node, float way) {
        constexpr int kKeys = 8;
        Track it;
        it.node = node;
        for (int i = 0; i <= kKeys; ++i) {
            it.rotation.times.push_back(kRound * float(i) / kKeys);
            it.rotation.values.push_back(glm::angleAxis(way * 2 * kPi * float(i) / kKeys, Vec3(0, 0, 1)));
        }
        return it;
    }

    void legs();
    void rim();
    void cabin();
    Bytes file();
};

void Wheel::legs() {
    t.piece = "base";
    for (float z : {-1.0f, 1.0f}) {
        const Vec3 head(0, kHub, z * 3.1f);
        for (float x : {-1.0f, 1.0f}) {
            const Vec3 foot(x * 12.5f, 0.4f, z * 7);
            t.add(rod(foot, head, 0.55f, 12), white);
            t.box(foot - Vec3(1.5f, 0.6f, 1.5f), foot + Vec3(1.5f, 0.5f, 1.5f), floor, Town::below);
            // A level strut from three tenths up the leg to the plane x = 0, where it meets the
            // one from the other leg; its height is 0.4 + 0.3 * 27.1 = 8.53.
            t.add(rod(lerp(foot, head, 0.3f), {0, lerp(foot, head, 0.3f).y, lerp(foot, head, 0.3f).z}, 0.22f,
                      8),
                  white);
        }
        t.add(rod(head - Vec3(0, 0, z * 0.9f), head + Vec3(0, 0, z * 0.7f), 1.15f, 16), steel);
    }
    // One boards from a platform, under the lowest cabin.
    for (int i = 0; i < 3; ++i) {
        // Each step is 0.45 narrower per side than the one below it. They end at 0.3, 0.6 and 0.9,
        // and the railing's posts start at that last height.
        const float out = 0.45f * float(2 - i), y = 0.3f * float(i);
        t.box({-8 - out, i ? y : -0.3f, -4 - out}, {8 + out, y + 0.3f, 4 + out}, floor, Town::below);
    }
    for (float x : {-7.9f, 7.9f}) t.beam({x, 1.9f, -3.9f}, {x, 1.9f, 3.9f}, {0.06f, 0.06f}, dark);
    for (float x : {-7.9f, 7.9f})
        for (float z : {-3.9f, -1.3f, 1.3f, 3.9f}) t.beam({x, 0.9f, z}, {x, 1.9f, z}, {0.06f, 0.06f}, dark);
    t.box({9.6f, -0.2f, 3}, {12, 2.5f, 5.4f}, dark, Town::below);  // tickets
    t.box({9.3f, 2.5f, 2.6f}, {12.3f, 2.7f, 5.8f}, white);
    hang(-1);
}

void Wheel::rim() {
    t.piece = "aro";
    auto bar = [&](Vec3 a, Vec3 b, float thick) { t.add(rod(a, b, thick, 5), white, 60); };
    for (int i = 0; i < kSpans; ++i) {
        const float from = float(i) / kSpans, to = float(i + 1) / kSpans, half = (from + to) / 2;
        bar(about(kInner, from), about(kInner, to), 0.12f);
        for (float z : {-kHalf, kHalf}) {
            bar(about(kRim, from, z), about(kRim, to, z), 0.15f);
            bar(about(kRim, from, z), about(kInner, half), 0.06f),
                bar(about(kInner, half), about(kRim, to, z), 0.06f);
            t.box(about(kRim + 0.2f, half, z) - 0.09f, about(kRim + 0.2f, half, z) + 0.09f, lamps);
        }
        // Drawn at the start of a span only, because its end is the start of the next, and the
        // last span ends where the first began.
        bar(about(kRim, from, -kHalf), about(kRim, from, kHalf), 0.07f);
        const float hub = i % 2 ? -1.7f : 1.7f;  // cables, from both ends of the hub in turn
        t.add(rod(about(1, from, hub), about(kInner, from), 0.035f, 3), steel, 60);
    }
    t.add(rod({0, 0, -2.2f}, {0, 0, 2.2f}, 0.85f, 16), white);
    for (float z : {-1.7f, 1.7f}) t.add(rod({0, 0, z - 0.15f}, {0, 0, z + 0.15f}, 1.35f, 20), steel);
}

void Wheel::cabin() {  // about its own middle
    t.piece = "cabine";
    t.add(ball({0, 0, 0}, {1.35f, 1.25f, 1.6f}, 14), glass, 80);
    // This ball is 0.04 larger than the glass in each half axis, so that the white shell lies
    // outside the glass and not in the same surface.
    t.add(common(ball({0, 0, 0}, {1.39f, 1.29f, 1.64f}, 14), block({0, -1.2f, 0}, {3, 0.9f, 4})), white, 50);
    t.box({-0.5f, -0.75f, -0.7f}, {0.5f, -0.35f, 0.7f}, seats);
    for (float z : {-0.75f, 0.0f, 0.75f}) {
        // The ball narrows towards its ends: at z = 0.75 the factor is sqrt(1 - 0.5625 / 2.56) =
        // 0.88, so the hoop there is 1.22 in half width instead of 1.38. z must stay below 1.6.
        const float wide = std::sqrt(1 - z * z / (1.6f * 1.6f));
        std::vector<Vec3> hoop;
        for (int i = 0; i < 16; ++i) {
            const Vec3 p = about(1, float(i) / 16);
            hoop.push_back({p.x * 1.38f * wide, p.y * 1.28f * wide, z});
        }
        t.add(sweep(circle({}, 0.045f, 5), hoop, {0, 0, 1}, true), white, 60);
    }
}

Bytes Wheel::file() {
    model.name = "roda_brisbane";
    legs();
    auto clip = std::make_shared<Clip>();
    clip->name = "girar", clip->length = kRound, clip->loop = true;
    const int wheel = node("roda", -1, {0, kHub, 0});
    clip->tracks.push_back(turning("roda", 1));
    rim(), hang(wheel);
    cabin();
    const Model one = t.model("cabine");
    for (int i = 0; i < kCabins; ++i) {
        const std::string name = "Pla_" + std::to_string(i);
        // (i + 0.5) / 24 equals (2i + 1) / 48, so a cabin hangs where a crossbar joins the two
        // rims. At the lowest point its middle is 27.5 - 24.65 = 2.85 high, clear of the platform
        // at 0.9.
        const int held = node(name, wheel, about(kRim + 1.25f, (float(i) + 0.5f) / kCabins));
        for (ModelNode it : one.nodes) {
            it.parent = held;
            it.name += "_" + std::to_string(i);
            model.nodes.push_back(std::move(it));
        }
        // Turned back about the same axis with the same key times as the wheel, so that the two
        // rotations cancel at each moment. The track finds its cabin by name, so the names must
        // differ.
        clip->tracks.push_back(turning(name, -1));
    }
    model.clips.push_back(std::move(clip));
    return write_glb(model);
}

const Asset roda("assets/realistic/props/pacote2/roda_brisbane.glb", [] { return Wheel().file(); });

}  // namespace
}  // namespace standin
