#pragma once
// A glTF file opened with care: the parser believes the file about most sizes and places, so every number that is
// read passes through here and is checked against the bytes that are really there.
#include <tiny_gltf.h>

#include <span>

#include "engine/data/model.h"

namespace engine {

// Brackets within brackets, for each of which a parser or writer of JSON calls itself.
bool too_deep(std::string_view json);

inline Error damaged(const std::string& what) { return Error{"damaged glTF: " + what}; }

inline bool finite(float v) { return std::isfinite(v); }
inline bool finite(Vec2 v) { return finite(v.x) && finite(v.y); }
inline bool finite(Vec3 v) { return finite(v.x) && finite(v.y) && finite(v.z); }
inline bool finite(Vec4 v) { return finite(Vec3(v)) && finite(v.w); }
inline bool finite(const Transform& t) {
    return finite(t.basis[0]) && finite(t.basis[1]) && finite(t.basis[2]) && finite(t.origin);
}
inline Quat quat_of(Vec4 v) {
    float length = glm::length(v);
    return length > 0 ? Quat(v.w / length, v.x / length, v.y / length, v.z / length) : Quat(1, 0, 0, 0);
}

// Files hold colours as amounts of light, materials as they are seen.
inline Color seen(Color light) {
    Vec3 c = linear_to_srgb(light.rgb());
    return {c.r, c.g, c.b, light.a};
}
inline Color light(Color seen) {
    Vec3 c = srgb_to_linear(seen.rgb());
    return {c.r, c.g, c.b, seen.a};
}

// The rows of numbers behind one accessor.
class GltfRows {
public:
    GltfRows() = default;
    GltfRows(GltfRows&&) = default;
    GltfRows& operator=(GltfRows&&) = default;

    size_t count() const { return count_; }
    int columns() const { return columns_; }
    // Whole numbers that are marked as normalised become 0 to 1 or -1 to 1.
    float real(size_t row, int column) const;
    uint32_t whole(size_t row, int column) const;  // 0 for real or negative numbers
    Vec2 vec2(size_t row) const { return {real(row, 0), real(row, 1)}; }
    Vec3 vec3(size_t row) const { return {real(row, 0), real(row, 1), real(row, 2)}; }
    Vec4 vec4(size_t row) const { return {vec3(row), real(row, 3)}; }

private:
    friend class GltfFile;
    const unsigned char* data_ = nullptr;
    size_t count_ = 0, stride_ = 0;
    int columns_ = 0, component_ = 0;
    bool shares_ = false;
    std::vector<unsigned char> own_;  // used when the file holds the rows in pieces
};

class GltfFile {
public:
    static Result<GltfFile> open(std::span<const std::byte> file, const GltfOptions& options);

    const tinygltf::Model& model() const { return model_; }
    Result<GltfRows> rows(int accessor, int columns);  // with so many columns at least
    Result<std::span<const std::byte>> view(int buffer_view) const;
    Result<std::span<const std::byte>> picture(int image) const;
    // Where the picture begins in the file; 0 where the file does not hold it unchanged.
    size_t place_of(int image) const;

    // A small file can name the same numbers over and over. Ask this before making lists out of them.
    bool afford(size_t bytes);

private:
    tinygltf::Model model_;
    size_t allowance_ = 0, numbers_ = 0;  // where the binary part begins; 0 for text
};

}  // namespace engine
