/*
 * Gathers painted parts and plain surfaces in drawing order, then turns them into a model of the
 * wanted size in metres. `add` and `copies` name each visible part after its group's index;
 * `model` has `dress` paint all the parts, reads that index back and lays the painted surface at
 * each place of the group. Then it simplifies, checks the size and fits the result to its box.
 * `node`, `material` and `studio` are read when something is added, so they must be set before;
 * the other settings count only when `model` runs.
 */
#include "standin/scenery/thing.h"

#include <fmt/format.h>

#include <map>
#include <nlohmann/json.hpp>

#include "engine/base/log.h"

namespace standin {
namespace {

constexpr float kUnit = 0.01f;  // metres
// Other parts are named by a number alone, so this prefix can't be taken for one of them.
const std::string kShade = "shade";

// Only the origin is scaled: the surfaces are in metres already, and a scaled basis would shrink
// them again.
Transform in_metres(Transform t) { return {t.basis, t.origin * kUnit}; }

void halve(const MaterialPtr& material, const char* name) {
    if (TexturePtr texture = material->texture(name); texture && texture->image.width >= 512)
        texture->image = texture->image.halved();
}

}  // namespace

int Thing::finish(Finish finish) {
    finishes_.push_back(std::move(finish));
    return static_cast<int>(finishes_.size()) - 1;
}

int Thing::group(Group wanted) {
    auto known = std::ranges::find(groups_, wanted);
    // Groups are only added at the end, so the indices written into part names stay right.
    if (known == groups_.end()) known = groups_.insert(known, std::move(wanted));
    return static_cast<int>(known - groups_.begin());
}

void Thing::add(const Solid& solid, int finish, float detail) {
    copies({Transform()}, solid, finish, detail);
}

void Thing::copies(const std::vector<Transform>& places, const Solid& solid, int finish, float detail) {
    // `places` must hold at least one entry, even with a studio, as its first is read either way.
    Transform painted = studio.value_or(places[0]);
    Solid first = solid.placed(painted);
    Part part{std::to_string(group({node, material, places, painted})),
              finish < 0 ? first : first.finished(finish)};
    part.detail = detail;
    parts_.push_back(std::move(part));
    // In a studio the part stands apart from the others, so copies at the real places would have
    // nothing to shade it with.
    if (studio) return;
    // The other copies only take light away.
    for (size_t i = 1; i < places.size(); ++i) {
        Part shade{kShade + std::to_string(parts_.size()),
                   solid.placed(places[i]).finished(std::max(finish, 0))};
        // These parts are dropped after painting, so they get hardly any of the picture.
        shade.detail = 0.02f;
        parts_.push_back(std::move(shade));
    }
}

void Thing::plain(const Solid& solid, MaterialPtr material, float crease) {
    Surface surface = plain_surface(solid, std::move(material), kUnit, crease);
    // Gives each point a coordinate, though no picture is read with it.
    surface.uv.assign(surface.positions.size(), Vec2(0));
    plain(std::move(surface));
}

void Thing::plain(Surface surface) { plain_.emplace_back(node, std::move(surface)); }

Model Thing::model() {
    const Vec3 size = size_ * drawn;
    float across = glm::length(size);
    DressSettings set;
    set.image = image;
    set.scale = kUnit;
    set.crease = crease;
    // Worn edges widen with large things: the 280th part wins over 0.012 from about 3.4 m across.
    // A box of 0.65 x 0.55 x 0.55 is 1.01 m across and keeps 0.012, with a shade reach of 0.30.
    set.wear_width = std::max(wear > 0 ? wear : 0.012f, across / 280);
    set.bevel = std::min(0.004f, set.wear_width);
    set.shade_reach = reach > 0 ? reach : std::clamp(across * 0.3f, 0.12f, 1.2f);
    set.drop_hidden = !hidden;

    Model dressed;
    if (!parts_.empty()) dressed = dress(name_, parts_, finishes_, set);
    MaterialPtr painted;
    std::map<std::string, MaterialPtr> materials;
    // One mesh a node, one surface a material.
    Model out;
    out.name = name_;
    std::vector<std::pair<std::string, MeshPtr>> meshes;
    // The reference points into a vector that may grow with the next call, so it must be used
    // before asking for another surface.
    auto surface_of = [&](const std::string& node, const MaterialPtr& material) -> Surface& {
        auto mesh = std::ranges::find(meshes, node, &std::pair<std::string, MeshPtr>::first);
        if (mesh == meshes.end())
            mesh = meshes.insert(mesh, {node, std::make_shared<Mesh>()}), mesh->second->name = node;
        for (Surface& s : mesh->second->surfaces)
            if (s.material == material) return s;
        mesh->second->surfaces.emplace_back().material = material;
        return mesh->second->surfaces.back();
    };
    for (const ModelNode& part : dressed.nodes) {
        if (!part.mesh || part.name.starts_with(kShade)) continue;
        const Group& group = groups_[size_t(std::stoi(part.name))];
        for (const Surface& from : part.mesh->surfaces) {
            if (from.indices.empty()) continue;
            // The maps are halved once, before the first copy is made. Each material name then
            // gets its own copy of this one.
            if (!painted) {
                painted = from.material;
                halve(painted, "normal_tex"), halve(painted, "roughness_tex");
            }
            MaterialPtr& material = materials[group.material];
            if (!material) material = copy_of(*painted), material->name = group.material;
            Surface& to = surface_of(group.node, material);
            for (const Transform& place : group.places)
                append(to, from, in_metres(place * group.painted.inverse()));
        }
    }
    for (auto& [node, from] : plain_) append(surface_of(node, from.material), from);

    size_t triangles = 0;
    for (auto& [name, mesh] : meshes) triangles += mesh->triangles();
    if (triangles > most)
        for (auto& [name, mesh] : meshes)
            for (Surface& s : mesh->surfaces) simplify(s, s.triangles() * most / triangles);

    Aabb box;
    for (auto& [name, mesh] : meshes) mesh->update_bounds(), box.add(mesh->bounds);
    // More than a tenth off on some axis is reported, but the model is fitted all the same.
    if (Vec3 off = glm::abs(size / box.size() - 1.0f); std::max({off.x, off.y, off.z}) > 0.1f)
        complain("{} is drawn {:.3f} x {:.3f} x {:.3f} m", name_, box.size().x, box.size().y, box.size().z);
    // From the middle, or from its root, to the ends of the wanted size.
    Vec3 foot{rooted ? 0 : box.center().x, box.min.y, rooted ? 0 : box.center().z};
    // One scale for each side of the foot, from `size_` and not `size`, which also undoes `drawn`.
    // Rooted, with x from -0.2 to 0.6 and a width of 1, the left side is scaled by 2.5 and the
    // right by 0.83, so both end at 0.5. Without a root the two are equal. The tiny minimum avoids
    // dividing by zero where nothing lies on the low side.
    Vec3 low = size_ * Vec3(-0.5f, 0, -0.5f) / glm::min(box.min - foot, Vec3(-1e-6f)),
         high = size_ * Vec3(0.5f, 1, 0.5f) / (box.max - foot);  // as it comes out
    for (auto& [name, mesh] : meshes) {
        for (Surface& s : mesh->surfaces) {
            for (Vec3& p : s.positions) p -= foot, p *= glm::mix(high, low, glm::lessThan(p, Vec3(0)));
            optimise_order(s);
        }
        mesh->update_bounds();
        ModelNode node;
        node.name = name;
        node.mesh = mesh;
        out.nodes.push_back(std::move(node));
    }
    return out;
}

std::vector<Bytes> Thing::text_file() {
    // The binary form holds the text in its first part and the numbers in its second one.
    Bytes whole = file();
    size_t length = 0;
    // The length of the text is stored lowest byte first, after a 12-byte header; shifting reads
    // it alike on any machine.
    for (size_t k = 0; k < 4; ++k) length |= size_t(whole[12 + k]) << (8 * k);
    auto* begin = reinterpret_cast<const char*>(whole.data()) + 20;
    nlohmann::json text = nlohmann::json::parse(begin, begin + length);
    // The name has to match the one given to `furniture`, or the text won't find its numbers.
    text["buffers"][0]["uri"] = name_ + ".bin";
    std::string written = text.dump(1);
    auto* out = reinterpret_cast<const std::byte*>(written.data());
    // Skips the text and the 8-byte head of the second part. The end comes from byteLength, which
    // leaves out any padding.
    auto numbers = whole.begin() + std::ptrdiff_t(20 + length + 8);
    return {{out, out + written.size()},
            {numbers, numbers + text["buffers"][0]["byteLength"].get<std::ptrdiff_t>()}};
}

Transform at(Vec3 p, float yaw_degrees) { return {from_yaw(radians(yaw_degrees)), p}; }

Transform mirrored_at(Vec3 p, int axis) {
    Transform t{Mat3(1), p};
    // Mirrors about the origin of the drawing first; the move to p comes after.
    t.basis[axis][axis] = -1;
    return t;
}

std::vector<Transform> row(Vec3 from, Vec3 to, int count) {
    std::vector<Transform> places;
    for (int i = 0; i < count; ++i)
        places.push_back(at(lerp(from, to, count > 1 ? float(i) / float(count - 1) : 0.5f)));
    return places;
}

std::vector<Transform> corners(float x, float z, float y) {
    std::vector<Transform> places;
    for (float sx : {1.0f, -1.0f})
        for (float sz : {1.0f, -1.0f})
            places.push_back({Mat3(sx, 0, 0, 0, 1, 0, 0, 0, sz), Vec3(x * sx, y, z * sz)});
    return places;
}

}  // namespace standin
