#pragma once
// The parameters of all materials that a view draws, written to one buffer before it draws.
#include <array>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/data/material.h"
#include "engine/render/programs.h"
#include "engine/render/textures.h"

namespace engine {

// A colour as it is seen, as an amount of light.
Vec3 light_of(Vec3 color);
inline Vec3 light_of(Color color) { return light_of(color.rgb()); }
void write_param(const ProgramText::Value& value, const Param& param, float* floats);

class MaterialStore {
public:
    explicit MaterialStore(Textures& textures);

    void begin() { written_.clear(), uses_.clear(), by_material_.clear(), growing_.clear(); }
    // `own` are the parameters of an object, which go before the material's. Returns a number for bind().
    // For a view in plain colours only the images that `plain` uses are read, in a small size.
    uint32_t use(const MaterialPtr& material, const Params* own, const ProgramText& text,
                 const Program* plain = nullptr);
    // How large the material is seen, which decides how large its pictures must be: pixels a metre at that place,
    // and how wide a picture lies on the mesh.
    void see(uint32_t use, float pixels_a_metre, float picture_metres);
    void see_whole(uint32_t use) { uses_[use].picture_pixels = kInfinity; }
    void upload();            // also asks for the pictures
    void bind(uint32_t use);  // block and images
    // The same for a material that covers the whole picture, without the three steps above.
    void bind_alone(const MaterialPtr& material, const ProgramText& text, gl::Stream& buffer);
    void sweep();

private:
    struct Packed {
        std::weak_ptr<Material> owner;
        const ProgramText* text = nullptr;
        int64_t revision = -1;
        std::vector<float> floats;
        std::vector<TexturePtr> images;  // in the order of the program, with all layers
    };
    struct Bound {
        GLuint name = 0;
        GLenum target = GL_TEXTURE_2D;
    };
    using Pictures = std::array<Bound, unit::kMaterial>;
    struct Use {
        size_t offset, size;  // bytes
        Pictures pictures;
        bool grows;  // some of its pictures may still be there in a smaller size
        float picture_metres = 0,
              repeats = 1;         // where the material says how they lie; else 0, and a mesh's own
        float picture_pixels = 0;  // [pixels] that a picture covers at most
    };
    struct Growing {
        uint32_t use;
        TexturePtr texture;
        std::string_view otherwise;
    };
    static void tell_how_they_lie(const Packed& packed, const ProgramText& text, Use& use);
    static void pack(const Params& params, const ProgramText& text, Packed& to);
    const Packed& packed(const MaterialPtr& material, const ProgramText& text);
    void bind_pictures(const Pictures& pictures);
    // Pictures that may still grow are added to the last list, under that number.
    Pictures pictures_of(const Packed& packed, const ProgramText& text, const Program* plain = nullptr,
                         uint32_t use = kAlone);

    Textures& textures_;
    std::unordered_map<const Material*, Packed> packed_;
    std::unordered_map<const Material*, uint32_t> by_material_;
    static constexpr uint32_t kAlone = UINT32_MAX;
    std::vector<Use> uses_;
    std::vector<Growing> growing_;
    std::vector<float> written_;
    gl::Stream buffer_{GL_UNIFORM_BUFFER};
    size_t align_ = 256;
};

// The map-wide values of a Graphics, for all programs.
class MapValues {
public:
    void bind(const Graphics& graphics, const ProgramText& text, Textures& textures);

private:
    gl::Stream buffer_{GL_UNIFORM_BUFFER};
    int64_t revision_ = -1;
};

}  // namespace engine
