// Rays, character moves and the cost of a built-up island. The figures that matter are ratios within one run.
#include <benchmark/benchmark.h>
#include <btBulletDynamicsCommon.h>

#include <chrono>
#include <ctime>
#include <thread>

#include "engine/base/rng.h"
#include "engine/physics/physics.h"

namespace {

using namespace engine;
using Seconds = std::chrono::duration<double>;

// Rays, character moves and physics steps are clocked by hand here and reported as counters,
// because one round often holds two things to compare. The first four benches work on one Town,
// which keeps the same boxes twice: in the engine's PhysicsWorld and in a bare btCollisionWorld.
// Two of them cast its fixed list of rays. The other two put bodies into the engine's world and
// free them at the end, since the Town outlives each bench. The ground bench instead builds a Game
// of its own in every round.
template <class F>
double seconds(F&& work) {
    auto start = std::chrono::steady_clock::now();
    work();
    return Seconds(std::chrono::steady_clock::now() - start).count();
}

// 1,200 houses of 50 boxes on a square kilometre, and rays of 100 m at the height of a man.
struct Town {
    static constexpr int kHouses = 1200, kBoxes = 50;
    Game game;
    Game::Use use{game};
    // Game, use and world are set up in the order they are declared, so the game has to stay
    // first.
    PhysicsWorld& world = game.state<PhysicsWorld>();
    std::vector<PhysicsWorld::Ray> rays;

    // The same through the physics library alone.
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    // Keeps pointers to the three members above, so it must be declared after them and is
    // destroyed before them.
    btCollisionWorld library{&dispatcher, &broadphase, &configuration};
    // Bullet holds bare pointers to its shapes and does not free them, so boxes and compounds live
    // here.
    std::vector<std::unique_ptr<btCollisionShape>> shapes;
    std::vector<std::unique_ptr<btCollisionObject>> objects;

    Town() {
        // A fixed seed gives the same houses and rays in every run.
        Rng rng(3);
        auto real = [&](double a, double b) { return float(rng.real(a, b)); };
        auto ground = make<StaticBody>();
        // The size is the full one: a slab 1 m thick with its middle at -0.5 has its top at y = 0.
        ground->add_shape(box_shape({1000, 1, 1000}), {Mat3(1), {0, -0.5f, 0}});
        add(std::move(ground));
        for (int h = 0; h < kHouses; ++h) {
            auto house = make<StaticBody>();
            float x = real(-490, 490), z = real(-490, 490);
            house->set_position({x, 0, z});
            house->set_yaw(real(0, 6));
            for (int i = 0; i < kBoxes; ++i) {
                float bx = real(-6, 6), by = real(0, 7), bz = real(-6, 6);
                float sx = real(0.2, 4), sy = real(0.2, 3);
                // Thin plates serve as walls. Even ones are turned a quarter, odd ones are not, so
                // they run both ways within a house.
                house->add_shape(box_shape({sx, sy, real(0.1, 0.4)}),
                                 {from_yaw(i % 2 ? 0 : kPi / 2), {bx, by, bz}});
            }
            add(std::move(house));
        }
        for (int i = 0; i < 20000; ++i) {
            float x = real(-450, 450), z = real(-450, 450), yaw = real(0, 6);
            Vec3 from(x, 1.6f, z);
            // The end is shifted by up to 3 m in height, so it lies between -1.4 and 4.6 m. Rays
            // shifted down by more than 1.6 m end beneath the top of the ground slab.
            rays.push_back({from, from + from_yaw_forward(yaw) * 100.0f + Vec3(0, real(-3, 3), 0)});
        }
        world.settle();
    }
    // Builds the library's copy first and hands the body to the scene last, because the body is
    // read all the way through and the pointer is empty once moved.
    void add(std::unique_ptr<StaticBody> body) {
        // `true` gives the compound a tree of bounds over its children, so a ray need not try all
        // 50 boxes. The number only reserves room.
        auto whole = std::make_unique<btCompoundShape>(true, int(body->shapes().size()));
        for (const PlacedShape& s : body->shapes()) {
            Vec3 half = s.shape->size * 0.5f;
            shapes.push_back(std::make_unique<btBoxShape>(btVector3(half.x, half.y, half.z)));
            // The compound keeps this bare pointer. Growth of `shapes` moves the owning pointers,
            // not the shapes themselves.
            whole->addChildShape(bullet(s.at), shapes.back().get());
        }
        auto object = std::make_unique<btCollisionObject>();
        object->setCollisionShape(whole.get());
        object->setWorldTransform(bullet(body->local()));
        // The library works out the object's bounds from its shape and transform at this call, so
        // both must be set before it.
        library.addCollisionObject(object.get());
        shapes.push_back(std::move(whole)), objects.push_back(std::move(object));
        game.root().add(std::move(body));
    }
    // btMatrix3x3 takes its numbers row by row while m[i] is a column, so the first row is read
    // across as m[0].x, m[1].x, m[2].x.
    static btTransform bullet(const Transform& t) {
        const Mat3& m = t.basis;
        return btTransform(
            btMatrix3x3(m[0].x, m[1].x, m[2].x, m[0].y, m[1].y, m[2].y, m[0].z, m[1].z, m[2].z),
            btVector3(t.origin.x, t.origin.y, t.origin.z));
    }
    // `objects` is declared after `library` and so destroyed before it. The objects must be taken
    // out first, or the library's own destructor would meet freed ones.
    ~Town() {
        for (auto& object : objects) library.removeCollisionObject(object.get());
    }
    static Town& shared() {
        // Built at the first call and never deleted. The library may call a bench function several
        // times to find its number of rounds, and this spares it a new town each time.
        static Town* town = new Town;
        return *town;
    }
};

// Rays through the layer against the library called directly: at most 1.2 times.
void rays_against_the_library(benchmark::State& state) {
    Town& town = Town::shared();
    double layer = 0, library = 0;
    int hits = 0, library_hits = 0;
    for (auto _ : state) {
        // Both sides cast the same rays in the same round, so a slow spell of the machine tends to
        // weigh on both.
        layer += seconds([&] {
            for (const auto& ray : town.rays) hits += bool(town.world.ray(ray.from, ray.to));
        });
        library += seconds([&] {
            for (const auto& ray : town.rays) {
                // Turning the points into the library's vectors is counted as part of the
                // library's time.
                btVector3 from(ray.from.x, ray.from.y, ray.from.z), to(ray.to.x, ray.to.y, ray.to.z);
                btCollisionWorld::ClosestRayResultCallback found(from, to);
                town.library.rayTest(from, to, found);
                library_hits += found.hasHit();
            }
        });
    }
    double count = double(state.iterations()) * double(town.rays.size());
    state.counters["us_a_ray"] = layer / count * 1e6;
    state.counters["library_us"] = library / count * 1e6;
    state.counters["ratio"] = layer / library;
    // The share of rays that hit, from 0 to 1. It should be close to `library_hits`, otherwise the
    // two sides are not doing the same work and the ratio says little.
    state.counters["hits"] = hits / count;
    state.counters["library_hits"] = library_hits / count;
}
BENCHMARK(rays_against_the_library)->Unit(benchmark::kMillisecond);

// All workers against one thread: at least 4 times on eight cores. Each side counts by its best round, since
// other programs take their share; `possible` is what the processor time of a ray allows on free cores.
void rays_on_all_threads(benchmark::State& state) {
    Town& town = Town::shared();
    // One slot for each ray, made before the clock starts, so neither side pays for the memory.
    std::vector<Hit> hits(town.rays.size());
    double one = 1e9, all = 1e9, one_busy = 0, all_busy = 0;
    // On POSIX systems std::clock adds up the processor time of all threads of the process, unlike
    // the wall time that `seconds` gives.
    auto busy = [] { return double(std::clock()) / CLOCKS_PER_SEC; };
    for (auto _ : state) {
        double start = busy();
        one = std::min(one, seconds([&] {
                           for (size_t i = 0; i < hits.size(); ++i)
                               hits[i] = town.world.ray(town.rays[i].from, town.rays[i].to);
                       }));
        double middle = busy();
        all = std::min(all, seconds([&] { town.world.rays(town.rays, hits); }));
        one_busy += middle - start, all_busy += busy() - middle;
    }
    state.counters["times_faster"] = one / all;
    // If the rays take 10 ms of processor time on one thread and 12.5 ms summed over the workers,
    // eight cores allow 10 / 12.5 * 8 = 6.4 times.
    state.counters["possible"] = one_busy / all_busy * std::thread::hardware_concurrency();
    state.counters["us_a_ray"] = all / double(hits.size()) * 1e6;
}
BENCHMARK(rays_on_all_threads)->Unit(benchmark::kMillisecond);

// 80 bots that run about the town, each moved every step: how many of them fit into 60 steps a second on one
// core.
void character_moves(benchmark::State& state) {
    Town& town = Town::shared();
    Rng rng(9);
    std::vector<CharacterBody*> bots;
    for (int i = 0; i < 80; ++i) {
        CharacterBody& bot = town.game.root().add<CharacterBody>();
        float x = float(rng.real(-60, 60));
        bot.set_position({x, 0.1f, float(rng.real(-60, 60))});
        bots.push_back(&bot);
    }
    double moving = 0;
    int64_t moves = 0, steps = 0;
    for (auto _ : state) {
        // `steps` starts at 0, so the bots get a velocity before their first move and a new
        // direction every 120 steps after. This stays outside the clock.
        if (steps++ % 120 == 0)
            for (CharacterBody* bot : bots) bot->velocity = from_yaw_forward(float(rng.real(0, 6))) * 5.2f;
        moving += seconds([&] {
            for (CharacterBody* bot : bots) {
                if (!bot->is_on_floor()) bot->velocity.y -= 15 * kStep;
                // Noted before the move, which changes the position and may change the velocity at
                // a wall; step_up needs where the bot stood and where it wanted to go.
                Vec3 from = bot->position(), way = flat(bot->velocity) * kStep;
                bot->move(kStep);
                if (bot->is_on_wall()) bot->step_up(from, way, 0.38f);
                ++moves;
            }
        });
    }
    state.counters["us_a_move"] = moving / double(moves) * 1e6;
    // At 10 µs a move, a second holds 100,000 moves, which is 1,666 bots at 60 steps each.
    state.counters["bots_at_60_a_second"] = double(moves) / moving / 60;
    // The town is shared, so bots left behind would stand in the way of later benches.
    for (CharacterBody* bot : bots) bot->free_now();
}
BENCHMARK(character_moves)->Unit(benchmark::kMicrosecond);

// What 60,000 boxes that stand about cost a step, with 20 things falling among them.
void step_of_a_town(benchmark::State& state) {
    Town& town = Town::shared();
    std::vector<RigidBody*> falling;
    Rng rng(4);
    for (int i = 0; i < 20; ++i) {
        RigidBody& body = town.game.root().add<RigidBody>();
        body.add_shape(sphere_shape(0.1f));
        float x = float(rng.real(-400, 400));
        body.set_position({x, 20, float(rng.real(-400, 400))});
        falling.push_back(&body);
    }
    for (auto _ : state) {
        // Steps the physics world alone instead of running the game, so nothing else of a frame is
        // counted.
        town.world.step(kStep);
        // A ball near the ground is lifted 20 m again, so balls keep falling however many rounds
        // are run. One that lands higher up, on a box, stays there.
        for (RigidBody* body : falling)
            if (body->position().y < 0.3f) body->set_position(body->position() + Vec3(0, 20, 0));
    }
    state.counters["boxes"] = Town::kHouses * Town::kBoxes;
    for (RigidBody* body : falling) body->free_now();
}
BENCHMARK(step_of_a_town)->Unit(benchmark::kMicrosecond);

// Ground of the island's size, 597 x 597 heights at 3.5 m, as one mesh: making it ready, and rays of 200 m
// over it.
void island_ground(benchmark::State& state) {
    constexpr int kSide = 597;
    constexpr float kCell = 3.5f;
    auto height = [](float x, float z) {
        return 25 * std::sin(x * 0.006f) * std::cos(z * 0.008f) +
               4 * std::sin(x * 0.05f) * std::sin(z * 0.043f);
    };
    std::vector<Vec3> points;
    std::vector<uint32_t> indices;
    for (int i = 0; i < kSide * kSide; ++i) {
        // Points run along x first, then z, centred on the origin: i = 0 gives x = -298 * 3.5 =
        // -1043 and i = 596 gives 1043.
        float x = float(i % kSide - kSide / 2) * kCell, z = float(i / kSide - kSide / 2) * kCell;
        points.push_back({x, height(x, z), z});
    }
    for (uint32_t z = 0; z + 1 < kSide; ++z)
        for (uint32_t x = 0; x + 1 < kSide; ++x) {
            // Each cell is cut along the line from a + 1 to d, with both triangles wound the same
            // way. The first cell gives 0, 1, 597 and 1, 598, 597. With 596 x 596 cells that makes
            // 710,432 triangles.
            uint32_t a = z * kSide + x, d = a + kSide;
            indices.insert(indices.end(), {a, a + 1, d, a + 1, d + 1, d});
        }
    double ready = 0, casting = 0;
    constexpr int kRays = 20000;
    for (auto _ : state) {
        Game game;
        Game::Use use(game);
        auto& world = game.state<PhysicsWorld>();
        // A new shape in every round, so that the preparation timed next starts from nothing.
        ShapePtr ground = triangle_shape(points, indices);
        ready += seconds([&] { prepare_shape(*ground); });
        game.root().add<StaticBody>().add_shape(ground);
        // Seeded within the round, so all rounds cast the same rays.
        Rng rng(2);
        casting += seconds([&] {
            for (int i = 0; i < kRays; ++i) {
                float x = float(rng.real(-900, 900)), z = float(rng.real(-900, 900)),
                      yaw = float(rng.real(0, 6));
                Vec3 eye(x, height(x, z) + 1.6f, z);
                // Without this the compiler might drop rays whose result nobody reads.
                benchmark::DoNotOptimize(world.ray(eye, eye + from_yaw_forward(yaw) * 200.0f));
            }
        });
    }
    state.counters["triangles"] = double(indices.size()) / 3;
    state.counters["ready_ms"] = ready / double(state.iterations()) * 1e3;
    state.counters["us_a_ray"] = casting / double(state.iterations()) / kRays * 1e6;
}
BENCHMARK(island_ground)->Unit(benchmark::kMillisecond);

}  // namespace
