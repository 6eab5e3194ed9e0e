// Texts in the world: signs, names over allies, lit and unlit, near and far.
#include "tools/gallery/gallery.h"

GALLERY("texts", "Signs, names of a constant size, outlines, wrapping") {
    using namespace gallery;
    look_from(root, {0, 1.6f, 5}, {0, 1.3f, 0}, 55);
    sunshine(root, {0.5f, 0.7f, 0.8f});
    floor(root, 60);
    // 0.08 m thick round z = 0, so its front is at 0.04. The title and the rules are written at
    // 0.05, 1 cm before it, and are not swallowed by the board.
    MeshObject& board = root.add<MeshObject>(make_mesh(box_surface({3.2f, 1.5f, 0.08f})));
    board.change().material = make_material({0.12f, 0.2f, 0.16f, 1}, 0.8f);
    board.set_position({-0.6f, 1.4f, 0});
    // Sets what the texts here have in common and returns the object, so that the caller adds
    // colour, outline or facing.
    auto write = [&](const char* words, Vec3 at, float pixel, int size) -> WorldText& {
        WorldText& it = root.add<WorldText>();
        it.text = words;
        it.pixel_size = pixel;
        it.font_size = size;
        it.set_position(at);
        return it;
    };
    WorldText& title = write("CAMPO DE TIRO", {-0.6f, 1.85f, 0.05f}, 0.005f, 64);
    title.bold = title.lit = true;
    WorldText& rules = write("Atenção: só atire nos alvos. Munição e granadas ficam na mesa à direita.",
                             {-0.6f, 1.3f, 0.05f}, 0.004f, 32);
    // 640 pixels of 0.004 m make 2.56 m, which fits on the board of 3.2 m.
    rules.wrap_width = 640;
    rules.lit = true;
    for (float z : {1.0f, -6.0f, -25.0f}) {
        // The farther names move to the right, x being 1.78, 2.62 and 4.9, so that they do not
        // cover one another from the camera. With a constant size they should look alike at the
        // three distances.
        WorldText& name = write("Aliado", {1.9f - z * 0.12f, 1.9f, z}, 0.00075f, 32);
        name.constant_size = name.over_everything = true;
        name.facing = Facing::camera;
        name.color = {0.45f, 0.8f, 1, 1};
        name.outline = 6;
    }
    WorldText& hit = write("-37", {1.6f, 1.1f, 1}, 0.005f, 44);
    hit.facing = Facing::camera;
    hit.color = {1, 0.85f, 0.2f, 1};
    hit.outline = 8;
    hit.bold = true;
    // Neither lit nor turned to the camera nor of constant size, at z = 2, -4 and -10: these show
    // how plain text shrinks with distance.
    for (int i = 0; i < 3; ++i)
        write("12345 abc", {-2 + 1.5f * float(i), 0.5f, 2 - 6.0f * float(i)}, 0.005f, 32).color = {0.1f, 0.1f,
                                                                                                   0.1f, 1};
}
