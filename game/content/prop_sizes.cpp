#include "game/content/prop_sizes.h"

#include "engine/base/cache.h"
#include "engine/base/hash.h"
#include "engine/base/jobs.h"
#include "engine/files/file_tree.h"
#include "engine/scene/resources.h"
#include "game/core/tables/props.h"

namespace game {
namespace {

using Boxes = std::map<std::string, Aabb, std::less<>>;
constexpr float kStep = 0.01f;  // [m]; nearer than this a model is what the catalogue expects

Vec3 in_steps(Vec3 v) { return glm::round(v / kStep) * kStep; }

Aabb box_of(const Prop& prop) {
    if (prop.file.empty() || !Files::exists(prop.path())) return {};
    const Aabb own = model_bounds(prop.path());
    return own.empty() ? own : own.moved_by(prop_fit(prop, own));
}

bool is_expected(const Prop& prop, const Aabb& box) {
    const Vec3 off = glm::abs(box.size() - prop.size), aside = glm::abs(box.center());
    return std::max({off.x, off.z, aside.x, aside.z}) <= kStep;
}

Boxes measure() {
    std::vector<Aabb> boxes(Prop::all.size());
    Jobs::each(boxes.size(), [&](size_t i) { boxes[i] = box_of(Prop::all[i]); });
    Boxes differ;
    for (size_t i = 0; i < boxes.size(); ++i)
        if (const Prop& prop = Prop::all[i]; !boxes[i].empty() && !is_expected(prop, boxes[i]))
            differ.emplace(prop.id, Aabb{in_steps(boxes[i].min), in_steps(boxes[i].max)});
    return differ;
}

}  // namespace

Transform prop_fit(const Prop& prop, const Aabb& own) {
    constexpr float kFar = 0.25f;     // of its size, from the middle
    constexpr float kSlender = 1.5f;  // times as high as wide: posts, trees
    const Vec3 size = glm::max(own.size(), Vec3(0.001f)), middle = own.center(),
               off = glm::abs(middle) / size;
    const float far = size.y > kSlender * std::max(size.x, size.z) ? 0.5f : kFar;
    const bool by_middle = std::max(off.x, off.z) > far;
    const Vec3 foot(by_middle ? middle.x : 0, own.min.y, by_middle ? middle.z : 0);
    const float scale = prop.size.y / size.y;
    return {Mat3(scale), -foot * scale};
}

const Boxes& measured_props() {
    static Cache<int, Boxes> made{Lifetime::run};  // made anew when packs are mounted
    return made.get(0, measure);
}

int64_t measured_fingerprint() {
    const Boxes& boxes = measured_props();
    StableHash hash;
    for (const auto& [id, box] : boxes) hash.add(id).add(box.min).add(box.max);
    return boxes.empty() ? 0 : hash.value();
}

}  // namespace game
