#include "standin/animals/kit/beast.h"

#include "engine/base/exact.h"
#include "standin/scenery/thing.h"

namespace standin {
namespace {

enum Bone { kTrunk, kNeck, kHead, kTail, kLegs };  // then two for each leg, in the order of Gait::strikes

Field flesh(const Beast& b) {
    std::vector<Field> parts{limb_field(b.body), limb_field(b.neck), limb_field(b.head)};
    for (const Limb& limb : {b.front, b.hind}) {
        Field leg = join(capsule_field(limb.top, limb.joint, limb.radii.x, limb.radii.y),
                         capsule_field(limb.joint, limb.foot + Vec3(0, limb.radii.z, 0), limb.radii.y * 0.92f,
                                       limb.radii.z * 0.8f),
                         b.cell * 2);
        const Vec3 foot = limb.foot;
        leg = join(leg,
                   egg_field(foot + Vec3(0, limb.radii.z * 0.8f, limb.radii.z * 0.35f),
                             {limb.radii.z * 1.1f, limb.radii.z * 0.8f, limb.radii.z * 1.35f}),
                   b.cell);
        parts.push_back(mirrored(leg));
    }
    for (size_t i = 0; i + 1 < b.tail.size(); ++i)
        parts.push_back(capsule_field(b.tail[i], b.tail[i + 1], b.tail_radius, b.tail_radius * 0.8f));
    if (b.tuft > 0) parts.push_back(egg_field(b.tail.back(), {b.tuft * 0.5f, b.tuft, b.tuft * 0.5f}));
    Field whole = join(parts, b.cell * 3.2f);
    return b.more ? join(whole, b.more, b.cell) : whole;
}

Model dressed(const Beast& b) {
    DressSettings set;
    set.image = b.image;
    set.crease = 80;
    set.bevel = 0.002f;
    set.wear_width = 0.02f;
    set.shade_reach = 0.25f;
    set.drop_hidden = false;
    set.material = "pelo";
    return dress(b.name, {{"Corpo", mesh(flesh(b), b.cell, b.triangles)}}, {b.skin}, set);
}

struct Frame {                  // degrees; against the rest
    float rise = 0, pitch = 0;  // of the trunk [m]
    Vec3 neck{0}, head{0}, tail{0};
    std::array<Vec3, 4> feet;
};

class Puppet {
public:
    explicit Puppet(const Beast& b) : b_(b), data_(std::make_shared<SkeletonData>()) {
        const Vec3 middle(0, b.hind.top.y, 0);
        at_ = {middle, b.neck.front().centre, b.head.front().centre, b.tail.front()};
        for (int leg = 0; leg < 4; ++leg) {
            const Limb& limb = leg % 2 ? b.front : b.hind;
            const Vec3 side(leg < 2 ? 1 : -1, 1, 1);
            at_.push_back(limb.top * side), at_.push_back(limb.joint * side);
            feet_[size_t(leg)] = limb.foot * side;
        }
        constexpr const char* kNames[] = {"Corpo",  "Pescoco", "Cabeca", "Rabo",    "CoxaE",  "CanelaE",
                                          "BracoE", "MaoE",    "CoxaD",  "CanelaD", "BracoD", "MaoD"};
        parent_ = {-1, kTrunk, kNeck, kTrunk};
        for (int leg = 0; leg < 4; ++leg) parent_.push_back(kTrunk), parent_.push_back(kLegs + leg * 2);
        for (size_t i = 0; i < at_.size(); ++i) {
            const Vec3 from = parent_[i] < 0 ? Vec3(0) : at_[size_t(parent_[i])];
            data_->bones.push_back({kNames[i], parent_[i], {Mat3(1), at_[i] - from}});
        }
    }

    std::vector<BoneReach> reaches() const {
        std::vector<BoneReach> all;
        auto line = [&](int bone, const std::vector<Ring>& rings, float radius) {
            for (size_t i = 0; i + 1 < rings.size(); ++i)
                all.push_back({bone, rings[i].centre, rings[i + 1].centre, radius});
        };
        line(kTrunk, b_.body, b_.body[b_.body.size() / 2].radii.x * 0.9f);
        line(kNeck, b_.neck, b_.neck.back().radii.x), line(kHead, b_.head, b_.head.front().radii.x);
        for (size_t i = 0; i + 1 < b_.tail.size(); ++i)
            all.push_back({kTail, b_.tail[i], b_.tail[i + 1], b_.tail_radius});
        for (int leg = 0; leg < 4; ++leg) {
            const auto i = size_t(kLegs + leg * 2);
            const Limb& limb = leg % 2 ? b_.front : b_.hind;
            all.push_back({int(i), lerp(at_[i], at_[i + 1], 0.25f), at_[i + 1], limb.radii.x * 0.8f});
            all.push_back({int(i) + 1, at_[i + 1], feet_[size_t(leg)], limb.radii.y * 0.8f});
        }
        return all;
    }

    Vec3 foot(int leg) const { return feet_[size_t(leg)]; }
    const SkeletonDataPtr& skeleton() const { return data_; }

    // A clip of so many moments. Only the trunk moves from its place.
    ClipPtr clip(const std::string& name, float seconds, const std::function<Frame(float)>& at) const {
        constexpr int kSteps = 32;
        auto it = std::make_shared<Clip>();
        it->name = name, it->length = seconds, it->loop = true;
        for (const engine::Bone& bone : data_->bones) it->tracks.emplace_back().node = bone.name;
        for (int step = 0; step <= kSteps; ++step) {
            const float phase = float(step) / kSteps;
            const Frame frame = at(step == kSteps ? 0 : phase);
            const std::vector<Mat3> turns = turned(frame);
            for (size_t i = 0; i < turns.size(); ++i) {
                it->tracks[i].rotation.times.push_back(phase * seconds);
                it->tracks[i].rotation.values.push_back(glm::quat_cast(turns[i]));
            }
            it->tracks[kTrunk].position.times.push_back(phase * seconds);
            it->tracks[kTrunk].position.values.push_back(at_[kTrunk] + Vec3(0, frame.rise, 0));
        }
        return it;
    }

private:
    static Mat3 turn(Vec3 degrees) {
        return from_yaw(radians(degrees.y)) * about_axis({1, 0, 0}, radians(degrees.x)) *
               about_axis({0, 0, 1}, radians(degrees.z));
    }
    // From +y towards +z, as a turn about x goes.
    static float angle(Vec3 way) { return float(exact::atan2(double(way.z), double(way.y))); }

    std::vector<Mat3> turned(const Frame& f) const {
        std::vector<Mat3> all(at_.size(), Mat3(1));
        const Mat3 trunk = about_axis({1, 0, 0}, radians(f.pitch));
        all[kTrunk] = trunk, all[kNeck] = turn(f.neck), all[kHead] = turn(f.head), all[kTail] = turn(f.tail);
        const Vec3 middle = at_[kTrunk] + Vec3(0, f.rise, 0);
        for (int leg = 0; leg < 4; ++leg) {
            const auto i = size_t(kLegs + leg * 2);
            const Vec3 top = middle + trunk * (at_[i] - at_[kTrunk]), foot = f.feet[size_t(leg)];
            const float a = glm::length(flat_x(at_[i + 1] - at_[i])),
                        b = glm::length(flat_x(feet_[size_t(leg)] - at_[i + 1]));
            const Vec3 way = flat_x(foot - top);
            const float d = std::clamp(glm::length(way), std::abs(a - b) * 1.01f + 0.001f, (a + b) * 0.999f);
            const float bend =
                float(exact::acos(std::clamp(double((a * a + d * d - b * b) / (2 * a * d)), -1.0, 1.0)));
            const float upper = angle(way) + (leg % 2 ? -bend : bend);  // knees bend forward, hocks back
            const Vec3 joint =
                top + Vec3(0, float(exact::cos(double(upper))), float(exact::sin(double(upper)))) * a;
            const float lower = angle(flat_x(foot - joint));
            const float rest_upper = angle(flat_x(at_[i + 1] - at_[i])),
                        rest_lower = angle(flat_x(feet_[size_t(leg)] - at_[i + 1]));
            const float own = upper - rest_upper;
            all[i] = about_axis({1, 0, 0}, own - radians(f.pitch));
            all[i + 1] = about_axis({1, 0, 0}, lower - rest_lower - own);
        }
        return all;
    }
    static Vec3 flat_x(Vec3 v) { return {0, v.y, v.z}; }

    const Beast& b_;
    SkeletonDataPtr data_;
    std::vector<Vec3> at_;
    std::vector<int> parent_;
    std::array<Vec3, 4> feet_;
};

float wave(float phase) { return float(exact::sin(double(phase) * 2 * kPi)); }

// A foot that stands goes back as fast as the ground; in the air it swings forward.
Vec3 stepped(Vec3 rest, const Gait& g, float phase) {
    const float way = g.speed * g.seconds * g.stance;
    phase -= std::floor(phase);
    if (phase < g.stance) return rest + Vec3(0, 0, way * (0.5f - phase / g.stance));
    const float t = (phase - g.stance) / (1 - g.stance), swing = t * t * (3 - 2 * t);
    return rest + Vec3(0, g.lift * float(exact::sin(double(t) * kPi)), way * (swing - 0.5f));
}

Frame standing(const Puppet& puppet) {
    Frame f;
    for (int leg = 0; leg < 4; ++leg) f.feet[size_t(leg)] = puppet.foot(leg);
    return f;
}

ClipPtr going(const Puppet& puppet, const std::string& name, const Gait& g, float neck) {
    return puppet.clip(name, g.seconds, [&](float phase) {
        Frame f = standing(puppet);
        for (int leg = 0; leg < 4; ++leg)
            f.feet[size_t(leg)] = stepped(puppet.foot(leg), g, phase - g.strikes[size_t(leg)] + 1);
        f.rise = g.bob * wave(phase * 2 + 0.1f) - g.bob, f.pitch = g.pitch * wave(phase + 0.3f);
        f.neck = {neck + g.pitch * 1.6f * wave(phase + 0.55f), 0, 0}, f.head = {-neck * 0.6f, 0, 0};
        f.tail = {-6 - neck, 0, 8 * wave(phase)};
        return f;
    });
}

std::vector<ClipPtr> everyday(const Puppet& puppet, const Gait& walk, const Gait& run, float reach_down) {
    return {puppet.clip("Pastar", 4,
                        [&](float t) {
                            Frame f = standing(puppet);
                            const float tug = std::max(0.0f, wave(t * 3));
                            f.neck = {reach_down + 3 * wave(t), 5 * wave(t), 0},
                            f.head = {-reach_down * 0.28f - 7 * tug, 0, 2 * wave(t * 6)};
                            f.tail = {0, 0, 14 * wave(t * 2) * std::max(0.0f, wave(t))};
                            return f;
                        }),
            puppet.clip("Parado", 4,
                        [&](float t) {
                            Frame f = standing(puppet);
                            f.rise = 0.004f * wave(t) - 0.004f, f.neck = {2 * wave(t), 0, 0},
                            f.head = {2 * wave(t + 0.2f), 0, 1.5f * wave(t * 5)};
                            f.tail = {0, 0, 16 * wave(t * 2)};
                            return f;
                        }),
            puppet.clip("ParadoOlha", 5,
                        [&](float t) {
                            Frame f = standing(puppet);
                            const float look = smoothstep(0.05f, 0.25f, t) * smoothstep(0.55f, 0.4f, t) -
                                               smoothstep(0.55f, 0.7f, t) * smoothstep(0.97f, 0.85f, t);
                            f.neck = {-8 * std::abs(look), 32 * look, 0},
                            f.head = {4 * std::abs(look), 24 * look, 0}, f.tail = {0, 0, 10 * wave(t * 3)};
                            return f;
                        }),
            going(puppet, "Andar", walk, 6), going(puppet, "Correr", run, -4)};
}

ClipPtr asleep(const Puppet& puppet) {
    return puppet.clip("Dormir", 5, [&](float t) {
        Frame f = standing(puppet);
        f.rise = 0.012f * wave(t) - 0.05f, f.pitch = 3;
        f.neck = {30 + 2 * wave(t), 0, 0}, f.head = {16 + 2 * wave(t + 0.1f), 0, 0};
        return f;
    });
}

// It rises on its hind legs, and the right paw comes down before it.
ClipPtr blow(const Puppet& puppet) {
    constexpr int kPaw = 3;
    return puppet.clip("Atacar", 0.6f, [&](float t) {
        Frame f = standing(puppet);
        const float up = smoothstep(0.0f, 0.25f, t) * smoothstep(0.95f, 0.5f, t),
                    strikes = smoothstep(0.2f, 0.5f, t) * smoothstep(1.0f, 0.7f, t);
        f.pitch = -16 * up, f.rise = 0.04f * up;
        f.neck = {-10 * up + 22 * strikes, 0, 0}, f.head = {-14 * up, 0, 0};
        f.feet[kPaw] += Vec3(0, 0.75f * up - 0.25f * strikes, 0.2f * up + 0.4f * strikes);
        f.feet[kPaw - 2] += Vec3(0, 0.22f * up, 0.1f * up);
        return f;
    });
}

// Upright at rest: what shows along z then is its height.
void lay_upright(Model& model) {
    const Mat3 upright = about_axis({1, 0, 0}, -float(kPi / 2));
    for (ModelNode& node : model.nodes) {
        if (!node.mesh) continue;
        for (Surface& s : node.mesh->surfaces) {
            for (Vec3& p : s.positions) p = upright * p;
            for (Vec3& n : s.normals) n = upright * n;
            for (Vec4& t : s.tangents) t = Vec4(upright * Vec3(t), t.w);
        }
        node.mesh->update_bounds();
    }
    Transform& root = model.skeletons[0]->bones[0].rest;
    root = Transform{upright, Vec3(0)} * root;
    const SkinPtr skin = make_skin(*model.skeletons[0]);
    for (ModelNode& node : model.nodes)
        if (node.skin) node.skin = skin;
}

Model rigged(const Beast& beast, const Puppet& puppet, float softness) {
    Model model = dressed(beast);
    rig(model, puppet.skeleton(), puppet.reaches(), softness, 5);
    return model;
}

}  // namespace

Bytes living(const Beast& beast, const Gait& walk, const Gait& run, float reach_down) {
    const Puppet puppet(beast);
    Model model = rigged(beast, puppet, 0.07f);
    lay_upright(model);
    model.clips = everyday(puppet, walk, run, reach_down);
    return write_glb(model);
}

Bytes hunting(const Beast& beast, const Gait& walk, const Gait& run, float reach_down) {
    const Puppet puppet(beast);
    Model model = rigged(beast, puppet, 0.09f);
    lay_upright(model);
    model.clips = everyday(puppet, walk, run, reach_down);
    model.clips.push_back(asleep(puppet));
    model.clips.push_back(blow(puppet));
    return write_glb(model);
}

Bytes sitting(const Beast& beast) {
    const Puppet puppet(beast);
    Model model = rigged(beast, puppet, 0.02f);
    model.clips = {puppet.clip("sitting", 6, [&](float t) {
        Frame f = standing(puppet);
        const float look = smoothstep(0.1f, 0.2f, t) * smoothstep(0.5f, 0.4f, t) -
                           0.7f * smoothstep(0.6f, 0.7f, t) * smoothstep(0.95f, 0.85f, t);
        f.neck = {2 * wave(t * 4), 18 * look, 0}, f.head = {-3 + 3 * wave(t * 4), 26 * look, 8 * look};
        f.tail = {0, 22 * wave(t * 8) * std::max(0.0f, wave(t)), 0};
        return f;
    })};
    return write_glb(model);
}

Bytes still(const Beast& beast, Vec3 size) {
    Model model = dressed(beast);
    Aabb box = model.bounds();
    const Vec3 foot(box.center().x, box.min.y, box.center().z), fit = size / box.size();
    for (ModelNode& node : model.nodes) {
        if (!node.mesh) continue;
        for (Surface& s : node.mesh->surfaces)
            for (Vec3& p : s.positions) p = (p - foot) * fit;
        node.mesh->update_bounds();
    }
    return write_glb(model);
}

}  // namespace standin
