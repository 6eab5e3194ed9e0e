/*
 * Measures a model from its text alone, without loading any vertices. gltf_text_end() finds where
 * the text stops, open_text() parses it with the sections for data cut out, and read_tree() gives
 * the nodes, whose placements then move the boxes that the file states for its meshes. Wherever
 * such a box could mislead, the answer is nothing, and the caller has to measure the real
 * triangles.
 */
#include "engine/data/gltf_outline.h"

#include <cstring>
#include <nlohmann/json.hpp>

#include "engine/data/by_quarters.h"
#include "engine/data/gltf_tree.h"

namespace engine {
namespace {

// The parser wants all that the text names to be there.
Result<GltfFile> open_text(std::string_view text) {
    if (too_deep(text)) return Error{"glTF text nested too deeply"};
    nlohmann::json json = nlohmann::json::parse(text, nullptr, false);
    if (!json.is_object()) return Error{"no glTF text"};
    // Without these sections the parser has no data to look for; the accessors stay, and their
    // stated bounds are what box_of() reads.
    for (const char* elsewhere : {"buffers", "images", "animations"}) json.erase(elsewhere);
    // Text that is not valid UTF-8 would make dump() throw; with replace it gets substitute
    // characters instead.
    const std::string rest = json.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
    return GltfFile::open(std::as_bytes(std::span(rest)), {.pictures = false, .beside = {}});
}

std::optional<Aabb> box_of(const tinygltf::Model& file, const tinygltf::Mesh& mesh) {
    Aabb box;
    for (const tinygltf::Primitive& primitive : mesh.primitives) {
        const auto position = primitive.attributes.find("POSITION");
        const bool triangles = primitive.mode < 0 || primitive.mode >= TINYGLTF_MODE_TRIANGLES;
        if (!triangles || position == primitive.attributes.end()) continue;
        if (position->second < 0 || size_t(position->second) >= file.accessors.size()) return {};
        const tinygltf::Accessor& points = file.accessors[size_t(position->second)];
        const std::vector<double>&low = points.minValues, &high = points.maxValues;
        if (points.componentType != TINYGLTF_COMPONENT_TYPE_FLOAT || low.size() != 3 || high.size() != 3)
            return {};
        const Aabb part{Vec3(low[0], low[1], low[2]), Vec3(high[0], high[1], high[2])};
        if (part.empty() || !finite(part.min) || !finite(part.max)) return {};
        box.add(part);
    }
    return box;
}

}  // namespace

size_t gltf_text_end(std::span<const std::byte> head) {
    if (head.size() < kGltfHead || std::memcmp(head.data(), "glTF", 4) != 0) return 0;
    size_t length = 0;
    // The length is stored lowest byte first: the bytes 10 02 00 00 in hex give 16 + 512 = 528, so
    // the text ends at 548.
    for (size_t i = 0; i < 4; ++i) length |= std::to_integer<size_t>(head[12 + i]) << (8 * i);
    return kGltfHead + length;
}

std::optional<Aabb> gltf_outline(std::span<const std::byte> beginning) {
    const size_t end = gltf_text_end(beginning);
    // The caller may have passed too short a beginning, and half a text cannot be parsed.
    if (end > beginning.size()) return {};
    if (end > 0) beginning = beginning.subspan(kGltfHead, end - kGltfHead);
    const Result<GltfFile> file =
        open_text({reinterpret_cast<const char*>(beginning.data()), beginning.size()});
    if (!file) return {};
    const Result<GltfTree> tree = read_tree(file->model());
    if (!tree) return {};
    Model outline;
    outline.nodes = tree->nodes;
    outline.skeletons = tree->skeletons;
    const std::vector<Transform> places = outline.placements();
    Aabb all;
    for (const GltfTree::Hung& hung : tree->meshes) {
        const Transform& at = places[size_t(hung.node)];
        const std::optional<Aabb> box = box_of(file->model(), file->model().meshes[size_t(hung.mesh)]);
        if (!box || hung.skin >= 0 || !by_quarters(at.basis)) return {};
        // The tree takes mirroring out of the placements, so it is put back here before the box is
        // moved.
        if (!box->empty()) all.add(box->moved_by(at * scaling(hung.mirror)));
    }
    return all;
}

}  // namespace engine
