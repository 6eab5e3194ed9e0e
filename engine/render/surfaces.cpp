#include "engine/render/surfaces.h"

#include "engine/scene/window.h"

namespace engine {

namespace {

bool is_built(const Batch& batch) {
    const bool moves = batch.program && batch.program->has("vertex");
    return batch.blend == Blend::opaque && batch.material->program != "terrain" && !moves;
}

}  // namespace

void Surfaces::begin(Vec3 eye) {
    eye_ = eye;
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
    it.offset = instances_.size() * sizeof(Instance);
    instances_.insert(instances_.end(), list.instances.begin(), list.instances.end());
    for (const DrawList::Run& run : list.solid)
        if (purpose != For::roofs || is_built(*run.batch)) add_item(it.solid, run, purpose);
    if (purpose == For::picture)
        for (const DrawList::Run& run : list.blended) {
            it.soft |= run.batch->material->soft_depth > 0;
            add_item(it.blended, run, purpose);
        }
    return used_lists_++;
}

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

    uint32_t form = emitter ? Programs::particles : surface->skinned ? Programs::skinned : 0;
    if (run.dissolves) form |= Programs::dissolves;
    bool cut = batch.blend == Blend::cut_out;
    Item item{&batch, &material, surface, nullptr, nullptr, 0, 0, run.first, run.count, run.level};
    const Params* own = batch.alone ? &batch.alone->look().params : nullptr;
    if (purpose == For::picture) {
        uint32_t kind = batch.blended ? 0 : Programs::opaque | (cut ? Programs::cut_out : 0);
        item.color = &card_.programs.surface(*text, form | kind);
        item.color_use = card_.materials.use(batch.material, own, *text);
    }
    if (!batch.blended) {
        // Most depths need nothing of the material: they share one program, and so fewer changes.
        bool plain = !cut && !emitter && !text->has("vertex") && material.facing == Facing::fixed;
        item.depth = &card_.programs.surface(plain ? *standard_ : *text,
                                             form | Programs::depth_only | (cut ? Programs::cut_out : 0));
        item.depth_use = plain ? card_.materials.use(plain_, nullptr, *standard_)
                               : card_.materials.use(batch.material, own, *text);
    }
    to.push_back(item);
}

void Surfaces::add_text(std::vector<Item>& to, const DrawList::Run& run, const WorldText& text) {
    const Texts::Made& made = texts_.get(text);
    for (size_t i = 0; i < made.materials.size(); ++i) {
        const CardSurface* surface = card_.meshes.get(made.mesh, i);
        const ProgramText* program = program_text(made.materials[i]->program);
        if (!surface || !program) continue;
        uint32_t use = card_.materials.use(made.materials[i], nullptr, *program);
        to.push_back({run.batch, made.materials[i].get(), surface,
                      &card_.programs.surface(made.materials[i]->program, 0), nullptr, use, 0, run.first,
                      run.count, 0});
    }
}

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
    gl::enable(GL_CULL_FACE, !both_sides && !batch.two_sided && !item.material->two_sided);
    form_.use(item.surface->skinned, emitter     ? VertexForm::particles
                                     : many      ? VertexForm::copies
                                     : scattered ? VertexForm::places
                                                 : VertexForm::objects);
    glBindVertexBuffer(VertexForm::kVertices, const_cast<gl::Buffer&>(item.surface->vertices).get(), 0, 44);
    if (item.surface->skinned)
        glBindVertexBuffer(VertexForm::kSkin, const_cast<gl::Buffer&>(item.surface->skin).get(), 0, 24);
    glBindVertexBuffer(VertexForm::kObjects, instance_buffer_.get(),
                       GLintptr(list.offset + item.first * sizeof(Instance)), sizeof(Instance));
    if (many) glBindVertexBuffer(VertexForm::kCopies, copies_.get(*many), 0, sizeof(InstancedMesh::Instance));
    if (scattered) glBindVertexBuffer(VertexForm::kPlaces, copies_.get(*scattered), 0, sizeof(Vec4));
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, const_cast<gl::Buffer&>(item.surface->indices).get());

    const CardSurface::Level& level =
        item.surface->levels[size_t(std::min(item.level, int(item.surface->levels.size()) - 1))];
    GLsizei drawn = many || scattered || emitter ? copies : GLsizei(item.count);
    glDrawElementsInstanced(GL_TRIANGLES, level.count, item.surface->index_type,
                            reinterpret_cast<const void*>(level.offset), drawn);
    if (++card_.stats.draw_calls % 16 == 0)
        Window::keep_alive();  // the first ones of a scene can take seconds
    card_.stats.objects += int(item.count);
    card_.stats.triangles += level.count / 3 * drawn;
}

void Surfaces::draw_depth(size_t number, bool both_sides) {
    const List& list = lists_[number];
    glEnable(GL_DEPTH_TEST);
    glDepthMask(GL_TRUE);
    glDisable(GL_BLEND);
    for (const Item& item : list.solid)
        if (item.material->depth_test) draw(list, item, *item.depth, item.depth_use, both_sides);
}

void Surfaces::draw_solid(size_t number, bool depth_known) {
    const List& list = lists_[number];
    glDisable(GL_BLEND);
    for (const Item& item : list.solid) {
        const Material& material = *item.material;
        gl::enable(GL_DEPTH_TEST, material.depth_test);
        glDepthMask(!depth_known);
        draw(list, item, *item.color, item.color_use);
    }
    glDepthMask(GL_TRUE);
}

void Surfaces::draw_blended(size_t number, bool keeps_alpha) {
    const List& list = lists_[number];
    glEnable(GL_BLEND);
    glDepthMask(GL_FALSE);
    for (const Item& item : list.blended) {
        const Material& material = *item.material;
        gl::enable(GL_DEPTH_TEST, material.depth_test);
        bool additive = item.batch->blend == Blend::additive;
        glBlendFuncSeparate(GL_SRC_ALPHA, additive ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA,
                            additive || !keeps_alpha ? GL_ZERO : GL_ONE,
                            additive ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
        draw(list, item, *item.color, item.color_use);
    }
    glDepthMask(GL_TRUE);
    glDisable(GL_BLEND);
}

}  // namespace engine
