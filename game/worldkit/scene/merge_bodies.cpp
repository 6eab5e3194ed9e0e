// Solid things: thousands of plain ones become few, and one number for all of them.
#include <typeinfo>

#include "engine/base/hash.h"
#include "engine/physics/physics.h"
#include "game/worldkit/scene/made.h"

namespace game {
namespace {

constexpr std::string_view kJoined = "ColisaoJunta";
constexpr size_t MERGE_BODY_MAX_SHAPES = 512;  // with so many a merged body takes no more bodies

bool is_empty(const Object& it) {  // what the static batching leaves of a model
    return typeid(it) == typeid(Placed) && it.is_plain() &&
           std::ranges::all_of(it.children(), [](const Object* child) { return is_empty(*child); });
}

bool can_merge(const StaticBody& it) {
    return typeid(it) == typeid(StaticBody) && it.is_plain() && !it.terrain && !it.owner_body &&
           it.collides() && !it.shapes().empty() && it.name != kJoined &&
           std::ranges::all_of(
               it.shapes(),
               [](const PlacedShape& shape) { return shape.surface.empty() && shape.enabled; }) &&
           std::ranges::all_of(it.children(), [](const Object* child) { return is_empty(*child); });
}

struct Group {  // bodies of one kind in one cell
    std::tuple<int, int, uint32_t, uint32_t, bool, float, std::string, bool> key;
    std::vector<StaticBody*> bodies;
};

std::unique_ptr<StaticBody> empty_like(const StaticBody& from) {
    auto it = make<StaticBody>();
    it->name = kJoined;
    it->set_layers(from.layer(), from.mask());
    it->climb = from.climb, it->soft = from.soft, it->surface = from.surface,
    it->see_through = from.see_through;
    return it;
}

Vec3 in_steps(Vec3 v, float of) { return glm::round(v / of); }

// Of its form, down to each corner.
int64_t form_of(const Shape& shape) {
    StableHash hash;
    hash.add(int(shape.kind));
    if (shape.kind == Shape::Kind::box) hash.add(shape.size);
    hash.add(shape.points).add_bytes(std::as_bytes(std::span(shape.indices)));
    return hash.value();
}

}  // namespace

bool BuiltMap::join_body(const MapBody& from) {
    const bool alike =
        std::ranges::all_of(from.shapes, [](const MapBody::Piece& piece) { return piece.surface.empty(); });
    if (join_bodies <= 0 || from.terrain || !alike) return false;
    const Made::BodyKind kind{floor_i(from.at.origin.x / join_bodies),
                              floor_i(from.at.origin.z / join_bodies),
                              from.layer.bits,
                              from.climb,
                              from.soft,
                              from.surface,
                              from.see_through};
    auto& all = made_->joined_bodies;
    const auto [found, is_new] = made_->joined_of.try_emplace(kind, all.size());
    // One that stands already is left alone: more was built after a flush.
    const bool full = !is_new && (found->second < made_->joined_placed ||
                                  all[found->second]->shapes().size() >= MERGE_BODY_MAX_SHAPES);
    if (full) found->second = all.size();
    if (is_new || full) {
        auto it = make<StaticBody>();
        it->name = kJoined;
        it->set_layers(from.layer, 0);
        it->climb = from.climb, it->soft = from.soft, it->surface = from.surface,
        it->see_through = from.see_through;
        all.push_back(std::move(it));
    }
    for (const MapBody::Piece& piece : from.shapes)
        all[found->second]->add_shape(made_->shape(piece.form, b), from.at * piece.at);
    return true;
}

BuiltMap::MergedBodies BuiltMap::merge_bodies(float cell) {
    MergedBodies result;
    std::vector<Group> groups;
    std::map<decltype(Group::key), size_t> number;
    for (StaticBody* it : root.find_all<StaticBody>()) {
        if (!can_merge(*it)) continue;
        ++result.candidates;
        const Vec3 at = it->world_position();
        decltype(Group::key) key{floor_i(at.x / cell),
                                 floor_i(at.z / cell),
                                 it->layer().bits,
                                 it->mask().bits,
                                 it->climb,
                                 it->soft,
                                 it->surface,
                                 it->see_through};
        const auto [found, is_new] = number.try_emplace(key, groups.size());
        if (is_new) groups.push_back({std::move(key), {}});
        groups[found->second].bodies.push_back(it);
    }
    const Transform to_root = root.world().inverse();
    for (const Group& group : groups) {
        if (group.bodies.size() < 2) continue;
        std::unique_ptr<StaticBody> merged;
        for (StaticBody* it : group.bodies) {
            if (merged && merged->shapes().size() >= MERGE_BODY_MAX_SHAPES)
                made_->still->add(std::move(merged));
            if (!merged) merged = empty_like(*it), ++result.made;
            const Transform at = to_root * it->world();
            for (const PlacedShape& shape : it->shapes()) merged->add_shape(shape.shape, at * shape.at);
            it->take_out();
        }
        made_->still->add(std::move(merged));
    }
    return result;
}

// The sum of all: objects come to stand in an order that hangs on how busy the machine is.
int64_t BuiltMap::fingerprint() const {
    std::unordered_map<const Shape*, int64_t> forms;  // many bodies share one
    uint64_t sum = 0;
    for (const Body* body : root.find_all<Body>()) {
        if (body->kind() == Body::Kind::rigid) continue;
        for (const PlacedShape& placed : body->shapes()) {
            const Transform at = body->world() * placed.at;
            StableHash hash;
            hash.add(in_steps(at.origin, 0.01f)).add(in_steps(at.basis[0], 0.001f));
            hash.add(in_steps(at.basis[2], 0.001f));
            const auto [form, is_new] = forms.try_emplace(placed.shape.get());
            if (is_new) form->second = form_of(*placed.shape);
            sum += uint64_t(hash.add(form->second).value());
        }
    }
    return int64_t(sum >> 1);
}

}  // namespace game
