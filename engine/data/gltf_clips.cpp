/*
 * Turns one glTF animation into a clip with one track for each named node that it moves. Each
 * channel's sampler becomes a list of keys, with curves cut into straight pieces, and goes to the
 * position, rotation or scale of its node's track. The mirroring of the tree is applied last, once
 * for each track, when all channels are in.
 */
#include "engine/data/gltf_clips.h"

#include <unordered_map>

namespace engine {
namespace {

constexpr size_t kKeyBytes = 32;

template <class T>
Result<Keys<T>> read_keys(GltfFile& file, const tinygltf::AnimationSampler& from) {
    constexpr bool kTurns = std::is_same_v<T, Quat>;
    Result<GltfRows> times = file.rows(from.input, 1), values = file.rows(from.output, kTurns ? 4 : 3);
    if (!times) return Error{times.why()};
    if (!values) return Error{values.why()};
    bool curved = from.interpolation == "CUBICSPLINE";  // each value stands between its two slopes
    size_t count = times->count(), each = curved ? 3 : 1;
    // A curved key takes three rows, so 10 rows are enough for 10 / 3 = 3 keys.
    if (values->count() / each < count) return damaged("a clip with too few values");
    if (!file.afford(count * kKeyBytes)) return damaged("an absurd number of keys");

    Keys<T> out;
    out.stepped = from.interpolation == "STEP";
    out.times.reserve(count), out.values.reserve(count);
    auto row = [&](size_t i) { return kTurns ? values->vec4(i) : Vec4(values->vec3(i), 0); };
    auto add = [&](float time, Vec4 value) {
        out.times.push_back(time);
        if constexpr (kTurns) {
            out.values.push_back(quat_of(value));
        } else {
            out.values.push_back(Vec3(value));
        }
    };
    for (size_t i = 0; i < count; ++i) {
        float time = times->real(i, 0);
        // The middle row of three is the value: key 2 of a curve is in row 2 * 3 + 1 = 7. Without
        // slopes each / 2 is 0.
        Vec4 value = row(i * each + each / 2);
        if (!finite(time) || !finite(value)) return damaged("a key without a value");
        // Equal times pass, which lets a value jump at one moment.
        if (!out.times.empty() && time < out.times.back()) return damaged("keys out of order");
        if (curved && i > 0) {  // straight pieces of a thirtieth of a second
            float before = times->real(i - 1, 0), span = time - before;
            // Half a second gives 15 pieces, so 14 keys between the two ends. Equal times give 0
            // pieces and add nothing between.
            int pieces = int(std::min(std::ceil(span * 30), 256.0f));
            if (!file.afford(size_t(std::max(pieces, 0)) * kKeyBytes))
                return damaged("an absurd number of keys");
            // For key 1 these are rows 1, 2 and 3: the value before, the slope leaving it and the
            // slope arriving here. Slopes are per second, hence the span.
            Vec4 start = row(i * 3 - 2), leaving = row(i * 3 - 1) * span, arriving = row(i * 3) * span;
            for (int k = 1; k < pieces; ++k) {
                float t = float(k) / float(pieces), t2 = t * t, t3 = t2 * t;
                // Halfway, at t = 0.5, the weights are 0.5, 0.125, 0.5 and -0.125.
                Vec4 v = start * (2 * t3 - 3 * t2 + 1) + leaving * (t3 - 2 * t2 + t) +
                         value * (3 * t2 - 2 * t3) + arriving * (t3 - t2);
                if (finite(v)) add(before + span * t, v);
            }
        }
        add(time, value);
    }
    return out;
}

// The same motion seen within something mirrored, whose own mirroring has been taken out.
void mirror(Track& track, Vec3 axes) {
    // With axes of (-1, 1, 1) turn is -1, so x keeps its sign while y and z change theirs.
    float turn = axes.x * axes.y * axes.z;
    for (Vec3& p : track.position.values) p *= axes;
    for (Quat& q : track.rotation.values)
        q = Quat(q.w, q.x * axes.x * turn, q.y * axes.y * turn, q.z * axes.z * turn);
    for (Vec3& s : track.scale.values) s = glm::abs(s);
}

}  // namespace

Result<ClipPtr> read_clip(GltfFile& file, const tinygltf::Animation& from, const GltfTree& tree) {
    auto clip = std::make_shared<Clip>();
    clip->name = from.name;
    bool marked = from.extras.Has("loop") && from.extras.Get("loop").IsBool();
    clip->loop = marked && from.extras.Get("loop").Get<bool>();
    std::unordered_map<int, size_t> tracks;
    for (const tinygltf::AnimationChannel& channel : from.channels) {
        int node = channel.target_node;
        // A node below 0 means no target; it passes here and is skipped further down.
        if (node >= int(tree.names.size())) return damaged("a clip with a wrong node");
        if (channel.sampler < 0 || size_t(channel.sampler) >= from.samplers.size()) {
            return damaged("a clip with a wrong sampler");
        }
        const tinygltf::AnimationSampler& sampler = from.samplers[size_t(channel.sampler)];
        const std::string& path = channel.target_path;
        bool moves = path == "translation" || path == "rotation" || path == "scale";
        if (node < 0 || tree.names[size_t(node)].empty() || !moves) continue;

        // The map holds places in the list, not pointers, because push_back may move the tracks. A
        // second channel for the same node and path replaces the keys of the first.
        auto [known, fresh] = tracks.try_emplace(node, clip->tracks.size());
        if (fresh) clip->tracks.push_back({tree.names[size_t(node)], {}, {}, {}});
        Track& track = clip->tracks[known->second];
        std::string problem;
        auto read = [&]<class T>(Keys<T>& keys) {
            Result<Keys<T>> result = read_keys<T>(file, sampler);
            if (!result) {
                problem = result.why();
                return;
            }
            keys = std::move(*result);
            if (!keys.empty()) clip->length = std::max(clip->length, keys.times.back());
        };
        if (path == "translation") read(track.position);
        if (path == "rotation") read(track.rotation);
        if (path == "scale") read(track.scale);
        if (!problem.empty()) return Error{problem};
    }
    for (auto& [node, track] : tracks) mirror(clip->tracks[track], tree.mirrors[size_t(node)]);
    return clip;
}

}  // namespace engine
