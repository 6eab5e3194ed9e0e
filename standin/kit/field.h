#pragma once
// Solid modelling by signed distance: bodies, gloves, cloth, grips, whatever flows together. A Field tells
// how far a point is from a surface, below 0 inside; mesh() turns it into polygons that keep sharp edges.
#include <functional>
#include <memory>
#include <vector>

#include "standin/kit/solid.h"

namespace standin {

class Field {
public:
    struct Node {
        virtual ~Node() = default;
        virtual float distance(Vec3 p) const = 0;
        virtual int finish(Vec3) const { return 0; }
        Aabb box;  // round the surface; a point outside is at least as far as the box
    };
    Field() = default;
    explicit Field(std::shared_ptr<const Node> node) : node_(std::move(node)) {}
    // Any function that grows no faster than the distance.
    Field(std::function<float(Vec3)> distance, Aabb box);

    float operator()(Vec3 p) const { return node_->distance(p); }
    int finish(Vec3 p) const { return node_->finish(p); }
    const Aabb& box() const { return node_->box; }
    const Node* node() const { return node_.get(); }
    const std::shared_ptr<const Node>& shared() const { return node_; }
    explicit operator bool() const { return node_ != nullptr; }

private:
    std::shared_ptr<const Node> node_;
};

// --- shapes
Field ball_field(Vec3 centre, float radius);
Field egg_field(Vec3 centre, Vec3 radii);
Field box_field(Vec3 centre, Vec3 size, float round = 0);
Field capsule_field(Vec3 a, Vec3 b, float radius_a, float radius_b);
Field cylinder_field(Vec3 a, Vec3 b, float radius, float round = 0);
Field torus_field(Vec3 centre, Vec3 axis, float radius, float thickness);
Field extruded_field(Outline outline, float z0, float z1, float round = 0);
// Elliptical rings along a curve: limbs, torsos, sleeves, fingers. `side` is the direction of radii.x.
struct Ring {
    Vec3 centre;
    Vec2 radii;
    float power = 2;  // 2 an ellipse, 4 nearly a rounded box
};
Field limb_field(const std::vector<Ring>& rings, Vec3 side = {1, 0, 0});

// --- putting together
// blend: width over which the surfaces flow into each other, 0 keeps the edge.
Field join(std::vector<Field> fields, float blend = 0);
inline Field join(Field a, Field b, float blend = 0) {
    return join(std::vector{std::move(a), std::move(b)}, blend);
}
Field cut(Field from, Field tool, float blend = 0);
Field common(Field a, Field b, float blend = 0);
Field grown(Field field, float by);
Field hollow(Field field, float thickness);      // a skin, half of it outside
Field placed(Field field, const Transform& at);  // turned and moved, not scaled
Field mirrored(Field field);                     // the half at +x, and its mirror image
Field finished(Field field, int finish);
// Raises the surface by height(p): folds, seams, ribs. most: the largest height either way.
Field raised(Field field, std::function<float(Vec3)> height, float most);

Vec3 slope(const Field& field, Vec3 p, float step);  // direction away from the surface

// Polygons on a grid of the given cell, simplified to so many triangles when that is not 0.
Solid mesh(const Field& field, float cell, size_t triangles = 0);

}  // namespace standin
