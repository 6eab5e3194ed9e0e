#pragma once
// A program as it stands in shaders/: one text for desktop and ES, cut into sections.
//
//     // What the program is for.
//     @parameters
//     color albedo_color 1 1 1 1       its default; colours are as one sees them, and become light on the way
//     float roughness 1
//     image albedo_tex white           or black, grey, flat (a normal map without relief)
//     @surface
//     void surface(inout Surface it) { it.albedo = albedo_color.rgb * texture(albedo_tex, at.uv).rgb; }
//
// `@modes` names how all that it draws is drawn, whatever the material says: alpha, additive, cut_out,
// two_sided, unshaded, no_fog, no_shadows; and skinned, that it is made for what has bones. Sections: surface
// (and vertex, which may move the mesh) for materials; sky; picture for what is laid over the whole picture.
// `@form_of NAME DEFINE` alone makes another form of a program, `@use NAME` takes in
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
    };
    std::string name;
    std::vector<Value> values;
    size_t block_floats = 0;
    std::vector<Picture> pictures;
    std::map<std::string, std::string, std::less<>> sections;
    std::vector<std::string> defines;

    struct Modes {
        bool alpha = false, additive = false, cut_out = false, two_sided = false, unshaded = false,
             no_fog = false, no_shadows = false, skinned = false;
        Blend blend(const Material& material) const;
    } modes;

    const Value* value(std::string_view name) const;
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
