// London as a model: what the names of its materials come to, whatever the file holds.
#include <gtest/gtest.h>

#include <fstream>

#include "engine/anim/anim.h"
#include "engine/files/file_tree.h"
#include "engine/physics/physics.h"
#include "engine/scene/drawable.h"
#include "engine/scene/resources.h"
#include "game/core/settings.h"
#include "game/maps/places/places.h"
#include "game/worldkit/scene/built_map.h"
#include "game/worldkit/scene/read_pieces.h"
#include "tests/support/pack_folder.h"
#include "tests/support/temp_folder.h"

namespace game {
namespace {

// A node with a box of that size, whose middle is there.
int add(Model& to, std::string name, const char* material, Vec3 middle, Vec3 size, int parent = -1,
        Blend blend = Blend::opaque) {
    Surface surface = box_surface(size);
    // A null name leaves the surface with no material at all, which is a case of its own in the
    // table below.
    if (material) {
        surface.material = make_material({});
        surface.material->name = material;
        surface.material->blend = blend;
    }
    ModelNode& node = to.nodes.emplace_back();
    node.name = std::move(name);
    node.parent = parent;
    node.local.origin = middle;
    node.mesh = make_mesh(std::move(surface));
    // The index serves as parent for later nodes. A reference would not do, since adding a node
    // may move the others in memory.
    return int(to.nodes.size()) - 1;
}

// A land that knows nothing but where London is. Its way is the unit vector from the quarter to
// the origin, about (-0.72, 0, 0.70), and the last point lies 99 along it.
struct Isle : Land {
    LondonIsle london() const override {
        const Vec3 center(700, 0, -680), way = normalise(-center);
        return {center, way, 236, center + way * 99.0f};
    }
};

// A game with a builder and an empty folder for files. Members are made in the order written, so
// b, isle and found come before places, which is built from them, and game before all that lives
// in it.
class LondonTest : public testing::Test {
protected:
    Game game;
    Game::Use use{game};
    GameSettings& settings = game.root().add<GameSettings>();
    TempFolder folder;
    const Isle isle;
    Found found;
    MapBuilder b{4242};
    Places places{b, isle, found};

    LondonTest() {
        // Resources are forgotten before and after each test: the tests use the same file names
        // for different models, and one kept from before would be taken for the new one.
        forget_resources();
        Files::mount(folder.path);
        b.pieces_of = read_pieces;
    }
    ~LondonTest() override {
        Files::unmount_all();
        forget_resources();
    }
    void save(const Model& model, const std::string& file) {
        const std::filesystem::path path =
            std::filesystem::path(folder.path) / "assets/realistic/props" / file;
        // The file's name may bring folders of its own, and a stream does not create them.
        std::filesystem::create_directories(path.parent_path());
        const std::vector<std::byte> bytes = write_glb(model);
        // The stream is a temporary that closes at the end of this statement, so the file is
        // complete when it is read.
        std::ofstream(path, std::ios::binary)
            .write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size()));
    }
    // Counts shapes and not bodies, since one body can hold several.
    size_t solids() const {
        size_t count = 0;
        for (const MapBody& it : b.bodies) count += it.shapes.size();
        return count;
    }
};

TEST_F(LondonTest, AMaterialsNameSaysWhatAMeshIs) {
    struct Case {
        const char* material;
        Vec3 middle, size;
        bool shown, solid, paved;
        // Left empty where the material the part wears is not checked.
        std::optional<Pattern> wears = {};
        Blend blend = Blend::opaque;
    };
    const Vec3 ground(0, 0, 0), slab(6, 0.2f, 6), crate(2), tall(4, 8, 4);
    // Some rows differ in size alone. Grass 1.5 high is shown and 1.7 high is hidden, so the limit
    // lies between. A concrete crate 2.5 up is hidden, but a slab of 12 by 12 at that height
    // stays. Where a name holds both tijolo and grama, brick wins.
    const Case cases[] = {
        {"x_M_Mobl1_Cutout", ground, crate, false, false, false},
        {"M_Mobl1_Road01_3", ground, slab, true, true, true, Pattern::ASPHALT},
        {"sebe__grama__nocol", ground, {2, 1.5f, 1}, true, false, false},
        {"sebe__grama__nocol", ground, {2, 1.7f, 1}, false, false, false},
        {"a__tijolo__grama", ground, tall, true, true, false, Pattern::BRICK},
        {"a__grama", ground, slab, true, true, false, Pattern::GRASS},
        {"a__asfalto__nocol", ground, slab, true, false, true, Pattern::ASPHALT},
        {"a__concreto", ground, slab, true, true, true, Pattern::CONCRETE},
        {"a__concreto", {0, 2.5f, 0}, crate, false, false, false},                        // hangs in the air
        {"a__concreto", {0, 2.5f, 0}, {12, 1, 12}, true, true, true, Pattern::CONCRETE},  // a roof
        {"vidro", ground, crate, true, false, false, {}, Blend::alpha},
        {nullptr, ground, crate, true, true, false}};
    for (const Case& it : cases) {
        SCOPED_TRACE(it.material ? it.material : "none");
        Model model;
        model.nodes.emplace_back().name = "vazio";  // nodes without a mesh count too
        add(model, "peca", it.material, it.middle, it.size, 0, it.blend);
        // A builder for this case alone hides the fixture's, so the counts below start from
        // nothing.
        MapBuilder b(1);
        // Gives the model for whatever file is asked for, so nothing is read from disk.
        b.pieces_of = [&](std::string_view) { return pieces_of(model); };
        Places places(b, isle, found);
        places._londres_modelo(Vec3(0), 0);
        ASSERT_EQ(b.scenery.size(), 1u);
        const SceneryDress::Part& look = b.scenery[0].dress->parts.at(0);
        // The empty node took index 0. Counting only nodes with a mesh would give 0 here and dress
        // the wrong one.
        EXPECT_EQ(look.node, 1);
        EXPECT_EQ(!look.hidden, it.shown);
        EXPECT_EQ(b.bodies.front().shapes.size(), it.solid ? 1u : 0u);
        if (it.wears) {
            // kOwn stands for no entry of b.materials, so it has to be ruled out before the value
            // serves as an index.
            ASSERT_NE(look.material, SceneryDress::kOwn);
            EXPECT_EQ(b.materials[size_t(look.material)].pattern, *it.wears);
        }
        places.paving._london_paved_bake();
        EXPECT_EQ(places.paving.holds(Vec3(0)), it.paved);
        // The widest box here is 12 across and reaches 6 from its middle, so 30 out nothing may be
        // paved.
        EXPECT_FALSE(places.paving.holds({30, 0, 0}));
    }
}

TEST_F(LondonTest, TheWheelStandsAndOnlyWhatStandsIsSolid) {
    for (const bool turns : {true, false}) {
        Model wheel;
        const int frame = add(wheel, "base", "aco", {0, -3, 0}, {8, 2, 4}),
                  rim = add(wheel, "aro", nullptr, {0, 20, 0}, {30, 30, 1});
        add(wheel, "raios", "aco", Vec3(0), Vec3(5), rim);
        // The number of nodes so far is the index of the holder added next, and the cabin after it
        // gets held + 1.
        const int held = int(wheel.nodes.size());
        ModelNode& holder = wheel.nodes.emplace_back();
        holder.name = "Pla_7", holder.parent = rim;
        add(wheel, "cabine", "vidro", {15, 0, 0}, Vec3(3), held);
        if (turns) {
            auto clip = std::make_shared<Clip>();
            clip->name = "girar", clip->length = 10;
            Track& track = clip->tracks.emplace_back();
            track.node = "aro";
            track.rotation.times = {0, 10};
            // From no turn to half a turn about z within the ten seconds.
            track.rotation.values = {Quat(1, 0, 0, 0), Quat(0, 0, 0, 1)};
            wheel.clips.push_back(std::move(clip));
        }
        MapBuilder b(1);
        b.pieces_of = [&](std::string_view) { return pieces_of(wheel); };
        Places places(b, isle, found);
        const Vec3 foot(10, 1, 20);
        places._london_eye(foot, 0.4);
        ASSERT_EQ(b.scenery.size(), 1u);
        // The base's box goes from -4 to -2, lower than all else, so the model is raised by 4 and
        // its origin comes to y 5 on a foot at 1.
        EXPECT_EQ(b.scenery[0].at.origin, foot + Vec3(0, 4, 0)) << "on its lowest point";
        // Base, rim, spokes and cabin are four boxes. The last three hang below aro, the cabin by
        // way of its holder, so while the clip turns that node only the base is solid.
        EXPECT_EQ(b.bodies.front().shapes.size(), turns ? 1u : 4u);
        for (const SceneryDress::Part& it : b.scenery[0].dress->parts) {
            // The cabin is drawn less far than the rest and casts no shadow.
            const bool cabin = it.node == held + 1;
            EXPECT_EQ(it.until, cabin ? 320 : 1400);
            EXPECT_EQ(it.shadow, !cabin);
        }
        EXPECT_EQ(frame, 0);
    }
}

// As a match builds them, from files.
TEST_F(LondonTest, FilesOfAnyNumberOfNodesWork) {
    Model quarter, wheel;
    const int group = add(quarter, "rua", "M_Mobl1_Road01", {30, 0, 0}, {60, 0.2f, 8});
    add(quarter, "casa", "a__tijolo", {0, 5, 12}, {8, 10, 8}, group);
    // Its box is 1 high about y 4, so it hangs 3.5 above the ground with nothing under it, and is
    // expected hidden.
    add(quarter, "solta", "a__concreto", {0, 4, 0}, Vec3(1));
    add(quarter, "sem_nada", nullptr, {0, 1, -20}, Vec3(2));
    add(wheel, "roda", nullptr, {0, 5, 0}, Vec3(10));
    save(quarter, "mapas/londres.glb"), save(wheel, "pacote2/roda_brisbane.glb");
    Placed& root = game.root().add<Placed>();
    BuiltMap map(root, b);
    places._londres_modelo({700, 1, -680}, 0.5);
    places._london_eye({760, 1, -700}, 0.2);
    // Three from the quarter, street, house and the box without a material, and one for the wheel,
    // which has no clip here. The hidden box adds none.
    EXPECT_EQ(solids(), 4u);
    map.flush();
    std::map<std::string, const MeshObject*> shown;
    for (const MeshObject* it : root.find_all<MeshObject>()) shown[it->name] = it;
    // Asserted first, for [] would put in a null pointer under a missing name and the lines below
    // follow it.
    ASSERT_TRUE(shown.contains("casa") && shown.contains("solta") && shown.contains("roda"));
    EXPECT_FALSE(shown["solta"]->visible_in_world());
    EXPECT_TRUE(shown["casa"]->visible_in_world());
    EXPECT_EQ(shown["casa"]->look().range.end, 520);
    EXPECT_EQ(shown["rua"]->look().shadow, Shadow::off);
    EXPECT_EQ(shown["casa"]->material_of(0)->program, "surface");
    // One stands on the street, and the house stops a bullet.
    const Transform at{from_yaw(0.5f), {700, 1, -680}};
    game.run(kStep);
    const Hit street =
                  PhysicsWorld::of_current().ray(at({20, 3, 0}), at({20, -3, 0}), {.mask = collision::world}),
              house =
                  PhysicsWorld::of_current().ray(at({30, 2, 0}), at({30, 2, 20}), {.mask = collision::world});
    // The street is 0.2 thick about y 0, so its top is at 0.1, and the quarter stands at 1.
    EXPECT_NEAR(street.point.y, 1.1f, 0.01f);
    // The house has its middle at z 12 and is 8 deep, so a ray from z 0 meets its wall at 8.
    EXPECT_NEAR(house.distance, 8, 0.01f);
}

// The model and the houses that the game builds are planned apart.
TEST_F(LondonTest, TheQuarterLeavesRoomForItsHouses) {
    // Mounted beside the fixture's empty folder. The destructor unmounts both.
    Files::mount(pack_folder());
    places.build("londres", isle.london().center, 200);
    // The quarter, the wheel and the clock tower, which alone is left when the models are missing.
    ASSERT_EQ(b.scenery.size(), 3u);
    // Scenery without a dress goes through an empty list instead of a null pointer.
    for (const MapScenery& it : b.scenery)
        for (const SceneryDress::Part& part : it.dress ? it.dress->parts : std::vector<SceneryDress::Part>())
            EXPECT_FALSE(part.hidden) << it.file << " node " << part.node;
    // Without meshes the count below would stay 0 and prove nothing.
    ASSERT_FALSE(b.meshes.empty());
    int in_houses = 0;
    for (const BuiltHouse& house : b.built) {
        // Brings points of the world into the house's own axes, with its base at the origin, so
        // that being inside is a matter of comparing with half its size.
        const Transform to_house = Transform{from_yaw(house.yaw), house.base}.inverse();
        for (const MapMesh& mesh : b.meshes)
            for (Vec3 p : mesh.positions) {
                const Vec3 local = to_house(p);
                // Adds 1 for a corner of a mesh inside. 0.1 is left at the walls and 0.3 above the
                // floor, so what merely touches does not count: in a house 8 wide, x must be
                // within 3.9.
                in_houses += std::abs(local.x) < house.size.x / 2 - 0.1f && local.y > 0.3f &&
                             local.y < house.size.y && std::abs(local.z) < house.size.z / 2 - 0.1f;
            }
    }
    EXPECT_EQ(in_houses, 0);
}

TEST_F(LondonTest, WithoutTheModelsTheRestOfItStands) {
    // The fixture's folder is empty, so no model is found, yet houses, links and tower must still
    // be there.
    places.build("londres", isle.london().center, 200);
    EXPECT_EQ(b.built.size(), 19u + 6);
    // Links are told by their length, 30 on the flat within 0.1, as they are looked for whatever
    // their place in the list.
    EXPECT_EQ(std::ranges::count_if(
                  b.nav_links,
                  [&](const NavLink& it) { return std::abs(flat_distance(it.from, it.to) - 30) < 0.1f; }),
              3)
        << "through the gate";
    EXPECT_EQ(b.scenery.size(), 1u) << "the clock tower";
}

}  // namespace
}  // namespace game
