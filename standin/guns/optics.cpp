// Sights are used at their own size: front toward -z, base on y 0, a free view through the window.
#include "standin/guns/kit/gun.h"

namespace standin {
namespace {

// Appends the pane as a node of its own with a see-through material. It runs after Gun::model(),
// so the glass stays out of the dressed metal surfaces. The node keeps its default placement,
// which means the pane must already be in the model's coordinates.
Model with_glass(Model model, const Solid& pane, const char* material, Vec3 color, float alpha) {
    ModelNode node;
    node.name = "Lente";
    node.mesh =
        make_mesh(plain_surface(pane, plain_material(material, color, 0.05f, 0, alpha), 0.001f), node.name);
    // The node is given up here, so its name had to be used for the mesh before this.
    model.nodes.push_back(std::move(node));
    return model;
}

// Draws the rail foot that the three sights share, from x0 to x1 and centred on z 0. Width is the
// full width: 33 gives sides at 16.5, narrowing to about 11.9 at the top, y 10.
void clamp(Gun& g, float x0, float x1, float width, int alloy, int steel) {
    float w = width / 2;
    g.body(bar(outline({{-w, 0, 1},
                        {w, 0, 1},
                        {w, 5, 1.5f},
                        {w * 0.72f, 10, 1},
                        {-w * 0.72f, 10, 1},
                        {-w, 5, 1.5f}}),
               x0, x1, 1),
           alloy);
    // The bolts sit at 24 and 76 percent of the length, so they keep their spacing for any foot;
    // from -42 to 16 that is about -28 and 2. Six segments make the head on the right hexagonal.
    for (float x : {lerp(x0, x1, 0.24f), lerp(x0, x1, 0.76f)}) {
        g.body(lathe({{0, 3.6f}, {2.6f, 3.6f}, {3, 2.8f}}, 6).turned({0, 1, 0}, 90).moved({x, 4, -w + 0.6f}),
               steel);
        g.body(screw({x, 4, w - 0.4f}, {0, 0, 1}, 2.6f), steel);
    }
}

// A round window at the front of a low body.
Model make_red_dot() {
    Gun g("mira_1x");
    int alloy = g.finish(anodised({0.035f, 0.036f, 0.039f}, 171)), steel = g.finish(parkerised()),
        dark = g.finish(rubber());
    clamp(g, -42, 16, 33, alloy, steel);
    g.body(extrude(outline({{-44, 8, 2}, {17, 8, 2}, {17, 19, 4}, {6, 25, 4}, {-22, 27, 3}, {-44, 30, 2}}),
                   -13, 13, 2.4f),
           alloy, 1.2f);
    g.body(extrude(outline({{-46, 24, 3}, {-30, 24, 3}, {-31, 36, 2}, {-45, 36, 2}}), -10, 10, 1.6f), alloy);
    // The hood, a little deeper above than below.
    Solid hood = lathe(
        {{-46, 14.2f}, {-46, 16.6f}, {-45, 17.4f}, {-31, 17.4f}, {-30, 16.6f}, {-30, 14.2f}, {-46, 14.2f}},
        40, {0, 49, 0});
    // Slants the two rims in opposite directions around the centre height 49. At 16.6 above it the
    // front moves 2 forward and the rear 1.3 back, so the depth of 16 becomes about 19.3; at the
    // bottom it shrinks to about 12.7. The switch at -40 lies between the profile points at -45
    // and -31, so no rim is split.
    g.body(hood.shaped([](Vec3 p) {
        return Vec3(p.x + (p.x < -40 ? -(p.y - 49) * 0.12f : (p.y - 49) * 0.08f), p.y, p.z);
    }),
           alloy, 1.3f);
    g.body(lathe({{-5, 8}, {-4, 9}, {5, 9}, {6, 8}}, 22).turned({0, 0, 1}, 90).moved({2, 20, 0}), alloy,
           1.2f);  // battery cap
    g.body(block({2, 26.4f, 0}, {14, 1.6f, 2.4f}), dark);
    for (float side : {1.0f, -1.0f}) {
        g.body(lathe({{0, 3.6f}, {1.6f, 3.6f}, {2, 3}}, 14)
                   .turned({0, 1, 0}, -90 * side)
                   .moved({-14, 17, side * 12.8f}),
               dark);
        g.body(lathe({{0, 3.6f}, {1.6f, 3.6f}, {2, 3}}, 14)
                   .turned({0, 1, 0}, -90 * side)
                   .moved({-25, 17, side * 12.8f}),
               dark);
    }
    Model model = g.model(0, Gun::small(512));
    // The pane has radius 14.4 in a hood open to 14.2, so its edge is buried in the wall and no
    // gap shows.
    return with_glass(std::move(model),
                      lathe({{-38.4f, 0}, {-38.4f, 14.4f}, {-37.8f, 14.4f}, {-37.8f, 0}}, 32, {0, 49, 0}),
                      "vidro", {0.45f, 0.6f, 0.75f}, 0.07f);
}

// A short tube that widens toward the front, so that its wall never stands in the view.
Model make_2x() {
    Gun g("mira_2x");
    int alloy = g.finish(anodised({0.037f, 0.037f, 0.039f}, 181)), steel = g.finish(parkerised()),
        dark = g.finish(rubber());
    clamp(g, -74, -14, 32, alloy, steel);
    g.body(extrude(outline({{-70, 8, 1}, {-18, 8, 1}, {-20, 18, 2}, {-68, 16, 2}}), -9, 9, 2), alloy);
    Vec3 at{0, 31.8f, 2.6f};  // the game shifts this sight by as much
    // The profile runs along the outside to the front and returns straight inside, from radius
    // 18.2 to 12.6, ending on its first point to close the wall. The dark lining follows the same
    // slope, so change the two together.
    g.body(lathe({{0, 12.6f},
                  {0, 16},
                  {-1.5f, 17.2f},
                  {-14, 17.2f},
                  {-17, 15.6f},
                  {-52, 17.6f},
                  {-60, 19.6f},
                  {-84, 20},
                  {-85.5f, 19.4f},
                  {-85.5f, 18.2f},
                  {0, 12.6f}},
                 44, at),
           alloy, 1.2f);
    // Matt inside: bare metal mirrors lamps ahead as a white ring round the target.
    g.body(lathe({{-0.3f, 12.5f}, {-0.3f, 12.7f}, {-85, 18.25f}, {-85, 18.05f}, {-0.3f, 12.5f}}, 44, at),
           dark);
    // Three grip rings, at -13, -9.6 and -6.2, each standing 0.8 above the tube.
    for (float x = -13; x < -3; x += 3.4f)
        g.body(hoop({{x, 16.6f}, {x + 0.5f, 18}, {x + 1.8f, 18}, {x + 2.3f, 16.6f}}, 15, 40, at), dark);
    // The drum is stood upright and shifted along the tube before the turn about the tube's axis,
    // and moved to the centre last. Turn 0 leaves it on top and -90 puts it on the right.
    for (float turn : {0.0f, -90.0f})
        g.body(lathe({{14, 7}, {20, 7}, {20.6f, 6.2f}, {25, 6.2f}, {25.6f, 5.4f}}, 20)
                   .turned({0, 0, 1}, 90)
                   .moved({-38, 0, 0})
                   .turned({1, 0, 0}, turn)
                   .moved(at),
               alloy, 1.2f);
    Model model = g.model(0, Gun::small(512));
    Solid lenses = lathe({{-20.4f, 0}, {-20.4f, 14}, {-20, 14}, {-20, 0}}, 32, at);
    return with_glass(std::move(model), lenses, "vidro", {0.5f, 0.62f, 0.7f}, 0.06f);
}

// A square window in a hood; shown at 0.56 of this size.
Model make_holo() {
    Gun g("mira_holo");
    int alloy = g.finish(anodised({0.034f, 0.035f, 0.037f}, 191)), steel = g.finish(parkerised()),
        dark = g.finish(rubber());
    clamp(g, -66, 66, 56, alloy, steel);
    Solid base = extrude(outline({{-78, 7, 2},
                                  {80, 7, 2},
                                  {80, 16, 4},
                                  {66, 21, 4},
                                  {30, 22, 2},
                                  {-34, 22, 2},
                                  {-40, 17, 3},
                                  {-78, 15, 4}}),
                         -34, 34, 4);
    g.body(recessed(base, outline({{-60, 11, 2}, {22, 11, 2}, {22, 18, 2}, {-60, 18, 2}}), 34, 1.4f), alloy,
           1.2f);
    Outline outer =
        outline({{-41, 18, 3}, {41, 18, 3}, {44, 40, 8}, {38, 69, 9}, {-38, 69, 9}, {-44, 40, 8}});
    // The sill at 22.4 lies just above the base's top at 22, so the base does not rise into the
    // window.
    Outline window = outline(
        {{-33, 22.4f, 3}, {33, 22.4f, 3}, {36, 40, 6}, {31, 58.4f, 7}, {-31, 58.4f, 7}, {-36, 40, 6}});
    Solid hood = bar(outer, -34, 24, 3, {window});
    // The front leans forward at the top.
    g.body(hood.shaped([](Vec3 p) {
        // The shear changes x alone: at y 69 the front edge goes from -34 to -48.7. The window
        // keeps its shape in y and z, so the upright pane made from the same outline still fits.
        return Vec3(p.x - (p.x < 0 ? (p.y - 20) * 0.3f : -(p.y - 20) * 0.05f), p.y, p.z);
    }),
           alloy, 1.2f);
    for (float side : {1.0f, -1.0f})
        for (float x : {-26.0f, 14.0f}) g.body(screw({x, 30, side * 42.5f}, {0, 0, side}, 3.4f, true), steel);
    // Turned to lie across the base, it is 70 long against a width of 68 and shows 1 at both
    // sides.
    g.body(
        lathe({{-35, 8}, {-33, 9.4f}, {31, 9.4f}, {35, 7}}, 26).turned({0, 1, 0}, 90).moved({-62, 10.6f, 0}),
        alloy);  // battery
    for (float z : {-14.0f, 14.0f})
        g.body(lathe({{0, 6.4f}, {2.6f, 6.4f}, {3.2f, 5.2f}}, 18).turned({0, 0, 1}, 0).moved({79, 13.6f, z}),
               dark);
    for (float x : {36.0f, 52.0f})
        g.body(lathe({{0, 5}, {2, 5}, {2.6f, 4}}, 16).turned({0, 1, 0}, 90).moved({x, 14, -33.4f}), dark);
    DressSettings set = Gun::small(512);
    set.material = "metal";
    Model model = g.model(0, set);
    Solid pane = bar(inset(window, -0.6f), -4.1f, -2.9f);
    return with_glass(std::move(model), pane, "vidro", {0.4f, 0.6f, 0.8f}, 0.1f);
}

// Bakes placement and turn into the vertices, then writes the file. The meshes are edited in
// place, so each node needs a mesh of its own; a shared one would be turned twice.
Bytes turned_file(Model model) {
    Transform turn{Mat3(0, 0, 1, 0, 1, 0, -1, 0, 0), Vec3(0)};  // x to z: the front at -x looks to -z
    for (ModelNode& node : model.nodes) {
        for (Surface& s : node.mesh->surfaces) {
            // The node's origin is added before the turn, as it is given in the old axes. A point
            // at (-46, 49, 0) ends at (0, 49, -46). Any rotation in node.local is not carried
            // over.
            for (Vec3& p : s.positions) p = turn(p + node.local.origin);
            for (Vec3& n : s.normals) n = turn.basis * n;
            // The turn is a pure rotation, so the handedness in w stays as it was.
            for (Vec4& t : s.tangents) t = Vec4(turn.basis * Vec3(t), t.w);
        }
        // The origin is now part of the positions; keeping it here would apply it twice.
        node.local = {};
        node.mesh->update_bounds();
    }
    return write_glb(model);
}

const Asset red_dot("assets/guns/mira_1x.glb", [] { return turned_file(make_red_dot()); });
const Asset twice("assets/guns/mira_2x.glb", [] { return turned_file(make_2x()); });
const Asset holo("assets/guns/mira_holo.glb", [] { return turned_file(make_holo()); });

}  // namespace
}  // namespace standin
