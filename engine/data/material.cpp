/*
 * Keeps a material's parameters by name and hands them out by type. The typed getters go through
 * find, and a name that is missing or holds another type gives the fallback, or null for a
 * texture, instead of an error. Setting a parameter or removing an existing one raises the
 * revision, by which a reader can notice the change; writing to the public fields does not.
 */
#include "engine/data/material.h"

namespace engine {

void Material::set(std::string_view param, Param value) {
    ++revision_;
    auto found = params_.find(param);
    if (found == params_.end()) {
        params_.emplace(param, std::move(value));
    } else {
        found->second = std::move(value);
    }
}

void Material::unset(std::string_view param) {
    auto found = params_.find(param);
    if (found == params_.end()) return;
    params_.erase(found);
    ++revision_;
}

const Param* Material::find(std::string_view param) const {
    auto found = params_.find(param);
    return found == params_.end() ? nullptr : &found->second;
}

float Material::real(std::string_view param, float otherwise) const {
    const Param* p = find(param);
    const float* value = p ? std::get_if<float>(p) : nullptr;
    return value ? *value : otherwise;
}

Color Material::color(std::string_view param, Color otherwise) const {
    const Param* p = find(param);
    if (!p) return otherwise;
    if (auto* c = std::get_if<Vec4>(p)) return {c->r, c->g, c->b, c->a};
    // Three numbers count as an opaque colour.
    if (auto* c = std::get_if<Vec3>(p)) return {c->r, c->g, c->b, 1};
    return otherwise;
}

TexturePtr Material::texture(std::string_view param) const {
    const Param* p = find(param);
    const TexturePtr* texture = p ? std::get_if<TexturePtr>(p) : nullptr;
    return texture ? *texture : nullptr;
}

MaterialPtr make_material(Color albedo, float roughness, float metallic) {
    auto material = std::make_shared<Material>();
    material->set("albedo_color", albedo);
    material->set("roughness", roughness);
    material->set("metallic", metallic);
    return material;
}

// Textures and next_pass are shared with the original, and the revision counts on from the same
// number.
MaterialPtr copy_of(const Material& material) { return std::make_shared<Material>(material); }

}  // namespace engine
