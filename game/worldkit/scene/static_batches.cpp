/*
 * Joins the surfaces of many placed pieces into one mesh per key. add() works out which vertex
 * channels a piece needs, makes them part of its key and files the piece under that key's group.
 * join() then builds each group's mesh about the middle of its cell, putting normals, tangents and
 * winding right for stretched or mirrored pieces. Near groups also get simpler index lists over
 * the same vertices, while far ones keep a single simplified form. The add() calls belong before
 * join(), which lets go of the pieces.
 */
#include "game/worldkit/scene/static_batches.h"

#include "engine/base/jobs.h"
#include "game/content/real_textures.h"

namespace game {
namespace {

// One bit each, so that a byte holds the set and can be part of the key.
enum Channel : uint8_t { normals = 1, tangents = 2, colors = 4, uv = 8 };

// What the material's program reads. Surfaces of the world lay their images in metres and need no more than normals.
uint8_t channels_of(const Surface& surface, const Material& material, bool far) {
    auto has_image = [&](std::string_view name) { return material.texture(name) != nullptr; };
    uint8_t read = normals;
    if (material.program == RealTextures::SURFACE_SHADER) {
        if (material.real("use_vcolor") > 0) return read | colors;
        return material.real("road_length") > 0 ? read | uv : read;
    }
    // Far pieces take the channel even without colours of their own; joined() then fills it with
    // the piece's color.
    if (material.real("vertex_color") > 0 && (far || !surface.colors.empty())) read |= colors;
    const bool pictures = std::ranges::any_of(material.params(), [](const auto& param) {
        const auto* image = std::get_if<TexturePtr>(&param.second);
        return image && *image;
    });
    if (pictures && !surface.uv.empty()) read |= uv;
    if (has_image("normal_tex") && !surface.tangents.empty()) read |= tangents;
    return read;
}

struct Turn {  // of normals and tangents
    Mat3 normal, tangent;
    bool keeps_length;  // the axes are all stretched alike
    bool mirrors;
    float size;  // the largest stretch

    explicit Turn(const Mat3& basis) {
        const Vec3 scale(glm::length(basis[0]), glm::length(basis[1]), glm::length(basis[2]));
        size = std::max({scale.x, scale.y, scale.z});
        mirrors = glm::determinant(basis) < 0;
        keeps_length = std::abs(scale.x - scale.y) < 1e-4f && std::abs(scale.y - scale.z) < 1e-4f;
        // With an even stretch, dividing by it leaves unit vectors at unit length, so joined() can
        // skip normalise for normals. The lower bound avoids a division by zero.
        normal = tangent = keeps_length ? basis * (1 / std::max(scale.x, 1e-9f)) : basis;
        // Under an uneven stretch the inverse transpose keeps normals at right angles to the
        // surface. Tangents lie in the surface and follow the basis itself.
        if (!keeps_length) normal = glm::transpose(glm::inverse(basis));
    }
};

// The simplest form of a piece that differs from it by no more than so many metres.
const std::vector<uint32_t>& simplest(const Surface& surface, float error) {
    // The last level within the error wins, so this relies on levels being ordered from fine to
    // coarse.
    const std::vector<uint32_t>* best = &surface.indices;
    for (const Surface::Level& level : surface.levels)
        if (level.error <= error) best = &level.indices;
    return *best;
}

// The same, and none of a bar that is thinner.
const std::vector<uint32_t>& form_within(const Surface& surface, Vec3 size, float error) {
    static const std::vector<uint32_t> none;
    // This is the middle one of the three extents. A bar of 0.1 x 0.1 x 3 gives 0.1 and is left
    // out at an error of 0.6, since 0.2 <= 0.6; a plate of 4 x 0.2 x 3 gives 3 and stays.
    const float thick = std::max(std::min(size.x, size.y), std::min(std::max(size.x, size.y), size.z));
    if (2 * thick <= error) return none;  // dark ones before the sky are seen when thinner than a pixel
    return simplest(surface, error);
}

void add_indices(std::vector<uint32_t>& to, const std::vector<uint32_t>& from, uint32_t first,
                 bool mirrored) {
    const size_t at = to.size();
    to.resize(at + from.size());
    uint32_t* out = to.data() + at;
    for (size_t i = 0; i < from.size(); ++i) out[i] = from[i] + first;
    // Mirroring reverses the winding of a triangle; swapping two of its corners turns it back.
    if (mirrored)
        for (size_t i = 0; i + 2 < from.size(); i += 3) std::swap(out[i + 1], out[i + 2]);
}

constexpr float kFarError = 0.6f;  // [m]

Surface joined(const StaticBatches::Group& group, Vec3 middle) {
    const uint8_t channels = group.key.channels;
    size_t vertices = 0, indices = 0;
    for (const StaticBatches::Piece& piece : group.pieces) {
        vertices += piece.surface->positions.size();
        indices += piece.surface->indices.size();
    }
    Surface it;
    it.positions.reserve(vertices), it.normals.reserve(vertices), it.indices.reserve(indices);
    if (channels & tangents) it.tangents.reserve(vertices);
    if (channels & colors) it.colors.reserve(vertices);
    if (channels & uv) it.uv.reserve(vertices);

    std::vector<Turn> turns;
    std::vector<Vec3> sizes;  // [m] before they are stretched
    turns.reserve(group.pieces.size()), sizes.reserve(group.pieces.size());
    for (const StaticBatches::Piece& piece : group.pieces) {
        const Surface& from = *piece.surface;
        const size_t first = it.positions.size(), count = from.positions.size();
        const Turn& turn = turns.emplace_back(piece.at.basis);
        sizes.push_back(from.bounds().size());
        const Vec3 origin = piece.at.origin - middle;
        for (Vec3 p : from.positions) it.positions.push_back(piece.at.basis * p + origin);
        if (turn.keeps_length)
            for (Vec3 n : from.normals) it.normals.push_back(turn.normal * n);
        else
            for (Vec3 n : from.normals) it.normals.push_back(normalise(turn.normal * n));
        // Each channel must end at first + count, or the next piece's values would land on the
        // wrong vertices. Missing normals point up.
        it.normals.resize(first + count, kUp);
        if (channels & tangents) {
            // A mirrored piece flips the sign in w, which gives the side of the bitangent.
            for (Vec4 t : from.tangents)
                it.tangents.emplace_back(normalise(turn.tangent * Vec3(t)), turn.mirrors ? -t.w : t.w);
            it.tangents.resize(first + count, Vec4(1, 0, 0, 1));
        }
        if (channels & colors) {
            // Surfaces of the world take piece.color for all their vertices; for other programs it
            // just fills in where the mesh has no colours.
            if (group.key.material->program != RealTextures::SURFACE_SHADER)
                it.colors.insert(it.colors.end(), from.colors.begin(), from.colors.end());
            it.colors.resize(first + count, piece.color);
        }
        if (channels & uv) {
            it.uv.insert(it.uv.end(), from.uv.begin(), from.uv.end());
            it.uv.resize(first + count);
        }
        add_indices(it.indices, from.indices, uint32_t(first), turn.mirrors);
    }

    // Builds an index list for the whole group over the vertices already joined. It must walk the
    // pieces in the same order as above, so that first matches where their vertices begin.
    auto within = [&](float error) {  // [m]
        std::vector<uint32_t> simpler;
        simpler.reserve(it.indices.size());
        uint32_t first = 0;
        for (size_t i = 0; i < group.pieces.size(); ++i) {
            const Surface& from = *group.pieces[i].surface;
            // The error is meant in the world, but levels and sizes are in the piece's own units:
            // 0.6 m on a piece stretched 3 times allows 0.2.
            const float own = error / turns[i].size;
            add_indices(simpler, group.key.far ? simplest(from, own) : form_within(from, sizes[i], own),
                        first, turns[i].mirrors);
            first += uint32_t(from.positions.size());
        }
        return simpler;
    };
    if (group.key.far) {
        // The full indices are replaced here, so many vertices may no longer be used and are
        // dropped.
        it.indices = within(kFarError);
        drop_unused(it);
        return it;
    }
    // From afar all its pieces are simpler together, if that saves enough.
    constexpr float kErrors[] = {0.035f, 0.15f, 0.6f};  // [m]
    constexpr float kWorthIt = 0.7f;                    // of the triangles before
    size_t before = it.indices.size();
    for (float error : kErrors) {
        std::vector<uint32_t> simpler = within(error);
        // Each level is measured against the last one kept. From 3000 indices, 2400 is skipped and
        // 1800 kept; the next then needs about 1260 or fewer.
        if (float(simpler.size()) > kWorthIt * float(before)) continue;
        before = simpler.size();
        simpler.shrink_to_fit();
        it.levels.push_back({error, std::move(simpler)});
    }
    return it;
}

}  // namespace

size_t StaticBatches::Hash::operator()(const Key& key) const {
    size_t h = std::hash<MaterialPtr>()(key.material);
    // The flags sit above the channel bits so that they don't overlap. narrow is not mixed in:
    // keys that differ only there share a hash and are told apart by ==.
    for (uint32_t part : {uint32_t(key.cell.x), uint32_t(key.cell.y), key.layers.bits,
                          uint32_t(key.far) << 12 | uint32_t(key.shadow) << 10 | uint32_t(key.inside) << 9 |
                              uint32_t(key.building) << 8 | key.channels})
        h = (h ^ part) * 0x9e3779b97f4a7c15ull;
    return h ^ h >> 32;
}

Vec3 StaticBatches::middle_of(IVec2 of, bool narrow) const {
    // Cell (2, -1) at a width of 64 has its middle at (160, 0, -32).
    return of == WHOLE_MAP ? Vec3(0) : (Vec3(of.x, 0, of.y) + Vec3(0.5f, 0, 0.5f)) * wide(narrow);
}

void StaticBatches::add(const MeshPtr& mesh, size_t surface, const Transform& at, Key key, Color color) {
    const Surface& it = mesh->surfaces[surface];
    if (it.indices.empty()) return;
    // Pieces point straight into the mesh's surfaces, so the mesh is held until join() has read
    // them.
    held_.insert(mesh);
    // Must come before the lookup, since the channels decide which group the piece joins.
    key.channels = channels_of(it, *key.material, key.far);
    // A new key gets the index that the push_back below fills. An index stays valid when groups
    // grows, where a pointer would not.
    const auto [found, is_new] = number_of_.try_emplace(key, groups.size());
    if (is_new) groups.push_back({std::move(key), {}, {}});
    groups[found->second].pieces.push_back({&it, at, color});
}

void StaticBatches::join() {
    // Each job writes to its own group alone, so the groups need no lock.
    Jobs::each(groups.size(), [&](size_t i) {
        groups[i].joined = joined(groups[i], middle_of(groups[i].key.cell, groups[i].key.narrow));
    });
    for (Group& group : groups) group.pieces = std::vector<Piece>();
    held_.clear();
}

}  // namespace game
