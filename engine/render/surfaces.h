#pragma once
// Draws the lists of a view: meshes by program and material, equal ones in one call (instancing).
#include <span>
#include <vector>

#include "engine/render/graphics_card.h"
#include "engine/render/particles.h"
#include "engine/render/texts.h"
#include "engine/scene/draw_list.h"

namespace engine {

class Surfaces {
public:
    explicit Surfaces(GraphicsCard& card) : card_(card) {}

    enum class For : uint8_t {
        picture,
        plain,  // the colours of things, without light
        shadow,
        roofs,  // neither leaves nor the ground
    };
    // A view. `pixels`: [pixels] height of something a metre high, a metre away; 0: all pictures are wanted in full
    // size.
    void begin(Vec3 eye, float pixels);
    size_t add(const DrawList& list, For purpose);  // returns the number of the list
    void upload(const PosedSkins& skins);

    // Whether its transparent surfaces fade before what lies behind them.
    bool needs_depth(size_t list) const { return lists_[list].soft; }
    void draw_depth(size_t list, bool both_sides = false);  // of the solid things in the list
    void draw_solid(size_t list, bool depth_known);         // after draw_depth only visible surfaces are lit
    void draw_blended(size_t list, bool keeps_alpha);       // for views with a transparent background
    void sweep() { copies_.sweep(), texts_.sweep(); }

private:
    struct Item {
        const Batch* batch;
        const Material* material;
        const CardSurface* surface;
        const Program *color, *depth;
        uint32_t color_use, depth_use;
        uint32_t first, count;
        int level;
        bool joins;       // one call can draw it together with others
        bool both_sides;  // are seen
    };
    struct Command {  // as the card reads it
        GLuint indices, copies, first_index;
        GLint first_vertex;
        GLuint first_object;
    };
    struct List {
        std::vector<Item> solid, blended;
        size_t offset;  // bytes in the instance buffer
        bool soft = false;
    };
    void add_item(std::vector<Item>& to, const DrawList::Run& run, For purpose);
    void add_text(std::vector<Item>& to, const DrawList::Run& run, const WorldText& text);
    template <class Begin>
    void draw_solid_items(List& list, bool depth, bool both_sides, Begin begin);
    void count_call();
    void count(const Item& item, int calls, GLsizei copies);
    bool alike(const Item& a, const Item& b, bool depth) const;
    void draw(const List& list, const Item& item, const Program& program, uint32_t use,
              bool both_sides = false);
    void draw_together(const List& list, std::span<const Item> items, const Program& program, uint32_t use,
                       bool both_sides, size_t first_command);

    GraphicsCard& card_;
    VertexForm form_;
    InstanceStore copies_;
    Particles particles_;
    Texts texts_;
    Vec3 eye_{0};
    float pixels_ = 0;
    std::vector<List> lists_;
    size_t used_lists_ = 0;
    std::vector<Instance> instances_;
    std::vector<Command> commands_;
    gl::Stream instance_buffer_{GL_ARRAY_BUFFER}, bone_buffer_{GL_TEXTURE_BUFFER},
        command_buffer_{GL_DRAW_INDIRECT_BUFFER};
    gl::Texture bone_texture_;
    const ProgramText* standard_ = nullptr;
    MaterialPtr plain_ = std::make_shared<Material>();
};

}  // namespace engine
