/*
 * Shares a small pool of reflection probes among the rooms near the camera. create takes over the
 * list of spots, ready makes the probes hidden, and frame calls place every RECHECK seconds to
 * move them. Without a display the pool stays empty and frame does nothing.
 */
#include "game/worldkit/interior_probes.h"

#include <algorithm>

#include "engine/scene/graphics.h"

namespace game {

InteriorProbes& InteriorProbes::create(Object& parent, std::vector<InteriorSpot> spots) {
    auto made = make<InteriorProbes>();
    made->name = "SondasInteriores";
    made->spots_ = std::move(spots);
    return parent.add(std::move(made));
}

void InteriorProbes::ready() {
    if (!Graphics::has_display()) return;
    for (int i = 0; i < POOL; ++i) {
        auto it = make<ReflectionProbe>();
        it->set_visible(false);
        probes_.push_back({&add(std::move(it))});
    }
}

void InteriorProbes::frame(float dt) {
    next_ -= dt;
    const Ref<Camera>& camera = Graphics::of_current().camera;
    // The timer is not wound up again while there is no camera, so the probes are placed in the
    // first frame that has one.
    if (next_ > 0 || probes_.empty() || !camera) return;
    next_ = RECHECK;
    place(camera->world_position());
}

std::vector<int> InteriorProbes::nearest(Vec3 eye) const {
    auto away = [&](int spot) { return glm::distance(spots_[size_t(spot)].at.origin, eye); };
    std::vector<int> found;
    for (int i = 0; i < int(spots_.size()); ++i)
        if (away(i) < RANGE) found.push_back(i);
    std::ranges::stable_sort(found, {}, away);
    if (found.size() > POOL) found.resize(POOL);
    return found;
}

// A probe whose spot is still wanted stays there, since each move costs a new picture.
void InteriorProbes::place(Vec3 eye) {
    constexpr float kEyes = 1.4f, kLeastReach = 8;  // [m]
    std::vector<int> wanted = nearest(eye);
    // Erasing does two things: a spot that has its probe leaves the list, and a probe whose spot
    // was not on it becomes free. With probes at 3 and 5 and spots 5 and 7 wanted, 5 stays and the
    // other moves to 7.
    for (Probe& probe : probes_)
        if (std::erase(wanted, probe.spot) == 0) probe.spot = -1;
    for (size_t i = probes_.size(); i-- > 0;) {
        Probe& probe = probes_[i];
        if (probe.spot >= 0) continue;
        probe.it->set_visible(!wanted.empty());
        if (wanted.empty()) continue;
        probe.spot = wanted.front();
        wanted.erase(wanted.begin());
        const InteriorSpot& room = spots_[size_t(probe.spot)];
        probe.it->set_world(room.at);
        probe.it->size = room.size;
        // Counted from the middle of the room: at 3 m high this is -0.1, which is 1.4 m above the
        // floor.
        probe.it->taken_from = {0, -room.size.y / 2 + kEyes, 0};
        probe.it->reach = std::max(glm::length(room.size), kLeastReach);
    }
}

}  // namespace game
