#pragma once
// A program as it stands in shaders/: one text for desktop and ES, cut into sections.
//
//     // What the program is for.
//     @parameters
//     color albedo_color 1 1 1 1       its default; colours are as one sees them, and become light on the way
//     float roughness 1
//     image albedo_tex white           or black, grey, flat (a normal map, without relief; read its r and g)
//     images ground_tex white grass_alb rock_alb
//     @surface
//     void surface(inout Surface it) { it.albedo = albedo_color.rgb * texture(albedo_tex, at.uv).rgb; }
//
// A program has room for six images. `images` puts any number into one: a texture array whose layers the
// material sets like images of their own (grass_alb, rock_alb), and which are read by their names:
//     texture(ground_tex, vec3(at.uv, rock_alb))
// All layers take the size of the largest, so keep them alike.
// `@modes` names how everything with this program is drawn, whatever the material says: alpha, additive, cut_out,
// two_sided, unshaded, no_fog, no_shadows. Further modes: skinned (it is made for meshes with bones), blurs (it
// reads smaller levels of the picture), passes_light (light from behind comes through, Surface::through). Sections:
// surface (and vertex, which may move the mesh) for materials; sky; picture for what is laid over the whole picture.
// A file with only `@form_of NAME DEFINE` makes another form of a program; `@use NAME` takes in
// shaders/engine/NAME.glsl.
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "engine/base/result.h"
#include "engine/data/material.h"

namespace engine {

struct ProgramText {
    struct Value {
        std::string name;
        int numbers = 1;  // 1 to 4
        bool color = false;
        size_t offset = 0;  // in the block, in floats
        Vec4 otherwise{0};
    };
    struct Picture {
        std::string name, otherwise;
        // The names by which materials set the layers of an array; else empty.
        std::vector<std::string> layers;
        size_t first = 0;  // its place, or that of its first layer, among all images
    };
    std::string name;
    std::vector<Value> values;
    size_t block_floats = 0;
    std::vector<Picture> pictures;
    size_t images = 0;  // with all layers
    std::map<std::string, std::string, std::less<>> sections;
    std::vector<std::string> defines;

    struct Modes {
        bool alpha = false, additive = false, cut_out = false, two_sided = false, unshaded = false,
             no_fog = false, no_shadows = false, skinned = false, blurs = false, passes_light = false;
        Blend blend(const Material& material) const;
    } modes;

    const Value* value(std::string_view name) const;
    int image(std::string_view name) const;  // its place among all images; -1 if it has none
    bool has(std::string_view section) const { return sections.contains(section); }
    std::string block(std::string_view name) const;  // the uniform block and the samplers, as text
};

Result<ProgramText> parse_program(std::string_view text);
Result<ProgramText> read_program(std::string_view name);  // with the forms and uses taken in
Result<std::string> read_shader_part(std::string_view name);

const ProgramText* program_text(
    std::string_view name);   // read once; null for a missing one, which is reported
void forget_program_texts();  // after packs were mounted, or a shader was edited

}  // namespace engine
