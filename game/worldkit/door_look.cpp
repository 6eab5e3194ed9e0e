// What a door looks like: its leaf in four styles, a handle on either side, glass where it has some.
#include "engine/base/cache.h"
#include "engine/scene/drawable.h"
#include "game/content/assets.h"
#include "game/shared/bodies.h"
#include "game/shared/doors.h"
#include "game/worldkit/door.h"

namespace game {
namespace {

// Door::make gets the style as a bare number, so these have to agree with the list in door.h.
// Style 1 is compared as a plain number in leaf_mesh, and whatever is none of 1, 2 and 3 ends up
// with two panels.
constexpr int kPlanks = 2, kGlazed = 3;  // styles

// Boxes in the middle of the leaf, with edges that catch the light; plain ones a few steps away.
struct Joiner {
    Surface made;
    // The rounding is capped at a fifth of the thinnest side, so that thin pieces keep their form:
    // a 0.06 m board gets the full 0.012 m, a 0.012 m plate only 0.0024 m. Each box is added
    // twice, rounded for close up and plain for the next level.
    void box(float x, float y, float wide, float high, float thick, float z = 0) {
        const float least = std::min({wide, high, thick});
        append(made, rounded_box_surface({wide, high, thick}, std::min(0.012f, 0.2f * least), 1),
               {Mat3(1), Vec3(x, y, z)});
        add_plain({x, y, z}, {wide, high, thick}, plain_);
    }
    // For the whole leaf as one board farther away.
    Surface take(Vec3 middle, Vec3 size) {
        std::vector<uint32_t> board;
        add_plain(middle, size, board);
        // Both index lists and the surface are moved out here, so a joiner is spent after one
        // take, which must come after the last box.
        made.levels = {{0.01f, std::move(plain_)}, {0.03f, std::move(board)}};
        return std::move(made);
    }
    Surface take() {
        made.levels = {{0.005f, std::move(plain_)}};
        return std::move(made);
    }

private:
    // Appends the box to the shared surface, then cuts its indices off the tail and keeps them in
    // the given list. The vertices stay behind, so all levels draw from one set of vertices, and
    // the surface's own indices list the rounded boxes alone.
    void add_plain(Vec3 middle, Vec3 size, std::vector<uint32_t>& to) {
        const auto whole = std::ptrdiff_t(made.indices.size());
        append(made, box_surface(size), {Mat3(1), middle});
        to.insert(to.end(), made.indices.begin() + whole, made.indices.end());
        made.indices.erase(made.indices.begin() + whole, made.indices.end());
    }
    std::vector<uint32_t> plain_;
};

// The leaf runs from the hinge at x = 0 to x = w and from the floor at y = 0 up to h, the same
// frame as the collision box in Door::make.
MeshPtr leaf_mesh(int style, float w, float h) {
    Joiner leaf;
    if (style == kPlanks) {
        // A width of 1.4 m gives 8 boards of 0.175 m each; a very narrow door still gets 3.
        // Dividing the width again by the count makes them fill it exactly.
        const int boards = std::max(floor_i(w / 0.16f), 3);
        const float wide = w / float(boards);
        for (int i = 0; i < boards; ++i)
            leaf.box((float(i) + 0.5f) * wide, h / 2, wide - 0.012f, h - 0.04f, 0.06f);
        for (float y : {0.22f, 0.78f}) leaf.box(w / 2, y * h, w - 0.08f, 0.12f, 0.09f);
    } else if (style == kGlazed) {
        leaf.box(w / 2, 0.25f * h + 0.01f, w - 0.04f, 0.5f * h, 0.06f);
        leaf.box(w / 2, 0.25f * h, 0.7f * w, 0.3f * h, 0.08f);
        // The uprights start 3 cm below the top of the lower half, so no gap shows at the joint.
        for (float x : {0.04f, w - 0.04f}) leaf.box(x, 0.75f * h - 0.02f, 0.08f, 0.5f * h, 0.07f);
        leaf.box(w / 2, h - 0.06f, w - 0.04f, 0.08f, 0.07f);
        leaf.box(w / 2, 0.74f * h, 0.04f, 0.46f * h, 0.05f);
    } else {
        leaf.box(w / 2, h / 2, w - 0.04f, h - 0.04f, 0.06f);
        if (style == 1) {
            for (float x : {0.28f, 0.72f})
                for (float y : {0.2f, 0.5f, 0.8f}) leaf.box(x * w, y * h, 0.36f * w, 0.24f * h, 0.08f);
        } else {
            for (float y : {0.3f, 0.72f}) leaf.box(w / 2, y * h, 0.7f * w, 0.3f * h, 0.08f);
        }
    }
    // It shuts against its frame: no light of the room shines past it.
    const float high = style == kGlazed ? 0.5f * h : h;
    // This thin sheet sticks out 3 cm at either side and 2 cm above and below. On a glazed door it
    // covers only the lower half, or it would stand behind the glass.
    leaf.box(w / 2, high / 2, w + 0.06f, high + 0.04f, 0.02f);
    return make_mesh(leaf.take({w / 2, h / 2, 0}, {w + 0.06f, h + 0.04f, 0.06f}), "Folha");
}

MeshPtr handle_mesh(float w) {
    Joiner handle;
    // Near the free edge, away from the hinge; the lever then points back toward the hinge.
    const float x = w - 0.12f;
    for (float side : {-1.0f, 1.0f}) {
        handle.box(x, 1, 0.05f, 0.2f, 0.012f, 0.036f * side);
        handle.box(x, 1.04f, 0.025f, 0.025f, 0.06f, 0.06f * side);
        handle.box(x - 0.055f, 1.04f, 0.13f, 0.024f, 0.024f, 0.09f * side);
        handle.box(x, 0.95f, 0.018f, 0.03f, 0.014f, 0.043f * side);
    }
    return make_mesh(handle.take(), "Macaneta");
}

struct DoorParts {
    MeshPtr leaf, handle;
};
struct DoorShelf {  // equal doors share their meshes
    // The key is the style and the size in whole centimetres: widths of 1.2 m and 1.204 m share
    // the meshes of whichever was made first. Colour is not part of it, since the material is set
    // on each door.
    Cache<std::tuple<int, int, int>, DoorParts> parts{Lifetime::owner};
    MaterialPtr metal = make_material({0.78f, 0.74f, 0.66f}, 0.3f, 1);
    MaterialPtr glass = make_material({0.62f, 0.72f, 0.78f, 0.25f}, 0.05f, 0.3f);
    DoorShelf() { glass->blend = Blend::alpha; }
};

void show(Door& door, const MeshPtr& mesh, const MaterialPtr& material, Shadow shadow, Vec3 at = Vec3(0)) {
    MeshObject& it = door.add<MeshObject>(mesh);
    it.set_position(at);
    Drawable::Look& look = it.change();
    look.material = material;
    look.shadow = shadow;
    look.range.end = Door::VIEW_RANGE;
}

}  // namespace

std::unique_ptr<Door> Door::make(Color color, float width, float height, int style) {
    auto it = engine::make<Door>();
    it->width = width, it->height = height;
    it->add_shape(box_shape({width, height, 0.08f}), {Mat3(1), {width / 2, height / 2, 0}});
    it->set_layers(collision::doors, 0);
    it->soft = Doors::DOOR_THROUGH;
    it->surface = "madeira";
    it->join(Group::usable);

    auto& shelf = Game::current().state<DoorShelf>();
    const DoorParts& parts = shelf.parts.get({style, round_i(width * 100), round_i(height * 100)}, [&] {
        return DoorParts{leaf_mesh(style, width, height), handle_mesh(width)};
    });
    show(*it, parts.leaf, Assets::material(color, Pattern::WOOD), Shadow::on);
    show(*it, parts.handle, shelf.metal, Shadow::off);
    // The pane is 0.14 m narrower than the leaf while each upright is 0.08 m wide, so its edges
    // sit 1 cm inside them.
    if (style == kGlazed)
        show(*it, make_mesh(box_surface({width - 0.14f, 0.44f * height, 0.012f})), shelf.glass, Shadow::off,
             {width / 2, 0.74f * height, 0});
    return it;
}

}  // namespace game
