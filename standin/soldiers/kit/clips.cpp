/*
 * Makes the animation clips of a figure. Each clip is a function from a phase, 0 at the start and
 * 1 at the end, to a pose, which bake() samples for the figure. The functions start from a few
 * base postures and lay breathing, recoil or a reload over them; walking and running come from a
 * gait, falls from a series of moments. Looping clips use whole waves, or pulses that return to
 * zero, so that their ends meet.
 */
#include "standin/soldiers/kit/clips.h"

#include "engine/base/exact.h"
#include "standin/soldiers/kit/falls.h"
#include "standin/soldiers/kit/gait.h"
#include "standin/soldiers/kit/postures.h"

namespace standin {
namespace {

// One full cycle for each unit of phase, with its peak at 0.25.
float wave(float phase) { return static_cast<float>(exact::sin(phase * 2 * 3.14159265358979)); }
float bump(float from, float to, float phase) {  // 0 at both ends, 1 between
    // Rises over the first 40% of the span and falls over the last 40%. Between 0 and 1 it is
    // therefore full from 0.4 to 0.6. The second smoothstep has its edges reversed in order to
    // fall.
    return smoothstep(from, lerp(from, to, 0.4f), phase) * smoothstep(to, lerp(from, to, 0.6f), phase);
}

Pose standing() {
    Pose p;
    p.hips = 0.938f;
    // The ball of the foot, how far the heel is raised, and the yaw.
    p.left = {{0.125f, 0, 0.155f}, 0, 14};
    p.right = {{-0.130f, 0, 0.040f}, 0, -24};
    p.hips_turn = {2, -8, 0};
    p.knees_out = 4;
    hold_low(p);
    return p;
}
Pose braced() {  // wider and lower, weight on the front foot
    // Starts from standing(), so changes there carry over to whatever isn't set again here.
    // hold_aimed() comes last and replaces the low hold.
    Pose p = standing();
    p.hips = 0.905f;
    p.left.ball = {0.130f, 0, 0.265f};
    p.right.ball = {-0.150f, 0, -0.105f};
    p.right.heel = 10, p.right.yaw = -32;
    p.hips_turn = {6, -18, 0};
    hold_aimed(p);
    return p;
}
Pose kneeling() {  // on the right knee, sitting on its heel, the left foot ahead
    Pose p;
    p.hips = 0.32f;
    p.left = {{0.130f, 0, 0.330f}, 0, 10};
    p.right = {{-0.130f, 0, -0.160f}, 62, -12};
    p.hips_turn = {16, -14, 0};
    p.knees_out = 16;
    hold_low(p);
    // Set after hold_low(), so these turns stand whatever it has written to them.
    p.chest_turn = {50, -12, 0};
    p.head_turn = {4, 0, 0};
    return p;
}

Pose breathing(Pose p, float t, float much = 1) {  // two breaths a clip
    // Callers that pass t * 0.5 get one breath instead of two. That still loops; a quarter would
    // stop in the middle of a breath and jump.
    float breath = wave(t * 2) * much;
    p.chest_turn.x -= 1.3f * breath;
    // The head turns against the chest, so the gaze stays nearly level.
    p.head_turn.x += 0.8f * breath;
    p.grip += Vec3(0, 0.006f, 0.003f) * breath;
    p.hips += 0.002f * breath;
    return p;
}

// The left hand takes the magazine out, puts it away, brings another one and strikes the bolt free.
Pose reloading(Pose p, float t) {
    // The three bumps have all faded by 0.95, so the clip ends in the pose it began with.
    p.grip += Vec3(0.02f, 0.03f, -0.02f) * bump(0.02f, 0.95f, t);
    p.aim += Vec3(-22, 8, -18) * bump(0.02f, 0.92f, t);
    p.head_turn += Vec3(10, 6, 0) * bump(0.05f, 0.85f, t);
    Vec3 magazine{0.045f, -0.235f, 0.330f}, pouch{0.10f, -0.400f, 0.185f}, bolt{-0.01f, -0.080f, 0.330f};
    struct Stop {
        float phase;
        Vec3 hand;
    };
    // The places the left hand passes, sorted by phase. A place given twice, like the pouch at
    // 0.36 and 0.44, makes the hand rest there.
    const Stop stops[] = {{0.12f, magazine}, {0.20f, magazine - Vec3(0, 0.05f, 0)}, {0.36f, pouch},
                          {0.44f, pouch},    {0.60f, magazine - Vec3(0, 0.07f, 0)}, {0.66f, magazine},
                          {0.78f, bolt},     {0.84f, bolt - Vec3(0, 0.01f, 0.06f)}};
    // Finds the stretch that holds t, ending at the last pair at the latest. At t = 0.28 this is
    // stop 1, and the hand is half-way from below the magazine to the pouch. Before the first stop
    // and after the last one smoothstep() holds the hand still.
    size_t i = 0;
    while (i + 2 < std::size(stops) && stops[i + 1].phase < t) ++i;
    p.left_hand = lerp(stops[i].hand, stops[i + 1].hand, smoothstep(stops[i].phase, stops[i + 1].phase, t));
    // The hand is fully off its usual grip by 0.12, when the first move begins, and returns
    // between 0.85 and 0.97, after the last stop.
    p.let_go = smoothstep(0.03f, 0.12f, t) * smoothstep(0.97f, 0.85f, t);
    return p;
}

}  // namespace

std::vector<ClipPtr> make_clips(const Figure& figure) {
    std::vector<ClipPtr> clips;
    auto add = [&](const std::string& name, float length, bool loop, const std::function<Pose(float)>& at) {
        clips.push_back(bake(figure, name, length, loop, at));
    };
    auto go = [&](const std::string& name, const Gait& gait) {
        add(name, gait.length, true, [&](float t) { return step(gait, t); });
    };

    // --- standing
    add("Idle", 4, true, [](float t) {
        Pose p = breathing(standing(), t);
        float shift = wave(t);  // once from one leg to the other
        p.chest_turn += Vec3(3, -10 + 1.5f * shift, 0.8f * shift);
        // Runs a tenth of the clip ahead of the hips, so the head leads the shift of weight.
        p.head_turn += Vec3(4, -4 + 5 * wave(t + 0.1f), 0);
        p.hips_turn += Vec3(0, 1.5f * shift, 1.6f * shift);
        return p;
    });
    add("Idle_Shoot", 1, true, [](float t) {
        Pose p = braced();
        p.chest_turn.x += 0.5f * wave(t);
        p.grip.y += 0.0025f * wave(t + 0.1f);
        return p;
    });
    add("Idle_Aim", 2, true, [](float t) { return breathing(braced(), t * 0.5f, 0.45f); });
    add("Fire", 0.3f, true, [](float t) {
        Pose p = braced();
        // Full by 0.12 and gone at 0.9. In a clip of 0.3 seconds the kick takes 0.036 seconds to
        // build up, and the rest is recovery.
        float kick = smoothstep(0.0f, 0.12f, t) * smoothstep(0.9f, 0.15f, t);  // into the shoulder and back
        p.grip += Vec3(0, 0.006f, -0.022f) * kick;
        p.aim.x -= 2.6f * kick;
        p.chest_turn += Vec3(-1.8f, -1.6f, 0) * kick;
        p.head_turn.x -= 1.2f * kick;
        return p;
    });
    add("Reload", 2.5f, false, [](float t) { return reloading(breathing(standing(), t * 0.5f), t); });

    // --- kneeling
    add("Crouch_Idle", 2, true, [](float t) { return breathing(kneeling(), t * 0.5f); });
    auto kneel_and_aim = [] {
        Pose p = kneeling();
        hold_aimed(p);
        // Added on top of what hold_aimed() sets, so the order matters. The two turns nearly
        // cancel, 40 against 38, and are best changed together.
        p.chest_turn.x += 40, p.aim.x -= 38;
        return p;
    };
    add("Crouch_Aim", 2, true, [&](float t) { return breathing(kneel_and_aim(), t * 0.5f, 0.45f); });
    add("Reload_Crouch", 2.5f, false, [](float t) { return reloading(breathing(kneeling(), t * 0.5f), t); });

    // --- on the move, with the moments at which feet are heard
    Gait dash = run(0, 0.15f);
    // Replaces the defaults of run(). One cycle covers 5.5 * 0.65, about 3.6.
    dash.speed = 5.5f, dash.length = 0.65f, dash.stance = 0.195f, dash.hips = 0.87f, dash.lift = 0.25f,
    dash.kick = 46, dash.lean = 15;
    dash.hold = hold_across;
    go("Run_Gun", dash);
    // A copy, so hips, lift, kick and hold come from dash, and changing them there changes both
    // clips.
    Gait sprint = dash;
    sprint.speed = 6.2f, sprint.length = 0.6f, sprint.stance = 0.19f, sprint.strike = 0.45f, sprint.lean = 20,
    sprint.twist = 11;
    go("Sprint_F", sprint);
    struct Way {
        const char* name;
        float toward, walk, run;  // degrees, phases
    };
    // Positive angles go to the left. Each entry yields a walk and a run, 16 clips in all, with
    // phases of their own because the feet land differently in each direction.
    for (const Way& way : {Way{"F", 0, 0.38f, 0.15f},
                           {"FL", 45, 0.38f, 0.47f},
                           {"L", 90, 0.48f, 0.08f},
                           {"BL", 135, 0.2f, 0.13f},
                           {"B", 180, 0.2f, 0.13f},
                           {"BR", -135, 0.2f, 0.47f},
                           {"R", -90, 0.25f, 0.05f},
                           {"FR", -45, 0.38f, 0.43f}}) {
        go(std::string("Walk_") + way.name, walk(way.toward, way.walk));
        go(std::string("Run_") + way.name, run(way.toward, way.run));
    }
    // Reuses Way for the crouched gait; only the angle and the first phase are read.
    for (const Way& way :
         {Way{"F", 0, 0.4f, 0}, {"B", 180, 0.15f, 0}, {"L", 90, 0.15f, 0}, {"R", -90, 0.45f, 0}})
        go(std::string("Crouch_") + way.name, sneak(way.toward, way.walk));

    // --- off the feet
    add("Prone_Idle", 1.4f, true, lying);
    // The functions from postures.h are passed as they are, since they already map a phase to a
    // pose.
    add("Wounded", 1.4f, true, wounded);
    add("Climb", 1.0f, true, climbing);
    add("Hang", 2.4f, true, hanging);
    add("Swim", 1.6f, true, swimming);

    // --- hit
    auto fall = [&](const std::string& name, const std::vector<Moment>& moments) {
        // Falls don't loop, so the body stays where the last moment leaves it.
        add(name, 1.2f, false, [&](float t) { return along(moments, t); });
    };
    // Each fall is built from the posture the soldier is hit in, so that the clip starts from
    // there: standing, braced or, for the last one, kneeling with the weapon raised.
    fall("Death", thrown_back(standing()));
    fall("Death_Front", thrown_back(braced()));
    fall("Death_Back", pitched_forward(standing()));
    fall("Death_Right", spun_round(braced()));
    fall("Death_Head", crumpled(braced()));
    fall("Death_Crouch", tipped_over(kneel_and_aim()));
    return clips;
}

}  // namespace standin
