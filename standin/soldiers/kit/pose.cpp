/*
 * Turns a Pose into bone transforms and samples moving poses into a clip. bake asks its callback
 * for a pose at every frame and gives it to solve, which fills one list of model-space transforms:
 * trunk first, then legs from the placed Hips and arms from the placed Spine2. mixed and along
 * work on the numbers of a Pose alone, so blending comes before any bone is placed, and the limbs
 * are reached anew for each blended pose.
 */
#include "standin/soldiers/kit/pose.h"

#include "engine/base/exact.h"

namespace standin {
namespace {

// The turn about z is applied first, then x, then y, so y sets the heading of something already
// tilted.
Mat3 turned(Vec3 degrees_) {
    return about_axis({0, 1, 0}, radians(degrees_.y)) * about_axis({1, 0, 0}, radians(degrees_.x)) *
           about_axis({0, 0, 1}, radians(degrees_.z));
}
// Goes through quaternions so that the result is still a pure rotation. Both inputs must be
// rotations without scale.
Mat3 between(const Mat3& a, const Mat3& b, float t) {
    return glm::mat3_cast(slerp(glm::quat_cast(a), glm::quat_cast(b), t));
}
// y is kept exactly and x is only a hint: its part along y is taken off. The two must not be
// parallel, or no direction is left for x.
Mat3 basis_of(Vec3 y, Vec3 x) {
    y = normalise(y), x = normalise(x - y * glm::dot(x, y));
    return Mat3(x, y, glm::cross(x, y));
}

// The middle joint of two bones that reach from one point to another, toward a side.
Vec3 bent(Vec3 from, Vec3& to, float a, float b, Vec3 toward) {
    Vec3 way = to - from;
    // Too far or too near a target is brought within reach, and the caller's point moves with it.
    // Two bones of 0.3 reach at most 0.5991, so the joint keeps a slight bend and its side stays
    // known.
    float far = std::clamp(glm::length(way), std::abs(a - b) + 1e-3f, (a + b) * 0.9985f);
    way = normalise(way);
    to = from + way * far;
    Vec3 side = normalise(toward - way * glm::dot(toward, way));
    // Law of cosines for the angle at the first joint. With a = b = far = 0.3 the cosine is 0.5,
    // so the middle joint lies 0.15 along the way and about 0.26 to the side.
    float cosine = (a * a + far * far - b * b) / (2 * a * far);
    return from + way * (a * cosine) + side * (a * std::sqrt(std::max(0.0f, 1 - cosine * cosine)));
}

// Holds references, so the figure and the pose must outlive it. Every method writes into the same
// list, indexed like the figure's bones.
struct Solver {
    const Figure& f;
    const Pose& pose;
    std::vector<Transform> at;

    // The bone before any pose. Turning this basis by a model-space rotation gives the posed one.
    Transform rest(size_t i) const {
        const BoneAt& b = f.bones()[i];
        return {basis_of(b.along, b.across), b.at};
    }
    Transform& place(const std::string& name) { return at[f.bone(name)]; }

    void trunk() {
        Mat3 hips = turned(pose.hips_turn), chest = turned(pose.chest_turn), head = turned(pose.head_turn);
        Vec3 joint{0, pose.hips, 0}, before = f.bones()[0].at;
        // Moves the joint by the turn of the bone below and gives the bone its own turn. joint and
        // before carry over from call to call, so the calls must run from the hips upward.
        auto put = [&](const char* name, const Mat3& turn_before, const Mat3& turn) {
            Transform r = rest(f.bone(name));
            joint += turn_before * (r.origin - before);
            before = r.origin;
            place(name) = {turn * r.basis, joint};
        };
        put("Hips", hips, hips);
        // The turns are all against the model, so the bend is shared out between them. With level
        // hips and a chest at 40 degrees about x, the spine bones stand at 14, 28 and 40.
        Mat3 a = between(hips, chest, 0.35f), b = between(hips, chest, 0.7f), c = between(chest, head, 0.4f);
        put("Spine", hips, a), put("Spine1", a, b), put("Spine2", b, chest);
        put("Neck", chest, c), put("Head", c, head), put("HeadTop_End", head, head);
    }

    void leg(const std::string& side, const Pose::Foot& foot) {
        Transform hips = place("Hips");
        // A placed basis is turn * rest, so the transposed rest basis leaves just the turn.
        Mat3 hips_turn = hips.basis * glm::transpose(rest(0).basis);
        size_t up = f.bone(side + "UpLeg"), low = f.bone(side + "Leg"), sole = f.bone(side + "Foot"),
               toe = f.bone(side + "ToeBase");
        Vec3 hip = hips.origin + hips_turn * (rest(up).origin - rest(0).origin);
        float a = glm::distance(rest(up).origin, rest(low).origin),
              b = glm::distance(rest(low).origin, rest(sole).origin);

        Mat3 flat = about_axis({0, 1, 0}, radians(foot.yaw)),
             lifted = flat * about_axis({1, 0, 0}, radians(foot.heel));
        Vec3 from_ball = rest(sole).origin - rest(toe).origin;
        // The foot pivots on its ball: the ankle is worked out backward from there, with the toe
        // joint at its rest height above the given point.
        Vec3 ankle = foot.ball + Vec3(0, rest(toe).origin.y, 0) + lifted * from_ball;
        // Turning about the ball lowers what lies behind it, so the ankle is raised to make up for
        // it. A heel of -30 adds 0.10.
        if (foot.heel < 0)
            ankle.y += 0.20f * static_cast<float>(exact::sin(radians(-foot.heel)));  // it stands on its heel
        float outward = (side == "Left" ? 1.0f : -1.0f) * pose.knees_out;
        // The knee points mostly where the foot does, and partly where the hips face.
        Vec3 front = about_axis({0, 1, 0}, radians(outward)) *
                     normalise(normalise(flat[2]) + normalise(hips_turn[2]) * 0.7f);
        // May pull the ankle in. The foot is placed from the changed ankle, so a ball out of reach
        // is missed and the leg isn't stretched.
        Vec3 joint = bent(hip, ankle, a, b, front);
        // The same axis for both bones: a thigh that is lifted past the front would turn over.
        const Vec3 across = glm::cross(front, ankle - hip);
        auto hinge = [&](Vec3 y) { return basis_of(y, across); };
        Transform upper{hinge(joint - hip), hip}, lower{hinge(ankle - joint), joint},
            foot_at{lifted * rest(sole).basis, ankle};

        at[up] = upper, at[low] = lower, at[sole] = foot_at;
        // The toes stay on the ground while the heel lifts.
        float bend = std::clamp(foot.heel, 0.0f, 42.0f);
        Mat3 foot_turn = foot_at.basis * glm::transpose(rest(sole).basis);
        // The bend is taken back within the foot's own turn. A heel of 30 leaves the toes flat,
        // while one of 112 leaves them tilted by 70, as the bend ends at 42.
        at[toe] = {foot_turn * about_axis({1, 0, 0}, radians(-bend)) * rest(toe).basis,
                   foot_at.origin + foot_turn * (rest(toe).origin - rest(sole).origin)};
    }

    // knuckle: where the middle knuckle is to be; fingers and thumb: the directions they point to.
    void arm(const std::string& side, Vec3 knuckle, Vec3 fingers, Vec3 thumb, Vec3 elbow_toward) {
        size_t up = f.bone(side + "Arm"), low = f.bone(side + "ForeArm"), hand = f.bone(side + "Hand"),
               middle = f.bone(side + "HandMiddle1");
        Transform chest = place("Spine2");
        Mat3 chest_turn = chest.basis * glm::transpose(rest(f.bone("Spine2")).basis);
        Vec3 shoulder = chest.origin + chest_turn * (rest(up).origin - rest(f.bone("Spine2")).origin);
        fingers = normalise(fingers);
        float palm = glm::distance(rest(hand).origin, rest(middle).origin);
        Vec3 wrist, elbow;
        // The last pass leaves the fingers alone, so wrist and elbow belong to the final
        // direction.
        for (int i = 0; i < 3; ++i) {  // the hand gives way to the forearm, so that the wrist is not broken
            wrist = knuckle - fingers * palm;
            elbow = bent(shoulder, wrist, Figure::kUpperArm, Figure::kForearm, elbow_toward);
            if (i < 2) fingers = normalise(fingers + normalise(wrist - elbow) * 0.45f);
        }
        Vec3 y1 = normalise(elbow - shoulder), y2 = normalise(wrist - elbow);
        // The way the elbow bends: the thumb's side at rest.
        Vec3 inward = normalise(y2 - y1 * glm::dot(y1, y2));
        // An arm too straight to show its bend takes the model's front.
        if (glm::length(inward) < 0.5f) inward = {0, 0, 1};
        Vec3 inward2 = normalise(-y1 + y2 * glm::dot(y1, y2));
        if (side == "Right")
            inward = -inward, inward2 = -inward2, thumb = -thumb;  // a mirror image has its x axis turned
        at[up] = {basis_of(y1, inward), shoulder};
        Mat3 palm_basis = basis_of(fingers, thumb);
        // Half of the hand's roll is done by the forearm.
        Mat3 straight = basis_of(y2, inward2), rolled = basis_of(y2, thumb);
        // Both bases share the forearm's direction, so the blend is pure roll: a hand rolled by 80
        // degrees turns the forearm by 40.
        at[low] = {between(straight, rolled, 0.5f), elbow};
        at[hand] = {palm_basis, wrist};
        at[middle] = {palm_basis, wrist + fingers * palm};
    }

    void arms() {
        Transform chest = place("Spine2");
        Mat3 turn = chest.basis * glm::transpose(rest(f.bone("Spine2")).basis);
        Vec3 between_shoulders =
            chest.origin + turn * (Vec3(0, f.shoulder.y, f.shoulder.z) - rest(f.bone("Spine2")).origin);
        // The aim is added to the chest's turn, so the gun follows the chest unless the aim
        // cancels it.
        Mat3 gun = turn * turned(pose.aim);
        Vec3 forward = gun[2], up = gun[1], left = gun[0], grip = between_shoulders + turn * pose.grip;
        Vec3 down = turn * Vec3(0, -1, 0), out = turn * Vec3(1, 0, 0), back = turn * Vec3(0, 0, -1);
        // The right hand takes the grip whatever let_go says. Raising elbows from 0 to 1 cuts the
        // downward pull from 1 to 0.3 and raises the outward one from 0.45 to 1.05.
        arm("Right", grip, forward * 0.94f - up * 0.34f, up * 0.94f + forward * 0.34f,
            down * (1 - 0.7f * pose.elbows) - out * (0.45f + 0.6f * pose.elbows) + back * 0.35f);
        Vec3 guard = grip + forward * pose.fore + up * 0.060f;
        Vec3 free = between_shoulders + turn * pose.left_hand;
        Vec3 fingers = lerp(-left * 0.62f + forward * 0.70f + up * 0.30f,
                            forward * 0.45f - left * 0.75f + up * 0.1f, pose.let_go);
        Vec3 thumb =
            lerp(forward * 0.65f + left * 0.45f + up * 0.55f, up * 0.9f + forward * 0.4f, pose.let_go);
        // Place, fingers and thumb share let_go, so at 1 neither fore nor the guard has a say.
        arm("Left", lerp(guard, free, pose.let_go), fingers, thumb, down + out * 0.35f + back * 0.1f);
    }
};

}  // namespace

// t isn't clamped, and along relies on that: 10 to 20 at 1.5 gives 25. Angles mix as plain
// degrees, with no short way round. A field left out here would fall back to its default.
Pose mixed(const Pose& a, const Pose& b, float t) {
    Pose p;
    auto mix = [t](auto& out, const auto& x, const auto& y) { out = x + (y - x) * t; };
    mix(p.hips, a.hips, b.hips);
    mix(p.hips_turn, a.hips_turn, b.hips_turn), mix(p.chest_turn, a.chest_turn, b.chest_turn),
        mix(p.head_turn, a.head_turn, b.head_turn);
    for (auto [foot, x, y] : {std::tuple{&p.left, &a.left, &b.left}, {&p.right, &a.right, &b.right}})
        mix(foot->ball, x->ball, y->ball), mix(foot->heel, x->heel, y->heel), mix(foot->yaw, x->yaw, y->yaw);
    mix(p.knees_out, a.knees_out, b.knees_out);
    mix(p.grip, a.grip, b.grip), mix(p.aim, a.aim, b.aim), mix(p.fore, a.fore, b.fore);
    mix(p.left_hand, a.left_hand, b.left_hand), mix(p.let_go, a.let_go, b.let_go),
        mix(p.elbows, a.elbows, b.elbows);
    return p;
}

std::vector<Transform> solve(const Figure& figure, const Pose& pose) {
    Solver s{figure, pose, std::vector<Transform>(figure.bones().size())};
    s.trunk();
    s.leg("Left", pose.left);
    s.leg("Right", pose.right);
    s.arms();
    // Holds the greatest lift needed, not a height. A knee at 0.05 needs 0.075, so the whole
    // figure rises by 0.025 and keeps its shape.
    float lowest = 0;  // nobody sinks into the floor
    for (const auto& [joint, thick] : {std::pair{"LeftLeg", 0.075f},
                                       {"RightLeg", 0.075f},
                                       {"LeftForeArm", 0.045f},
                                       {"RightForeArm", 0.045f},
                                       {"LeftHand", 0.03f},
                                       {"RightHand", 0.03f},
                                       {"Spine2", 0.17f},
                                       {"Head", 0.14f}})
        lowest = std::max(lowest, thick - s.place(joint).origin.y);
    for (Transform& t : s.at) t.origin.y += lowest;
    return s.at;
}

// Needs at least two moments with strictly rising phases, since the gaps between them are
// divisors.
Pose along(const std::vector<Moment>& moments, float phase) {
    size_t i = 0;
    while (i + 2 < moments.size() && moments[i + 1].phase <= phase) ++i;
    // The pair around the phase: with moments at 0, 0.5 and 1, a phase of 0.7 picks the last two.
    const Moment &b = moments[i], &c = moments[i + 1];
    // It starts and ends at rest.
    Moment a = i > 0 ? moments[i - 1] : Moment{2 * b.phase - c.phase, c.pose},
           d = i + 2 < moments.size() ? moments[i + 2] : Moment{2 * c.phase - b.phase, b.pose};
    auto between = [phase](const Pose& p, const Pose& q, float from, float to) {
        return mixed(p, q, (phase - from) / (to - from));
    };
    // ab and cd run past their own ends here. Blending them in by the real phases gives a
    // Catmull-Rom curve that meets b and c exactly, even with uneven gaps.
    Pose ab = between(a.pose, b.pose, a.phase, b.phase), bc = between(b.pose, c.pose, b.phase, c.phase),
         cd = between(c.pose, d.pose, c.phase, d.phase);
    return between(between(ab, bc, a.phase, c.phase), between(bc, cd, b.phase, d.phase), b.phase, c.phase);
}

ClipPtr bake(const Figure& figure, const std::string& name, float length, bool loop,
             const std::function<Pose(float)>& at) {
    auto clip = std::make_shared<Clip>();
    clip->name = name, clip->length = length, clip->loop = loop;
    const std::vector<BoneAt>& bones = figure.bones();
    std::vector<int> parents;
    for (const BoneAt& b : bones) {
        clip->tracks.push_back({b.name, {}, {}, {}});
        parents.push_back(b.parent.empty() ? -1 : static_cast<int>(figure.bone(b.parent)));
    }
    // Thirty steps a second, and one sample more than steps: 1.2 seconds give 36 steps and 37
    // keys.
    int frames = std::max(2, round_i(length * 30));
    for (int k = 0; k <= frames; ++k) {
        float phase = static_cast<float>(k) / static_cast<float>(frames);
        // A loop's last key is solved at phase 0, so it closes on exactly the pose it began with.
        std::vector<Transform> placed = solve(figure, at(loop && k == frames ? 0.0f : phase));
        for (size_t i = 0; i < bones.size(); ++i) {
            // These get no keys, but their empty tracks stay until the end so that tracks and
            // bones share an index.
            if (bones[i].name == "HeadTop_End" || bones[i].name.ends_with("Middle1")) continue;
            Mat3 local = parents[i] < 0 ? placed[i].basis
                                        : glm::transpose(placed[size_t(parents[i])].basis) * placed[i].basis;
            Quat q = normalize(glm::quat_cast(local));
            Track& track = clip->tracks[i];
            // q and -q are the same rotation. Keeping neighbours on one side stops interpolation
            // from going the long way round.
            if (k > 0 && glm::dot(q, track.rotation.values.back()) < 0) q = -q;
            track.rotation.times.push_back(phase * length), track.rotation.values.push_back(q);
            if (i == 0)
                track.position.times.push_back(phase * length),
                    track.position.values.push_back(placed[i].origin);
        }
    }
    std::erase_if(clip->tracks, [](const Track& t) { return t.rotation.empty(); });
    return clip;
}

}  // namespace standin
