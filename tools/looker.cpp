/*
 * Lets a viewer stop, slow and inspect a running scene from the keyboard. The time keys only flip
 * flags, which pace() reads when it decides how much time the game gets. The shapes are meshes
 * hung under the bodies themselves, built when switched on and freed when switched off, so bodies
 * that arrive in between show none.
 */
#include "tools/looker.h"

#include "engine/base/log.h"
#include "engine/base/prof.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/physics/shape_view.h"
#include "engine/scene/graphics.h"
#include "game/shared/collision.h"

namespace tools {

using namespace engine;

namespace {

// By who is stopped: the world green, cover blue, what only bullets meet yellow, doors and the rest red.
MaterialPtr look_of(const Body& body) {
    // The first match wins: a body in both the world and bullets layers is green.
    Color color = body.layer() & game::collision::world     ? Color{0.2f, 1, 0.3f, 0.3f}
                  : body.layer() & game::collision::cover   ? Color{0.2f, 0.5f, 1, 0.3f}
                  : body.layer() & game::collision::bullets ? Color{1, 0.9f, 0.2f, 0.3f}
                                                            : Color{1, 0.25f, 0.2f, 0.3f};
    MaterialPtr material = make_material(color);
    material->blend = Blend::alpha;
    material->unshaded = true;
    material->fogged = false;
    return material;
}

// A type of its own, so that find_all finds these meshes and no others when they have to go.
struct ShownShape : MeshObject {
    using MeshObject::MeshObject;
};

}  // namespace

bool Looker::early_input(const InputEvent& event) {
    if (event.kind != InputEvent::Kind::key || event.code < key::usb(62) || event.code > key::usb(66))
        return false;
    // Releases and repeats count as handled too, but change nothing.
    if (!event.pressed || event.repeat) return true;
    // Gives the number on the key: F5 is usb(62), and 62 - 58 + 1 = 5.
    switch (event.code - key::usb(58) + 1) {
        case 5: frozen_ = !frozen_; break;
        case 6: one_step_ = true; break;
        case 7: slow_ = !slow_; break;
        case 8: show_shapes(); break;
        case 9:
            Prof::on = !Prof::on;
            say("[lento] {}", Prof::on ? "on" : "off");
            break;
    }
    return true;
}

void Looker::show_shapes() {
    shapes_ = !shapes_;
    for (ShownShape* old : game().root().find_all<ShownShape>()) old->free();
    if (!shapes_) return;
    const Ref<Camera>& camera = game().state<Graphics>().camera;
    for (Body* body : game().root().find_all<Body>()) {
        if (!body->collides() || (camera && camera->is_below(*body)))
            continue;  // the viewer stands inside this one
        // One material serves all shapes of the body.
        MaterialPtr look = look_of(*body);
        for (const PlacedShape& it : body->shapes()) {
            if (!it.enabled || !it.shape) continue;
            ShownShape& shown = body->add<ShownShape>(make_mesh(surface_of(*it.shape)));
            Transform a_little_larger = it.at;
            // Keeps the overlay from flickering against a visible surface in the same place. Only
            // the basis grows, so the origin stays: a 10 m wall is shown 4 cm longer.
            a_little_larger.basis *= 1.004f;
            shown.set_local(a_little_larger);
            shown.change().material = look;
            shown.change().shadow = Shadow::off;
        }
    }
}

}  // namespace tools
