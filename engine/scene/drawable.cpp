#include "engine/scene/drawable.h"

#include "engine/scene/graphics.h"

namespace engine {

Drawable::Look& Drawable::change() {
    if (world_) world_->changed(*this, true);
    return look_;
}

void Drawable::enter() {
    world_ = &visual_world_of(*this);
    world_->add(*this);
}

void Drawable::leave() {
    world_->remove(*this);
    world_ = nullptr;
}

void Drawable::place_changed() {
    if (world_) world_->changed(*this, false);
}

void Drawable::visibility_changed() {
    if (world_) world_->changed(*this, true);
}

// --- meshes ------------------------------------------------------------------------------------------------

void MeshObject::set_mesh(MeshPtr mesh) {
    mesh_ = std::move(mesh);
    change();
}

void MeshObject::set_skin(Skeleton* skeleton, SkinPtr skin) {
    skeleton_ = skeleton;
    skin_ = std::move(skin);
    skin_bones_.clear();
    flesh_ = 0;
    if (skeleton && skin_) {
        Aabb bones;
        for (const Skin::Bind& bind : skin_->binds) {
            skin_bones_.push_back(skeleton->find_bone(bind.bone));
            bones.add(bind.mesh_to_bone.inverse().origin);
        }
        if (mesh_ && !mesh_->bounds.empty() && !bones.empty()) {
            Vec3 out = glm::max(bones.min - mesh_->bounds.min, mesh_->bounds.max - bones.max);
            flesh_ = std::max({out.x, out.y, out.z, 0.1f});
        }
    }
    change();
}

MaterialPtr MeshObject::material_of(size_t surface) const {
    if (look_.material) return look_.material;
    if (surface < look_.surface_materials.size() && look_.surface_materials[surface])
        return look_.surface_materials[surface];
    return mesh_ && surface < mesh_->surfaces.size() ? mesh_->surfaces[surface].material : nullptr;
}

Aabb MeshObject::local_bounds() const {
    if (!look_.fixed_bounds.empty()) return look_.fixed_bounds;
    return mesh_ ? mesh_->bounds : Aabb();
}

InstancedMesh::Instance InstancedMesh::instance(const Transform& at, Vec4 custom) {
    Instance it;
    for (int r = 0; r < 3; ++r)
        for (int c = 0; c < 4; ++c) it.rows[r * 4 + c] = c < 3 ? at.basis[c][r] : at.origin[r];
    it.custom = custom;
    return it;
}

void InstancedMesh::changed(size_t first, size_t count) {
    ++revision_;
    changed_from_ = std::min(changed_from_, first);
    changed_to_ =
        std::max(changed_to_, count > instances.size() - std::min(first, instances.size()) ? instances.size()
                                                                                           : first + count);
    if (look_.fixed_bounds.empty()) {
        bounds_ = {};
        change();
    }
}

Aabb InstancedMesh::local_bounds() const {
    if (!look_.fixed_bounds.empty()) return look_.fixed_bounds;
    if (bounds_.empty() && mesh)
        for (const Instance& it : instances) {
            const float* m = it.rows;
            bounds_.add(mesh->bounds.moved_by(
                {{m[0], m[4], m[8], m[1], m[5], m[9], m[2], m[6], m[10]}, {m[3], m[7], m[11]}}));
        }
    return bounds_;
}

// --- texts and decals --------------------------------------------------------------------------------------

Aabb WorldText::local_bounds() const {
    if (text.empty()) return {};
    // Letters are at most about as wide as high; a text that turns to the camera fills a ball.
    float lines = wrap_width > 0 ? 1 + float(text.size()) * float(font_size) / wrap_width
                                 : 1 + float(std::count(text.begin(), text.end(), '\n'));
    float width = wrap_width > 0 ? wrap_width : float(text.size()) * float(font_size);
    float half = std::max(width, lines * float(font_size) * 1.4f) * pixel_size * 0.5f;
    return {Vec3(-half), Vec3(half)};
}

void Decal::enter() { visual_world_of(*this).decals.push_back(this); }
void Decal::leave() { std::erase(visual_world_of(*this).decals, this); }

}  // namespace engine
