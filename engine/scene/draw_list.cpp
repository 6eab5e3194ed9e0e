#include "engine/scene/draw_list.h"

#include <algorithm>
#include <bit>
#include <cstring>

#include "engine/scene/world_inside.h"

namespace engine {

uint32_t PosedSkins::first_bone(const MeshObject& object) {
    auto [found, made] = first_.try_emplace(&object, uint32_t(rows.size() / 3));
    if (!made) return found->second;
    const Skeleton* skeleton = object.skeleton();
    const auto& binds = object.skin()->binds;
    for (size_t i = 0; i < binds.size(); ++i) {
        int bone = object.skin_bones()[i];
        Transform t = bone < 0 ? Transform() : skeleton->in_skeleton(bone) * binds[i].mesh_to_bone;
        for (int r = 0; r < 3; ++r)
            rows.emplace_back(t.basis[0][r], t.basis[1][r], t.basis[2][r], t.origin[r]);
    }
    return found->second;
}

Instance DrawList::instance(const VisualWorld::Seen& seen, Vec3 eye, PosedSkins& skins) const {
    Instance it;
    std::memcpy(it.rows, seen.place->rows, sizeof it.rows);
    for (int r = 0; r < 3; ++r) it.rows[r * 4 + 3] -= eye[r];
    it.layers = float(seen.bits & draw_layers::all.bits);
    it.fade = seen.fade;
    it.alpha = seen.bits & VisualWorld::kTranslucent ? 1 - seen.place->drawable->look().transparency : 1;
    it.first_bone = 0;
    if (seen.bits & VisualWorld::kSkinned) {
        const auto& object = static_cast<const MeshObject&>(*seen.place->drawable);
        if (object.skeleton()) it.first_bone = float(skins.first_bone(object));
    }
    return it;
}

void DrawList::fill(const VisualWorld& world, const VisualWorld::Sight& sight, Vec3 eye, Detail detail,
                    PosedSkins& skins, std::span<const Vec4> within) {
    VisualWorld::Inside& in = *world.inside_;
    in.look(sight, within, seen_);
    solid.clear(), blended.clear(), entries_.clear(), far_.clear();
    counts_.resize(in.buckets);
    nearness_.resize(in.buckets);
    touched_.resize(in.buckets / 64 + 1);

    // Each part goes to the bucket of its batch, level and kind. Buckets stand in the order of drawing, so
    // counting them does what sorting would.
    float error_a_metre = detail.pixels > 0 ? detail.error / detail.pixels : 0;
    for (uint32_t i = 0; i < seen_.size(); ++i) {
        const VisualWorld::Seen& seen = seen_[i];
        constexpr float kTouches = 0.05f;  // [m]
        const float nearness = seen.place->scale / std::max(in.nearest[i], kTouches);
        for (uint32_t p = seen.place->parts; p != in.kEnd; p = in.parts[p].next) {
            const uint32_t number = in.parts[p].batch;
            const Batch& batch = in.batches[number];
            if (batch.blended) {
                far_.push_back({&batch, seen.distance, nearness, i});
                continue;
            }
            int level = 0;
            float allowed = std::max((detail.parallel ? 1 : in.nearest[i]) * error_a_metre, detail.least);
            while (level + 1 < batch.levels && batch.errors[level + 1] * seen.place->scale <= allowed)
                ++level;
            if (sight.shadow_casters) {
                const VisualWorld::Inside::DepthForm& form = in.depth_forms[number];
                for (int k = 0; k < form.levels && form.errors[k] * seen.place->scale <= allowed; ++k)
                    level = batch.levels + k;
            }
            uint32_t bucket = batch.position + uint32_t(level) * 2 + (seen.fade != 1);
            if (counts_[bucket]++ == 0) touched_[bucket / 64] |= uint64_t(1) << (bucket % 64);
            nearness_[bucket] = std::max(nearness_[bucket], nearness);
            entries_.push_back({bucket, i});
        }
    }

    uint32_t first = 0;
    for (size_t word = 0; word < touched_.size(); ++word)
        for (uint64_t bits = std::exchange(touched_[word], 0); bits; bits &= bits - 1) {
            uint32_t bucket = uint32_t(word) * 64 + uint32_t(std::countr_zero(bits));
            const uint32_t number = in.bucket_owner[bucket];
            const Batch& batch = in.batches[number];
            const uint32_t offset = bucket - batch.position;
            int level = int(offset / 2);
            if (level >= batch.levels) level += in.depth_forms[number].first - batch.levels;
            solid.push_back({&batch, level, offset % 2 == 1, first, counts_[bucket],
                             std::exchange(nearness_[bucket], 0.0f)});
            first += std::exchange(counts_[bucket], first);
        }
    instances.resize(first + far_.size());
    for (const Entry& entry : entries_)
        instances[counts_[entry.bucket]++] = instance(seen_[entry.seen], eye, skins);
    for (const Entry& entry : entries_) counts_[entry.bucket] = 0;

    std::sort(far_.begin(), far_.end(), [](const Far& a, const Far& b) {
        int pa = a.batch->material->priority, pb = b.batch->material->priority;
        return pa != pb ? pa < pb : a.distance != b.distance ? a.distance > b.distance : a.seen < b.seen;
    });
    for (const Far& it : far_) {
        bool dissolves = seen_[it.seen].fade != 1;
        if (!blended.empty() && blended.back().batch == it.batch && blended.back().dissolves == dissolves)
            ++blended.back().count;
        else
            blended.push_back({it.batch, 0, dissolves, first, 1});
        blended.back().nearness = std::max(blended.back().nearness, it.nearness);
        instances[first++] = instance(seen_[it.seen], eye, skins);
    }
}

}  // namespace engine
