#include <algorithm>

#include "engine/anim/anim.h"

namespace engine {

namespace {

// The keys round a moment, and how far it lies between them.
template <class T>
struct Between {
    const T *a, *b;
    float t;
};
template <class T>
Between<T> at(const Keys<T>& keys, float time) {
    auto next = std::upper_bound(keys.times.begin(), keys.times.end(), time);
    size_t j = size_t(next - keys.times.begin());
    if (j == 0) return {&keys.values.front(), &keys.values.front(), 0};
    if (j == keys.times.size()) return {&keys.values.back(), &keys.values.back(), 0};
    float span = keys.times[j] - keys.times[j - 1];
    float t = keys.stepped || span <= 0 ? 0 : (time - keys.times[j - 1]) / span;
    return {&keys.values[j - 1], &keys.values[j], t};
}

// Neighbouring keys hardly differ, and for them a straight line does.
Quat between(const Quat& a, const Quat& b, float t) {
    const float cosine = glm::dot(a, b);
    if (std::abs(cosine) < 0.9f) return glm::slerp(a, b, t);
    return glm::normalize(a * (1 - t) + b * (cosine < 0 ? -t : t));
}

// What a track says at a moment, over what stood there.
Transform sample(const Track& track, float time, const Transform& other) {
    Vec3 position = other.origin;
    if (!track.position.empty()) {
        auto k = at(track.position, time);
        position = lerp(*k.a, *k.b, k.t);
    }
    if (track.rotation.empty() && track.scale.empty()) return {other.basis, position};
    Vec3 scale = other.scale();
    if (!track.scale.empty()) {
        auto k = at(track.scale, time);
        scale = lerp(*k.a, *k.b, k.t);
    }
    Mat3 basis;
    if (track.rotation.empty()) {
        basis = orthonormalised(other.basis);
    } else {
        auto k = at(track.rotation, time);
        basis = glm::mat3_cast(between(*k.a, *k.b, k.t));
    }
    for (int i = 0; i < 3; ++i) basis[i] *= scale[i];
    return {basis, position};
}

Transform mixed(const Transform& a, const Transform& b, float share) {
    const Vec3 from = a.scale(), to = b.scale(), scale = lerp(from, to, share);
    Mat3 one = a.basis, other = b.basis;
    for (int i = 0; i < 3; ++i) one[i] /= std::max(from[i], 1e-12f), other[i] /= std::max(to[i], 1e-12f);
    Transform out{glm::mat3_cast(between(glm::quat_cast(one), glm::quat_cast(other), share)),
                  lerp(a.origin, b.origin, share)};
    for (int i = 0; i < 3; ++i) out.basis[i] *= scale[i];
    return out;
}

constexpr size_t kMostFading = 4;  // clips

Track held_at(const Transform& pose) {
    return {{},
            {{0}, {pose.origin}},
            {{0}, {glm::quat_cast(orthonormalised(pose.basis))}},
            {{0}, {pose.scale()}}};
}

template <class Targets, class Target>
bool moves_same(const Targets& all, const Target& it) {
    return std::ranges::any_of(all, [&](const Target& other) {
        return other.skeleton == it.skeleton && other.bone == it.bone && other.node == it.node;
    });
}

}  // namespace

void ClipPlayer::enter() { game().state<Animation>().players.push_back(this); }
void ClipPlayer::leave() { std::erase(game().state<Animation>().players, this); }

ClipPtr ClipPlayer::find(std::string_view clip) const {
    for (const ClipPtr& it : clips)
        if (it->short_name() == clip || it->name == clip) return it;
    return nullptr;
}

bool ClipPlayer::play(std::string_view name, float blend, float speed) {
    if (now_.clip && name == current_name_ && !ended_) {
        now_.speed = speed;
        paused_ = false;
        return true;
    }
    ClipPtr clip = find(name);
    if (!clip) return false;
    bool fades = now_.clip && blend > 0;
    if (!fades) fading_.clear();
    if (fades && now_.weight > 0) {  // or nothing of it has been seen
        // Somebody who changes direction all the time would pile up clips: the pose that they have come to is one again.
        if (fading_.size() >= kMostFading) {
            auto pose = std::make_shared<Clip>();
            Layer held{pose, 0, 1, 1, 0, {}};
            fading_.push_back(std::move(now_));
            for (const Layer& layer : fading_)
                for (const Target& it : layer.targets)
                    if ((it.skeleton || it.node) && !moves_same(held.targets, it)) held.targets.push_back(it);
            pose->tracks.reserve(held.targets.size());
            for (Target& it : held.targets)
                it.track = &pose->tracks.emplace_back(
                    held_at(it.skeleton ? it.skeleton->clip_pose_[size_t(it.bone)] : it.node->local()));
            fading_.clear();
            now_ = std::move(held);
        }
        fading_.push_back(std::move(now_));
    }
    now_ = {clip, speed < 0 ? clip->length : 0, speed, fades ? 0.0f : 1.0f, blend, {}};
    current_name_ = name;
    paused_ = ended_ = false;
    bind(now_);
    if (!fades) apply_all();  // or a model that has just been made would stand in its rest pose for a frame
    return true;
}

void ClipPlayer::stop() {
    now_ = {};
    fading_.clear();
    current_name_.clear();
}

void ClipPlayer::bind(Layer& layer) const {
    if (!parent()) return;
    auto skeletons = parent()->find_all<Skeleton>();
    if (auto* above = dynamic_cast<Skeleton*>(parent())) skeletons.insert(skeletons.begin(), above);
    for (const Track& track : layer.clip->tracks) {
        Target target{&track, {}, -1, {}};
        for (Skeleton* skeleton : skeletons) {
            target.bone = skeleton->find_bone(track.node);
            if (target.bone < 0) continue;
            target.skeleton = skeleton;
            break;
        }
        if (target.bone < 0) target.node = parent()->find<Placed>(track.node);
        if (target.skeleton || target.node) layer.targets.push_back(target);
    }
}

bool ClipPlayer::Layer::advance(float dt) {
    time += dt * speed;
    float length = clip->length;
    if (time >= 0 && time <= length) return true;
    if (!clip->loop || length <= 0) {
        time = std::clamp(time, 0.0f, length);
        return false;
    }
    time = std::fmod(time, length);
    if (time < 0) time += length;
    return true;
}

void ClipPlayer::apply(const Layer& layer, float weight) {
    for (const Target& target : layer.targets) {
        if (Skeleton* skeleton = target.skeleton.get()) {
            if (skeleton->frozen) continue;
            Transform& pose = skeleton->clip_pose_[size_t(target.bone)];
            Transform fresh = sample(*target.track, layer.time, skeleton->rest(target.bone));
            pose = weight >= 1 ? fresh : mixed(pose, fresh, weight);
        } else if (Placed* node = target.node.get()) {
            Transform fresh = sample(*target.track, layer.time, node->local());
            node->set_local(weight >= 1 ? fresh : blend(node->local(), fresh, weight));
        }
    }
}

void ClipPlayer::advance(float dt) {
    if (!now_.clip || paused_) return;
    ended_ = !now_.advance(dt);
    for (Layer& layer : fading_) layer.advance(dt);
    if (now_.weight < 1) now_.weight = std::min(now_.weight + dt / now_.fade, 1.0f);
    if (now_.weight >= 1) fading_.clear();
    apply_all();
}

// A clip that is cut off while it fades in keeps the share it had: poses never jump.
void ClipPlayer::apply_all() const {
    for (size_t i = 0; i < fading_.size(); ++i) apply(fading_[i], i == 0 ? 1 : fading_[i].weight);
    apply(now_, now_.weight);
}

std::vector<Object*> ClipPlayer::driven() const {
    std::vector<Object*> all;
    for (const Target& target : now_.targets) {
        Object* it = target.skeleton ? static_cast<Object*>(target.skeleton.get()) : target.node.get();
        if (it && std::find(all.begin(), all.end(), it) == all.end()) all.push_back(it);
    }
    return all;
}

void Animation::animate(float dt) {
    for (size_t i = 0; i < players.size(); ++i)
        if (!players[i]->manual && players[i]->running()) players[i]->advance(dt);
}

}  // namespace engine
