// The scenery's files against the rows that ask for them: maps are planned with their sizes.
#include <gtest/gtest.h>

#include <regex>

#include "engine/data/model.h"
#include "tests/standin/manifest.h"

namespace {

using namespace engine;
using namespace standin_test;

struct Wanted {
    std::string entry;
    Vec3 size;
};

// One file with its row's rules. Several entries can share the file, each with a size of its own.
struct Prop {
    std::string file, rules;
    std::vector<Wanted> entries;
    Model model;
};

// Reads a model without its pictures. Files that it refers to are looked for in its own folder. A
// failure is reported and gives an empty model, so that the other props are still tested.
Model read(const std::string& file) {
    std::string folder = file.substr(0, file.rfind('/') + 1);
    GltfOptions options;
    options.pictures = false;
    options.beside = [&](std::string_view path) -> Result<std::vector<std::byte>> {
        return read_made(folder + std::string(path));
    };
    Result<Model> model = read_gltf(read_made(file), file, options);
    EXPECT_TRUE(model) << file;
    return model ? std::move(*model) : Model();
}

// Built once, at the first call, and shared by the tests that follow.
const std::vector<Prop>& props() {
    static const std::vector<Prop> all = [] {
        std::vector<Prop> list;
        std::regex entry("entry (\\w+): ([0-9.]+) x ([0-9.]+) x ([0-9.]+) m;");
        for (const Row& row : manifest()) {
            if (row.expected.find("entry ") == std::string::npos) continue;
            // Only rows of stage 2 have to be there. In other stages a missing file is passed
            // over, while a missing one of stage 2 goes on to read() and fails there.
            if (row.first != 2 && read_made(row.files[0]).empty()) continue;  // not made yet
            Prop prop{row.files[0], row.expected, {}, read(row.files[0])};
            for (std::sregex_iterator it(row.expected.begin(), row.expected.end(), entry), end; it != end;
                 ++it)
                prop.entries.push_back(
                    {(*it)[1], {std::stof((*it)[2]), std::stof((*it)[3]), std::stof((*it)[4])}});
            list.push_back(std::move(prop));
        }
        return list;
    }();
    return all;
}

TEST(StandinProps, StandInTheSizesThatMapsArePlannedWith) {
    // Guards against a list that shrinks unnoticed, since the loops would pass with no props at
    // all.
    EXPECT_GT(props().size(), 75u);
    for (const Prop& prop : props()) {
        SCOPED_TRACE(prop.file);
        Aabb box = prop.model.bounds();
        EXPECT_NEAR(box.min.y, 0, 0.001);
        EXPECT_NEAR(box.center().x, 0, 0.002);
        EXPECT_NEAR(box.center().z, 0, 0.002);
        for (const Wanted& wanted : prop.entries) {  // the game scales to the height
            // One factor for all three axes, taken from the height, so this checks the
            // proportions. A model of 2 x 1 x 2 wanted 0.5 high becomes 1 x 0.5 x 1; at a width of
            // 1 m, 28 mm of slack are left.
            Vec3 size = box.size() * (wanted.size.y / box.size().y);
            EXPECT_NEAR(size.x, wanted.size.x, 0.003 + wanted.size.x * 0.025) << wanted.entry;
            EXPECT_NEAR(size.z, wanted.size.z, 0.003 + wanted.size.z * 0.025) << wanted.entry;
        }
    }
}

TEST(StandinProps, CanBeDrawnAndCollidedWith) {
    for (const Prop& prop : props()) {
        SCOPED_TRACE(prop.file);
        size_t triangles = 0, meshes = 0;
        for (const ModelNode& node : prop.model.nodes) {
            if (!node.mesh) continue;
            ++meshes;
            triangles += node.mesh->triangles();
            for (const Surface& s : node.mesh->surfaces) {
                EXPECT_TRUE(s.material);
                EXPECT_EQ(s.normals.size(), s.positions.size());
                EXPECT_EQ(s.uv.size(), s.positions.size());
            }
        }
        // Props whose own triangles serve for collision get a quarter of the usual limit.
        bool exact = prop.rules.find("collision exact") != std::string::npos;
        EXPECT_LT(triangles, exact ? 3000u : 12000u);
        EXPECT_GE(meshes, 1u);
        bool one = prop.rules.find("ONE mesh node") != std::string::npos;
        EXPECT_LE(meshes, one ? 1u : 3u);
    }
}

// Walls fill a block exactly; what juts out of them is told to the game by the reach of each house.
TEST(StandinProps, HousesOfTheArenasReachAsFarAsToldBeyondTheirWalls) {
    std::regex walls("Walls about ([0-9.]+) x ([0-9.]+) x ([0-9.]+) m"),
        reach("exactly ([0-9.]+) m beyond the walls");
    int houses = 0;
    for (const Row& row : manifest()) {
        std::smatch size, out;
        if (!std::regex_search(row.expected, size, walls)) continue;
        SCOPED_TRACE(row.files[0]);
        ++houses;
        // Rows that tell no reach must fit their walls exactly.
        float beyond = std::regex_search(row.expected, out, reach) ? std::stof(out[1]) : 0;
        Model model = read(row.files[0]);
        Aabb box = model.bounds();
        // The reach counts on both sides: walls of 6 m with 0.3 m beyond them give 6.6 m. The
        // height has no such addition.
        EXPECT_NEAR(box.size().x, std::stof(size[1]) + 2 * beyond, 0.01);
        EXPECT_NEAR(box.size().y, std::stof(size[2]), 0.01);
        EXPECT_NEAR(box.size().z, std::stof(size[3]) + 2 * beyond, 0.01);
        EXPECT_NEAR(box.min.y, 0, 0.001);
        EXPECT_EQ(model.nodes.size(), 1u);
    }
    // Counts the rows whose words match the pattern, so a house whose row is worded differently is
    // noticed here.
    EXPECT_EQ(houses, 13);
}

}  // namespace
