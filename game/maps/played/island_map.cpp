/*
 * Builds the island in a list of steps and then publishes what came of them: minimap, sand
 * texture, finds and the water test. With a display and a loading screen a worker runs the steps,
 * while the coroutine looks in each frame, tells the progress and makes props ready. Otherwise the
 * steps run in the coroutine itself, with a frame before each. Both ways go through the same Work,
 * and the textures are made from its pictures only after the last step.
 */
#include "game/maps/played/island_map.h"

#include <mutex>
#include <set>

#include "engine/base/first_job.h"
#include "engine/base/jobs.h"
#include "engine/base/log.h"
#include "engine/physics/physics.h"
#include "engine/scene/graphics.h"
#include "game/content/real_ahead.h"
#include "game/core/tables/props.h"
#include "game/maps/island/sea.h"
#include "game/maps/island/steps.h"
#include "game/maps/played/build_steps.h"
#include "game/maps/played/island_images.h"
#include "game/maps/played/land_pictures.h"
#include "game/shared/loading.h"
#include "game/shared/water.h"
#include "game/worldkit/scene/read_pieces.h"

namespace game {

IslandMap::IslandMap() : IslandMap(read_island_images()) {}
IslandMap::IslandMap(IslandImages pictures) : island_(std::move(pictures)) {
    half = view_half = float(island_.half);
    map_name = "VALE";
    bases = island_.bases;
    pois = island_.pois;
    island_c = island_.island_c;
    island_r = float(island_.island_r);
}

// Until build has set b, the ground counts as flat at height 0.
float IslandMap::terrain_height(Vec3 p) const { return b ? float(b->terrain_height(p)) : 0; }

// The picture of the coast has all shores. The formula is that of the mainland alone.
float IslandMap::shore_dist(Vec3 p) const {
    const float mainland = GameMap::shore_dist(p);
    if (island_.has_mask()) return mainland;
    // The other two shores lie where island_dist equals island_r and where sea_dist equals
    // sea_outer. The absolute value measures from both sides: 30 m inside or outside gives 30.
    return std::min({mainland, std::abs(island_dist(p) - island_r),
                     std::abs(float(island_.sea_dist(p) - island_.sea_outer))});
}

// Held by a shared pointer, so it lives until worker and coroutine have both let go. While the
// worker runs, the coroutine may touch only the steps, which are constant, the atomic now, and
// things under the mutex; build and the pictures belong to the worker.
struct IslandMap::Work {
    Work(MapBuilder& builder, Island& island) : steps(island_steps(island)), build(builder, island) {}
    const std::vector<IslandStep> steps;
    IslandBuild build;
    std::atomic<size_t> now = 0;  // at which step it is
    Image relief, sand;

    std::mutex mutex;
    std::vector<std::string_view> things;  // kinds of props that stand there, and nobody has made yet

    void make(size_t step) {
        now = step;
        steps[step].build(build);
        note_things();
        if (step > 0) return;  // the ground is there now
        relief = relief_picture(build.m, build.b, build.m.minimap_half());
        sand = sand_picture(build.m, build.b.ground);
    }
    // A few of them that wait for no file.
    void make_things() {
        constexpr size_t kAtOnce = 4;
        std::vector<std::string_view> some;
        {
            std::lock_guard lock(mutex);
            // Kinds whose files are not read yet stay for a later call, and so does the rest once
            // four are chosen. Kinds that are ready already are dropped without taking up one of
            // the four.
            std::erase_if(things, [&](std::string_view id) {
                if (some.size() == kAtOnce || !real_prop_is_read(id)) return false;
                if (!real_prop_ready(id)) some.push_back(id);
                return true;
            });
        }
        // Outside the lock, so that the worker can note new things while these are made.
        make_real_props(some);
    }

private:
    void note_things() {
        std::lock_guard lock(mutex);
        // Goes on from where the last step ended, which relies on steps only appending to props.
        // known_ lets each kind into things once, however many of it stand on the island.
        for (; noted_ < build.b.props.size(); ++noted_)
            if (const Prop* kind = Prop::find(build.b.props[noted_].id); kind && known_.insert(kind).second)
                things.push_back(kind->id);
    }
    size_t noted_ = 0;
    std::set<const Prop*> known_;
};

IslandMap::~IslandMap() {
    // Set before the wait, or the worker would run through all steps that are left. The wait
    // itself is needed because the worker uses island_ and left_, which are about to go.
    left_ = true;
    if (built_.valid()) built_.wait();
}

// Behind a loading screen a worker builds it, so that the screen moves and other things are made ready meanwhile.
Sequence IslandMap::build(MapBuilder& builder) {
    b = &builder;
    builder.each = Jobs::each;
    builder.pieces_of = read_pieces;
    // Water is shared by the whole game: what an earlier map left must not answer while this one
    // is being built.
    Water::get() = {};
    auto work = std::make_shared<Work>(builder, island_);
    const std::vector<IslandStep>& steps = work->steps;
    if (Graphics::has_display() && Loading::present()) {
        if (on_progress) on_progress(steps[0].share, steps[0].text);
        built_ = begin_first([this, work] {
            BuildTimes times;
            for (size_t i = 0; i < work->steps.size() && !left_; ++i)
                times.begin(work->steps[i].text), work->make(i);
        });
        size_t shown = 0;
        while (is_going_on(built_)) {
            const size_t now = work->now;
            // Tells a step only when it has changed since the last frame. Step 0 was told before
            // the worker began, hence shown starts at 0.
            if (std::exchange(shown, now) != now && on_progress)
                on_progress(steps[now].share, steps[now].text);
            work->make_things();
            co_await engine::frames();
        }
    } else {
        BuildSteps told(*this);
        for (size_t i = 0; i < steps.size(); ++i) {
            told._step(steps[i].share, steps[i].text);
            co_await engine::frames();
            work->make(i);
        }
    }
    // The worker has ended here, so its pictures can be moved out without a lock.
    minimap_texture = make_texture("minimapa", std::move(work->relief), true, false);
    Graphics::of_current().set_global("coast_sand",
                                      make_texture("areia", std::move(work->sand), false, false));
    const auto& counted = work->build.counted;
    say("abrigos de estrada: {}", island_.shelters.size());
    say("onibus: {}, paradas: {}, rodoviarias: {}", counted.buses, counted.stops, counted.stations);
    say("cordas verticais: {} (de {} predios altos)", counted.ropes, builder.zip_roofs.size());
    found = std::move(work->build.found);
    // The test reads island_ through this, so it may be asked only while the map lives.
    Water::get() = {float(Island::WATER_Y), [this](Vec3 p) { return island_.is_water(p); }};
}

// Nobody swims from then on. The map still says where water is, so that no loot comes to lie there.
void IslandMap::freeze_water() {
    Graphics::of_current().set_global("water_ice", 1.0f);
    Water::get().water_test = {};
    MapMesh ice = ice_of(island_, *b);
    if (ice.indices.empty()) return;
    // Taken before the loop, which appends to the same list and would otherwise never end.
    // Swapping the last two corners turns a triangle over: 0, 1, 2 is added as 0, 2, 1.
    const size_t above = ice.indices.size();
    for (size_t i = 0; i < above; i += 3)  // also to be seen from below
        ice.indices.insert(ice.indices.end(), {ice.indices[i], ice.indices[i + 2], ice.indices[i + 1]});
    auto body = make<StaticBody>();
    body->name = "Gelo";
    body->surface = "neve";
    body->set_layers(MapBuilder::SOLID_LAYER | MapBuilder::BULLET_LAYER, 0);
    body->add_shape(triangle_shape(std::move(ice.positions), std::move(ice.indices)));
    Game::current().scene()->add(std::move(body));
}

}  // namespace game
