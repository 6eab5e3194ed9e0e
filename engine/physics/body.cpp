#include <algorithm>

#include "engine/physics/world.h"

namespace engine {

Body::Body(Kind kind, BodyLayers layer, BodyLayers mask)
    : data_(std::make_unique<BodyData>(*this)), layer_(layer), mask_(mask), kind_(kind) {}

Body::~Body() = default;

void Body::shapes_changed() {
    data_->new_shapes = true;
    data_->changed();
}

int Body::add_shape(ShapePtr shape, const Transform& at, std::string of) {
    shapes_.push_back({std::move(shape), at, std::move(of)});
    shapes_changed();
    return int(shapes_.size()) - 1;
}

void Body::set_shape(int index, ShapePtr shape) {
    shapes_.at(size_t(index)).shape = std::move(shape);
    shapes_changed();
}

void Body::set_shape(int index, ShapePtr shape, const Transform& at) {
    shapes_.at(size_t(index)).at = at;
    set_shape(index, std::move(shape));
}

void Body::set_shape_enabled(int index, bool on) {
    PlacedShape& shape = shapes_.at(size_t(index));
    if (shape.enabled == on) return;
    shape.enabled = on;
    shapes_changed();
}

void Body::clear_shapes() {
    shapes_.clear();
    shapes_changed();
}

void Body::set_layers(BodyLayers layer, BodyLayers mask) {
    if (layer_ == layer && mask_ == mask) return;
    layer_ = layer, mask_ = mask;
    data_->new_filter = true;
    data_->changed();
}

void Body::set_collides(bool on) {
    collides_next_ = on;
    auto apply = [this] {
        if (collides_ == collides_next_) return;
        collides_ = collides_next_;
        if (!collides_) data_->take_out();
        if (!collides_ && kind_ == Kind::character) static_cast<CharacterBody*>(this)->leave_floor();
        data_->changed();
    };
    if (inside())
        later(apply);
    else
        apply();
}

void Body::ignore(const Body& other, bool on) {
    std::erase_if(ignored_, [&](const Ref<Body>& b) { return !b || b == &other; });
    if (on)
        ignored_.push_back(const_cast<Body*>(&other));
    else
        std::erase(const_cast<Body&>(other).ignored_, Ref<Body>(this));
    for (const Body* body : {static_cast<const Body*>(this), &other})
        if (body->kind_ == Kind::rigid)
            body->data_->new_filter = true, body->data_->changed();  // forgets its contacts
}

bool Body::ignores(const Body& other) const {
    for (const Ref<Body>& b : ignored_)
        if (b == &other) return true;
    for (const Ref<Body>& b : other.ignored_)
        if (b == this) return true;
    return false;
}

const std::string& Body::surface_of(int shape) const {
    if (shape >= 0 && size_t(shape) < shapes_.size() && !shapes_[size_t(shape)].surface.empty())
        return shapes_[size_t(shape)].surface;
    static const std::string plain = "concreto";
    return surface.empty() ? plain : surface;
}

void Body::enter() {
    auto& world = *game().state<PhysicsWorld>().inside_;
    data_->world = &world;
    ++world.count;
    if (kind_ == Kind::character) world.characters.push_back(data_.get());
    if (kind_ == Kind::rigid) world.rigid.push_back(data_.get());
    if (kind_ == Kind::area) world.areas.push_back(data_.get());
    data_->changed();
}

void Body::leave() {
    auto& world = *data_->world;
    data_->take_out();
    if (data_->waiting) world.changed[data_->waiting - 1] = nullptr, data_->waiting = 0;
    --world.count;
    for (auto* list : {&world.characters, &world.rigid, &world.loose, &world.areas, &world.carried})
        std::erase(*list, data_.get());
    data_->world = nullptr;
}

void Body::place_changed() {
    if (!data_->writing) data_->changed();
}

BodyData::~BodyData() {
    for (JointInside* joint : std::vector(joints)) joint->release(this);
}

void BodyData::changed() {
    if (!world || waiting) return;
    world->changed.push_back(this);
    waiting = world->changed.size();
}

void BodyData::take_in() {
    Transform now = body.world();
    if (!body.collides()) return;
    if (new_shapes) build_parts();
    if (glm::determinant(now.basis) == 0) {  // scaled to nothing
        take_out();
        return;
    }
    place = now, inverse = now.inverse();
    update_leaf();
    takes_part() ? place_object() : leave_simulation();
}

void BodyData::take_out() {
    if (leaf) {
        (moves() ? world->moving : world->still).remove(leaf);
        leaf = nullptr;
    }
    leave_simulation();
}

void BodyData::build_parts() {
    new_shapes = false;
    new_object = true;
    std::vector<Part> found;
    std::vector<Aabb> boxes;
    const auto& placed = body.shapes();
    for (size_t i = 0; i < placed.size(); ++i) {
        const PlacedShape& it = placed[i];
        if (!it.enabled || !it.shape || glm::determinant(it.at.basis) == 0) continue;
        boxes.push_back(it.shape->bounds().moved_by(it.at));
        found.push_back({it.at, it.at.inverse(), it.shape, Solid::of(*it.shape), int(i)});
    }
    std::vector<uint32_t> order = tree.build(boxes, 2);
    parts.clear();
    parts.reserve(order.size());
    for (uint32_t i : order) parts.push_back(std::move(found[i]));
}

void BodyData::update_leaf() {
    btDbvt& all = moves() ? world->moving : world->still;
    if (parts.empty()) {
        if (leaf) all.remove(leaf);
        leaf = nullptr, bounds = {};
        return;
    }
    bounds = tree.bounds().moved_by(place);
    btDbvtVolume volume = btDbvtVolume::FromMM(to_bullet(bounds.min), to_bullet(bounds.max));
    if (!leaf)
        leaf = all.insert(volume, this);
    else if (moves())
        all.update(leaf, volume, 0.1f);  // some room, so that small moves leave the tree as it is
    else
        all.update(leaf, volume);
}

}  // namespace engine
