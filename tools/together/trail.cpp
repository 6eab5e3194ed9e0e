/*
 * Each step feeds two records that do not depend on each other: crumbs for the way back, and a
 * clock that runs near one anchor and becomes a halt when it ends.
 */
#include "tools/together/trail.h"

#include <utility>

namespace game {

void Trail::step(Vec3 here, std::optional<Vec3> toward, float dt) {
    constexpr float kStride = 1, kJump = 5, kSomeWay = 3;  // [m]
    constexpr size_t kMost = 80;
    if (!crumbs_.empty() && glm::distance(here, crumbs_.back()) > kJump)
        crumbs_.clear();  // the pilot was carried
    if (crumbs_.empty() || glm::distance(here, crumbs_.back()) > kStride) crumbs_.push_back(here);
    if (crumbs_.size() > kMost) crumbs_.erase(crumbs_.begin());

    if (glm::distance(here, around_) > kSomeWay) {
        // end() must run before around_ moves, since it files the halt under the old place.
        end();
        around_ = here;
    } else if (toward) {
        waits_ += dt, toward_ = *toward;
    }
}

void Trail::end() {
    if (waits_ > PATIENCE) halts.push_back({waits_, around_, toward_});
    waits_ = 0;
}

std::vector<Vec3> Trail::back(float way) const {
    std::vector<Vec3> path;
    for (size_t i = crumbs_.size(); i-- > 0 && way > 0;) {
        if (!path.empty()) way -= glm::distance(path.back(), crumbs_[i]);
        path.push_back(crumbs_[i]);
    }
    return path;
}

}  // namespace game
