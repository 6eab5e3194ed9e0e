#pragma once
// What all stages of drawing share: the programs, textures, meshes and materials on the graphics card.
#include "engine/render/drawn_shares.h"
#include "engine/render/materials.h"
#include "engine/render/meshes.h"
#include "engine/render/programs.h"
#include "engine/render/textures.h"
#include "engine/render/view_block.h"

namespace engine {

struct GraphicsCard {
    explicit GraphicsCard(RenderKind kind);

    // Draws a program over the whole of the target that is bound: sheet("glow").set(...).picture(...).draw().
    class Sheet {
    public:
        Sheet(GraphicsCard& card, const Program& program) : card_(card), program_(program) {
            glUseProgram(program.name);
        }
        Sheet& set(const char* name, Vec4 value) {
            glUniform4fv(program_.at(name), 1, &value.x);
            return *this;
        }
        Sheet& set(const char* name, const Mat4& value) {
            glUniformMatrix4fv(program_.at(name), 1, false, &value[0].x);
            return *this;
        }
        // On the next free unit.
        Sheet& picture(const char* name, GLuint texture, GLenum target = GL_TEXTURE_2D);
        void draw() { card_.cover(program_); }
        void draw_behind() { card_.cover(program_, true); }  // where nothing has been drawn

    private:
        GraphicsCard& card_;
        const Program& program_;
        int next_ = unit::material;
    };
    Sheet sheet(const std::string& part, const std::string& defines = {}) {
        return {*this, programs.pass(part, defines)};
    }
    void cover(const Program& program, bool behind = false);
    bool upside_down = false;  // when it covers a target: for pictures that are read from the top
    void bind(int unit, GLenum target, GLuint texture);

    RenderKind kind;
    Programs programs;
    Textures textures;
    Meshes meshes;
    MaterialStore materials{textures};
    MapValues map_values;
    FrameStats stats;
    DrawnShares* shares = nullptr;  // null while nothing counts them
    void begin_pass(std::string_view name) {
        if (shares) shares->pass = name;
    }

private:
    gl::Array nothing_;
};

}  // namespace engine
