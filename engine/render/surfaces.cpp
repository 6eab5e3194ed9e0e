/*
 * Turns the draw lists of a view into calls to the graphics card. After begin(), each add() makes
 * items from the runs of a list and appends its instances to one buffer for the whole view;
 * upload() sends that buffer, so it has to come after the last add() and before the first draw.
 * The draw methods take the number that add() returned, which holds until the next begin(). Solid
 * items that share program, material and buffers are joined into one call, while blended ones go
 * one by one in the order of the list.
 */
#include "engine/render/surfaces.h"

#include <algorithm>

#include "engine/scene/window.h"

namespace engine {

namespace {

// A program with a vertex part of its own may move its surfaces, so it does not count as built.
bool is_built(const Batch& batch) {
    const bool moves = batch.program && batch.program->has("vertex");
    return batch.blend == Blend::opaque && batch.material->program != "terrain" && !moves;
}

// A level beyond the last gives the last one: with 3 levels, level 5 gives number 2. The surface
// must have at least one.
const CardSurface::Level& level_of(const CardSurface& surface, int level) {
    return surface.levels[size_t(std::min(level, int(surface.levels.size()) - 1))];
}

}  // namespace

// The lists are not freed but counted from 0 again, so their vectors keep their memory from view
// to view.
void Surfaces::begin(Vec3 eye, float pixels) {
    eye_ = eye;
    pixels_ = pixels;
    used_lists_ = 0;
    instances_.clear();
    card_.materials.begin();
    standard_ = program_text("standard");
}

size_t Surfaces::add(const DrawList& list, For purpose) {
    if (used_lists_ == lists_.size()) lists_.emplace_back();
    List& it = lists_[used_lists_];
    it.solid.clear(), it.blended.clear();
    it.soft = false;
    // Runs count their instances from the start of their own list; this leads from there into the
    // shared buffer. After two lists of 100 instances each it is 200 * sizeof(Instance).
    it.offset = instances_.size() * sizeof(Instance);
    instances_.insert(instances_.end(), list.instances.begin(), list.instances.end());
    for (const DrawList::Run& run : list.solid)
        if (purpose != For::roofs || is_built(*run.batch)) add_item(it.solid, run, purpose);
    if (purpose == For::picture || purpose == For::plain)
        for (const DrawList::Run& run : list.blended) {
            const Material& look = *run.batch->material;
            it.soft |= look.soft_depth > 0 || look.program == "water";  // which shows how deep it is
            add_item(it.blended, run, purpose);
        }
    return used_lists_++;
}

// Works out once for each run what the draw methods need: surface, programs and material uses.
// What has no surface or no program text is left out silently. The colour program is set for
// picture and plain lists alone, so draw_solid() must not get a list made for shadow or roofs.
void Surfaces::add_item(std::vector<Item>& to, const DrawList::Run& run, For purpose) {
    const Batch& batch = *run.batch;
    if (auto* text = batch.alone ? dynamic_cast<WorldText*>(batch.alone) : nullptr)
        return add_text(to, run, *text);
    auto* emitter = batch.alone ? dynamic_cast<Emitter*>(batch.alone) : nullptr;
    const CardSurface* surface =
        card_.meshes.get(emitter && !batch.mesh ? particles_.quad() : batch.mesh, batch.surface);
    if (!surface) return;
    const Material& material = *batch.material;
    const ProgramText* text = batch.program && batch.program->has("surface") ? batch.program : standard_;
    if (!text) return;

    uint32_t form = emitter                                       ? Programs::particles
                    : surface->form == CardSurface::Form::skinned ? Programs::skinned
                                                                  : 0;
    if (run.dissolves) form |= Programs::dissolves;
    bool cut = batch.blend == Blend::cut_out;
    const bool own_shape = batch.alone && !dynamic_cast<MeshObject*>(batch.alone);
    // Skinned surfaces cannot join, since draw_together() binds no skin buffer.
    const bool joins = !own_shape && surface->form != CardSurface::Form::skinned;
    Item item{&batch, &material, surface,   nullptr,   nullptr, 0,
              0,      run.first, run.count, run.level, joins,   batch.two_sided || material.two_sided};
    const Params* own = batch.alone ? &batch.alone->look().params : nullptr;
    if (purpose == For::picture || purpose == For::plain) {
        uint32_t kind = batch.blended ? 0 : Programs::opaque | (cut ? Programs::cut_out : 0);
        if (purpose == For::plain) kind |= Programs::unlit;
        item.color = &card_.programs.surface(*text, form | kind);
        item.color_use =
            card_.materials.use(batch.material, own, *text, purpose == For::plain ? item.color : nullptr);
        // The size of picture that is needed follows from how many pixels a metre covers at this
        // distance. Particles ask for the full size at any distance.
        if (emitter || pixels_ == 0)
            card_.materials.see_whole(item.color_use);
        else
            card_.materials.see(item.color_use, pixels_ * run.nearness, surface->picture_metres);
    }
    if (!batch.blended) {
        // Most depths need nothing of the material: they share one program, and so fewer changes.
        bool plain = !cut && !emitter && !text->has("vertex") && material.facing == Facing::fixed;
        // Whatever moves its vertices, turns to the camera or has holes needs its own program here
        // too, or its depth would not fit the shape in the colour pass. The form bits stay in both
        // cases, so skinned and dissolving things can still share the standard program text.
        item.depth = &card_.programs.surface(plain ? *standard_ : *text,
                                             form | Programs::depth_only | (cut ? Programs::cut_out : 0));
        item.depth_use = plain ? card_.materials.use(plain_, nullptr, *standard_)
                               : card_.materials.use(batch.material, own, *text,
                                                     purpose == For::plain ? item.color : nullptr);
    }
    to.push_back(item);
}

// Adds an item for each material of the text; material i belongs to surface i of the mesh. Letters
// get no depth program and never join others.
void Surfaces::add_text(std::vector<Item>& to, const DrawList::Run& run, const WorldText& text) {
    const Texts::Made& made = texts_.get(text);
    for (size_t i = 0; i < made.materials.size(); ++i) {
        const CardSurface* surface = card_.meshes.get(made.mesh, i);
        const ProgramText* program = program_text(made.materials[i]->program);
        if (!surface || !program) continue;
        uint32_t use = card_.materials.use(made.materials[i], nullptr, *program);
        card_.materials.see_whole(use);
        to.push_back({run.batch, made.materials[i].get(), surface,
                      &card_.programs.surface(made.materials[i]->program, 0), nullptr, use, 0, run.first,
                      run.count, 0, false, run.batch->two_sided || made.materials[i]->two_sided});
    }
}

// The bones go into a buffer that shaders read as a texture, four floats to a texel.
void Surfaces::upload(const PosedSkins& skins) {
    card_.materials.upload();
    if (!instances_.empty()) instance_buffer_.write(instances_);
    if (!skins.rows.empty()) {
        bone_buffer_.write(skins.rows);
        card_.bind(unit::bones, GL_TEXTURE_BUFFER, bone_texture_.get());
        glTexBuffer(GL_TEXTURE_BUFFER, GL_RGBA32F, bone_buffer_.get());
    }
}

void Surfaces::draw(const List& list, const Item& item, const Program& program, uint32_t use,
                    bool both_sides) {
    const Batch& batch = *item.batch;
    auto* many = batch.alone ? dynamic_cast<InstancedMesh*>(batch.alone) : nullptr;
    // A negative visible_count means all copies; one that is too large is cut down, so 10 of 4
    // draws 4.
    GLsizei copies = many ? GLsizei(many->visible_count < 0
                                        ? many->instances.size()
                                        : std::min(size_t(many->visible_count), many->instances.size()))
                          : 0;
    auto* scattered = batch.alone && !many ? dynamic_cast<ScatteredMesh*>(batch.alone) : nullptr;
    if (scattered) copies = GLsizei(scattered->places.size());
    auto* emitter = batch.alone && !many && !scattered ? dynamic_cast<Emitter*>(batch.alone) : nullptr;
    if (emitter) copies = emitter->emission.amount;
    if ((many || scattered || emitter) && copies == 0) return;
    if (emitter && !particles_.bind(*emitter, eye_)) return;

    glUseProgram(program.name);
    card_.materials.bind(use);
    gl::enable(GL_CULL_FACE, !both_sides && !item.both_sides);
    form_.use(item.surface->form, emitter     ? VertexForm::particles
                                  : many      ? VertexForm::copies
                                  : scattered ? VertexForm::places
                                              : VertexForm::objects);
    glBindVertexBuffer(VertexForm::kVertices, item.surface->vertices, 0, item.surface->vertex_bytes);
    if (item.surface->form == CardSurface::Form::skinned)
        glBindVertexBuffer(VertexForm::kSkin, const_cast<gl::Buffer&>(item.surface->skin).get(), 0, 24);
    // The binding itself starts at the item's first object, so the draw call needs no base
    // instance.
    glBindVertexBuffer(VertexForm::kObjects, instance_buffer_.get(),
                       GLintptr(list.offset + item.first * sizeof(Instance)), sizeof(Instance));
    if (many) glBindVertexBuffer(VertexForm::kCopies, copies_.get(*many), 0, sizeof(InstancedMesh::Instance));
    if (scattered) glBindVertexBuffer(VertexForm::kPlaces, copies_.get(*scattered), 0, sizeof(Vec4));
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, item.surface->indices);

    const CardSurface::Level& level = level_of(*item.surface, item.level);
    GLsizei drawn = many || scattered || emitter ? copies : GLsizei(item.count);
    glDrawElementsInstancedBaseVertex(GL_TRIANGLES, level.count, item.surface->index_type,
                                      reinterpret_cast<const void*>(level.offset), drawn,
                                      item.surface->first_vertex);
    count_call();
    count(item, 1, drawn);
}

void Surfaces::count_call() {
    if (++card_.stats.draw_calls % 16 == 0)
        Window::keep_alive();  // the first ones of a scene can take seconds
}

// Triangles count for each copy, objects by the run: a level of 36 indices with 10 copies adds 12
// * 10 = 120 triangles.
void Surfaces::count(const Item& item, int calls, GLsizei copies) {
    const int triangles = level_of(*item.surface, item.level).count / 3 * copies;
    card_.stats.objects += int(item.count);
    card_.stats.triangles += triangles;
    if (!card_.shares) return;
    const MeshPtr& mesh = item.batch->mesh;
    DrawnShares::Share& share = card_.shares->shares[{
        std::string(card_.shares->pass), mesh && !mesh->name.empty() ? mesh->name : item.material->program}];
    share.draw_calls += calls;
    share.objects += int(item.count);
    share.triangles += triangles;
}

// Whether they differ in nothing but their meshes and places. Each of them shares its buffers with others.
bool Surfaces::alike(const Item& a, const Item& b, bool depth) const {
    // Whether a joins is not asked, since draw_solid_items() does so before it compares. Levels
    // may differ, as each item keeps its own range of indices. The depth test must agree because
    // it is set once for the whole call.
    return b.joins &&
           (depth ? a.depth == b.depth && a.depth_use == b.depth_use
                  : a.color == b.color && a.color_use == b.color_use) &&
           a.both_sides == b.both_sides && a.material->depth_test == b.material->depth_test;
}

// The items must be alike and share their vertex and index buffers, since the state of the first
// one is used for all. first_command is the place of their first command in the command buffer.
void Surfaces::draw_together(const List& list, std::span<const Item> items, const Program& program,
                             uint32_t use, bool both_sides, size_t first_command) {
    const Item& one = items.front();
    glUseProgram(program.name);
    card_.materials.bind(use);
    gl::enable(GL_CULL_FACE, !both_sides && !one.both_sides);
    form_.use(one.surface->form, VertexForm::objects);
    glBindVertexBuffer(VertexForm::kVertices, one.surface->vertices, 0, one.surface->vertex_bytes);
    // The card adds each command's first_object to the start of this binding, so it begins at the
    // list and not at an item.
    glBindVertexBuffer(VertexForm::kObjects, instance_buffer_.get(), GLintptr(list.offset), sizeof(Instance));
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, one.surface->indices);
    if (card_.kind == RenderKind::phone) {  // a call for each, but nothing else between them
        for (const Item& it : items) {
            glBindVertexBuffer(VertexForm::kObjects, instance_buffer_.get(),
                               GLintptr(list.offset + it.first * sizeof(Instance)), sizeof(Instance));
            const CardSurface::Level& level = level_of(*it.surface, it.level);
            glDrawElementsInstancedBaseVertex(GL_TRIANGLES, level.count, it.surface->index_type,
                                              reinterpret_cast<const void*>(level.offset), GLsizei(it.count),
                                              it.surface->first_vertex);
            count_call();
            count(it, 1, GLsizei(it.count));
        }
        return;
    }
    // With an indirect buffer the pointer is a distance in bytes: a Command has five numbers of 4
    // bytes, so command 3 starts at byte 60. The stride of 0 means that they follow each other
    // without gaps.
    glMultiDrawElementsIndirect(GL_TRIANGLES, one.surface->index_type,
                                reinterpret_cast<const void*>(first_command * sizeof(Command)),
                                GLsizei(items.size()), 0);
    count_call();
    for (const Item& it : items) count(it, &it == &one, GLsizei(it.count));
}

// Neighbours in the list that are alike go in one call for each pair of buffers that their meshes share.
template <class Begin>
void Surfaces::draw_solid_items(List& list, bool depth, bool both_sides, Begin begin) {
    // The first round finds the groups and collects their commands, the second draws them, so the
    // command buffer is written once for the pass. The callback sets the state by the material of
    // a group's first item, and the group is skipped when it returns false. Sorting changes the
    // list itself, so a later pass starts from the new order.
    const std::span<Item> all = list.solid;
    std::vector<size_t> ends;
    commands_.clear();
    auto buffers = [](const Item& it) { return std::pair(it.surface->vertices, it.surface->indices); };
    for (size_t i = 0; i < all.size();) {
        size_t end = i + 1;
        if (all[i].joins)
            while (end < all.size() && alike(all[i], all[end], depth)) ++end;
        // Items with the same buffers must be neighbours to go together. Buffers 1, 2, 1 become 1,
        // 1, 2, which gives one group of two and one of a single item. For two items the order
        // makes no difference to the groups.
        if (end > i + 2) std::ranges::stable_sort(all.subspan(i, end - i), {}, buffers);
        while (i < end) {
            const size_t first = i++;
            while (i < end && buffers(all[i]) == buffers(all[first])) ++i;
            for (size_t k = first; k < i && i > first + 1; ++k) {
                const CardSurface& surface = *all[k].surface;
                const CardSurface::Level& level = level_of(surface, all[k].level);
                // The card wants the first index as a number, not in bytes: 600 bytes into 16-bit
                // indices is index 300.
                commands_.push_back({GLuint(level.count), all[k].count,
                                     GLuint(level.offset / (surface.index_type == GL_UNSIGNED_SHORT ? 2 : 4)),
                                     surface.first_vertex, all[k].first});
            }
            ends.push_back(i);
        }
    }
    if (!commands_.empty() && card_.kind == RenderKind::desktop) command_buffer_.write(commands_);
    size_t first = 0, command = 0;
    for (size_t end : ends) {
        const std::span<const Item> items = all.subspan(first, end - first);
        const Item& one = items.front();
        first = end;
        const Program& program = depth ? *one.depth : *one.color;
        const uint32_t use = depth ? one.depth_use : one.color_use;
        const size_t at = command;
        // The commands of a skipped group are in the buffer as well, so the count moves on before
        // the callback can refuse.
        if (items.size() > 1) command += items.size();
        if (!begin(*one.material)) continue;
        if (items.size() > 1)
            draw_together(list, items, program, use, both_sides, at);
        else
            draw(list, one, program, use, both_sides);
    }
}

// Things that ignore depth leave none here, or they would hide what is drawn after them.
void Surfaces::draw_depth(size_t number, bool both_sides) {
    glEnable(GL_DEPTH_TEST);
    glDepthMask(GL_TRUE);
    glDisable(GL_BLEND);
    draw_solid_items(lists_[number], true, both_sides,
                     [](const Material& material) { return material.depth_test; });
}

void Surfaces::draw_solid(size_t number, bool depth_known) {
    glDisable(GL_BLEND);
    draw_solid_items(lists_[number], false, false, [&](const Material& material) {
        gl::enable(GL_DEPTH_TEST, material.depth_test);
        // After draw_depth() the depth is already there and need not be written again.
        glDepthMask(!depth_known);
        return true;
    });
    // Clearing a depth buffer obeys this mask too, so it must not stay off.
    glDepthMask(GL_TRUE);
}

void Surfaces::draw_blended(size_t number, bool keeps_alpha) {
    const List& list = lists_[number];
    glEnable(GL_BLEND);
    // Transparent surfaces are tested against the solid ones but write no depth, so they do not
    // cut each other away.
    glDepthMask(GL_FALSE);
    for (const Item& item : list.blended) {
        const Material& material = *item.material;
        gl::enable(GL_DEPTH_TEST, material.depth_test);
        bool additive = item.batch->blend == Blend::additive;
        // Additive light leaves the target's alpha as it is. With keeps_alpha, coverage adds up:
        // 0.5 over 0.5 gives 0.5 + 0.5 * 0.5 = 0.75. Otherwise the old alpha is multiplied by one
        // minus the new: 0.25 over 1 leaves 0.75.
        glBlendFuncSeparate(GL_SRC_ALPHA, additive ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA,
                            additive || !keeps_alpha ? GL_ZERO : GL_ONE,
                            additive ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
        draw(list, item, *item.color, item.color_use);
    }
    glDepthMask(GL_TRUE);
    glDisable(GL_BLEND);
}

}  // namespace engine
