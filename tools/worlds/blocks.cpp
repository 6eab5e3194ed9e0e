/*
 * Turns the records of a map into boxes and measures how deep two boxes reach into each other. The
 * constructor appends in a fixed order, and walls_ and things_ keep the list's length after the
 * first two runs, so a block's index alone tells its sort. Each box goes into the list and the
 * grid under the same number, which is how a search near a point gets back to the block.
 */
#include "tools/worlds/blocks.h"

#include <cmath>

#include "game/core/tables/props.h"

using namespace game;

Aabb Block::bounds() const {
    Vec3 reach(0);
    for (int i = 0; i < 3; ++i) reach += glm::abs(at.basis[i]) * (half[i] + (i == 1 ? 0 : round));
    return {at.origin - reach, at.origin + reach};
}

// Tries the three axes of each box and the nine cross products of their edges; the smallest
// overlap counts, and one axis with a gap makes it negative. Two cubes of half 0.5 whose middles
// are 0.8 apart along x give 0.5 + 0.5 - 0.8 = 0.2. The round of a block is left out.
double depth(const Block& a, const Block& b) {
    const Vec3 between = b.at.origin - a.at.origin;
    double least = kInfinity;
    auto along = [&](Vec3 axis) {
        const float length = glm::length(axis);
        // Parallel edges have no cross product to divide by, and the axes of the sides cover that
        // case.
        if (length < 1e-3f) return;
        axis /= length;
        double reach = -std::abs(double(glm::dot(between, axis)));
        for (int i = 0; i < 3; ++i)
            reach += double(std::abs(glm::dot(a.at.basis[i], axis)) * a.half[i] +
                            std::abs(glm::dot(b.at.basis[i], axis)) * b.half[i]);
        least = std::min(least, reach);
    };
    for (int i = 0; i < 3; ++i) {
        along(a.at.basis[i]), along(b.at.basis[i]);
        for (int j = 0; j < 3; ++j) along(glm::cross(a.at.basis[i], b.at.basis[j]));
    }
    return least;
}

Vec3 half_of(const MapForm& form) {
    switch (form.kind) {
        case MapForm::Kind::box: return form.size * 0.5f;
        case MapForm::Kind::cylinder: {
            const float radius = 0.45f * (form.size.x + form.size.z);  // at both ends
            return {radius, form.size.y / 2, radius};
        }
        case MapForm::Kind::sphere:
        case MapForm::Kind::capsule: return {0.8f * form.size.x, form.size.y / 2, 0.8f * form.size.z};
        default: return Vec3(0);
    }
}

// What the box of half_of leaves out at the sides: a cylinder of radius 1 at both ends has a box
// of 0.9 and a round of 0.1.
static float round_of(const MapForm& form) {
    if (form.kind == MapForm::Kind::box) return 0;
    return std::max(std::max(form.size.x, form.size.z) - half_of(form).x, 0.0f);
}

Blocks::Blocks(const MapBuilder& b) {
    for (const MapBody& body : b.bodies)
        for (const MapBody::Piece& it : body.shapes)
            add({.at = body.at * it.at,
                 .half = half_of(it.form),
                 .solid = (body.layer & MapBuilder::SOLID_LAYER) != 0,
                 .grows = it.form.kind == MapForm::Kind::capsule,
                 .round = round_of(it.form)});
    walls_ = all_.size();
    for (const MapProp& it : b.props) {
        const Aabb box = b.prop_box(it.id);
        const Prop* row = Prop::find(it.id);
        if (box.empty()) continue;
        add({.at = {it.at.basis, it.at(box.center() * it.scale)},
             .half = box.size() * (it.scale / 2),
             .name = it.id,
             .solid = it.collide,
             .hollow = row && row->solid >= PropSolid::hulls});
    }
    things_ = all_.size();
    for (const MapPart& it : b.parts) {
        if (it.form.kind == MapForm::Kind::mesh && b.materials[size_t(it.material)].program != "water")
            add_mesh(b.meshes[size_t(it.form.number)], it.at);
        // A mesh has a half of zero here and add drops it, so its pieces are not doubled.
        add({.at = it.at, .half = half_of(it.form), .solid = false, .round = round_of(it.form)});
    }
    for (const MapScenery& it : b.scenery)  // what is solid of it stands in for its model
        for (size_t i = 0; i < walls_; ++i)
            if (constexpr float kNear = 15; flat_distance(all_[i].at.origin, it.at.origin) < kNear) {
                // A copy, because add may move the list while it grows.
                Block block = all_[i];
                block.solid = false;
                add(block);
            }
    for (const MapShell& it : b.shells)
        add({.at = {it.at.basis, it.at(Vec3(0, it.size.y / 2, 0))}, .half = it.size * 0.5f, .solid = false});
}

// A dozen triangles are a bar of a fence, or a piece of a wire.
void Blocks::add_mesh(const MapMesh& mesh, const Transform& at) {
    // Three indices make a triangle, so 36 are twelve; the last piece may be shorter.
    constexpr size_t kPiece = 36;
    for (size_t from = 0; from < mesh.indices.size(); from += kPiece) {
        Aabb box;
        for (size_t i = from; i < std::min(from + kPiece, mesh.indices.size()); ++i)
            box.add(mesh.positions[mesh.indices[i]]);
        add({.at = {at.basis, at(box.center())}, .half = box.size() * 0.5f + Vec3(0.001f), .solid = false});
    }
}

void Blocks::add(const Block& it) {
    constexpr double kLargest = 260;  // [m]: what bounds the map
    // What is dropped takes no number, so an index here is not the index of a record.
    if (it.half == Vec3(0) || it.radius() > kLargest) return;
    grid_.add(int(all_.size()), it.at.origin, it.at.origin, it.radius() + kNear);
    all_.push_back(it);
}
