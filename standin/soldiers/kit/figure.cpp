/*
 * Holds the measures of the body and turns them into a skeleton, into shapes to model clothes on,
 * and into the shares by which each bone moves a point. Joints and limbs are worked out for the
 * left side and mirrored for the right. BodyBuilder takes finishes first, then parts that refer to
 * them by number; build dresses all parts together, weighs each one through Figure::hold and joins
 * them into one skinned model. How a part follows the bones travels through dressing in its name.
 */
#include "standin/soldiers/kit/figure.h"

namespace standin {
namespace {

constexpr float kSpine = 1.030f, kSpine1 = 1.150f, kSpine2 = 1.285f;  // metres above the ground

// Rises from 0 to 1 across the plane through the joint, square to along. It is one half at the
// joint itself, and soft is the reach of the change to either side.
float past(Vec3 p, Vec3 joint, Vec3 along, float soft) {
    return smoothstep(-soft, soft, glm::dot(p - joint, normalise(along)));
}

}  // namespace

// The order matters: the shoulder moves in first, then elbow and wrist are measured from it, and
// left_hand needs the finished wrist and arm direction. Elbow and wrist lie on one straight line,
// which left_arm relies on.
Figure::Figure(float slender) : slender_(slender) {
    shoulder.x -= 0.020f * slender;
    down_the_arm = normalise(Vec3(0.60f, -0.80f, 0.05f));
    elbow = shoulder + down_the_arm * kUpperArm;
    wrist = elbow + down_the_arm * kForearm;
    Vec3 forward{0, 0, 1}, middle = left_hand()(Vec3(0, 0.088f, 0));
    // Each bone names a parent listed above it. Only the middle and the left side are written out;
    // the right side is added at the end.
    bones_ = {{"Hips", "", {0, 0.955f, 0}, kUp},
              {"Spine", "Hips", {0, kSpine, -0.004f}, {0, 1, 0}},
              {"Spine1", "Spine", {0, kSpine1, -0.004f}, {0, 1, 0}},
              {"Spine2", "Spine1", {0, kSpine2, -0.004f}, {0, 1, 0}},
              {"Neck", "Spine2", neck, head - neck},
              {"Head", "Neck", head, {0, 1, 0}},
              {"HeadTop_End", "Head", {0, 1.800f, head.z}, {0, 1, 0}},
              {"LeftArm", "Spine2", shoulder, down_the_arm, forward},
              {"LeftForeArm", "LeftArm", elbow, down_the_arm, forward},
              {"LeftHand", "LeftForeArm", wrist, middle - wrist, forward},
              {"LeftHandMiddle1", "LeftHand", middle, middle - wrist, forward},
              {"LeftUpLeg", "Hips", hip, knee - hip},
              {"LeftLeg", "LeftUpLeg", knee, ankle - knee},
              {"LeftFoot", "LeftLeg", ankle, toe - ankle},
              {"LeftToeBase", "LeftFoot", toe, forward}};
    bones_ = with_right_side(bones_);
}

// An unknown name gives 0, which can't be told from the first bone.
size_t Figure::bone(std::string_view name) const {
    for (size_t i = 0; i < bones_.size(); ++i)
        if (bones_[i].name == name) return i;
    return 0;
}

Transform Figure::left_hand() const {
    // Fingers down the arm, the back of the hand outward, the thumb forward.
    Vec3 y = down_the_arm, x = normalise(Vec3(0, 0, 1) - y * y.z);
    return {Mat3(x, y, glm::cross(x, y)), wrist};
}

// Adds the shares of the bones to w, which must start at zero; in each case they add up to 1. The
// side comes from the sign of x, with the middle counted as left, and q is the point mirrored to
// the left so that one set of joints serves both sides.
void Figure::hold(Follow follow, Vec3 p, Holds& w) const {
    std::string side = p.x < 0 ? "Right" : "Left";
    auto give = [&](const std::string& name, float much) { w[bone(name)] += much; };
    auto give_side = [&](const char* name, float much) { w[bone(side + name)] += much; };
    Vec3 q{std::abs(p.x), p.y, p.z};
    auto spine = [&](float much) {
        // Each step begins higher up than the last, and a bone gets the difference of two
        // neighbouring steps, so the shares add up to much. At a height of 1.15, a is 1, b is 0.5
        // and c is 0: Spine and Spine1 get half each.
        float a = smoothstep(kSpine - 0.05f, kSpine + 0.05f, p.y),
              b = smoothstep(kSpine1 - 0.055f, kSpine1 + 0.055f, p.y);
        float c = smoothstep(kSpine2 - 0.055f, kSpine2 + 0.055f, p.y),
              d = smoothstep(neck.y - 0.03f, neck.y + 0.035f, p.y);
        give("Hips", much * (1 - a)), give("Spine", much * (a - b)), give("Spine1", much * (b - c));
        give("Spine2", much * (c - d)), give("Neck", much * d);
    };
    switch (follow) {
        case Follow::shirt: {
            float along = glm::dot(q - shoulder, down_the_arm);
            // The distance from the line of the arm keeps the flank with the trunk: beyond 12.5 cm
            // the arm has no share, within 7 cm it can have all of it.
            float away = glm::distance(q - shoulder, down_the_arm * std::clamp(along, 0.0f, 0.6f));
            float arm = past(q, shoulder, down_the_arm + Vec3(0.8f, 0.25f, 0), 0.062f) *
                        smoothstep(0.125f, 0.070f, away);
            // The smaller of the two keeps the forearm's share within the arm's, so that the
            // difference below can't go negative.
            float fore = std::min(arm, past(q, elbow, down_the_arm, 0.048f));
            spine(1 - arm);
            give_side("Arm", arm - fore), give_side("ForeArm", fore);
            break;
        }
        case Follow::trousers: {
            // The crease in front is short, the seat stretches over a hand's breadth.
            float back = smoothstep(0.05f, -0.09f, p.z);
            // In front the change runs from 0.975 down to 0.875 m, at the back from 1.000 to
            // 0.790.
            float leg = smoothstep(lerp(0.975f, 1.000f, back), lerp(0.875f, 0.790f, back), p.y);
            // Near the middle line the leg's share drops almost to 0, since the side flips there
            // and the cloth would tear between the legs. Below 0.78 m the added 0.1 lifts this
            // limit, as the legs are apart.
            leg *= smoothstep(-0.004f, 0.042f, q.x + smoothstep(0.86f, 0.78f, p.y) * 0.1f);
            // The direction is that of the whole leg, so the plane cuts the knee evenly between
            // thigh and shin.
            float shin = std::min(leg, past(q, knee, ankle - hip, 0.055f));
            spine(1 - leg);
            give_side("UpLeg", leg - shin), give_side("Leg", shin);
            break;
        }
        case Follow::vest: spine(1); break;
        case Follow::neck: {
            float up = smoothstep(head.y - 0.045f, head.y + 0.035f, p.y);
            spine(1 - up), give("Head", up);
            break;
        }
        case Follow::boot: {
            float foot = smoothstep(ankle.y + 0.065f, ankle.y + 0.005f, p.y);
            float toes = std::min(foot, past(q, toe, {0, 0, 1}, 0.022f));
            give_side("Leg", 1 - foot), give_side("Foot", foot - toes), give_side("ToeBase", toes);
            break;
        }
        case Follow::head: give("Head", 1); break;
        case Follow::hips: give("Hips", 1); break;
        case Follow::knee:
            give_side("UpLeg", 0.2f), give_side("Leg", 0.8f);
            break;  // shared evenly, the hard pad is crushed as the soldier kneels
        case Follow::glove: {
            float hand = past(q, wrist, down_the_arm, 0.024f);
            give_side("ForeArm", 1 - hand), give_side("Hand", hand);
            break;
        }
        case Follow::thigh: give_side("UpLeg", 0.8f), give("Hips", 0.2f); break;
        case Follow::elbow: give_side("ForeArm", 0.62f), give_side("Arm", 0.38f); break;
    }
}

// Slenderness takes its full share from the width and half of it from the depth. At 1.06 m with
// slender 1 the half width goes from 0.152 to 0.126, the half depth from 0.110 to 0.101. With 0
// the rings stay as written.
Field Figure::torso() const {
    // Waists and shoulders become narrower, hips hardly.
    auto ring = [s = slender_](float y, float z, Vec2 radii, float power, float narrower) {
        return Ring{{0, y, z}, radii * (Vec2(1) - Vec2(narrower, narrower * 0.5f) * s), power};
    };
    Field trunk = limb_field({ring(0.96f, 0.000f, {0.168f, 0.122f}, 2.4f, 0.02f),
                              ring(1.06f, 0.002f, {0.152f, 0.110f}, 2.4f, 0.17f),
                              ring(1.16f, 0.004f, {0.156f, 0.112f}, 2.5f, 0.18f),
                              ring(1.27f, 0.004f, {0.172f, 0.122f}, 2.6f, 0.13f),
                              ring(1.37f, -0.004f, {0.176f, 0.118f}, 2.5f, 0.14f),
                              ring(1.445f, -0.012f, {0.140f, 0.088f}, 2.2f, 0.15f),
                              ring(1.485f, -0.014f, {0.082f, 0.068f}, 2, 0.15f)});
    // The size of these shapes grows with slenderness, so at 0 they would have no radius and are
    // left out.
    if (slender_ > 0)
        trunk = join(trunk,
                     mirrored(egg_field({0.066f, 1.290f, 0.086f}, Vec3(0.058f, 0.055f, 0.046f) * slender_)),
                     0.045f);
    // Follows the shoulder joint, which the constructor has already moved in, and stops 2.8 cm
    // short of it.
    Field slopes = mirrored(capsule_field({0.015f, 1.498f, -0.022f}, {shoulder.x - 0.028f, 1.442f, -0.018f},
                                          0.056f - 0.010f * slender_, 0.056f - 0.008f * slender_));
    return join(trunk, slopes, 0.05f);
}

Field Figure::skull() const {
    Field head_field = egg_field({0, 1.700f, -0.006f}, {0.077f, 0.102f, 0.097f});
    Field jaw = egg_field({0, 1.632f, 0.026f}, {0.056f, 0.058f, 0.064f});
    Field nose = capsule_field({0, 1.676f, 0.088f}, {0, 1.652f, 0.103f}, 0.009f, 0.013f);
    // The round lower end reaches below the top ring of the torso at 1.485 m, so head and trunk
    // overlap without a gap.
    Field throat = capsule_field({0, 1.49f, -0.016f}, {0, 1.62f, -0.004f}, 0.062f, 0.058f);
    return join({head_field, jaw, nose, throat}, 0.030f);
}

// Rings sit at shares of the thigh or shin, so they follow the joints if these move. The first, at
// -0.08, lies above the hip and runs up into the trunk. The extra radius is in metres and the same
// all round, which lets clothes lie evenly over the leg.
Field Figure::left_leg(float more) const {
    auto at = [&](Vec3 a, Vec3 b, float t, Vec2 radii, Vec3 off = {}) {
        return Ring{lerp(a, b, t) + off, radii + more, 2.1f};
    };
    return limb_field({at(hip, knee, -0.08f, {0.082f, 0.098f}, {-0.004f, 0, -0.006f}),
                       at(hip, knee, 0.12f, {0.086f, 0.098f}, {-0.004f, 0, -0.002f}),
                       at(hip, knee, 0.40f, {0.080f, 0.088f}, {0, 0, 0.004f}),
                       at(hip, knee, 0.75f, {0.066f, 0.072f}), at(hip, knee, 1.00f, {0.060f, 0.066f}),
                       at(knee, ankle, 0.28f, {0.061f, 0.067f}, {0, 0, -0.012f}),
                       at(knee, ankle, 0.55f, {0.056f, 0.060f}, {0, 0, -0.008f}),
                       at(knee, ankle, 0.82f, {0.045f, 0.049f})});
}

Field Figure::left_arm(float more) const {
    auto at = [&](float way, Vec2 radii, Vec3 off = {}) {
        return Ring{shoulder + down_the_arm * way + off, radii * (1 - 0.16f * slender_) + more, 2};
    };
    return limb_field(
        {at(-0.025f, {0.048f, 0.044f}, {-0.010f, 0, 0}), at(0.03f, {0.059f, 0.056f}),
         at(0.09f, {0.061f, 0.058f}), at(0.19f, {0.051f, 0.051f}), at(0.285f, {0.045f, 0.046f}),
         at(0.35f, {0.046f, 0.045f}), at(0.44f, {0.040f, 0.038f}), at(0.515f, {0.033f, 0.031f})},
        {0, 0, 1});
}

// The number returned is the place in the list, 0 for the first, and is what add expects. Finishes
// are only appended here, so earlier numbers stay valid.
int BodyBuilder::finish(Finish finish) {
    finishes_.push_back(std::move(finish));
    return static_cast<int>(finishes_.size()) - 1;
}

// The name is the number of the follow kind, with "pair" after it for a part that is needed on
// both sides; build reads both back. Without a relief the shape itself takes its place.
void BodyBuilder::add(Figure::Follow follow, const Field& shape, int finish, float cell, size_t triangles,
                      bool both, float detail, const Field& relief) {
    parts_.push_back({std::to_string(int(follow)) + (both ? "pair" : ""),
                      mesh(finished(shape, finish), cell, triangles),
                      {},
                      detail,
                      relief ? relief : shape});
}

Model BodyBuilder::build(const std::string& name, int image) {
    DressSettings set;
    set.image = image;
    set.crease = 60;
    set.bevel = 0.0015f;
    set.wear_width = 0.008f;
    set.shade_reach = 0.12f;
    set.drop_hidden = false;
    set.material = "soldado";
    Model dressed = dress("soldier_" + name, parts_, finishes_, set);
    SkeletonDataPtr skeleton = make_skeleton(figure.bones());
    Surface whole;
    for (const ModelNode& node : dressed.nodes) {
        Surface s = node.mesh->surfaces[0];
        // Reads the leading digits and stops at "pair", so "3pair" gives 3.
        auto follow = static_cast<Figure::Follow>(std::stoi(node.name));
        // Depends on the order of the kinds in Follow: those before head count as soft and are
        // weighed with 3, the others with 0.
        bool soft = follow < Figure::Follow::head;
        weigh_by(
            s, figure.bones().size(), [&](Vec3 p, Holds& w) { figure.hold(follow, p, w); }, soft ? 3 : 0,
            0.03f);
        // Mirroring comes after weighing, so a pair is weighed only once, on the side where it was
        // modelled. The skeleton goes along with the weighed surface.
        append(whole, node.name.ends_with("pair") ? with_mirror_image(s, *skeleton) : s);
    }
    // The shares were stored by place in figure.bones(), so the model has to get the skeleton made
    // from that same list.
    return skinned_model("soldier_" + name, std::move(whole), skeleton);
}

}  // namespace standin
