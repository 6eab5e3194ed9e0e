// A bale of hay and a stump.
#include "engine/base/exact.h"
#include "standin/kit/grain.h"
#include "standin/scenery/thing.h"

namespace standin {
namespace {

// Stalks lie round the bale, and wind inward on its ends.
Paint straw(const Spot& s) {
    constexpr float kMiddle = 0.85f;  // [m] above the ground
    const Vec3 p = s.position;
    // The bale lies along x. The angle counts from straight up, so its jump between pi and -pi
    // falls on the underside.
    const float y = p.y - kMiddle, away = std::sqrt(y * y + p.z * p.z),
                angle = float(exact::atan2(double(p.z), double(y)));
    // Many steps across the stalks and few along them draw thin, long strands. On the ends, angle
    // * 1.5 shifts the rings as they go round, which makes the spiral.
    const Vec3 at = std::abs(s.normal.x) > 0.7f ? Vec3(away * 95 + angle * 1.5f, angle * 2.5f, 3)
                                                : Vec3(p.x * 95, angle * 4, 9);
    const float stalk = layers(at, 3, 871), patch = layers(p * 4.5f, 2, 872);
    Paint out;
    // One value drives colour and height, so pale stalks stand up and dark gaps lie deep.
    out.color = lerp(Vec3(0.2f, 0.125f, 0.04f), Vec3(0.56f, 0.42f, 0.17f), stalk) * (0.7f + 0.55f * patch);
    out.roughness = 0.95f;
    out.height = 0.014f * stalk;
    return out;
}

Bytes make_bale() {
    Thing it("fardo_feno", {1.3f, 1.7f, 1.7f});
    const int skin = it.finish(aged(straw, {.dirt = 0.2f, .splash = 0.45f, .streaks = 0.2f}));
    // Pairs of (x, radius) in cm. The radius of 85 is also kMiddle in straw, so the two must
    // change together.
    const Solid round = lathe(
        {{-63, 0}, {-65, 45}, {-63, 73}, {-56, 83}, {0, 85}, {56, 83}, {63, 73}, {65, 45}, {63, 0}}, 24);
    it.add(dented(round, 2, 30, 7), skin);
    it.crease = 60;
    it.wear = 0.03f;
    return it.file();
}
const Asset bale("assets/custom/fardo_feno.glb", make_bale);

Paint rings(const Spot& s) {  // of its years
    const Vec3 p = s.position;
    // The noise bends the rings before the sine is taken; 2 pi / 420 sets them 1.5 cm apart.
    const float away = std::sqrt(p.x * p.x + p.z * p.z) + 0.012f * layers(p * 9.0f, 2, 883),
                ring = 0.5f + 0.5f * float(exact::sin(double(away) * 420));
    Paint out;
    out.color = lerp(Vec3(0.2f, 0.13f, 0.075f), Vec3(0.36f, 0.26f, 0.16f), ring);
    out.roughness = 0.9f;
    out.height = 0.002f * ring;
    return out;
}

Bytes make_stump() {
    Thing it("toco", {0.75f, 0.5f, 0.75f});
    const int skin = it.finish(
        aged(marked(bark(), rings, [](const Spot& s) { return smoothstep(0.7f, 0.85f, s.normal.y); }),
             {.dirt = 0.4f, .splash = 0.6f, .streaks = 0.2f, .moss = 0.5f}));
    it.node = "tronco";
    it.add(dented(turned_up({{0, 27}, {12, 23}, {30, 21}, {49, 20}, {50, 0}}, 14), 1.6f, 20, 5), skin);
    it.node = "raizes";
    // Seven steps of 0.9 rad make 6.3, nearly a full turn, so the roots stand evenly.
    for (int i = 0; i < 7; ++i) {
        const double a = 0.9 * i + 0.3;
        const Vec3 out(float(exact::cos(a)), 0, float(exact::sin(a)));
        const float reach = 31 + 7 * unit(cell_bits(i, 3, 0, 884));
        // A root starts 13 cm from the axis, inside the trunk, which hides its end, and comes down
        // to the ground at its reach.
        const std::vector<Vec3> root =
            curve({out * 13.0f + Vec3(0, 19, 0), out * (reach * 0.75f) + Vec3(0, 7, 0), out * reach}, 3);
        // One scale for each point of the root, 1.2 at the trunk down to 0.3 at the tip; the
        // division needs at least two points.
        std::vector<Vec2> thin;
        for (size_t k = 0; k < root.size(); ++k)
            thin.push_back(Vec2(1.2f - 0.9f * float(k) / float(root.size() - 1)));
        it.add(sweep(circle({}, 7, 7), root, kUp, false, thin), skin);
    }
    it.wear = 0.03f;
    return it.file();
}
const Asset stump(prop("toco"), make_stump);

}  // namespace
}  // namespace standin
