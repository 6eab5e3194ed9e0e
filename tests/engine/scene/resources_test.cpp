/*
 * Writes models and pictures into a folder of its own, mounts it and loads them by name. The tests
 * compare pointers to show that a name is loaded once, also from two threads, and count error
 * lines to show that damage is reported once per failed call. The fixture forgets loaded resources
 * around every test, so none finds those of another.
 */
#include "engine/scene/resources.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <fstream>
#include <thread>

#include "engine/anim/anim.h"
#include "engine/base/log.h"
#include "engine/data/card_only.h"
#include "engine/files/file_tree.h"
#include "engine/scene/drawable.h"
#include "tests/engine/data/soldier.h"
#include "tests/support/temp_folder.h"

namespace engine {
namespace {

struct Shelf : ::testing::Test {
    TempFolder folder;
    Shelf() {
        std::vector<std::byte> file = write_glb(soldier());
        std::ofstream(folder.path + "/soldier.glb", std::ios::binary)
            .write(reinterpret_cast<const char*>(file.data()), std::streamsize(file.size()));
        // Begins with the four letters of a real GLB file, so a look at those alone would not turn
        // it away.
        std::ofstream(folder.path + "/damaged.glb") << "glTF is not enough to make a model";
        Files::unmount_all();
        Files::mount(folder.path);
        forget_resources();
    }
    // Runs before `folder` is destroyed, so the folder is no longer mounted when it goes.
    ~Shelf() override {
        forget_resources();
        Files::unmount_all();
    }
};

TEST_F(Shelf, AModelIsLoadedOnceAndBuiltWithItsBones) {
    ModelPtr model = load_model("soldier.glb");
    ASSERT_TRUE(model);
    EXPECT_EQ(load_model("soldier.glb"), model);

    Game game;
    Placed& built = game.root().add(build_model(*model));
    Skeleton* rig = built.find<Skeleton>("Rig");
    ASSERT_TRUE(rig);
    EXPECT_EQ(rig->find_bone("Head"), 2);
    EXPECT_EQ(built.find<MeshObject>("Torso")->parent(), rig);
    // The badge goes where its bone goes.
    MeshObject* badge = built.find<MeshObject>("Badge");
    ASSERT_TRUE(badge);
    // `placements()` goes by the same index as `nodes`, so the badge's place in the list finds
    // where it should rest.
    size_t place = 0;
    while (model->nodes[place].name != "Badge") ++place;
    game.run(0.1);
    Vec3 rest = badge->world().origin;
    EXPECT_LT(glm::distance(rest, model->placements()[place].origin), 1e-3f);
    built.find<ClipPlayer>()->play("Run");  // lowers the hips by 0.1 m in half a second
    game.run(0.25);
    // After 0.25 of the 0.5 seconds the hips are down by half of 0.1 m. The badge must have sunk
    // by those 0.05 m, give or take 5 mm.
    EXPECT_NEAR(badge->world().origin.y, rest.y - 0.05f, 0.005f);
}

TEST_F(Shelf, BoundsAreKnownWithoutLoading) {
    Aabb box = model_bounds("soldier.glb");
    EXPECT_LT(glm::distance(box.size(), soldier().bounds().size()), 1e-3f);
    ErrorCatcher errors;
    EXPECT_TRUE(model_bounds("damaged.glb").empty());
    EXPECT_TRUE(model_bounds("none.glb").empty());
    EXPECT_FALSE(load_model("damaged.glb"));
    // One line for each of the three calls that failed: bounds of the damaged file, bounds of the
    // missing one, and the load.
    EXPECT_EQ(errors.lines.size(), 3u);
}

// A match asks for hundreds ahead while it builds its map from what is there already.
TEST_F(Shelf, WhatIsRequestedIsReadByWorkersAndLoadedOnce) {
    constexpr int kPictures = 60;
    auto path = [](int i) { return "t" + std::to_string(i) + ".png"; };
    for (int i = 0; i < kPictures; ++i) {
        Image image(64, 64, PixelFormat::r8);
        // The first pixel carries the picture's number, so a picture handed out under a wrong name
        // is found out below.
        image.pixels[0] = std::byte(i);
        std::vector<std::byte> file = write_png(image);
        std::ofstream(folder.path + "/" + path(i), std::ios::binary)
            .write(reinterpret_cast<const char*>(file.data()), std::streamsize(file.size()));
    }
    std::ofstream(folder.path + "/damaged.png") << "no picture";
    ErrorCatcher errors;
    EXPECT_FALSE(request("none.png"));
    // True although the file is broken: asking ahead does not judge what is inside.
    EXPECT_TRUE(request("damaged.png"));
    EXPECT_TRUE(request("soldier.glb"));
    for (int i = 0; i < kPictures; ++i) EXPECT_TRUE(request(path(i)));

    std::vector<TexturePtr> ours, theirs;
    // Goes from the last picture to the first while this thread goes the other way, so the two
    // compete for the same names. Both pass the same flag for the same number.
    std::thread other([&] {
        for (int i = kPictures; i-- > 0;) theirs.push_back(load_texture(path(i), i % 2 == 0));
    });
    for (int i = 0; i < kPictures; ++i) ours.push_back(load_texture(path(i), i % 2 == 0));
    ModelPtr model = load_model("soldier.glb");
    other.join();
    std::ranges::reverse(theirs);
    // Compares pointers: both threads must hold the very same textures.
    EXPECT_EQ(ours, theirs);
    for (int i = 0; i < kPictures; ++i) EXPECT_EQ(int(pixels_of(ours[size_t(i)]).pixels[0]), i);
    EXPECT_TRUE(model);
    EXPECT_TRUE(ready("soldier.glb") && ready(path(0)));
    EXPECT_FALSE(load_texture("damaged.png"));
    // Belongs to damaged.png, which was requested and loaded but is reported once. The missing
    // file gave `false` and no line.
    EXPECT_EQ(errors.lines.size(), 1u);
}

}  // namespace
}  // namespace engine
