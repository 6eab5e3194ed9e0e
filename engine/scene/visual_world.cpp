#include "engine/scene/visual_world.h"

#include "engine/scene/light.h"
#include "engine/scene/particles.h"
#include "engine/scene/scattered.h"
#include "engine/scene/world_inside.h"

namespace engine {

namespace {

// Frames: unmoved for so long, a blended drawable is left alone until it moves again.
constexpr uint8_t kStillFrames = 12;

uint16_t decimetres(float metres) { return uint16_t(std::clamp(metres * 10, 0.0f, 65535.0f)); }

void write_rows(const Transform& t, float* rows) {
    for (int r = 0; r < 3; ++r)
        for (int c = 0; c < 4; ++c) rows[r * 4 + c] = c < 3 ? t.basis[c][r] : t.origin[r];
}

}  // namespace

VisualWorld::VisualWorld() : inside_(std::make_unique<Inside>()) {}
VisualWorld::~VisualWorld() = default;

size_t VisualWorld::drawables() const { return inside_->count; }
MeshPtr VisualWorld::next_mesh(size_t& place) const {
    const std::vector<Batch>& all = inside_->batches;
    while (place < all.size())
        if (const Batch& it = all[place++]; it.users > 0 && it.mesh) return it.mesh;
    return nullptr;
}

void VisualWorld::add(Drawable& it) {
    it.kept_ = {};
    ++inside_->count;
    changed(it, true);
}

void VisualWorld::remove(Drawable& it) {
    auto& kept = it.kept_;
    inside_->take_out(it);
    if (!inside_->occluders.empty()) std::erase(inside_->occluders, dynamic_cast<Occluder*>(&it));
    if (kept.stale_at != kept.kNone) inside_->stale[kept.stale_at] = nullptr;
    if (kept.restless_at != kept.kNone) inside_->restless[kept.restless_at] = nullptr;
    kept = {};
    --inside_->count;
}

void VisualWorld::changed(Drawable& it, bool look) {
    auto& kept = it.kept_;
    kept.look_stale |= look;
    if (kept.stale_at != kept.kNone) return;
    kept.stale_at = uint32_t(inside_->stale.size());
    inside_->stale.push_back(&it);
}

// --- taking in what has changed ----------------------------------------------------------------------------

// The bones' box grown by the flesh round them.
Aabb VisualWorld::Inside::posed_bounds(const Skeleton& skeleton, float flesh) {
    if (std::exchange(posed, &skeleton) != &skeleton) {  // a body's meshes follow one another
        bones = {};
        for (size_t i = 0; i < skeleton.data().bones.size(); ++i)
            bones.add(skeleton.in_skeleton(int(i)).origin);
    }
    return bones.empty() ? bones : bones.grown(flesh);
}

void VisualWorld::Inside::take_in() {
    posed = nullptr;
    size_t kept = 0;
    for (Drawable* it : restless) {
        if (!it) continue;
        take_place(*it);
        if (it->kept_.still_frames > kStillFrames) {
            it->kept_.restless_at = it->kept_.kNone;
        } else {
            it->kept_.restless_at = uint32_t(kept);
            restless[kept++] = it;
        }
    }
    restless.resize(kept);

    for (Drawable* it : stale) {
        if (!it) continue;
        it->kept_.stale_at = it->kept_.kNone;
        if (std::exchange(it->kept_.look_stale, false))
            take_look(*it);
        else
            take_place(*it);
        watch(*it);
    }
    stale.clear();
    if (order_stale) sort_batches();
}

void VisualWorld::Inside::watch(Drawable& it) {
    auto* skinned = dynamic_cast<MeshObject*>(&it);
    if (!it.moves_smoothly() && !(skinned && skinned->skeleton())) return;
    it.kept_.still_frames = 0;
    if (it.kept_.restless_at != it.kept_.kNone) return;
    it.kept_.restless_at = uint32_t(restless.size());
    restless.push_back(&it);
}

void VisualWorld::Inside::take_place(Drawable& it) {
    auto& kept = it.kept_;
    if (kept.cell == kept.kNone) return;
    Cell& cell = cells[kept.cell];
    Mark mark = cell.marks[kept.at];
    Place place = cell.places[kept.at];

    const auto* skinned = mark.bits & kSkinned ? static_cast<const MeshObject*>(&it) : nullptr;
    Transform at = skinned && skinned->skeleton() ? skinned->skeleton()->drawn() : it.drawn();
    float rows[12];
    write_rows(at, rows);
    if (skinned && skinned->skeleton()) {
        kept.still_frames = 0;
    } else if (std::equal(rows, rows + 12, place.rows)) {
        if (kept.still_frames < 255) ++kept.still_frames;
        return;
    }
    std::copy(rows, rows + 12, place.rows);
    Vec3 scale = at.scale();
    place.scale = std::max({scale.x, scale.y, scale.z});

    const Aabb& fixed = it.look().fixed_bounds;
    Aabb box = !fixed.empty()                   ? fixed
               : skinned && skinned->skeleton() ? posed_bounds(*skinned->skeleton(), skinned->flesh_)
                                                : it.local_bounds();
    Aabb there = box.moved_by(at);
    mark.center = there.center();
    mark.radius = std::min(glm::length(there.size()) * 0.5f, glm::length(box.size()) * 0.5f * place.scale);
    // Large ones fill little of their ball; small ones may turn toward the eye.
    put(it, mark, place, mark.radius < kLarge || skinned ? Vec3(mark.radius) : there.size() * 0.5f);
}

void VisualWorld::Inside::take_look(Drawable& it) {
    take_out(it);
    const Drawable::Look& look = it.look();
    it.world();  // the next change of its place will be told
    if (auto* hides = dynamic_cast<Occluder*>(&it)) {
        std::erase(occluders, hides);
        if (it.visible_in_world()) occluders.push_back(hides);
        return;
    }
    if (!it.visible_in_world() || look.transparency >= 1 || it.local_bounds().empty()) return;

    auto* object = dynamic_cast<MeshObject*>(&it);
    bool skinned = object && object->skeleton() && object->skin();
    Mark mark{};
    mark.begin = look.range.begin;
    mark.end = look.range.end > 0 ? look.range.end : kInfinity;
    mark.begin_margin = decimetres(look.range.begin_margin);
    mark.end_margin = decimetres(look.range.end_margin);
    mark.bits = (look.layers & draw_layers::all).bits;
    if (look.shadow != Shadow::off) mark.bits |= kCasts;
    if (look.shadow != Shadow::only) mark.bits |= kSeen;
    if (look.range.fades) mark.bits |= kFades;
    if (look.range.magnified) mark.bits |= kMagnified;
    auto* text = dynamic_cast<WorldText*>(&it);
    if (look.never_culled || (text && text->constant_size)) mark.bits |= kAlways;
    if (look.transparency > 0) mark.bits |= kTranslucent;
    if (skinned) mark.bits |= kSkinned;

    Place place{{}, &it, kEnd, 1};
    std::fill_n(place.rows, 12, kInfinity);  // unlike any real place
    auto* many = dynamic_cast<InstancedMesh*>(&it);
    auto* emitter = dynamic_cast<Emitter*>(&it);
    auto* scattered = dynamic_cast<ScatteredMesh*>(&it);
    add_parts(it,
              object      ? object->mesh()
              : many      ? many->mesh
              : scattered ? scattered->mesh
              : emitter   ? emitter->emission.mesh
                          : nullptr,
              place);
    put(it, mark, place, Vec3(0));
    take_place(it);
}

// --- the grid ----------------------------------------------------------------------------------------------

void VisualWorld::Inside::put(Drawable& it, const Mark& mark, const Place& place, Vec3 half) {
    uint32_t to = 0;
    if (!(mark.bits & kAlways) && mark.radius < kCellSize) {
        uint64_t key = uint64_t(uint32_t(floor_i(mark.center.x / kCellSize))) << 32 |
                       uint32_t(floor_i(mark.center.z / kCellSize));
        auto [found, made] = cell_at.try_emplace(key, uint32_t(cells.size()));
        if (made) cells.emplace_back();
        to = found->second;
    }
    auto& kept = it.kept_;
    if (kept.cell != to) {
        if (kept.cell != kept.kNone) {
            cells[kept.cell].places[kept.at].parts = kEnd;  // they go on in the new cell
            take_out(it);
        }
        kept.cell = to;
        kept.at = uint32_t(cells[to].marks.size());
        cells[to].marks.push_back(mark);
        cells[to].places.push_back(place);
        cells[to].halves.push_back(half);
    } else {
        cells[to].marks[kept.at] = mark;
        cells[to].places[kept.at] = place;
        cells[to].halves[kept.at] = half;
    }
    Cell& cell = cells[to];
    cell.min = glm::min(cell.min, mark.center - mark.radius);
    cell.max = glm::max(cell.max, mark.center + mark.radius);
    cell.reach = std::max(cell.reach, mark.end);
}

void VisualWorld::Inside::take_out(Drawable& it) {
    auto& kept = it.kept_;
    if (kept.cell == kept.kNone) return;
    Cell& cell = cells[kept.cell];
    drop_parts(cell.places[kept.at]);
    if (kept.at + 1 < cell.marks.size()) {
        cell.marks[kept.at] = cell.marks.back();
        cell.places[kept.at] = cell.places.back();
        cell.halves[kept.at] = cell.halves.back();
        cell.places[kept.at].drawable->kept_.at = kept.at;
    }
    cell.marks.pop_back();
    cell.places.pop_back();
    cell.halves.pop_back();
    if (cell.marks.empty()) cell = {};
    kept.cell = kept.kNone;
}

void VisualWorld::take_in() { inside_->take_in(); }
void VisualWorld::look(const Sight& sight, std::vector<Seen>& seen) const { inside_->look(sight, {}, seen); }

void VisualWorld::Inside::look(const Sight& sight, std::span<const Vec4> within, std::vector<Seen>& seen) {
    seen.clear();
    uint32_t wanted = sight.shadow_casters ? kCasts : kSeen;
    float nearer = 1 / sight.range_scale;
    hidden.look(occluders, sight);
    nearest.clear();
    planes.assign(sight.planes, sight.planes + sight.plane_count);
    planes.insert(planes.end(), within.begin(), within.end());

    for (size_t c = 0; c < cells.size(); ++c) {
        const Cell& cell = cells[c];
        if (cell.marks.empty()) continue;
        bool whole = false;  // within all planes: its drawables need no test of their own
        if (c > 0) {
            Vec3 off = glm::max(glm::max(cell.min - sight.eye, sight.eye - cell.max), Vec3(0));
            if (glm::length(off) * nearer > cell.reach * sight.magnifies) continue;
            Vec3 center = (cell.min + cell.max) * 0.5f, half = cell.max - center;
            bool outside = false;
            whole = true;
            for (size_t p = 0; p < planes.size() && !outside; ++p) {
                const Vec4& plane = planes[p];
                float d = glm::dot(Vec3(plane), center) + plane.w, r = glm::dot(glm::abs(Vec3(plane)), half);
                outside = d < -r;
                whole &= d >= r;
            }
            if (outside || (hidden.any() && hidden.hides(center, half))) continue;
        }
        for (size_t i = 0; i < cell.marks.size(); ++i) {
            const Mark& mark = cell.marks[i];
            if (!(mark.bits & wanted) || !(mark.bits & sight.layers.bits) || mark.radius < sight.smallest)
                continue;
            Vec3 way = mark.center - sight.eye;
            float distance = std::sqrt(glm::dot(way, way)) * nearer, least = 0;
            // Through a scope it is as detailed as near by, out to where people are drawn.
            const bool scoped = mark.bits & kMagnified && distance < sight.farthest;
            float away = scoped ? distance / sight.magnifies : distance;
            if (mark.bits & kAlways)
                distance = away = 0;
            else {
                const bool says_how_far = mark.begin > 0 || mark.end < kInfinity;
                if (away > mark.end || (!says_how_far && distance - mark.radius > sight.farthest)) continue;
                bool outside = false;
                for (size_t p = 0; p < planes.size() && !whole && !outside; ++p)
                    outside = glm::dot(Vec3(planes[p]), mark.center) + planes[p].w < -mark.radius;
                if (outside) continue;
                const Vec3 half = cell.halves[i];
                if (hidden.any() && hidden.hides(mark.center, half)) continue;
                if (!sight.shadow_casters)
                    least = glm::length(glm::max(glm::abs(way) - half, Vec3(0))) * nearer;
            }
            float fade = 1;
            if (mark.bits & kFades) {
                float out = float(mark.end_margin) * 0.1f, in_margin = float(mark.begin_margin) * 0.1f;
                if (away < mark.begin - in_margin) continue;
                if (away < mark.begin)
                    fade = -(away - mark.begin + in_margin) / in_margin;
                else if (out > 0 && away > mark.end - out)
                    fade = (mark.end - away) / out;
            } else if (away < mark.begin) {
                continue;
            }
            seen.push_back({&cell.places[i], distance, fade, mark.bits});
            nearest.push_back(std::max(distance - mark.radius * nearer, least));
        }
    }
}

}  // namespace engine
