/*
 * Joins pieces of GLSL text into whole shaders, compiles and links them, and keeps the finished
 * programs in built_ under a key made of name and form. A request looks up its key first; on a
 * miss the pieces are read and put together under head(), and build() or compute() makes the
 * program. bind_names() fixes units and block bindings before the program is stored, so drawing
 * code never has to look them up. References handed out stay valid until forget() empties built_.
 */
#include "engine/render/programs.h"

#include <fmt/format.h>

#include "engine/base/log.h"
#include "engine/files/file_tree.h"
#include "engine/render/renderer.h"
#include "engine/scene/window.h"

namespace engine {

namespace {

// GLSL ES has no default float precision in fragment shaders, nor one for sampler types such as
// sampler3D, and rejects declarations without it. head() therefore puts these lines right behind
// the version line.
constexpr const char* kPrecisions = R"(precision highp float;
precision highp int;
precision highp sampler2D;
precision highp sampler2DArray;
precision highp sampler3D;
precision highp sampler2DShadow;
precision highp sampler2DMS;
precision highp samplerCube;
precision highp samplerCubeArray;
precision highp samplerBuffer;
)";

// A program that always links: what is drawn with a broken one is seen as magenta.
constexpr const char* kBrokenVertex = "void main() { gl_Position = vec4(0.0, 0.0, 0.0, 1.0); }\n";
// It takes no inputs, so it also links behind a working vertex shader whose outputs it ignores.
constexpr const char* kBrokenFragment =
    "layout(location = 0) out vec4 out_color;\nvoid main() { out_color = vec4(1.0, 0.0, 1.0, 1.0); }\n";

// Returns a shader that the caller must delete, or 0 after complaining with the driver's log,
// which is cut to fit 2000 bytes. The key serves the message alone.
GLuint compile(GLenum stage, const std::string& text, const std::string& key) {
    GLuint shader = glCreateShader(stage);
    const char* source = text.c_str();
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    GLint good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (good) return shader;
    char log[2000] = "";
    glGetShaderInfoLog(shader, sizeof log, nullptr, log);
    const char* name = stage == GL_VERTEX_SHADER    ? "vertex"
                       : stage == GL_COMPUTE_SHADER ? "compute"
                                                    : "fragment";
    complain("Program {} ({}): {}", key, name, log);
    glDeleteShader(shader);
    return 0;
}

// Counts what is active after linking; uniforms and blocks that the linker dropped as unused are
// not in it.
int resources(GLuint program, GLenum interface) {
    GLint count = 0;
    glGetProgramInterfaceiv(program, interface, GL_ACTIVE_RESOURCES, &count);
    return count;
}
GLint property(GLuint program, GLenum interface, int index, GLenum what) {
    GLint value = 0;
    glGetProgramResourceiv(program, interface, GLuint(index), 1, &what, 1, nullptr, &value);
    return value;
}
bool is_sampler(GLint type) {
    switch (type) {
        case GL_SAMPLER_2D:
        case GL_SAMPLER_3D:
        case GL_SAMPLER_2D_SHADOW:
        case GL_SAMPLER_2D_ARRAY:
        case GL_SAMPLER_CUBE:
        case GL_SAMPLER_CUBE_MAP_ARRAY:
        case GL_SAMPLER_BUFFER:
        case GL_SAMPLER_2D_MULTISAMPLE: return true;
        default: return false;
    }
}

// What ES 3.2 grants every phone, whatever this card could do besides.
std::string over_limits(GLuint program, const std::string& vertex) {
    using L = Renderer::Limits;
    // Index 0 counts for the vertex stage, 1 for the fragment stage, in the order of `stages`.
    int images[2] = {0, 0}, blocks[2] = {0, 0};
    constexpr GLenum stages[2] = {GL_REFERENCED_BY_VERTEX_SHADER, GL_REFERENCED_BY_FRAGMENT_SHADER};
    // GL_REFERENCED_BY_... answers 0 or 1, so adding it up counts the samplers of a stage. One
    // that both stages read counts in both.
    for (int i = 0; i < resources(program, GL_UNIFORM); ++i)
        if (is_sampler(property(program, GL_UNIFORM, i, GL_TYPE)))
            for (int s = 0; s < 2; ++s) images[s] += property(program, GL_UNIFORM, i, stages[s]);
    std::string wrong;
    for (int i = 0; i < resources(program, GL_UNIFORM_BLOCK); ++i) {
        for (int s = 0; s < 2; ++s) blocks[s] += property(program, GL_UNIFORM_BLOCK, i, stages[s]);
        if (property(program, GL_UNIFORM_BLOCK, i, GL_BUFFER_DATA_SIZE) > L::block_bytes)
            wrong += " a uniform block is too large;";
    }
    int passed_on = 0;
    // Counts declarations at the start of a line in the plain text, before any #if is resolved.
    // "\nout vec3 a;\nflat out int b;" gives 1 here and 1 in the next loop, so 2. The ++at steps
    // past the hit, or the same one would be found forever.
    for (size_t at = 0; (at = vertex.find("\nout ", at)) != std::string::npos; ++at) ++passed_on;
    for (size_t at = 0; (at = vertex.find("\nflat out ", at)) != std::string::npos; ++at) ++passed_on;
    if (images[0] > L::images || images[1] > L::images)
        wrong += fmt::format(" {} and {} images;", images[0], images[1]);
    if (blocks[0] > L::blocks || blocks[1] > L::blocks)
        wrong += fmt::format(" {} and {} uniform blocks;", blocks[0], blocks[1]);
    if (resources(program, GL_PROGRAM_INPUT) > L::attributes + 2)
        wrong += " too many attributes;";  // two are built in
    if (passed_on > L::passed_on) wrong += fmt::format(" {} values passed on;", passed_on);
    if (resources(program, GL_SHADER_STORAGE_BLOCK) > 0) wrong += " storage blocks;";
    // Empty when the program fits; otherwise each finding starts with a space and ends in a
    // semicolon, so they can follow one another in one message.
    return wrong;
}

// Needs a linked program, because block indices and uniform locations exist only after linking.
// Names that a program does not use are skipped, so one table serves them all. It leaves the
// program in use.
void bind_names(const Program& program, const ProgramText& map_values) {
    constexpr std::pair<const char*, GLuint> blocks[] = {{"View", block::view},
                                                         {"Parameters", block::parameters},
                                                         {"MapValues", block::map_values},
                                                         {"Emission", block::emission}};
    for (auto [name, to] : blocks)
        if (GLuint index = glGetUniformBlockIndex(program.name, name); index != GL_INVALID_INDEX)
            glUniformBlockBinding(program.name, index, to);
    // glUniform1i writes to the program in use. The values stay with the program, so setting the
    // units once is enough.
    glUseProgram(program.name);
    auto put = [&](const char* name, int unit) {
        if (GLint at = program.at(name); at >= 0) glUniform1i(at, unit);
    };
    constexpr std::pair<const char*, int> units[] = {
        {"shadow_map", unit::shadow_map},     {"lamps", unit::lamps},
        {"sky_light", unit::sky_light},       {"decal_pictures", unit::decal_pictures},
        {"scene_depth", unit::scene_depth},   {"scene_occlusion", unit::scene_occlusion},
        {"last_picture", unit::last_picture}, {"bones", unit::bones},
        {"roofs_from_above", unit::roofs},    {"haze_grid", unit::haze},
        {"room_pictures", unit::rooms}};
    for (auto [name, to] : units) put(name, to);
    // Pictures of the map values take units 7, 8 and 9, just below the material's, which start at
    // 10.
    for (size_t i = 0; i < map_values.pictures.size(); ++i)
        put(map_values.pictures[i].name.c_str(), unit::map_values + int(i));
    if (program.text)
        for (size_t i = 0; i < program.text->pictures.size(); ++i)
            put(program.text->pictures[i].name.c_str(), unit::material + int(i));
}

}  // namespace

Programs::Programs(RenderKind kind) : kind_(kind) { forget(); }

// built_ and quick_ must be emptied together, as quick_ holds bare pointers into built_ under the
// addresses of program texts. Deleting the programs needs the GL context. If map_values cannot be
// read, an empty text takes its place and programs are built without its block.
void Programs::forget() {
    built_.clear();
    quick_.clear();
    forget_program_texts();
    map_values_ = {};
    if (auto values = read_program("map_values"))
        map_values_ = std::move(*values);
    else
        complain("{}", values.why());
}

// The version must be the first line of a shader, so everything else is added behind it.
// zero_to_one is read here, at build time; changing it later does not reach programs already
// built.
std::string Programs::head(const std::string& defines) const {
    std::string text = "#version 430 core\n";
    if (kind_ == RenderKind::phone) {
        text = "#version 320 es\n";
        text += kPrecisions;
        text += "#define PHONE\n";
    }
    if (zero_to_one) text += "#define DEPTH_ZERO_TO_ONE\n";
    return text + defines;
}

// Starting the line count anew makes the compiler's messages give lines of this part instead of
// the joined text. A part that cannot be read is complained of and becomes empty.
std::string Programs::part(std::string_view name) {
    auto text = read_shader_part(name);
    if (!text) complain("{}", text.why());
    return text ? "#line 1\n" + *text : std::string();
}

// Compiles, links, binds and stores under the key, which replaces whatever stood there. A failed
// program is stored too, so it is complained of once and not compiled again for each drawing.
const Program& Programs::build(const std::string& key, const ProgramText* text, const std::string& vertex,
                               const std::string& fragment) {
    Window::keep_alive();
    auto program = std::make_unique<Program>();
    program->text = text;
    // The fragment shader is not tried when the vertex shader failed; then both are replaced
    // below. If the fragment shader alone fails, the real vertex shader stays, and the shape
    // appears in its place, in magenta.
    GLuint v = compile(GL_VERTEX_SHADER, vertex, key), f = v ? compile(GL_FRAGMENT_SHADER, fragment, key) : 0;
    bool broken = !v || !f;
    if (!v) v = compile(GL_VERTEX_SHADER, head({}) + kBrokenVertex, "broken");
    if (!f) f = compile(GL_FRAGMENT_SHADER, head({}) + kBrokenFragment, "broken");
    program->name = glCreateProgram();
    glAttachShader(program->name, v);
    glAttachShader(program->name, f);
    glLinkProgram(program->name);
    // Attached shaders are merely marked here; GL frees them together with the program.
    glDeleteShader(v);
    glDeleteShader(f);
    GLint good = 0;
    glGetProgramiv(program->name, GL_LINK_STATUS, &good);
    if (!good) {
        char log[2000] = "";
        glGetProgramInfoLog(program->name, sizeof log, nullptr, log);
        complain("Program {}: {}", key, log);
    } else if (!broken) {
        if (std::string wrong = over_limits(program->name, vertex); !wrong.empty())
            complain("Program {} needs more than every phone grants:{}", key, wrong);
    }
    bind_names(*program, map_values_);
    // The map holds pointers, so the returned reference survives later insertions.
    return *(built_[key] = std::move(program));
}

// The key holds the form as a number: skinned and opaque make 1 + 32, so "standard:33".
const Program& Programs::surface(const std::string& program, uint32_t form) {
    std::string key = fmt::format("{}:{}", program, form);
    if (auto found = built_.find(key); found != built_.end()) return *found->second;
    const ProgramText* t = program_text(program);
    if (t && t->pictures.size() > size_t(unit::kMaterial))
        complain("Program {} has more than {} images", program, unit::kMaterial);
    // A program without a surface section borrows that of "standard", stored under the key of
    // "standard". If "standard" itself has none or is missing, empty texts go to build(); calling
    // surface() again would never end.
    if (!t || !t->has("surface"))
        return t = program_text("standard"),
               program == "standard" || !t ? build(key, t, {}, {}) : surface("standard", form);
    std::string defines;
    constexpr std::pair<uint32_t, const char*> names[] = {
        {skinned, "SKINNED"}, {particles, "PARTICLES"}, {depth_only, "DEPTH_ONLY"},
        {cut_out, "CUT_OUT"}, {dissolves, "DISSOLVES"}, {opaque, "OPAQUE"},
        {unlit, "UNLIT"}};
    for (auto [bit, name] : names)
        if (form & bit) defines += fmt::format("#define {}\n", name);
    for (const std::string& define : t->defines) defines += fmt::format("#define {}\n", define);
    if (t->modes.passes_light) defines += "#define PASSES_LIGHT\n";
    // Mirrors need lit, opaque surfaces and the desktop, the same kind of card for which the
    // renderer plans them.
    bool mirrors = form & opaque && !(form & unlit) && kind_ == RenderKind::desktop;
    if (mirrors) defines += "#define MIRRORS\n";
    // Particles have a vertex part of their own, so a material's vertex section is left out for
    // them.
    bool moves = t->has("vertex") && !(form & particles);
    // Both stages get the same text, since GLSL wants a uniform block that they share to be
    // declared alike in both.
    std::string shared = part("view") + map_values_.block("MapValues") + t->block("Parameters");
    std::string vertex = head(defines + (moves ? "#define HAS_VERTEX\n" : "")) + shared +
                         part("surface_between") + (form & particles ? part("roofs") : "") +
                         part(form & particles ? "particle_vertex" : "surface_vertex");
    if (moves) vertex += t->sections.find("vertex")->second;
    // Where several small pictures make a large one, surfaces are as fine as it is.
    const char* finer =
        kind_ == RenderKind::desktop ? "#define texture(from, at) texture(from, at, sky_form.w)\n" : "";
    // GLSL needs functions declared before their use: engine parts come first, then the material's
    // section, then surface_main. The `finer` macro affects what follows it and takes exactly two
    // arguments, so a texture call with its own bias does not fit. Depth-only forms leave out the
    // lighting parts.
    std::string fragment =
        head(defines) + shared + finer + part("surface_fragment") + part("roofs") +
        (form & depth_only ? ""
                           : part("far_air") + part("lighting") + (form & opaque ? part("decals") : "") +
                                 (mirrors ? part("reflections") : "")) +
        t->sections.find("surface")->second + part("surface_main");
    return build(key, t, vertex, fragment);
}

const Program& Programs::surface(const ProgramText& text, uint32_t form) {
    // The seven form bits add up to 127 at most, so they fit below an address times 128 without
    // touching it. An eighth bit would need a factor of 256.
    const Program*& known = quick_[reinterpret_cast<uint64_t>(&text) * 128 + form];
    if (!known) known = &surface(text.name, form);
    return *known;
}

const Program& Programs::sky(const std::string& program) {
    std::string key = program + ":sky";
    if (auto found = built_.find(key); found != built_.end()) return *found->second;
    const ProgramText* t = program_text(program);
    std::string shared = part("view") + map_values_.block("MapValues") + (t ? t->block("Parameters") : "");
    // Without a sky section the sky is black; the program is built all the same.
    std::string own =
        t && t->has("sky") ? t->sections.find("sky")->second : "vec3 sky(vec3 way) { return vec3(0.0); }\n";
    return build(key, t, head({}) + shared + part("whole_vertex"),
                 head({}) + shared + part("far_air") + part("sky") + own);
}

const Program& Programs::picture(const std::string& program) {
    std::string key = program + ":picture";
    if (auto found = built_.find(key); found != built_.end()) return *found->second;
    const ProgramText* t = program_text(program);
    std::string shared = part("view") + map_values_.block("MapValues") + (t ? t->block("Parameters") : "");
    std::string own = t && t->has("picture") ? t->sections.find("picture")->second
                                             : "vec3 seen(vec2 uv) { return look(uv); }\n";
    std::string defines;
    if (t)
        for (const std::string& define : t->defines) defines += fmt::format("#define {}\n", define);
    return build(key, t, head({}) + part("whole_vertex"), head(defines) + shared + part("picture") + own);
}

// The share counts files, not programs: with four files, everything built from the second reports
// 0.5. Files that are skipped count as well.
void Programs::build_all(bool every_form, const std::function<bool(const Program&, float done)>& told) {
    const std::vector<std::string> files = Files::list("shaders");
    int seen = 0;
    bool go_on = true;
    auto built = [&](const Program& program) { go_on = told(program, float(seen) / float(files.size())); };
    for (const std::string& file : files) {
        ++seen;
        if (!go_on) return;
        if (!file.ends_with(".glsl") || file == "map_values.glsl") continue;
        // Cuts off the five characters of ".glsl".
        std::string name = file.substr(0, file.size() - 5);
        const ProgramText* t = program_text(name);
        if (!t) continue;
        if (t->has("sky")) built(sky(name));
        if (t->has("picture")) built(picture(name));
        if (!t->has("surface")) continue;
        bool blended = t->modes.alpha || t->modes.additive, standard = name == "standard";
        // Three sources times seven kinds make 21 forms. Unlit ones are not among them and are
        // built at first use.
        for (uint32_t source : {0u, skinned, particles})
            for (uint32_t kind : {0u, opaque, opaque | cut_out, opaque | dissolves, depth_only,
                                  depth_only | cut_out, depth_only | dissolves}) {
                // For an opaque material this picks one form, skinned or not as its modes say; for
                // a blended one, the form without opaque. "standard", if not blended, gets opaque
                // and depth_only for all three sources, so 6.
                bool likely = (standard || source == (t->modes.skinned ? skinned : 0u)) &&
                              (blended ? kind == 0 : kind == opaque || (kind == depth_only && standard));
                // Made of the same parts as another form.
                bool odd = !standard && (kind & (cut_out | dissolves)) != (kind & depth_only ? cut_out : 0u);
                // With every_form, "standard" gets all 21 forms. Others keep the kinds 0, opaque
                // and depth_only | cut_out, so 9 with the three sources.
                if (go_on && (likely || (every_form && !odd))) built(surface(name, source | kind));
            }
    }
}

// The defines are part of the key, so each set of them makes its own program. They must end in a
// line break, because the next part begins with a #line directive.
const Program& Programs::pass(const std::string& name, const std::string& defines) {
    std::string key = name + ':' + defines;
    if (auto found = built_.find(key); found != built_.end()) return *found->second;
    return build(key, nullptr, head(defines) + part("whole_vertex"),
                 head(defines) + part("view") + part(name));
}

// Has a single stage and so goes past build(), but is stored and bound in the same way.
const Program& Programs::compute(const std::string& name) {
    std::string key = name + ":compute";
    if (auto found = built_.find(key); found != built_.end()) return *found->second;
    auto program = std::make_unique<Program>();
    program->name = glCreateProgram();
    GLuint shader = compile(GL_COMPUTE_SHADER,
                            head({}) + part("view") + part("noise") + part("air_light") + part(name), key);
    // compile() gives 0 on failure; nothing is attached then, and glDeleteShader ignores 0.
    if (shader) glAttachShader(program->name, shader);
    glLinkProgram(program->name);
    glDeleteShader(shader);
    bind_names(*program, map_values_);
    return *(built_[key] = std::move(program));
}

// One name stands for two parts, with "_vertex" and "_fragment" added to it.
const Program& Programs::mesh_pass(const std::string& name) {
    std::string key = name + ":mesh";
    if (auto found = built_.find(key); found != built_.end()) return *found->second;
    return build(key, nullptr, head({}) + part("view") + part(name + "_vertex"),
                 head({}) + part("view") + part(name + "_fragment"));
}

}  // namespace engine
