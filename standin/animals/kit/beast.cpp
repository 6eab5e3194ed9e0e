/*
 * Turns the drawn shape of a four-legged animal into the bytes of a GLB model, with a skeleton and
 * clips if it is to move. The flesh is blended into one field, meshed and painted. A puppet built
 * from the same rings and limbs supplies the bones, their reach over the skin, and the clips. A
 * clip is written as moments that place the trunk, neck, head, tail and feet, and the leg joints
 * are solved from these. The functions at the end differ in how they lay the model and which clips
 * they give it; rigging comes before laying, which alters the skeleton's rest.
 */
#include "standin/animals/kit/beast.h"

#include "engine/base/exact.h"
#include "standin/scenery/thing.h"

namespace standin {
namespace {

// Legs 0 and 1 are the hind and front leg at +x, 2 and 3 those at -x. The bones of a leg begin at
// kLegs + 3 * leg, so the front leg at -x has 13, 14 and 15.
enum Bone { kTrunk, kNeck, kHead, kTail, kLegs };  // then three for each leg, in the order of Gait::strikes

Field flesh(const Beast& b) {
    std::vector<Field> parts{limb_field(b.body), limb_field(b.neck), limb_field(b.head)};
    for (const Limb& limb : {b.front, b.hind}) {
        Field leg = join(capsule_field(limb.top, limb.joint, limb.radii.x, limb.radii.y),
                         capsule_field(limb.joint, limb.foot + Vec3(0, limb.radii.z, 0), limb.radii.y * 0.92f,
                                       limb.radii.z * 0.8f),
                         b.cell * 2);
        const Vec3 foot = limb.foot;
        // The egg's centre lies as high as its half height, 0.8 of the foot's radius, so the sole
        // just touches the height of limb.foot. It reaches further forward than back, which makes
        // the toes.
        leg = join(leg,
                   egg_field(foot + Vec3(0, limb.radii.z * 0.8f, limb.radii.z * 0.35f),
                             {limb.radii.z * 1.1f, limb.radii.z * 0.8f, limb.radii.z * 1.35f}),
                   b.cell);
        parts.push_back(mirrored(leg));
    }
    for (size_t i = 0; i + 1 < b.tail.size(); ++i)
        parts.push_back(capsule_field(b.tail[i], b.tail[i + 1], b.tail_radius, b.tail_radius * 0.8f));
    // A tuft needs a tail with at least one point, since back() of an empty vector is undefined.
    if (b.tuft > 0) parts.push_back(egg_field(b.tail.back(), {b.tuft * 0.5f, b.tuft, b.tuft * 0.5f}));
    Field whole = join(parts, b.cell * 3.2f);
    if (b.more) whole = join(whole, b.more, b.cell);
    if (b.shag <= 0) return whole;
    // Not on face and paws.
    return raised(
        whole,
        [shag = b.shag](Vec3 p) {
            // Both parts can be 1 at once, low down and far forward, so the sum can reach 2 and is
            // held at 0 after the subtraction. Halfway up the slope, at z 1.075 and well above the
            // ground, half of the shag is left.
            const float bare = smoothstep(1.0f, 1.15f, p.z) + smoothstep(0.25f, 0.1f, p.y);
            return shag * std::max(1 - bare, 0.0f) * (layers(p * Vec3(11, 6, 9), 2, 2703) - 0.5f) * 2;
        },
        b.shag);
}

Finish gaze(Vec3 iris) {
    return [iris](const Spot& s) {
        // Taking x without its sign lets one direction serve both eyes. The pupil is the cap
        // within about 28 degrees of it, the angle whose cosine is 0.88, so both look forward and
        // outward.
        const Vec3 out(std::abs(s.normal.x), s.normal.y, s.normal.z);
        Paint it;
        it.color = glm::dot(out, normalise(Vec3(0.75f, 0.1f, 0.65f))) > 0.88f ? Vec3(0.003f) : iris;
        it.roughness = 0.12f;
        return it;
    };
}
Paint ivory(const Spot& s) {
    Paint it;
    it.color = Vec3(0.46f, 0.39f, 0.27f) * (0.5f + 0.5f * s.open);
    it.roughness = 0.35f;
    return it;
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
    // The finish numbers 0, 1 and 2 stand for skin, eyes and ivory in the list passed to dress().
    // They are fixed, so a beast without eyes or ivory still gets the right finish on the parts it
    // has.
    std::vector<Part> parts{{"Corpo", mesh(finished(flesh(b), 0), b.cell, b.triangles)}};
    Solid eyes;
    // An eye holds its centre in x, y and z and its radius in w.
    for (const Vec4 eye : b.eyes) eyes.add(ball(Vec3(eye), Vec3(eye.w), 10));
    if (!eyes.points.empty()) parts.push_back({"Corpo", eyes.with_mirror(0).finished(1), {}, 2});
    if (!b.ivory.points.empty()) parts.push_back({"Corpo", b.ivory.finished(2)});
    return dress(b.name, std::move(parts), {b.skin, gaze(b.iris), ivory}, set);
}

struct Frame {                  // degrees; against the rest
    float rise = 0, pitch = 0;  // of the trunk [m]
    Vec3 neck{0}, head{0}, tail{0};
    // These are places in the model, not offsets, and they have no default. Begin a frame with
    // standing(), or set all four feet as walk does in going().
    std::array<Vec3, 4> feet;
    std::array<float, 4> roll{};  // [rad] over the toes
};

class Puppet {
public:
    explicit Puppet(const Beast& b) : b_(b), data_(std::make_shared<SkeletonData>()) {
        // The trunk turns about a point at the height of the hind hips, halfway between front and
        // back at z 0. Tail, neck and head must not be empty, since their first entries are read
        // here.
        const Vec3 middle(0, b.hind.top.y, 0);
        at_ = {middle, b.neck.front().centre, b.head.front().centre, b.tail.front()};
        for (int leg = 0; leg < 4; ++leg) {
            const Limb& limb = this->limb(leg);
            const Vec3 side(leg < 2 ? 1 : -1, 1, 1);
            at_.push_back(limb.top * side), at_.push_back(limb.joint * side);
            feet_[size_t(leg)] = limb.foot * side;
            // With no roll the ankle lies straight above the foot, by the foot's radius.
            at_.push_back(ankle(leg, feet_[size_t(leg)], 0));
        }
        constexpr const char* kNames[] = {"Corpo", "Pescoco", "Cabeca", "Rabo",  "CoxaE", "CanelaE",
                                          "PeE",   "BracoE",  "MaoE",   "PataE", "CoxaD", "CanelaD",
                                          "PeD",   "BracoD",  "MaoD",   "PataD"};
        parent_ = {-1, kTrunk, kNeck, kTrunk};
        for (int leg = 0; leg < 4; ++leg)
            for (int parent : {int(kTrunk), kLegs + leg * 3, kLegs + leg * 3 + 1}) parent_.push_back(parent);
        for (size_t i = 0; i < at_.size(); ++i) {
            // Bones rest unturned, each placed against its parent. The cow's hind shin, for
            // instance, rests at (0, -0.40, -0.14) from the thigh. The names, parents and places
            // must keep the same order, as they are read by the same index.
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
            const auto i = size_t(kLegs + leg * 3);
            const Limb& limb = this->limb(leg);
            // The thigh's line starts a quarter of the way down, which leaves the flesh round the
            // hip nearer to the trunk's line.
            all.push_back({int(i), lerp(at_[i], at_[i + 1], 0.25f), at_[i + 1], limb.radii.x * 0.8f});
            all.push_back({int(i) + 1, at_[i + 1], at_[i + 2], limb.radii.y * 0.8f});
            all.push_back({int(i) + 2, feet_[size_t(leg)], feet_[size_t(leg)] + Vec3(0, 0, limb.radii.z),
                           limb.radii.z * 1.1f});
        }
        return all;
    }

    Vec3 foot(int leg) const { return feet_[size_t(leg)]; }
    // How much too high the leg begins for this step.
    float short_of(int leg, Vec3 foot, float roll) const {
        // Lengths are measured in the y-z plane, since the legs bend only there, and cut to 0.995
        // so the knee never locks. The cow's front leg reaches 0.807; with the ankle 0.26 ahead of
        // the shoulder it covers 0.764 of the 0.81 in height, so the result is 0.046. A foot out
        // of reach altogether gives the whole height.
        const auto i = size_t(kLegs + leg * 3);
        const float reach = 0.995f * (glm::distance(flat_x(at_[i]), flat_x(at_[i + 1])) +
                                      glm::distance(flat_x(at_[i + 1]), flat_x(at_[i + 2])));
        const Vec3 to = ankle(leg, foot, roll);
        const float out = to.z - at_[i].z;
        return at_[i].y - to.y - std::sqrt(std::max(reach * reach - out * out, 0.0f));
    }
    const SkeletonDataPtr& skeleton() const { return data_; }

    // A clip of so many moments. Only the trunk moves from its place.
    ClipPtr clip(const std::string& name, float seconds, const std::function<Frame(float)>& at) const {
        constexpr int kSteps = 32;
        auto it = std::make_shared<Clip>();
        it->name = name, it->length = seconds, it->loop = true;
        for (const engine::Bone& bone : data_->bones) it->tracks.emplace_back().node = bone.name;
        for (int step = 0; step <= kSteps; ++step) {
            const float phase = float(step) / kSteps;
            // The last of the 33 keys asks for phase 0 again but keeps the time of the end, so the
            // loop closes without a jump.
            const Frame frame = at(step == kSteps ? 0 : phase);
            const std::vector<Mat3> turns = turned(frame);
            for (size_t i = 0; i < turns.size(); ++i) {
                it->tracks[i].rotation.times.push_back(phase * seconds);
                it->tracks[i].rotation.values.push_back(glm::quat_cast(turns[i]));
            }
            // The trunk is the root bone, so its keys hold full places in the model. Whoever moves
            // the model and wants the clips to follow must shift these too.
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
            const auto i = size_t(kLegs + leg * 3);
            // The hip is carried along by the trunk's rise and pitch while the foot stays where
            // the frame put it; the leg has to fill the gap.
            const Vec3 top = middle + trunk * (at_[i] - at_[kTrunk]),
                       foot = ankle(leg, f.feet[size_t(leg)], f.roll[size_t(leg)]);
            const float a = glm::length(flat_x(at_[i + 1] - at_[i])),
                        b = glm::length(flat_x(at_[i + 2] - at_[i + 1]));
            const Vec3 way = flat_x(foot - top);
            // Kept short of both a stretched and a fully folded leg, so that the triangle exists
            // and the division by d below cannot be by zero.
            const float d = std::clamp(glm::length(way), std::abs(a - b) * 1.01f + 0.001f, (a + b) * 0.999f);
            const float bend =
                float(exact::acos(std::clamp(double((a * a + d * d - b * b) / (2 * a * d)), -1.0, 1.0)));
            // A way straight down has the angle pi. Less a bend of 0.2 the sine is about +0.2, so
            // the front knee moves towards +z; with the bend added it is negative and the hock
            // goes back.
            const float upper = angle(way) + (leg % 2 ? -bend : bend);  // knees bend forward, hocks back
            const Vec3 joint =
                top + Vec3(0, float(exact::cos(double(upper))), float(exact::sin(double(upper)))) * a;
            const float own = upper - angle(flat_x(at_[i + 1] - at_[i])),
                        shin = angle(flat_x(foot - joint)) - angle(flat_x(at_[i + 2] - at_[i + 1]));
            // The angles so far are against the model, but a bone turns against its parent, so the
            // parent's turn is taken off. With a pitch of 3 and a thigh at 10 degrees the key
            // holds 7. The foot ends up at exactly its roll, however the leg above it stands.
            all[i] = about_axis({1, 0, 0}, own - radians(f.pitch));
            all[i + 1] = about_axis({1, 0, 0}, shin - own);
            all[i + 2] = about_axis({1, 0, 0}, f.roll[size_t(leg)] - shin);
        }
        return all;
    }
    static Vec3 flat_x(Vec3 v) { return {0, v.y, v.z}; }
    const Limb& limb(int leg) const { return leg % 2 ? b_.front : b_.hind; }
    // Over a foot that stands there, and rolls over its toes.
    Vec3 ankle(int leg, Vec3 foot, float roll) const {
        // The foot turns about a point under the toes, 1.3 radii ahead, which stays in place. For
        // a radius of 0.05 and a roll of 0.55 the ankle rises from 0.05 to about 0.077 and moves
        // 0.036 forward.
        const float high = limb(leg).radii.z, toes = high * 1.3f;
        const auto c = float(exact::cos(double(roll))), s = float(exact::sin(double(roll)));
        return foot + Vec3(0, high * c + toes * s, toes + high * s - toes * c);
    }

    // Held by reference, so the beast must outlive the puppet.
    const Beast& b_;
    SkeletonDataPtr data_;
    std::vector<Vec3> at_;
    std::vector<int> parent_;
    std::array<Vec3, 4> feet_;
};

float wave(float phase) { return float(exact::sin(double(phase) * 2 * kPi)); }

// A foot that stands goes back as fast as the ground, and rolls off; in the air it swings forward.
void step(Frame& f, int leg, Vec3 rest, const Gait& g, float phase) {
    constexpr float kRoll = 0.55f;  // [rad]
    // The ground that passes under the foot while it stands. Covering it evenly in that share of
    // the cycle gives the foot the gait's own speed, so it doesn't slide.
    const float way = g.speed * g.seconds * g.stance;
    phase -= std::floor(phase);
    Vec3& foot = f.feet[size_t(leg)];
    float& roll = f.roll[size_t(leg)];
    if (phase < g.stance) {
        const float t = phase / g.stance;
        foot = rest + Vec3(0, 0, way * (0.5f - t));
        roll = kRoll * smoothstep(0.65f, 1.0f, t);
        return;
    }
    // The swing starts where the stand ended, half a way behind and with full roll, and ends half
    // a way ahead with the foot flat, so both halves meet without a jump.
    const float t = (phase - g.stance) / (1 - g.stance), swing = t * t * (3 - 2 * t);
    foot = rest + Vec3(0, g.lift * float(exact::sin(double(t) * kPi)), way * (swing - 0.5f));
    roll = kRoll * smoothstep(0.85f, 0.25f, t);
}

Frame standing(const Puppet& puppet) {
    Frame f;
    for (int leg = 0; leg < 4; ++leg) f.feet[size_t(leg)] = puppet.foot(leg);
    return f;
}

// The trunk sinks until the foot that is furthest out still reaches the ground.
ClipPtr going(const Puppet& puppet, const std::string& name, const Gait& g, float neck) {
    auto walk = [&](Frame& f, float phase) {
        for (int leg = 0; leg < 4; ++leg)
            step(f, leg, puppet.foot(leg), g, phase - g.strikes[size_t(leg)] + 1);
    };
    // Taken over the same 32 phases that clip() samples. Starting from 0 means the trunk is never
    // lifted to stretch a bent leg.
    float sinks = 0;
    for (int i = 0; i < 32; ++i) {
        Frame f;
        walk(f, float(i) / 32);
        for (int leg = 0; leg < 4; ++leg)
            sinks = std::max(sinks, puppet.short_of(leg, f.feet[size_t(leg)], f.roll[size_t(leg)]));
    }
    // The bob lifts the trunk by up to this much, so it is added here and the legs still reach at
    // its highest point. If the furthest foot needs 0.046 and the bob is 0.008, the rise goes from
    // -0.062 to -0.046.
    sinks += g.bob;
    return puppet.clip(name, g.seconds, [&](float phase) {
        Frame f = standing(puppet);
        walk(f, phase);
        f.rise = g.bob * wave(phase * 2 + 0.1f) - sinks, f.pitch = g.pitch * wave(phase + 0.3f);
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
                            // The head turns back by 0.28 of the neck's angle, about 22 degrees
                            // for a neck at 78, and tugs three times in each loop.
                            f.neck = {reach_down + 3 * wave(t), 5 * wave(t), 0},
                            f.head = {-reach_down * 0.28f - 7 * tug, 0, 2 * wave(t * 6)};
                            f.tail = {0, 0, 14 * wave(t * 2) * std::max(0.0f, wave(t))};
                            return f;
                        }),
            puppet.clip("Parado", 4,
                        [&](float t) {
                            Frame f = standing(puppet);
                            // The rise stays between -0.008 and 0, so breathing never pulls the
                            // feet off their places.
                            f.rise = 0.004f * wave(t) - 0.004f, f.neck = {2 * wave(t), 0, 0},
                            f.head = {2 * wave(t + 0.2f), 0, 1.5f * wave(t * 5)};
                            f.tail = {0, 0, 16 * wave(t * 2)};
                            return f;
                        }),
            puppet.clip("ParadoOlha", 5,
                        [&](float t) {
                            Frame f = standing(puppet);
                            // Goes to 1, back through 0 at 0.55, then to -1, and is 0 at both ends
                            // so the loop closes. At full look neck and head together turn 32 + 24
                            // = 56 degrees.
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
        // The feet keep their places while the trunk hangs 0.038 to 0.062 lower, so the legs fold
        // a little by themselves.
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
        // At a quarter of the clip the paw is near its highest, about 0.73 up. By the half it has
        // come down to 0.5 and forward to 0.6, and then both terms fade out so that the foot is
        // back at rest by the end.
        f.feet[kPaw] += Vec3(0, 0.75f * up - 0.25f * strikes, 0.2f * up + 0.4f * strikes);
        f.feet[kPaw - 2] += Vec3(0, 0.22f * up, 0.1f * up);
        return f;
    });
}

// At rest; its clips place it anew.
void lay(Model& model, const Transform& at) {
    for (ModelNode& node : model.nodes) {
        if (!node.mesh) continue;
        for (Surface& s : node.mesh->surfaces) {
            for (Vec3& p : s.positions) p = at(p);
            // The basis is applied to normals and tangents as it stands, so it has to be a pure
            // rotation.
            for (Vec3& n : s.normals) n = at.basis * n;
            for (Vec4& t : s.tangents) t = Vec4(at.basis * Vec3(t), t.w);
        }
        node.mesh->update_bounds();
    }
    // The mesh and the root's rest must move together, and the skin is then made anew because it
    // is derived from the rest.
    Transform& root = model.skeletons[0]->bones[0].rest;
    root = at * root;
    const SkinPtr skin = make_skin(*model.skeletons[0]);
    for (ModelNode& node : model.nodes)
        if (node.skin) node.skin = skin;
}
// What shows along z then is its height.
void lay_upright(Model& model) { lay(model, {about_axis({1, 0, 0}, -float(kPi / 2)), Vec3(0)}); }

// What is shown larger or smaller than it is drawn takes other steps.
Gait shown_at(Gait gait, float scale) {
    // A model shown at half its drawn size must stride at 1.8 in drawn units to be seen moving at
    // 0.9.
    gait.speed /= scale;
    return gait;
}

Model rigged(const Beast& beast, const Puppet& puppet, float softness) {
    Model model = dressed(beast);
    rig(model, puppet.skeleton(), puppet.reaches(), softness, 5);
    return model;
}

}  // namespace

Bytes living(const Beast& beast, const Gait& walk, const Gait& run, float reach_down, float shown) {
    const Puppet puppet(beast);
    Model model = rigged(beast, puppet, 0.07f);
    // Measured before the model is laid down, as afterwards y holds its length and not its height.
    // The scale changes only the gaits; the mesh keeps its drawn size.
    const float scale = shown / model.bounds().size().y;
    lay_upright(model);
    model.clips = everyday(puppet, shown_at(walk, scale), shown_at(run, scale), reach_down);
    return write_glb(model);
}

Bytes hunting(const Beast& beast, const Gait& walk, const Gait& run, float reach_down, float shown) {
    const Puppet puppet(beast);
    Model model = rigged(beast, puppet, 0.09f);
    const float scale = shown / model.bounds().size().y;
    lay_upright(model);
    model.clips = everyday(puppet, shown_at(walk, scale), shown_at(run, scale), reach_down);
    // Added behind the everyday clips, so those keep their places in the list.
    model.clips.push_back(asleep(puppet));
    model.clips.push_back(blow(puppet));
    return write_glb(model);
}

Bytes roaming(const Beast& beast, const Gait& walk, const Gait& run, float reach_down, float shown) {
    const Puppet puppet(beast);
    Model model = rigged(beast, puppet, 0.012f);
    const Aabb box = model.bounds();
    const float scale = shown / box.size().y;
    // Brings the middle of the box's underside to the origin. The tail counts towards the box, so
    // one carried to the side shifts the middle.
    const Vec3 to_middle = -Vec3(box.center().x, box.min.y, box.center().z);
    lay(model, {Mat3(1), to_middle});
    model.clips = everyday(puppet, shown_at(walk, scale), shown_at(run, scale), reach_down);
    // The keys replace the root's rest, so without the same shift the animal would jump back to
    // where it was drawn as soon as a clip plays.
    for (const ClipPtr& clip : model.clips)
        for (Vec3& p : clip->tracks[kTrunk].position.values) p += to_middle;
    return write_glb(model);
}

Bytes sitting(const Beast& beast) {
    const Puppet puppet(beast);
    Model model = rigged(beast, puppet, 0.02f);
    // Head and neck share the look, 44 degrees to one side and 0.7 of that to the other. The tail
    // sways only in the first half, where the slow wave is positive.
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
    // Each axis has its own factor, so the shape is stretched to fill the size exactly: 0.45 by
    // 0.6 by 1.1 ends up as x -0.225 to 0.225, y 0 to 0.6 and z -0.55 to 0.55. The drawn box must
    // have some extent on each axis.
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
