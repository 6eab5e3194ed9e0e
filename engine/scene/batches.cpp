// Which drawables share what: batches by mesh, surface and material, in the order of drawing.
#include <algorithm>
#include <tuple>

#include "engine/data/shadow_levels.h"
#include "engine/scene/light.h"
#include "engine/scene/particles.h"
#include "engine/scene/program_text.h"
#include "engine/scene/world_inside.h"

namespace engine {

namespace {
// Only says how texts are sorted; the renderer makes their own.
const MaterialPtr& text_material(bool over_everything) {
    static const MaterialPtr both[2] = {std::make_shared<Material>(), std::make_shared<Material>()};
    both[0]->program = both[1]->program = "world_text";
    both[1]->priority = 100;
    return both[over_everything];
}
}  // namespace

// The renderer changes the program, the sides and the form of the vertices between the depths of two meshes.
VisualWorld::Inside::DepthForm VisualWorld::Inside::depth_form_of(const Batch& it) {
    constexpr uint8_t kOwnProgram = 4, kTwoSided = 2, kBare = 1;
    DepthForm form;
    if (it.blend == Blend::cut_out || (it.program && it.program->has("vertex")) ||
        it.material->facing != Facing::fixed || dynamic_cast<Emitter*>(it.alone))
        form.kind = kOwnProgram;
    if (it.two_sided) form.kind |= kTwoSided;
    if (!it.mesh || it.surface >= it.mesh->surfaces.size()) return form;
    const Surface& surface = it.mesh->surfaces[it.surface];
    if (surface.uv.empty() && surface.bones_per_vertex == 0) form.kind |= kBare;
    if (form.kind & kOwnProgram) return form;
    for (size_t i = 0; i < surface.levels.size() && form.levels < DepthForm::kLevels; ++i)
        if (is_for_shadows(surface.levels[i])) {
            if (form.levels == 0) form.first = uint8_t(i + 1);
            form.errors[form.levels++] = shadow_error(surface.levels[i]);
        }
    return form;
}

void VisualWorld::Inside::add_parts(Drawable& it, const MeshPtr& mesh, Place& place) {
    const Drawable::Look& look = it.look();
    static const MaterialPtr plain = std::make_shared<Material>();
    bool own_shape = !dynamic_cast<MeshObject*>(&it);
    Drawable* alone = own_shape || !look.params.empty() || look.transparency > 0 ? &it : nullptr;
    size_t surfaces = mesh ? mesh->surfaces.size() : 1;  // emitters and texts bring their own
    for (size_t s = 0; s < surfaces; ++s) {
        MaterialPtr material = look.material;
        if (!material && s < look.surface_materials.size()) material = look.surface_materials[s];
        if (!material && mesh) material = mesh->surfaces[s].material;
        if (!material)
            if (auto* emitter = dynamic_cast<Emitter*>(&it)) material = emitter->emission.material;
        if (auto* text = dynamic_cast<WorldText*>(&it)) material = text_material(text->over_everything);
        if (!material) material = plain;
        auto add = [&](const MaterialPtr& m) {
            add_part(place, {mesh.get(), m.get(), alone, uint32_t(s)}, mesh, m, alone);
        };
        for (MaterialPtr m = material; m; m = m->next_pass) add(m);
        if (look.overlay) add(look.overlay);
    }
}

void VisualWorld::Inside::add_part(Place& place, const Key& key, const MeshPtr& mesh,
                                   const MaterialPtr& material, Drawable* alone) {
    auto [found, made] = batch_of.try_emplace(key, 0);
    if (made) {
        if (free_batches.empty()) {
            found->second = uint32_t(batches.size());
            batches.emplace_back();
        } else {
            found->second = free_batches.back();
            free_batches.pop_back();
        }
        Batch& batch = batches[found->second];
        batch = {mesh, key.surface, material, alone};
        const ProgramText* text = batch.program = program_text(material->program);
        batch.blend = text ? text->modes.blend(*material) : material->blend;
        batch.two_sided = material->two_sided || (text && text->modes.two_sided);
        if (alone && alone->look().transparency > 0 && batch.blend != Blend::additive)
            batch.blend = Blend::alpha;
        batch.blended = batch.blend == Blend::alpha || batch.blend == Blend::additive;
        if (mesh && key.surface < mesh->surfaces.size())
            for (const Surface::Level& level : mesh->surfaces[key.surface].levels)
                if (batch.levels < Batch::kLevels && !is_for_shadows(level))
                    batch.errors[batch.levels++] = level.error;
        depth_forms.resize(batches.size());
        depth_forms[found->second] = depth_form_of(batch);
        if (!batch.blended) {
            order.push_back(found->second);
            order_stale = true;
        }
    }
    ++batches[found->second].users;
    uint32_t part = free_part;
    if (part == kEnd) {
        part = uint32_t(parts.size());
        parts.emplace_back();
    } else {
        free_part = parts[part].next;
    }
    parts[part] = {found->second, place.parts};
    place.parts = part;
}

void VisualWorld::Inside::drop_parts(Place& place) {
    for (uint32_t part = place.parts; part != kEnd;) {
        uint32_t next = parts[part].next, number = parts[part].batch;
        Batch& batch = batches[number];
        if (--batch.users == 0) {
            order_stale |= !batch.blended;
            batch_of.erase(Key{batch.mesh.get(), batch.material.get(), batch.alone, batch.surface});
            batch = {};
            free_batches.push_back(number);
        }
        parts[part].next = free_part;
        free_part = part;
        part = next;
    }
    place.parts = kEnd;
}

void VisualWorld::Inside::sort_batches() {
    std::erase_if(order, [&](uint32_t b) { return batches[b].users == 0 || batches[b].blended; });
    std::sort(order.begin(), order.end(), [&](uint32_t a, uint32_t b) {
        const Batch &x = batches[a], &y = batches[b];
        return std::tie(depth_forms[a].kind, x.program, x.material, x.mesh, a) <
               std::tie(depth_forms[b].kind, y.program, y.material, y.mesh, b);
    });
    order.erase(std::unique(order.begin(), order.end()), order.end());  // a number may have been used again
    buckets = 0;
    bucket_owner.clear();
    for (uint32_t b : order) {
        batches[b].position = buckets;
        buckets += uint32_t(batches[b].levels + depth_forms[b].levels) * 2;
        bucket_owner.resize(buckets, b);
    }
    order_stale = false;
}

}  // namespace engine
