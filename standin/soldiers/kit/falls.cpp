/*
 * Builds each fall as a list of moments, a time from 0 to 1 with a pose, that begins with the
 * given pose and ends with the body lying. The small helpers take a pose by value and return a
 * changed copy, so one moment can grow out of the one before and keep whatever it doesn't set. The
 * early moments start from the given pose, while the last ones start from a default pose and come
 * out the same whatever the soldier was doing. Times are shares of the whole fall, and angles are
 * in degrees.
 */
#include "standin/soldiers/kit/falls.h"

namespace standin {
namespace {

// Arms thrown out or lying: the hands, seen from between the shoulders.
Pose with_hands(Pose p, Vec3 right, Vec3 left) {
    // Letting go belongs to setting the hands here. Moments that are only halfway there set let_go
    // to 0.5 themselves and leave the grip as it was.
    p.grip = right, p.left_hand = left, p.let_go = 1;
    p.aim = Vec3(0);
    return p;
}
Pose with_trunk(Pose p, float hips, Vec3 hips_turn, Vec3 chest_turn, Vec3 head_turn) {
    p.hips = hips, p.hips_turn = hips_turn, p.chest_turn = chest_turn, p.head_turn = head_turn;
    return p;
}
// Overwrites knees_out as well, with 0 if none is given.
Pose with_feet(Pose p, Pose::Foot left, Pose::Foot right, float knees_out = 0) {
    p.left = left, p.right = right, p.knees_out = knees_out;
    return p;
}
// The first moment after the hit: only the upper body knows of it.
Pose struck(Pose p, Vec3 turn) {
    // Everything is added to the pose and not set, so the blow shows from any stance. A turn of
    // -17 about x gives the hips -5.1, the chest -17 and the head +8.5. Feet and hands stay as
    // they were.
    p.hips -= 0.015f;
    p.hips_turn += turn * 0.3f, p.chest_turn += turn, p.head_turn -= turn * 0.5f;  // the head stays behind
    return p;
}
// Feet are placed on the ground, so their positions must be swung round the vertical axis along
// with their yaw. The hands are left alone, as they are given from between the shoulders and go
// with the trunk.
Pose facing(Pose p, float yaw) {
    for (Vec3* turn : {&p.hips_turn, &p.chest_turn, &p.head_turn}) turn->y += yaw;
    for (Pose::Foot* foot : {&p.left, &p.right})
        foot->ball = about_axis({0, 1, 0}, radians(yaw)) * foot->ball, foot->yaw += yaw;
    return p;
}

// The hips lie 0.195 m up and the trunk is tipped back by almost a right angle. Falls onto the
// back lead into this pose, some with other feet, hands or head.
Pose on_his_back() {
    Pose p = with_trunk({}, 0.195f, {-87, 2, 2}, {-88, -4, 3}, {-86, 22, 0});
    p = with_feet(p, {{0.25f, 0, 0.60f}, 0, 24}, {{-0.22f, 0.03f, 0.86f}, -62, -32}, 14);
    return with_hands(p, {-0.42f, -0.22f, -0.05f}, {0.50f, 0.06f, -0.05f});
}
Pose on_his_face() {
    Pose p = with_trunk({}, 0.165f, {86, 3, 0}, {86, 6, 0}, {84, 40, 0});
    p = with_feet(p, {{0.16f, 0, -0.86f}, 118, 16}, {{-0.20f, 0, -0.84f}, 112, -28}, 8);
    return with_hands(p, {-0.36f, 0.16f, 0.04f}, {0.34f, -0.30f, 0.05f});
}

}  // namespace

// The hips sink from 0.80 through 0.36 and 0.21 to 0.195 m. The landing at 0.77 has the arms still
// raised and the right foot short of its place; both settle in the time that is left.
std::vector<Moment> thrown_back(const Pose& from) {
    Pose hit = struck(from, {-17, -9, 3});
    Pose reels = with_trunk(hit, 0.80f, {-8, -12, 2}, {-20, -16, 4}, {2, -8, 0});
    reels.left.ball.z += 0.06f, reels.right = {{-0.16f, 0, -0.22f}, 24, -26};
    reels.let_go = 0.5f, reels.left_hand = {0.34f, 0.02f, 0.36f};
    Pose sits = with_trunk({}, 0.36f, {-34, -8, 0}, {-30, -10, 3}, {4, -4, 0});
    sits = with_feet(sits, {{0.17f, 0, 0.46f}, 0, 14}, {{-0.17f, 0, 0.40f}, 0, -16}, 10);
    sits = with_hands(sits, {-0.34f, -0.06f, 0.34f}, {0.42f, 0.02f, 0.28f});
    Pose rolls = with_trunk(sits, 0.21f, {-66, -2, 0}, {-62, -6, 3}, {-30, 4, 0});
    rolls = with_feet(rolls, {{0.20f, 0, 0.56f}, 0, 18}, {{-0.20f, 0, 0.66f}, -12, -22}, 12);
    Pose lands = on_his_back();
    lands.right = {{-0.21f, 0, 0.76f}, -30, -28};
    lands = with_hands(lands, {-0.40f, -0.04f, 0.12f}, {0.48f, 0.12f, 0.10f});
    return {{0, from},      {0.09f, hit},   {0.27f, reels},    {0.51f, sits},
            {0.66f, rolls}, {0.77f, lands}, {1, on_his_back()}};
}

std::vector<Moment> pitched_forward(const Pose& from) {
    Pose hit = struck(from, {-11, 5, -3});  // hips first, the rest comes after
    // The blow alone would tip the hips back by 3.3 degrees; with this they go forward by 10.7
    // while the chest goes back by 11, which makes the arch.
    hit.hips_turn.x += 14;
    Pose stumbles = with_trunk(hit, 0.80f, {16, 2, 0}, {14, 6, -3}, {-12, 4, 0});
    stumbles = with_feet(stumbles, {{0.13f, 0, 0.24f}, 4, 10}, {{-0.13f, 0, -0.22f}, 40, -12}, 6);
    stumbles.let_go = 0.5f, stumbles.left_hand = {0.34f, -0.10f, 0.36f};
    Pose kneels = with_trunk({}, 0.50f, {18, 2, 0}, {30, 6, 0}, {34, 8, 0});
    kneels = with_feet(kneels, {{0.15f, 0, -0.34f}, 66, 8}, {{-0.15f, 0, -0.38f}, 68, -10}, 8);
    kneels = with_hands(kneels, {-0.28f, -0.24f, 0.28f}, {0.30f, -0.20f, 0.32f});
    Pose drops = with_trunk(kneels, 0.31f, {54, 2, 0}, {68, 6, 0}, {44, 16, 0});
    drops = with_feet(drops, {{0.16f, 0, -0.76f}, 96, 12}, {{-0.18f, 0, -0.74f}, 96, -18}, 8);
    drops = with_hands(drops, {-0.34f, 0.02f, 0.22f}, {0.34f, -0.10f, 0.24f});
    Pose lands = on_his_face();
    // The head is still 10 degrees off the ground at the landing and sinks in the last moment.
    lands.head_turn.x -= 10;
    return {{0, from},      {0.09f, hit},   {0.27f, stumbles}, {0.48f, kneels},
            {0.66f, drops}, {0.77f, lands}, {1, on_his_face()}};
}

std::vector<Moment> spun_round(const Pose& from) {
    Pose hit = struck(from, {3, 30, -9});
    std::vector<Moment> fall = pitched_forward(from);
    // Only this moment shows the other blow: the stumble after it sets trunk and feet anew, so
    // nothing of the first blow is left in it.
    fall[1].pose = hit;
    // One yaw for each moment of pitched_forward, in its order; a moment added there needs an
    // entry here. The first two are 0, since the body turns only after the hit.
    const float turns[] = {0, 0, 46, 84, 104, 110, 112};
    for (size_t i = 2; i < fall.size(); ++i) fall[i].pose = facing(fall[i].pose, turns[i]);
    for (size_t i = 4; i < fall.size(); ++i) {  // one arm below the body, the legs apart
        fall[i].pose.grip = {-0.12f, -0.30f, 0.12f};
        fall[i].pose.left_hand = {0.46f, 0.12f, 0.05f};
        // The foot has already been swung round by facing, so the step sideways has to be turned
        // by the same angle to point away from the body.
        fall[i].pose.left.ball += about_axis({0, 1, 0}, radians(turns[i])) * Vec3(0.14f, 0, 0.05f);
    }
    return fall;
}

std::vector<Moment> crumpled(const Pose& from) {
    Pose hit = struck(from, {-12, 3, 2});
    // Together with the +6 from struck the head tips back by 24 degrees before it drops forward in
    // the next moment.
    hit.head_turn += Vec3(-30, 6, 4);
    Pose folds = with_trunk(from, 0.60f, {-6, -4, 0}, {10, -4, 6}, {26, -8, 10});
    folds = with_feet(folds, {{0.13f, 0, 0.12f}, 34, 16}, {{-0.14f, 0, 0.02f}, 44, -18}, 16);
    folds = with_hands(folds, {-0.24f, -0.46f, 0.10f}, {0.24f, -0.46f, 0.12f});
    // Keeps the hanging hands of the folding pose. From here the knees fall further apart, 16, 36
    // and then 46, as the hips go down.
    Pose heap = with_trunk(folds, 0.25f, {-26, -2, 0}, {-8, 0, 8}, {26, 4, 12});
    heap = with_feet(heap, {{0.22f, 0, 0.24f}, 20, 30}, {{-0.22f, 0, 0.20f}, 26, -34}, 36);
    Pose lands = on_his_back();
    lands = with_feet(lands, {{0.30f, 0, 0.42f}, 6, 44}, {{-0.26f, 0, 0.46f}, 4, -40}, 46);
    lands = with_hands(lands, {-0.34f, -0.34f, -0.04f}, {0.36f, -0.30f, -0.04f});
    Pose still = lands;
    // After the landing the legs slide out by 10 and 14 cm, and the head rolls from 22 to -30.
    still.left.ball.z += 0.10f, still.right.ball.z += 0.14f, still.head_turn.y = -30;
    return {{0, from}, {0.06f, hit}, {0.26f, folds}, {0.44f, heap}, {0.66f, lands}, {1, still}};
}

std::vector<Moment> tipped_over(const Pose& from) {
    Pose hit = struck(from, {-16, 10, 5});
    Pose sits = with_trunk(from, 0.26f, {-22, 6, 2}, {-26, 12, 5}, {4, 6, 0});
    sits = with_feet(sits, {{0.17f, 0, 0.46f}, 0, 16}, {{-0.20f, 0, 0.16f}, 20, -34}, 16);
    sits = with_hands(sits, {-0.36f, -0.10f, 0.28f}, {0.42f, 0.02f, 0.28f});
    Pose rolls = with_trunk(sits, 0.21f, {-62, 6, 0}, {-60, 8, 3}, {-28, 10, 0});
    rolls = with_feet(rolls, {{0.20f, 0, 0.62f}, -8, 18}, {{-0.24f, 0, 0.44f}, 0, -30}, 18);
    Pose lies = on_his_back();
    // The end pose comes first, because the landing before it is the same but for its raised arms.
    lies = with_feet(lies, {{0.20f, 0.03f, 0.86f}, -60, 28}, {{-0.28f, 0, 0.50f}, 0, -38}, 24);
    lies.head_turn.y = -26;
    Pose lands = with_hands(lies, {-0.42f, 0.02f, 0.10f}, {0.46f, 0.02f, 0.12f});
    return {{0, from}, {0.10f, hit}, {0.36f, sits}, {0.56f, rolls}, {0.70f, lands}, {1, lies}};
}

}  // namespace standin
