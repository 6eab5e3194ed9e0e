// What players drive: an open off-road car and a jet-ski. Drawn front toward +z like all cars, and turned at the end.
// The game measures the car by its nodes, turns the wheels and paints what is called "pintura" in any colour: the
// pictures of that are nearly white.
#include <algorithm>

#include "engine/base/exact.h"
#include "standin/cars/kit/car.h"

namespace standin {
namespace {

// Draws two vehicles in centimetres as named groups of parts, then takes those groups apart and
// hangs them as the nodes of a new model, in metres and turned to face -z. Each moving part gets
// its own origin, and its mesh is carried into that frame, so that turning the node turns the part
// about its own axle or column. The parts must all be added before the drawn model is taken, since
// the nodes are copied out of that. The colour is set on the finished model, just before it is
// written.
constexpr Vec3 kX{1, 0, 0}, kY{0, 1, 0}, kZ{0, 0, 1};

// Takes (x, y, z) to (-x, y, -z). It is its own inverse, which the steering column below makes use
// of.
Transform half_turn() { return {Mat3(-1, 0, 0, 0, 1, 0, 0, 0, -1), Vec3(0)}; }

// The result of the search is used without a test, so the name must be one that was set as the
// node while drawing. The reference points into the model, which has to outlive it.
const ModelNode& part_of(const Model& from, std::string_view name) {
    return *std::ranges::find(from.nodes, name, &ModelNode::name);
}

// A node with that part of a drawn thing, seen from where the node hangs.
ModelNode hung(std::string name, const Mesh& from, const Transform& at,
               const Transform& turned = half_turn()) {
    ModelNode node;
    node.name = std::move(name);
    node.local = at;
    node.mesh = std::make_shared<Mesh>();
    node.mesh->name = node.name;
    for (const Surface& surface : from.surfaces) {
        Surface& to = node.mesh->surfaces.emplace_back();
        to.material = surface.material;
        // The mesh is first turned to where it should stand in the whole model and then brought
        // into the node's own frame. Placed again by node.local, it lands on the same spot, with
        // the node's origin as its pivot.
        append(to, surface, at.inverse() * turned);
    }
    // Only after the last surface is in, because the bounds are taken from all of them.
    node.mesh->update_bounds();
    return node;
}

// The copied surfaces share their materials, so a change through one surface reaches the others
// that use it. Nodes without a mesh, such as bare pivots, are passed over.
void tint(const Model& model, std::string_view material, Color color) {
    for (const ModelNode& node : model.nodes)
        if (node.mesh)
            for (const Surface& s : node.mesh->surfaces)
                if (s.material && s.material->name == material) s.material->set("albedo_color", color);
}

// A part and its mirror image across x. With no argument, a part already drawn in its place at one
// side is kept and also mirrored to the other.
std::vector<Transform> both(Vec3 p = {}) { return {at(p), mirrored_at({-p.x, p.y, p.z})}; }

// --- the car -----------------------------------------------------------------------------------------------

// Rings of the right half, from below to the top; the left one mirrors it.
Solid skin_over(const std::vector<std::pair<float, std::vector<Vec2>>>& sections) {
    // All sections of one skin need the same number of points, in the same order, for the loft to
    // pair them. Sections that end near the middle stop at x 0.4 or 0.5 and not at 0, so the two
    // halves do not put two points on one spot.
    std::vector<std::vector<Vec3>> rings;
    for (const auto& [z, right] : sections) {
        std::vector<Vec3> ring;
        for (Vec2 p : right) ring.emplace_back(p, z);
        for (size_t i = right.size(); i-- > 0;) ring.emplace_back(-right[i].x, right[i].y, z);
        rings.push_back(std::move(ring));
    }
    return loft(rings);
}

// Read twice, for cutting the openings and for the lips round them, so the two stay together.
struct Arch {
    float axle, height, radius;
};
// The front opening ends at 41 + 48 = 89 and the rear one at 96, over a tyre whose top is at 76.8.
constexpr Arch kArches[] = {{138, 41, 48}, {-138, 45, 51}};  // the wings are lower than the tub

Solid car_shell() {
    auto tub = [](float w, float top) {
        // Half-width and height of points from the floor edge up to the rim.
        return std::vector<Vec2>{{68, 42}, {w - 5, 46}, {w, 58}, {w + 1, 84}, {w - 1, top - 4}, {w - 5, top}};
    };
    Solid rear =
        skin_over({{-224, tub(84, 100)}, {-220, tub(89, 104)}, {-80, tub(91, 106)}, {97, tub(91, 107)}});
    // The number given to finished marks the faces a cut leaves: 2 is the cabin, 1 a wheel arch,
    // and what stays 0 is the outside. make_car turns these marks into finishes. The two blocks
    // overlap between z -79 and -76, so the front and rear spaces become one.
    rear = cut(rear, block({0, 132, 5}, {160, 152, 168}, 4).finished(2));
    rear = cut(rear, block({0, 132, -146}, {124, 144, 140}, 4).finished(2));

    // Flat wings beside a narrow bonnet.
    auto nose = [](float w, float drop) {
        // A greater drop lowers the bonnet and the top of the wings but leaves the flanks, which
        // bends the nose down toward the front.
        return std::vector<Vec2>{
            {66, 46},        {w - 4, 52},     {w, 66},          {w + 1, 86},         {w - 4, 93 - drop},
            {62, 96 - drop}, {57, 99 - drop}, {55, 107 - drop}, {36, 111.5f - drop}, {0.5f, 112.5f - drop}};
    };
    // Starts at 94 while the tub ends at 97, so the two bodies overlap by 3 and show no gap.
    Solid front = skin_over({{94, nose(91, 0)},
                             {150, nose(91, 1)},
                             {212, nose(90, 4)},
                             {226, nose(87, 6.5f)},
                             {231, nose(82, 11)}});
    // The front arch begins at z 90 and so reaches into the tub as well; that is why both bodies
    // are cut by both pairs.
    for (Solid* it : {&rear, &front})
        for (const auto& [axle, height, radius] : kArches) {
            // Spans x 58 to 130 on one side, and scaling by -1 gives the other. The cuts come
            // before the bodies are joined.
            const Solid arch = lathe({{58, radius}, {130, radius}}, 26, {0, height, axle}).finished(1);
            *it = cut(cut(*it, arch), arch.scaled({-1, 1, 1}));
        }
    return divided(rear.add(front), 13);
}

// Centred on the origin with its axle along x, so that it can be placed as a road wheel or as the
// spare. The lugs of the two rows stand half a step apart, about 6.4 degrees.
Solid road_wheel() {
    Solid rubber = tyre(37.8f, 25, 22, 28);
    for (int i = 0; i < 28; ++i)
        for (float s : {-1.0f, 1.0f})
            rubber.add(block({s * 6.5f, 37.9f, 0}, {10, 2.2f, 4.6f})
                           .turned(kX, (float(i) + (s > 0 ? 0.5f : 0.0f)) * 360 / 28));
    return rubber;
}
// The outer face looks toward +x, which whoever places it must keep in mind. The dark discs lie a
// hair off the dished plate, at radius 15.6 where it slopes, so nothing has to be cut.
Solid rim_of_wheel() {
    Solid disc =
        lathe({{-11, 22}, {11.5f, 22.4f}, {11, 20.5f}, {4, 19}, {2.5f, 12}, {7, 9.5f}, {8, 5}, {7, 0}}, 22);
    for (int i = 0; i < 6; ++i) disc.add(bolt(Vec3(5.5f, 7, 0), kX, 1.2f).turned(kX, 60.0f * float(i)));
    for (int i = 0; i < 8; ++i)  // holes, as dark discs
        disc.add(lathe({{3.2f, 2.2f}, {3.6f, 0}}, 8, {0, 15.6f, 0}).turned(kX, 45.0f * float(i)).finished(0));
    return disc;
}

Bytes make_car() {
    Thing it("carro", {2.05f, 1.75f, 4.85f});
    it.image = 2048;
    it.crease = 34;
    it.most = 34000;
    it.rooted = true;
    const Age mud{.dirt = 0.6f, .splash = 0.85f, .streaks = 0.4f};
    const Coat white{.color = Vec3(0.66f), .gloss = 0.6f, .rust = 0.22f, .chips = 0.55f};
    // The first list draws seams on the sides as (z, y), with the door from z 93 back to -2. The
    // second draws them from above as (x, z), for the outline of the bonnet.
    const Finish panels = jointed(
        coated(white, 1501), {{{92, 106}, {93, 62}, {84, 50}, {0, 50}, {-2, 106}}, {{-224, 84}, {-190, 84}}},
        {{{-56, 96}, {-55, 226}}, {{55, 226}, {56, 96}}, {{-92, 96}, {92, 96}}});
    const int paint = it.finish(aged(panels, mud));
    const int dark = it.finish(aged(moulded(Vec3(0.022f), 0.75f, 0.6f, 1502), mud));
    // Splash is set to 0 for this and for the seats and canvas, since the road does not throw mud
    // up in there.
    const int inside =
        it.finish(aged(coated({.color = Vec3(0.09f, 0.095f, 0.075f), .gloss = 0.2f, .chips = 0.7f}, 1503),
                       {.dirt = 0.8f, .splash = 0}));
    const int steel = it.finish(
        aged(coated({.color = Vec3(0.03f), .gloss = 0.3f, .rust = 0.35f, .chips = 0.8f}, 1504), mud));
    const int leather =
        it.finish(aged(old_leather({0.07f, 0.045f, 0.028f}, 1505), {.dirt = 0.5f, .splash = 0}));
    const int canvas = it.finish(aged(cloth({0.16f, 0.15f, 0.09f}, 1.4f, 1506), {.dirt = 0.6f, .splash = 0}));
    const int rubber = it.finish(aged(black_rubber(1507), {.dirt = 0.85f, .splash = 0.7f}));
    const int lens = it.finish(aged(moulded({0.55f, 0.57f, 0.55f}, 0.07f, 0.1f, 1508), {.dirt = 0.35f}));
    const int red = it.finish(aged(moulded({0.32f, 0.012f, 0.01f}, 0.15f, 0.2f, 1509), {.dirt = 0.4f}));
    const int amber = it.finish(aged(moulded({0.5f, 0.16f, 0.01f}, 0.15f, 0.2f, 1510), {.dirt = 0.4f}));
    // The letters are set by position, 0.3 before the face of the small block added further down
    // at z 239.8. Move one and the other must follow.
    const int plate = it.finish(written(moulded(Vec3(0.5f), 0.35f, 0.4f, 1511), Vec3(0.02f), "BRV 4X47",
                                        facing(kZ, {0, 52, 240.6f}), 5.6f, 0));

    // Body: its faces know whether they are outside, in an arch or within.
    it.node = "corpo";
    it.material = "pintura";
    Solid shell = car_shell();
    // Each face is read once and its mark replaced by a finish number, which must fit into 8 bits.
    // This has to come before the shell is added, where -1 stands in place of a single finish.
    for (Solid::Face& f : shell.faces)
        f.finish = uint8_t(f.finish == 0 ? paint : f.finish == 1 ? dark : inside);
    it.add(shell, -1, 1.3f);
    it.add(block({0, 84, -226}, {128, 34, 3}, 1.2f), paint);  // tail gate

    // From here on the parts belong to a material that tint does not touch, so lamps, steel and
    // leather keep their own colours.
    it.material = "corpo";
    // Face: slots, lamps in it, and two on the bumper, whose glass is the foremost.
    it.add(block({0, 83, 230.5f}, {104, 26, 3}, 1), steel);
    // Nine bars at x -24 to 24, 6 apart.
    for (int i = 0; i < 9; ++i)
        it.add(block({-24 + 6.0f * float(i), 84, 232.5f}, {2.6f, 21, 1.6f}, 0.4f), dark, 0.7f);
    const Solid lamp = lathe({{-4, 8.4f}, {1, 8.4f}, {2.4f, 6}, {3, 0}}, 18).turned(kY, -90);
    // The profile ends where it began, so it turns into a closed ring with an open middle for the
    // glass.
    const Solid bezel = lathe({{-3, 8.4f}, {-3, 10}, {2, 10}, {2.2f, 8.4f}, {-3, 8.4f}}, 18).turned(kY, -90);
    it.copies(both({40, 85, 231.5f}), lamp, lens);
    it.copies(both({40, 85, 231.5f}), bezel, steel);
    // The glass reaches 239.4 + 3 = 242.4, which is half of the 4.85 metres given as the length.
    // Parts put further forward would lengthen the car as measured.
    it.copies(both({67.6f, 73.5f, 239.4f}), lamp, lens);
    it.copies(both({67.6f, 73.5f, 239}), bezel, dark);
    it.copies(both({67.6f, 73.5f, 234}), lathe({{-4, 4}, {0, 8}, {2, 8.4f}}, 14).turned(kY, -90), dark);
    it.copies(both({67.6f, 62, 235}), rod({}, {0, 6, 0}, 1.6f, 7), steel);
    it.copies(both({80, 90, 228}), block({}, {9, 5, 5}, 1.4f), amber);
    it.add(block({0, 55, 234}, {176, 13, 10}, 2), steel);
    // The winch.
    it.add(block({0, 66, 232}, {44, 10, 14}, 2).add(rod({-15, 66, 238}, {15, 66, 238}, 4.2f, 12)), dark);
    it.copies(both({52, 50, 240}), bent_pipe({{0, 0, -6}, {0, 0, 2}, {0, -7, 2}, {0, -7, -5}}, 1.3f, 2.5f, 7),
              steel);
    it.add(block({0, 52, 239.8f}, {40, 11, 1}), plate, 1.6f);
    it.copies(both({30, 110, 214}), block({}, {4, 2, 9}, 0.7f), dark);  // latches
    it.copies(both({46, 109, 100}), block({}, {9, 2, 5}, 0.7f), dark);  // hinges

    // Lips over the wheels, steps, mirrors.
    for (const auto& [axle, height, radius] : kArches) {
        std::vector<Vec3> lip;
        // Thirteen points from -6 to 186 degrees, with 0 toward the front and 90 at the top, so
        // the lip runs a little below the axle line at both ends. It lies 0.5 outside the edge of
        // the cut.
        for (int i = 0; i <= 12; ++i) {
            const double a = radians(-6 + 16 * float(i)), r = radius + 0.5;
            lip.emplace_back(92.5f, height + float(r * exact::sin(a)), axle + float(r * exact::cos(a)));
        }
        it.copies(both(), sweep(Outline{{-5, -1.3f}, {5, -1.3f}, {5, 1.3f}, {-5, 1.3f}}, lip, kX), dark,
                  0.8f);
    }
    it.copies(both(),
              rod({96, 38, 82}, {96, 38, -78}, 3, 9)
                  .add(rod({70, 46, 60}, {96, 38, 60}, 2, 6))
                  .add(rod({70, 46, -60}, {96, 38, -60}, 2, 6)),
              steel);
    it.copies(both(),
              block({98.5f, 122, 84}, {7, 15, 3.4f}, 1.2f).add(rod({88, 108, 88}, {97, 116, 85}, 0.9f, 6)),
              dark);
    it.copies(both({92.6f, 96, 10}), block({}, {2.4f, 3, 12}, 0.8f), steel);

    // Windscreen, cage, snorkel.
    it.add(bent_pipe({{-79, 104, 98}, {-74, 167, 79}, {74, 167, 79}, {79, 104, 98}}, 2.4f, 7, 9), steel);
    it.add(bent_pipe({{-82, 92, -8}, {-77, 172.4f, -10}, {77, 172.4f, -10}, {82, 92, -8}}, 2.8f, 14, 10),
           steel);
    it.copies(both(),
              rod({70, 170, -10}, {68, 167, 79}, 2.2f, 8).add(rod({76, 168, -12}, {80, 104, -160}, 2.4f, 8)),
              steel);
    it.add(rod({-78, 138, -84}, {78, 138, -84}, 2, 8), steel);
    it.add(bent_pipe({{-90, 88, 150}, {-96, 92, 130}, {-86, 108, 103}, {-80, 172, 82}}, 3.6f, 9, 9)
               .add(lathe({{-6, 6}, {5, 7}, {7, 4}}, 12).turned(kZ, 90).moved({-80, 168, 83})),
           dark);

    // Within: seats, dashboard, floor gear; a rolled roof behind the bench.
    it.copies(both({39, 66, 41}), car_seat(47, 50), leather, 0.8f);
    it.add(car_seat(116, 40).moved({0, 58, -92}), leather, 0.7f);
    it.add(block({0, 98, 90}, {158, 17, 12}, 3), inside, 0.8f);
    it.add(rod({39, 99, 83.5f}, {39, 99, 85}, 6, 16).add(rod({24, 99, 83.5f}, {24, 99, 85}, 4, 14)), dark);
    it.add(rod({6, 58, 58}, {4, 86, 48}, 1, 6).add(ball({4, 87, 48}, Vec3(2.6f), 10)), dark);
    it.add(cushion({0, 108, -150}, {148, 17, 20}, 7, 1.5f), canvas, 0.7f);
    for (float x : {-48.0f, 0.0f, 48.0f}) it.add(block({x, 108, -150}, {3.4f, 19, 22}, 1), dark, 0.6f);
    it.add(block({-30, 70, -180}, {52, 24, 34}, 2), canvas, 0.7f);

    // Behind: the spare wheel, a can, lamps, a hitch.
    it.add(road_wheel().scaled({0.78f, 0.9f, 0.9f}).turned(kY, 90).moved({10, 92, -233}), rubber, 0.8f);
    it.add(rim_of_wheel().scaled({0.78f, 0.9f, 0.9f}).turned(kY, 90).moved({10, 92, -233}), steel, 0.8f);
    it.add(
        cushion({-56, 84, -233}, {30, 42, 13}, 4, 0.8f).add(rod({-64, 106, -233}, {-48, 106, -233}, 1.3f, 7)),
        steel);
    it.copies(both({79, 84, -225.5f}), block({}, {10, 22, 4}, 1.2f), red);
    it.copies(both({79, 68, -225.5f}), block({}, {10, 7, 4}, 1.2f), amber);
    it.add(block({0, 50, -230}, {172, 11, 9}, 2), steel);
    it.add(block({0, 40, -233}, {12, 7, 12}, 1.5f), steel);
    it.copies({at({58, 62, -235}, 180)}, block({}, {36, 11, 1}), dark);

    // Below.
    it.add(block({0, 44, 0}, {96, 12, 420}, 3), dark, 0.3f);
    it.add(rod({-70, 39, 138}, {70, 39, 138}, 5, 9)
               .add(rod({-70, 39, -138}, {70, 39, -138}, 5, 9))
               .add(ball({0, 39, -138}, {13, 12, 13}, 12)),
           steel, 0.4f);

    MaterialPtr glass = plain_material("vidro", {0.2f, 0.24f, 0.23f}, 0.08f, 0, 0.22f);
    // The pane is seen from the seats as well as from outside.
    glass->two_sided = true;
    // Middle and normal come from the windscreen frame: halfway between heights 104 and 167 is
    // 135.5, and (0, 19, 63) stands square to its slope.
    it.plain(pane({0, 135.5f, 88.6f}, {146, 62}, normalise(Vec3(0, 19, 63))), glass);

    // One wheel is drawn; the others are its copies.
    it.node = "roda";
    // A node of its own, so that its bounds hold the wheel alone; its middle is taken from them
    // later.
    it.material = "pneu";
    it.copies({at({84, 39, 138})}, road_wheel(), rubber, 1.4f);
    it.copies({at({84, 39, 138})}, rim_of_wheel(), steel, 1.4f);

    it.node = "guidao";
    it.material = "interior";
    // Already of length 1; it points up and back toward the driver.
    const Vec3 hub{39, 106, 70}, column = normalise(Vec3(0, 0.6f, -0.8f));
    std::vector<Vec3> ring;
    // The wheel is drawn lying flat about the y axis at the origin and tilted only at the end,
    // which keeps the rim, spokes and hub simple.
    for (Vec2 p : circle({}, 18.5f, 22)) ring.emplace_back(p.x, 0, p.y);
    Solid wheel = sweep(circle({}, 1.4f, 7), ring, kY, true);
    for (float a : {0.0f, 120.0f, 240.0f}) wheel.add(rod({}, {0, -1.5f, 18}, 1, 6).turned(kY, a));
    wheel.add(lathe({{-4, 3}, {0, 4}, {1, 0}}, 12).turned(kZ, 90)).add(rod({0, -30, 0}, {}, 2, 8));
    // The columns of the matrix are the new axes, so the wheel's y becomes the column. The third
    // is the cross product of the first two, (0, 0.8, 0.6), which keeps it a pure rotation.
    const Transform tilted{Mat3(kX, column, glm::cross(kX, column)), hub};
    it.add(wheel.placed(tilted), dark);

    // Here the parts come out in metres, hence the factor 0.01 wherever a drawn point such as the
    // hub is used below.
    const Model drawn = it.model();
    Model out;
    out.name = "carro";
    out.nodes.push_back(hung("Carroceria", *part_of(drawn, "corpo").mesh, {}));
    const Mesh& one = *part_of(drawn, "roda").mesh;
    // Near (-0.84, 0.39, -1.38): after the half turn the drawn wheel is the front one at -x.
    const Vec3 middle = half_turn()(one.bounds.center());
    for (const char* name : {"Roda_FE", "Roda_FD", "Roda_TE", "Roda_TD"}) {
        // Reads the sixth and seventh letters of the name, so the names must keep this length and
        // order: F or T for front or rear, E or D for the side.
        const bool right = name[6] == 'D', rear = name[5] == 'T';
        const Transform place{Mat3(1), middle * Vec3(right ? -1 : 1, 1, rear ? -1 : 1)};
        Transform from = half_turn();
        // Moves the wheel from the front axle to the rear by twice its distance from the middle:
        // -1.38 + 2.76 = 1.38.
        if (rear) from = Transform{Mat3(1), {0, 0, -2 * middle.z}} * from;
        // A mirror and not a turn, so that the rim's outer face looks outward on this side too. It
        // leaves z alone and the shift leaves x alone, so their order does not matter.
        if (right) from = Transform{Mat3(-1, 0, 0, 0, 1, 0, 0, 0, 1), Vec3(0)} * from;
        out.nodes.push_back(hung(name, one, place, from));
    }
    // It turns about the upright axis of what it hangs on.
    const Transform post{half_turn().basis * tilted.basis * half_turn().basis, half_turn()(hub * 0.01f)};
    // The reference holds only until the next node is added, so name and place are filled in
    // before the bar is pushed.
    ModelNode& stand = out.nodes.emplace_back();
    stand.name = "Coluna";
    stand.local = post;
    ModelNode bar = hung("Guidao", *part_of(drawn, "guidao").mesh, post);
    // The mesh was brought into the column's frame, and the column is now the parent that carries
    // that transform. Kept here as well, it would be applied twice.
    bar.local = {};
    // The index of the column, taken while it is still the last node.
    bar.parent = int(out.nodes.size()) - 1;
    out.nodes.push_back(std::move(bar));
    tint(out, "pintura", {0.62f, 0.6f, 0.44f});
    return write_glb(out);
}
const Asset car("assets/custom/veiculos/carro.glb", make_car);

// --- the jet-ski -------------------------------------------------------------------------------------------

Solid hull() {
    // Half a section from the keel up to the middle of the deck. The sections narrow and rise
    // toward the bow, where the keel climbs from 0 to 46.
    auto rib = [](float w, float keel, float chine, float deck) {
        return std::vector<Vec2>{{0.4f, keel},          {0.5f * w, lerp(keel, chine, 0.5f)},
                                 {0.93f * w, chine},    {w, chine + 5},
                                 {0.96f * w, deck - 2}, {0.88f * w, deck},
                                 {0.4f * w, deck + 2}};
    };
    Solid it = skin_over({{-152, rib(44, 9, 25, 35)},
                          {-146, rib(51, 5, 23, 38)},
                          {-60, rib(57, 0, 22, 41)},
                          {35, rib(56.5f, 0, 25, 45)},
                          {80, rib(50, 2, 31, 51)},
                          {115, rib(37, 10, 40, 57)},
                          {140, rib(20, 25, 50, 60)},
                          {155, rib(4, 46, 56, 61)}});
    for (float side : {-1.0f, 1.0f})  // where the feet stand
        it = cut(it, block({side * 34, 56, -42}, {21, 56, 168}, 4).finished(1));
    return divided(it, 13);
}

Bytes make_jetski() {
    Thing it("jetski", {1.15f, 1, 3.1f});
    it.image = 1536;
    it.crease = 36;
    it.most = 18000;
    it.rooted = true;
    const Age salt{.dirt = 0.35f, .splash = 0.5f, .streaks = 0.5f};
    // The edges are given from high to low, so the dark plastic covers all below 0.254 metres and
    // is gone above 0.262, with a soft border of 8 millimetres.
    const Finish shell =
        marked(coated({.color = Vec3(0.68f), .gloss = 0.9f, .rust = 0, .chips = 0.35f}, 1601),
               moulded(Vec3(0.05f), 0.4f, 0.5f, 1602),
               [](const Spot& s) { return smoothstep(0.262f, 0.254f, s.position.y); });
    const int paint = it.finish(aged(shell, salt));
    const int mat = it.finish(aged(moulded(Vec3(0.03f), 0.85f, 0.7f, 1603), {.dirt = 0.6f, .splash = 0.3f}));
    const int seat = it.finish(aged(old_leather(Vec3(0.03f), 1604), {.dirt = 0.4f, .splash = 0}));
    const int trim = it.finish(aged(moulded(Vec3(0.02f), 0.5f, 0.5f, 1605), salt));
    const int steel = it.finish(aged(metal(Vec3(0.45f), 0.3f, 0.5f, 1606), salt));
    const int accent = it.finish(aged(moulded({0.5f, 0.1f, 0.01f}, 0.3f, 0.5f, 1607), salt));

    it.node = "corpo";
    it.material = "pintura";
    Solid body = hull();
    // Only two marks occur here, the outside and the foot wells. As with the car, they must be
    // replaced before the body is added with -1.
    for (Solid::Face& f : body.faces) f.finish = uint8_t(f.finish == 0 ? paint : mat);
    it.add(body, -1, 1.2f);
    // The feet are set lower than the deck at each section, so the pieces sink into the hull and
    // no slit shows. At z 2, for example, the foot is at 38 and the deck near 43.
    auto rib = [](float w, float foot, float top) {
        return std::vector<Vec2>{
            {w + 4, foot}, {w, lerp(foot, top, 0.55f)}, {0.8f * w, top - 3}, {0.45f * w, top}};
    };
    it.add(divided(skin_over({{2, rib(16, 38, 86)},  // the cowl before the rider
                              {26, rib(22, 40, 90)},
                              {62, rib(25, 44, 80)},
                              {98, rib(20, 50, 69)},
                              {124, rib(9, 56, 62.5f)}}),
                   13),
           paint, 1.2f);
    // The pedestal that carries the seat; the seat's lower edge follows its top, from 62 at the
    // rear up to 70.
    it.add(divided(skin_over({{-128, rib(13, 36, 62)}, {-120, rib(16, 36, 66)}, {8, rib(15, 36, 70)}}), 13),
           paint);

    it.material = "corpo";
    it.add(skin_over({{-130, {{12, 62}, {14, 70}, {10, 79}, {4, 81}}},
                      {-118, {{15, 62}, {17, 72}, {13, 83}, {5, 85}}},
                      {-72, {{15, 64}, {17, 72}, {13, 81}, {5, 83}}},
                      {-58, {{14, 64}, {16, 72}, {12, 78}, {5, 79.5f}}},
                      {-6, {{13, 66}, {15, 73}, {11, 79}, {4, 81}}},
                      {10, {{11, 70}, {12, 76}, {9, 80}, {3, 82}}}}),
           seat, 1.3f);
    it.copies(both(),
              bent_pipe({{55, 40, -148}, {58, 36, -40}, {57, 40, 40}, {48, 49, 90}, {20, 59, 141}}, 2, 16, 7),
              trim, 0.8f);
    it.add(block({0, 30, -151}, {60, 8, 7}, 2)
               .add(lathe({{-7, 7}, {5, 8.5f}, {5, 6}}, 16).turned(kY, 90).moved({0, 17, -148})),
           trim);
    it.add(bent_pipe({{-13, 72, -124}, {-13, 76, -139}, {13, 76, -139}, {13, 72, -124}}, 1.5f, 4, 7), steel);
    it.add(block({0, 92, 34}, {24, 3, 18}, 1).turned(kX, 24, {0, 92, 34}), trim);  // the dial's hood
    it.copies(both({13.5f, 60, 104}), cushion({}, {5, 5, 26}, 2, 0), accent);
    it.copies(both({21, 72, 46}), block({}, {3, 4, 30}, 1), accent);
    it.add(lathe({{-4, 3.4f}, {0, 4.2f}, {1.4f, 0}}, 14).turned(kY, -90).moved({0, 61, 126}), steel);
    it.copies(both({24.5f, 88, 44}), cushion({}, {11, 9, 4}, 2, 0), trim);  // mirrors

    // Column, bars and grips go into their own node, as they turn against the hull.
    it.node = "guidao";
    it.material = "interior";
    // The two ends of the column: hub is where the bars are fixed, foot where it meets the cowl.
    // Both are needed again for the nodes below.
    const Vec3 hub{0, 94, 17}, foot{0, 72, 36};
    it.add(rod(foot, hub, 3, 10).add(cushion(hub, {17, 7, 11}, 2.6f, 0.6f)), trim);
    it.add(bent_pipe({{-37, 96.5f, 6}, {-12, 95, 16}, {12, 95, 16}, {37, 96.5f, 6}}, 1.5f, 7, 8), steel);
    for (float s : {-1.0f, 1.0f}) {
        it.add(rod({s * 24, 96, 11.5f}, {s * 37.5f, 96.6f, 5.6f}, 2.3f, 10), mat);
        it.add(rod({s * 20, 96, 18}, {s * 34, 96, 13}, 0.8f, 6), steel);
    }

    const Model drawn = it.model();
    Model out;
    out.name = "jetski";
    out.nodes.push_back(hung("Casco", *part_of(drawn, "corpo").mesh, {}));
    // The origin of the bars, (0, 0.94, -0.17) in the finished model. The node is not tilted, so
    // turning it about its y swings the bars about an upright axis.
    const Vec3 top = half_turn()(hub * 0.01f);
    out.nodes.push_back(hung("Guidao", *part_of(drawn, "guidao").mesh, {Mat3(1), top}));
    ModelNode& pivot = out.nodes.emplace_back();
    pivot.name = "Roda_F";
    // Index 1 is the bars, pushed second. Another node put before them would need this number
    // changed.
    pivot.parent = 1;
    // A place relative to the parent, (0, -0.22, -0.19). Plain subtraction is enough because the
    // parent has no rotation of its own.
    pivot.local.origin = half_turn()(foot * 0.01f) - top;
    // The pivot has no mesh and is skipped. Only the hull's paint takes this colour; seat, trim
    // and mats lie under other material names or in the finish pictures.
    tint(out, "pintura", {0.9f, 0.88f, 0.84f});
    return write_glb(out);
}
const Asset jetski("assets/custom/veiculos/jetski.glb", make_jetski);

}  // namespace
}  // namespace standin
