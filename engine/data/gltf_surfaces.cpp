/*
 * Turns one primitive of a file into a surface that holds just the vertices its triangles use.
 * read_triangles() must run first: it numbers the rows in the order they are met and leaves them
 * in used_, and positions, looks and weights are then copied in that order, so that the lists line
 * up. make_whole() comes last, as it needs the finished positions, indices and material to fill in
 * normals and tangents. Lines and points give empty surfaces; wrong counts, corners or bones give
 * an error, while a broken normal or colour is replaced.
 */
#include "engine/data/gltf_surfaces.h"

#include <fmt/format.h>

namespace engine {
namespace {

constexpr uint32_t kNone = ~0u;
constexpr size_t kTriangleBytes = 16, kVertexBytes = 100;

// Closes the gaps in place when the second four were unused: for i = 6, in vertex 1, the value
// comes from 1 * 8 + 2 = 10. The source is never behind the target, so nothing is overwritten
// before it is read.
void keep_four_bones(Surface& s) {
    for (size_t i = 0; i < s.positions.size() * 4; ++i) {
        s.bones[i] = s.bones[i / 4 * 8 + i % 4];
        s.weights[i] = s.weights[i / 4 * 8 + i % 4];
    }
    s.bones_per_vertex = 4;
    s.bones.resize(s.positions.size() * 4), s.weights.resize(s.positions.size() * 4);
}

void make_whole(Surface& s) {
    if (s.normals.empty()) make_normals(s, 0);  // the format's rule
    for (Vec3& n : s.normals) n = n == Vec3(0) ? kUp : normalise(n);
    bool broken = false;
    for (Vec4& t : s.tangents) {
        // The fourth number is the side of the bitangent and may only be 1 or -1. One tangent
        // without a direction throws the whole list away, and make_tangents() builds it anew.
        t = Vec4(normalise(Vec3(t)), t.w < 0 ? -1 : 1);
        broken = broken || Vec3(t) == Vec3(0);
    }
    if (broken) s.tangents.clear();
    if (broken || (s.tangents.empty() && s.material->texture("normal_tex"))) make_tangents(s);
}

}  // namespace

Result<Surface> GltfSurfaces::read(const tinygltf::Primitive& from, size_t bones) {
    Surface out;
    auto position = from.attributes.find("POSITION");
    bool triangles =
        from.mode < 0 || (from.mode >= TINYGLTF_MODE_TRIANGLES && from.mode <= TINYGLTF_MODE_TRIANGLE_FAN);
    if (!triangles || position == from.attributes.end()) return out;
    if (from.extensions.contains("KHR_draco_mesh_compression")) return damaged("a mesh in a packed form");
    Result<GltfRows> points = file_.rows(position->second, 3);
    if (!points) return Error{points.why()};
    std::string problem = read_triangles(from, points->count(), out);
    if (!problem.empty()) return damaged(problem);
    if (!file_.afford(used_.size() * kVertexBytes)) return damaged("an absurd number of vertices");
    out.positions.reserve(used_.size());
    for (uint32_t row : used_) {
        out.positions.push_back(points->vec3(row));
        if (!finite(out.positions.back())) return damaged("a vertex without a place");
    }
    problem = read_looks(from, points->count(), out);
    if (problem.empty() && bones > 0) problem = read_weights(from, points->count(), bones, out);
    if (!problem.empty()) return damaged(problem);
    make_whole(out);
    return out;
}

// Fills the indices with the corners of the triangles, and used_ with the rows that they take.
std::string GltfSurfaces::read_triangles(const tinygltf::Primitive& from, size_t rows, Surface& out) {
    GltfRows indices;
    bool listed = from.indices >= 0;
    if (listed) {
        Result<GltfRows> read = file_.rows(from.indices, 1);
        if (!read) return read.why();
        indices = std::move(*read);
    }
    bool single = from.mode < 0 || from.mode == TINYGLTF_MODE_TRIANGLES;
    size_t count = listed ? indices.count() : rows;
    // Five corners give 5 / 3 = 1 single triangle, or 5 - 2 = 3 in a strip or fan. Below three the
    // subtraction would wrap around.
    size_t triangles = single ? count / 3 : count < 3 ? 0 : count - 2;
    // Each triangle brings at most three new vertices, so this limit also keeps places below
    // kNone, the mark for a row not yet seen.
    if (triangles > kNone / 3 || !file_.afford(triangles * kTriangleBytes))
        return "an absurd number of triangles";

    used_.clear();
    // Grows and is not cleared here: between calls it holds kNone throughout, because the rows
    // touched are reset at the end, after a wrong corner too.
    if (place_.size() < rows) place_.resize(rows, kNone);
    out.indices.reserve(triangles * 3);
    bool inside = true;
    auto corner = [&](size_t i) {
        uint32_t row = listed ? indices.whole(i, 0) : uint32_t(i);
        inside = inside && row < rows;
        // The first wrong corner stops the rest; place_ must not be indexed with it.
        if (!inside) return;
        if (place_[row] == kNone) {
            place_[row] = uint32_t(used_.size());
            used_.push_back(row);
        }
        out.indices.push_back(place_[row]);
    };
    bool strip = from.mode == TINYGLTF_MODE_TRIANGLE_STRIP;
    for (size_t t = 0; t < triangles && inside; ++t) {
        // The format's front faces run the other way round.
        if (single) {
            corner(3 * t), corner(3 * t + 2), corner(3 * t + 1);
        } else if (strip) {
            // Every second triangle of a strip is turned: t = 0 gives 0, 2, 1 and t = 1 gives 1,
            // 2, 3.
            corner(t), corner(t + 2 - t % 2), corner(t + 1 + t % 2);
        } else {
            corner(0), corner(t + 2), corner(t + 1);
        }
    }
    for (uint32_t row : used_) place_[row] = kNone;
    return inside ? "" : "a triangle with a wrong corner";
}

std::string GltfSurfaces::read_looks(const tinygltf::Primitive& from, size_t rows, Surface& out) {
    std::string problem;
    // Copies one attribute for the rows in used_. A missing one leaves its list empty, and after
    // the first problem the later calls do nothing.
    auto take = [&](const char* name, int columns, auto& list, auto value, auto spare) {
        auto attribute = from.attributes.find(name);
        if (attribute == from.attributes.end() || !problem.empty()) return;
        Result<GltfRows> read = file_.rows(attribute->second, columns);
        if (!read || read->count() < rows) {
            problem = read ? fmt::format("too few rows of {}", name) : read.why();
            return;
        }
        list.reserve(used_.size());
        for (uint32_t row : used_) {
            auto v = value(*read, row);
            list.push_back(finite(v) ? v : spare);
        }
    };
    auto two = [](const GltfRows& rows, size_t i) { return rows.vec2(i); };
    auto three = [](const GltfRows& rows, size_t i) { return rows.vec3(i); };
    auto four = [](const GltfRows& rows, size_t i) {  // colours may come without alpha
        return rows.columns() == 3 ? Vec4(rows.vec3(i), 1) : rows.vec4(i);
    };
    std::vector<Vec4> colors;
    take("NORMAL", 3, out.normals, three, Vec3(0));
    take("TANGENT", 4, out.tangents, four, Vec4(0));
    take("TEXCOORD_0", 2, out.uv, two, Vec2(0));
    take("TEXCOORD_1", 2, out.uv2, two, Vec2(0));
    take("COLOR_0", 3, colors, four, Vec4(1));
    for (Vec4 c : colors) out.colors.push_back({c.r, c.g, c.b, c.a});
    out.material = materials_.get(from.material, !colors.empty());
    return problem.empty() && !out.material ? "a wrong material" : problem;
}

std::string GltfSurfaces::read_weights(const tinygltf::Primitive& from, size_t rows, size_t bones,
                                       Surface& out) {
    const char* names[2][2] = {{"JOINTS_0", "WEIGHTS_0"}, {"JOINTS_1", "WEIGHTS_1"}};
    auto given = [&](size_t set) {
        return from.attributes.contains(names[set][0]) && from.attributes.contains(names[set][1]);
    };
    if (!given(0)) return "";
    size_t width = given(1) ? 8 : 4;
    out.bones_per_vertex = int(width);
    out.bones.resize(used_.size() * width);
    out.weights.resize(out.bones.size());
    bool more_than_four = false;
    for (size_t first = 0; first < width; first += 4) {
        Result<GltfRows> joints = file_.rows(from.attributes.at(names[first / 4][0]), 4);
        Result<GltfRows> weights = file_.rows(from.attributes.at(names[first / 4][1]), 4);
        if (!joints) return joints.why();
        if (!weights) return weights.why();
        if (joints->count() < rows || weights->count() < rows) return "too few weights";
        for (size_t i = 0; i < used_.size() * 4; ++i) {
            uint32_t row = used_[i / 4];
            float weight = weights->real(row, int(i % 4));
            // Skipped slots stay at bone 0 with weight 0, so a wrong bone number without weight is
            // not an error.
            if (!finite(weight) || weight <= 0) continue;
            uint32_t bone = joints->whole(row, int(i % 4));
            if (bone >= bones) return "a vertex with a wrong bone";
            // With eight per vertex, i = 6 in the second set lands at 1 * 8 + 4 + 2 = 14.
            out.bones[i / 4 * width + first + i % 4] = uint16_t(bone);
            out.weights[i / 4 * width + first + i % 4] = weight;
            more_than_four = more_than_four || first > 0;
        }
    }
    if (width == 8 && !more_than_four) keep_four_bones(out);
    width = size_t(out.bones_per_vertex);
    for (size_t v = 0; v < used_.size(); ++v) {
        std::span<float> own(&out.weights[v * width], width);
        float sum = 0;
        for (float weight : own) sum += weight;
        // A vertex without any weight follows bone 0 fully, which also avoids dividing by zero.
        if (sum <= 0) own[0] = sum = 1;
        for (float& weight : own) weight /= sum;
    }
    return "";
}

}  // namespace engine
