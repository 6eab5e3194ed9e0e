#pragma once
// Programs of the graphics card, built from shaders/ when first used or while loading.
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <unordered_map>

#include "engine/render/gl.h"
#include "engine/scene/graphics.h"
#include "engine/scene/program_text.h"

namespace engine {

// Where each picture is bound. ES 3.2 grants 16 to the fragments: ten are the engine's, six the material's.
namespace unit {
enum : int {
    shadow_map,
    lamps,
    sky_light,
    decal_pictures,
    scene_depth,
    scene_occlusion,
    last_picture,
    map_values,
    material = 10,
    bones = 16,
    roofs,
    haze,
    rooms
};
inline constexpr int kMapValues = 3, kMaterial = 6;
}  // namespace unit
// To be called before a picture is bound in order to make or fill it: this place is free, since each drawing binds
// its material's pictures anew. The pictures of the frame stay bound.
inline void leave_units() { glActiveTexture(GL_TEXTURE0 + unit::material); }
namespace block {
enum : GLuint { view, parameters, map_values, emission };
}

struct Program {
    GLuint name = 0;
    const ProgramText* text = nullptr;
    GLint at(const char* uniform) const { return glGetUniformLocation(name, uniform); }
    ~Program() {
        if (name) glDeleteProgram(name);
    }
};

class Programs {
public:
    explicit Programs(RenderKind kind);

    // Forms of a material's program.
    static constexpr uint32_t skinned = 1, particles = 2, depth_only = 4, cut_out = 8, dissolves = 16,
                              opaque = 32, unlit = 64;
    const Program& surface(const std::string& program, uint32_t form);
    // The quick way, for each thing that is drawn.
    const Program& surface(const ProgramText& text, uint32_t form);
    const Program& sky(const std::string& program);
    // Programs that cover a whole target: the sections "picture" of shaders/, or a part of shaders/engine/.
    const Program& picture(const std::string& program);
    const Program& pass(const std::string& part, const std::string& defines = {});
    const Program& mesh_pass(const std::string& part);  // with its own vertex and fragment sections
    const Program& compute(const std::string& part);    // draws nothing: fills pictures

    // Builds all of shaders/, either in the forms that the game begins with or in every possible form. `built` is
    // told of each, and which share of the whole is done; when it returns false, no more are built.
    void build_all(bool every_form, const std::function<bool(const Program&, float done)>& built);

    const ProgramText& map_values() const { return map_values_; }
    void forget();  // after packs were mounted, or a shader was edited
    size_t built() const { return built_.size(); }
    bool zero_to_one = false;  // depth runs from 0 to 1 in the clip space

private:
    const Program& build(const std::string& key, const ProgramText* text, const std::string& vertex,
                         const std::string& fragment);
    std::string part(std::string_view name);
    std::string head(const std::string& defines) const;

    RenderKind kind_;
    std::map<std::string, std::unique_ptr<Program>, std::less<>> built_;
    std::unordered_map<uint64_t, const Program*> quick_;
    ProgramText map_values_;
};

}  // namespace engine
