#include "standin/soldier_limb.h"

namespace standin {
namespace {

struct Piece {
    Vec3 a, along, x, y;
    float length;
    Vec3 size_a, size_b;  // both radii and the power
    float most;           // the largest radius
};

float to_piece(const Piece& q, Vec3 p) {
    Vec3 d = p - q.a;
    float way = glm::dot(d, q.along), t = clamp01(way / q.length);
    Vec3 size = lerp(q.size_a, q.size_b, t);
    float over = way < 0 ? -way : std::max(way - q.length, 0.0f);
    float cap = std::min(size.x, size.y);
    Vec3 e{glm::dot(d, q.x), glm::dot(d, q.y), over}, r{size.x, size.y, cap};
    Vec3 n = e / r, n2 = n * n;
    float two = std::sqrt(n2.x + n2.y + n2.z), k = two;
    if (size.z > 2) k = lerp(two, std::sqrt(std::sqrt(glm::dot(n2, n2))), clamp01((size.z - 2) / 2));
    float slope = glm::length(n / r);
    return slope > 1e-9f ? two * (k - 1) / slope : -cap;
}

}  // namespace

Field limb(const std::vector<Ring>& rings, Vec3 side) {
    std::vector<Vec3> centres, radii;
    for (const Ring& r : rings) centres.push_back(r.centre), radii.push_back({r.radii, r.power});
    std::vector<Vec3> path = curve(centres, 4), sizes = curve(radii, 4);
    std::vector<Piece> pieces;
    Aabb box;
    for (size_t i = 0; i + 1 < path.size(); ++i) {
        Piece q;
        q.a = path[i];
        q.length = glm::distance(path[i], path[i + 1]);
        if (q.length < 1e-7f) continue;
        q.along = (path[i + 1] - path[i]) / q.length;
        q.x = normalise(side - q.along * glm::dot(side, q.along));
        q.y = glm::cross(q.along, q.x);
        q.size_a = sizes[i], q.size_b = sizes[i + 1];
        q.most = std::max(std::max(q.size_a.x, q.size_a.y), std::max(q.size_b.x, q.size_b.y));
        pieces.push_back(q);
        for (size_t k : {i, i + 1}) box.add({path[k] - q.most, path[k] + q.most});
    }
    return Field(
        [pieces](Vec3 p) {
            // The nearest by their middle lines first; others only where they may reach further out.
            size_t first = 0;
            float near = kInfinity;
            for (size_t i = 0; i < pieces.size(); ++i) {
                const Piece& q = pieces[i];
                Vec3 d = p - q.a;
                d -= q.along * std::clamp(glm::dot(d, q.along), 0.0f, q.length);
                if (float far = glm::dot(d, d); far < near) near = far, first = i;
            }
            float best = to_piece(pieces[first], p);
            for (size_t i = first > 2 ? first - 2 : 0; i < std::min(pieces.size(), first + 3); ++i)
                if (i != first) best = std::min(best, to_piece(pieces[i], p));
            return best;
        },
        box);
}

Field half_space(Vec3 at, Vec3 out, const Aabb& box) {
    Vec3 n = normalise(out);
    return Field([=](Vec3 p) { return glm::dot(p - at, n); }, box);
}

}  // namespace standin
