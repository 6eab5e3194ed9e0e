// Rays, sweeps and overlaps. They only read, so many threads may ask at once.
#include <BulletCollision/CollisionShapes/btConvexPointCloudShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>

#include <algorithm>

#include "engine/base/jobs.h"
#include "engine/physics/world.h"

namespace engine {

namespace {

constexpr float kTouches = 0.001f;  // metres that two bodies may share without overlapping
// Metres taken off boxes and hulls and given back all round: touching things keep a direction.
constexpr float kRounded = 0.001f;
constexpr size_t kRaysAtOnce = 64;

// --- rays --------------------------------------------------------------------------------------------------

struct Found {
    RayHit hit;
    const BodyData* data = nullptr;
    const BodyData::Part* part = nullptr;
};

void ray_body(const BodyData& data, Vec3 from, Vec3 way, Found& best) {
    Stretch line(data.inverse(from), data.inverse.basis * way);
    data.tree.along(line, best.hit.at, [&](uint32_t first, uint32_t count) {
        for (uint32_t i = first; i < first + count; ++i) {
            const BodyData::Part& part = data.parts[i];
            Stretch inner(part.inverse(line.from), part.inverse.basis * line.way);
            if (ray_against(*part.shape, part.solid, inner, best.hit)) best.data = &data, best.part = &part;
        }
    });
}

float enters(const btDbvtNode& node, const Stretch& line, float end) {
    return line.enters(from_bullet(node.volume.Mins()), from_bullet(node.volume.Maxs()), end);
}

void ray_below(const btDbvtNode& node, const Stretch& line, const Query& query, Found& best) {
    if (node.isleaf()) {
        const BodyData& data = *static_cast<BodyData*>(node.data);
        if (Sees{query}(data.body)) ray_body(data, line.from, line.way, best);
        return;
    }
    const btDbvtNode *near = node.childs[0], *far = node.childs[1];
    float near_at = enters(*near, line, best.hit.at), far_at = enters(*far, line, best.hit.at);
    if (far_at < near_at) std::swap(near, far), std::swap(near_at, far_at);
    if (near_at <= best.hit.at) ray_below(*near, line, query, best);
    if (far_at <= best.hit.at) ray_below(*far, line, query, best);
}

Hit cast_ray(const PhysicsWorld::Inside& world, Vec3 from, Vec3 to, const Query& query) {
    Stretch line(from, to - from);
    Found best;
    for (const btDbvt* tree : {&world.still, &world.moving})
        if (tree->m_root) ray_below(*tree->m_root, line, query, best);
    if (!best.data) return {};
    // Normals turn by the transposed inverse, which holds for scaled shapes too.
    Mat3 inverse = best.part->inverse.basis * best.data->inverse.basis;
    Vec3 normal = normalise(glm::transpose(inverse) * best.hit.normal);
    return {from + line.way * best.hit.at, normal, best.hit.at * glm::length(line.way), &best.data->body,
            best.part->index};
}

// --- volumes -----------------------------------------------------------------------------------------------

// A convex shape on its way through pieces of the world. Round ones have exact distances, others go through
// the library's distance of two sets of points.
class Volume {
public:
    Volume(const Shape& shape, const Transform& at) {
        if (shape.kind == Shape::Kind::sphere || shape.kind == Shape::Kind::capsule) {
            float half =
                shape.kind == Shape::Kind::capsule ? std::max(shape.height * 0.5f - shape.radius, 0.0f) : 0;
            probe_ = {at({0, -half, 0}), at({0, half, 0}), shape.radius * glm::length(at.basis[0])};
            bounds_ = probe_.bounds();
            return;
        }
        if (shape.kind == Shape::Kind::box)
            add_corners(shape.size * 0.5f, at.basis, at.origin, points_);
        else
            for (Vec3 p : shape.points) points_.push_back(to_bullet(at(p)));
        for (const btVector3& p : points_) bounds_.add(from_bullet(p));
        btVector3 middle = to_bullet(bounds_.center());
        for (btVector3& p : points_)
            p -= (p - middle).fuzzyZero() ? btVector3(0, 0, 0) : (p - middle).normalized() * kRounded;
    }
    const Aabb& bounds() const { return bounds_; }

    Nearest nearest(const NearbyPieces& around, const Piece& piece, Vec3 moved) const {
        if (points_.empty()) return around.nearest(probe_.moved(moved), piece);
        thread_local std::vector<btVector3> other;
        other.clear();
        switch (piece.kind) {
            case Piece::Kind::round: other = {to_bullet(piece.a), to_bullet(piece.b)}; break;
            case Piece::Kind::triangle:
                other = {to_bullet(piece.a), to_bullet(piece.b), to_bullet(piece.c)};
                break;
            case Piece::Kind::box: add_corners(piece.half, piece.axes, piece.a, other); break;
            case Piece::Kind::hull:
                for (size_t i = 0; i < piece.solid->hull_points.size(); ++i)
                    other.push_back(to_bullet(around.points[piece.first + i]));
        }
        btConvexPointCloudShape mine(const_cast<btVector3*>(points_.data()), int(points_.size()), {1, 1, 1},
                                     false);
        btConvexPointCloudShape theirs(other.data(), int(other.size()), {1, 1, 1}, false);
        btTransform here(btMatrix3x3::getIdentity(), to_bullet(moved)), there = btTransform::getIdentity();
        Vec3 middle = bounds_.center() + moved - piece.bounds.center();
        btGjkEpaSolver2::sResults found;
        if (btGjkEpaSolver2::Distance(&mine, here, &theirs, there, to_bullet(middle), found)) {
            Vec3 on_piece = from_bullet(found.witnesses[1]);
            Vec3 normal = normalise(from_bullet(found.witnesses[0]) - on_piece);
            return {found.distance - kRounded - piece.radius, normal, on_piece + normal * piece.radius};
        }
        if (btGjkEpaSolver2::Penetration(&mine, here, &theirs, there, to_bullet(middle), found, false) &&
            found.status == btGjkEpaSolver2::sResults::Penetrating) {
            Vec3 out = from_bullet(found.witnesses[1]) - from_bullet(found.witnesses[0]);
            return {-glm::length(out) - kRounded - piece.radius, normalise(out),
                    from_bullet(found.witnesses[1])};
        }
        return {-kRounded - piece.radius, normalise(middle), piece.bounds.center()};
    }

private:
    static void add_corners(Vec3 half, const Mat3& axes, Vec3 center, std::vector<btVector3>& to) {
        for (int i = 0; i < 8; ++i)
            to.push_back(to_bullet(center + axes * Vec3(i & 1 ? half.x : -half.x, i & 2 ? half.y : -half.y,
                                                        i & 4 ? half.z : -half.z)));
    }
    Probe probe_{};
    std::vector<btVector3> points_;
    Aabb bounds_;
};

NearbyPieces& scratch(Vec3 base) {
    thread_local NearbyPieces around;
    around.clear(base);
    return around;
}

}  // namespace

Hit PhysicsWorld::ray(Vec3 from, Vec3 to, const Query& query) {
    inside_->settle();
    return cast_ray(*inside_, from, to, query);
}

void PhysicsWorld::rays(std::span<const Ray> rays, std::span<Hit> hits, const Query& query) {
    assert(hits.size() >= rays.size());
    inside_->settle();
    Jobs::each((rays.size() + kRaysAtOnce - 1) / kRaysAtOnce, [&](size_t group) {
        size_t end = std::min(rays.size(), (group + 1) * kRaysAtOnce);
        for (size_t i = group * kRaysAtOnce; i < end; ++i)
            hits[i] = cast_ray(*inside_, rays[i].from, rays[i].to, query);
    });
}

Hit PhysicsWorld::sweep(const Shape& shape, const Transform& from, Vec3 motion, const Query& query) {
    inside_->settle();
    float length = glm::length(motion);
    NearbyPieces& around = scratch(from.origin);
    Volume volume(shape, {from.basis, Vec3(0)});
    Aabb region = volume.bounds();
    region.add({region.min + motion, region.max + motion});
    gather(*inside_, {region.min + from.origin, region.max + from.origin}, Sees{query}, around);

    float first = 1;
    Nearest contact;
    const Piece* hit = nullptr;
    for (const Piece& piece : around.pieces) {
        float at = 0;
        for (int turn = 0; turn < 32;
             ++turn) {  // as far as the plane between the nearest points allows, each time
            Nearest near = volume.nearest(around, piece, motion * at);
            float closing = -glm::dot(motion, near.normal);
            if (closing <= 1e-4f * length) break;
            if (near.distance <= 1e-4f) {
                if (at < first || !hit) first = at, contact = near, hit = &piece;
                break;
            }
            at += near.distance / closing;
            if (at >= first) break;
        }
    }
    if (!hit) return {};
    return {contact.point + from.origin, contact.normal, first * length, hit->body, hit->shape};
}

float PhysicsWorld::sweep_sphere(Vec3 from, Vec3 to, float radius, const Query& query) {
    Shape sphere;
    sphere.kind = Shape::Kind::sphere;
    sphere.radius = radius;
    Hit hit = sweep(sphere, {Mat3(1), from}, to - from, query);
    return hit ? hit.distance / glm::length(to - from) : 1;
}

std::vector<Body*> PhysicsWorld::overlapping(const Shape& shape, const Transform& at, const Query& query) {
    inside_->settle();
    NearbyPieces& around = scratch(at.origin);
    Volume volume(shape, {at.basis, Vec3(0)});
    gather(*inside_, {volume.bounds().min + at.origin, volume.bounds().max + at.origin}, Sees{query}, around);
    std::vector<Body*> found;
    for (const Piece& piece : around.pieces)
        if (std::find(found.begin(), found.end(), piece.body) == found.end() &&
            volume.nearest(around, piece, Vec3(0)).distance < -kTouches)
            found.push_back(piece.body);
    return found;
}

bool PhysicsWorld::overlaps(const Shape& shape, const Transform& at, const Query& query) {
    inside_->settle();
    NearbyPieces& around = scratch(at.origin);
    Volume volume(shape, {at.basis, Vec3(0)});
    gather(*inside_, {volume.bounds().min + at.origin, volume.bounds().max + at.origin}, Sees{query}, around);
    return std::any_of(around.pieces.begin(), around.pieces.end(), [&](const Piece& piece) {
        return volume.nearest(around, piece, Vec3(0)).distance < -kTouches;
    });
}

bool touching(const BodyData& area, const BodyData& body) {
    for (const BodyData::Part& part : area.parts) {
        Transform at = area.place * part.at;
        NearbyPieces& around = scratch(at.origin);
        Volume volume(*part.shape, {at.basis, Vec3(0)});
        Aabb region = volume.bounds();
        Transform place{body.place.basis, body.place.origin - at.origin};
        for (const BodyData::Part& other : body.parts)
            around.add(*other.shape, other.solid, place * other.at, region, &body.body, other.index);
        for (const Piece& piece : around.pieces)
            if (volume.nearest(around, piece, Vec3(0)).distance < -kTouches) return true;
    }
    return false;
}

}  // namespace engine
