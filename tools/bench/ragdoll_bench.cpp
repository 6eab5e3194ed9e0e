// What bodies that fall cost, and whether they come to lie: a hundred of all skins on stairs, slopes and over an edge.
#include <benchmark/benchmark.h>

#include <algorithm>

#include "engine/files/file_tree.h"
#include "engine/scene/packs.h"
#include "tools/gallery/fall_yard.h"

using namespace engine;

namespace {

// One run shoots a hundred bots in the yard, one after another, and lets them fall while the game
// goes on. Two delayed checks hang on each skeleton: one sees whether it still moves late in its
// fall time, the other, look_at, measures its bones at the end. Both add to one Wrong, where a
// body counts at most once under each heading. Physics times are gathered along the way, and all
// of it becomes counters after the loop.
struct Wrong {
    int restless = 0, stretched = 0, sunk = 0;
    float deepest = 0, longest = 0;  // [m]
};

// A joint that has come apart shows as a bone longer than at rest.
void look_at(const Skeleton& skeleton, Wrong& wrong) {
    const std::vector<Transform> rest = skeleton.data().rest_in_skeleton();
    // Rest lengths are in the skeleton's own measure; the scale brings them to world metres.
    const float size = skeleton.world().scale().y;
    auto at = [&](int bone) { return skeleton.world()(skeleton.in_skeleton(bone).origin); };
    float apart = 0, deep = 0;
    for (const char* name :
         {"LeftForeArm", "RightForeArm", "LeftLeg", "RightLeg", "LeftFoot", "RightFoot", "Head"}) {
        const int bone = skeleton.find_bone(name), above = skeleton.data().bones[size_t(bone)].parent;
        const float should = glm::distance(rest[size_t(bone)].origin, rest[size_t(above)].origin) * size;
        // The difference is taken without its sign, so a bone squeezed short counts as well as one
        // pulled long.
        apart = std::max(apart, std::abs(glm::distance(at(bone), at(above)) - should));
        const Vec3 p = at(bone);
        // Looks from 25 cm above the bone down to it: a hit means a surface lies over the bone. A
        // bone deeper than that can escape the ray, so -p.y also counts depth below y = 0: at y =
        // -0.4 it gives 0.4.
        const Hit ground = PhysicsWorld::of_current().ray(p + Vec3(0, 0.25f, 0), p);
        deep = std::max({deep, ground ? ground.point.y - p.y : 0, -p.y});
    }
    wrong.longest = std::max(wrong.longest, apart), wrong.deepest = std::max(wrong.deepest, deep);
    wrong.stretched += apart > 0.06f, wrong.sunk += deep > 0.08f;
}

void hundred_ragdolls(benchmark::State& state) {
    mount_packaged_files();
    Wrong wrong;
    std::vector<double> spent;  // [us] by the physics with six of them
    for (auto _ : state) {
        Game game;
        Game::Use use(game);
        auto& yard = game.root().add<gallery::FallYard>();
        for (int i = 0; i < 100; ++i) {
            game::BotBody& it = yard.shoot();
            Skeleton& skeleton = *it.find<Skeleton>();
            // 66 frames are 1.1 s between one shot and the next, so falls overlap.
            for (int k = 0; k < 66; ++k) {
                game.run(1 / 60.0);
                // Only steps with the full number of falling bodies are kept, so the time is for a
                // full load.
                if (game::Ragdoll::falling() < game::Ragdoll::MAX_ACTIVE) continue;
                spent.push_back(double(PhysicsWorld::of_current().last_step_microseconds()));
            }
            // Notes where bone 0 is 1.3 s before the end and compares 0.1 s later: more than 2 cm,
            // or 0.2 m/s, is restless. The inner call takes `last` by value, so it does not lean
            // on the outer one.
            after(skeleton, game::Ragdoll::SIM_TIME - 1.3f, [&, last = Vec3(0)]() mutable {
                last = skeleton.in_world(0).origin;
                after(skeleton, 0.1f, [&wrong, &skeleton, last] {
                    wrong.restless += glm::distance(skeleton.in_world(0).origin, last) > 0.02f;
                });
            });
            after(skeleton, game::Ragdoll::SIM_TIME, [&] { look_at(skeleton, wrong); });
        }
        // Runs on after the last shot to give the checks still waiting time to come due.
        game.run(8);
    }
    std::ranges::sort(spent);
    // The median, so a few slow steps do not sway it; 0 if the full number never fell at once.
    state.counters["us_step_of_6"] = spent.empty() ? 0 : spent[spent.size() / 2];
    state.counters["restless"] = wrong.restless;
    state.counters["stretched"] = wrong.stretched;
    state.counters["sunk"] = wrong.sunk;
    state.counters["cm_apart"] = 100 * double(wrong.longest);
    state.counters["cm_deep"] = 100 * double(wrong.deepest);
}
BENCHMARK(hundred_ragdolls)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
