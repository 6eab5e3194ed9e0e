#include "engine/scene/program_text.h"

#include <fmt/format.h>

#include <memory>
#include <sstream>

#include "engine/base/log.h"
#include "engine/files/file_tree.h"

namespace engine {

const ProgramText::Value* ProgramText::value(std::string_view name) const {
    for (const Value& value : values)
        if (value.name == name) return &value;
    return nullptr;
}

int ProgramText::image(std::string_view name) const {
    for (const Picture& picture : pictures) {
        if (picture.layers.empty() && picture.name == name) return int(picture.first);
        for (size_t i = 0; i < picture.layers.size(); ++i)
            if (picture.layers[i] == name) return int(picture.first + i);
    }
    return -1;
}

std::string ProgramText::block(std::string_view name) const {
    constexpr const char* types[] = {"float", "vec2", "vec3", "vec4"};
    std::string text = fmt::format("layout(std140) uniform {} {{\n", name);
    for (const Value& value : values)
        text += fmt::format("    {} {};\n", types[value.numbers - 1], value.name);
    if (values.empty()) text += "    float no_parameters;\n";
    text += "};\n";
    for (const Picture& picture : pictures) {
        text += fmt::format("uniform highp sampler2D{} {};\n", picture.layers.empty() ? "" : "Array",
                            picture.name);
        for (size_t i = 0; i < picture.layers.size(); ++i)
            text += fmt::format("const float {} = {}.0;\n", picture.layers[i], i);
    }
    return text;
}

Blend ProgramText::Modes::blend(const Material& material) const {
    return alpha ? Blend::alpha : additive ? Blend::additive : cut_out ? Blend::cut_out : material.blend;
}

namespace {

// Room in a block by the rules of std140: three numbers begin like four.
size_t place_in_block(size_t at, int numbers) {
    size_t align = numbers == 1 ? 1 : numbers == 2 ? 2 : 4;
    return (at + align - 1) / align * align;
}

Result<bool> add_parameter(ProgramText& program, const std::string& line) {
    std::istringstream words(line.substr(0, line.find("//")));
    std::string type, name;
    if (!(words >> type)) return true;
    words >> name;
    if (type == "image" || type == "images") {
        ProgramText::Picture picture{name, "white", {}, program.images};
        words >> picture.otherwise;
        for (std::string layer; type == "images" && words >> layer;) picture.layers.push_back(layer);
        if (type == "images" && picture.layers.empty()) return Error{"an array without layers: " + line};
        program.images += std::max(picture.layers.size(), size_t(1));
        program.pictures.push_back(std::move(picture));
        return true;
    }
    ProgramText::Value value{name,
                             type == "float"                     ? 1
                             : type == "vec2"                    ? 2
                             : type == "vec3"                    ? 3
                             : type == "vec4" || type == "color" ? 4
                                                                 : 0,
                             type == "color"};
    if (!value.numbers || name.empty()) return Error{"unknown parameter: " + line};
    for (int i = 0; i < value.numbers; ++i) words >> value.otherwise[i];
    value.offset = place_in_block(program.block_floats, value.numbers);
    program.block_floats = value.offset + size_t(value.numbers);
    program.values.push_back(value);
    return true;
}

bool set_mode(ProgramText::Modes& modes, const std::string& name) {
    using M = ProgramText::Modes;
    constexpr std::pair<const char*, bool M::*> all[] = {
        {"alpha", &M::alpha},           {"additive", &M::additive},
        {"cut_out", &M::cut_out},       {"two_sided", &M::two_sided},
        {"unshaded", &M::unshaded},     {"no_fog", &M::no_fog},
        {"no_shadows", &M::no_shadows}, {"skinned", &M::skinned},
        {"blurs", &M::blurs},           {"passes_light", &M::passes_light}};
    for (auto [known, field] : all)
        if (name == known) return modes.*field = true;
    return false;
}

// What the fields of a Material say, first in the block of each surface; MaterialStore writes them.
constexpr const char* kForm[] = {"float unshaded 0", "float receives_shadows 1", "float fogs 1",
                                 "float cut_at 0",   "float facing 0",           "float soft_depth 0"};

}  // namespace

Result<ProgramText> parse_program(std::string_view text) {
    ProgramText program;
    if (text.find("@surface") != text.npos)
        for (const char* line : kForm) (void)add_parameter(program, line);
    std::istringstream in{std::string(text)};
    std::string section;
    int number = 0;
    for (std::string line; std::getline(in, line);) {
        ++number;
        std::istringstream words(line);
        std::string first;
        words >> first;
        if (first == "@modes") {
            for (std::string mode; words >> mode;)
                if (!set_mode(program.modes, mode))
                    return Error{fmt::format("line {}: unknown mode {}", number, mode)};
        } else if (first == "@use" || first == "@form_of") {
            std::string name;
            words >> name;
            if (first == "@use") {
                auto part = read_shader_part(name);
                if (!part) return Error{part.why()};
                program.sections[section] += *part + fmt::format("#line {}\n", number + 1);
                continue;
            }
            auto other = read_program(name);
            if (!other) return other;
            program = std::move(*other);
            for (std::string define; words >> define;) program.defines.push_back(define);
        } else if (first.starts_with("@")) {
            section = first.substr(1);
            if (section != "parameters") program.sections[section] = fmt::format("#line {}\n", number + 1);
        } else if (section == "parameters") {
            if (auto added = add_parameter(program, line); !added)
                return Error{fmt::format("line {}: {}", number, added.why())};
        } else if (!section.empty()) {
            program.sections[section] += line + '\n';
        }
    }
    program.block_floats = place_in_block(std::max(program.block_floats, size_t(1)), 4);
    return program;
}

Result<ProgramText> read_program(std::string_view name) {
    auto text = Files::read_text(fmt::format("shaders/{}.glsl", name));
    if (!text) return Error{text.why()};
    auto program = parse_program(*text);
    if (!program) return Error{fmt::format("shaders/{}.glsl: {}", name, program.why())};
    return program;
}

Result<std::string> read_shader_part(std::string_view name) {
    return Files::read_text(fmt::format("shaders/engine/{}.glsl", name));
}

namespace {
std::map<std::string, std::unique_ptr<ProgramText>, std::less<>>& texts() {
    static std::map<std::string, std::unique_ptr<ProgramText>, std::less<>> all;
    return all;
}
}  // namespace

const ProgramText* program_text(std::string_view name) {
    auto found = texts().find(name);
    if (found == texts().end()) {
        auto read = read_program(name);
        if (!read) complain("{}", read.why());
        if (read) read->name = name;
        found = texts().emplace(name, read ? std::make_unique<ProgramText>(std::move(*read)) : nullptr).first;
    }
    return found->second.get();
}

void forget_program_texts() {
    static std::vector<std::unique_ptr<ProgramText>> old;  // drawables may still name them
    for (auto& [name, text] : texts()) old.push_back(std::move(text));
    texts().clear();
}

}  // namespace engine
