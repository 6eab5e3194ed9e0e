/*
 * Puts textures and meshes on a real card through an offscreen screen, then reads back sizes,
 * pixels and byte counts to see when memory is spent and given back. Some tests own a `Textures`
 * and drive it by hand: `get` asks for a picture, later calls pack it, read its file or sweep it
 * away. The others draw whole pictures of a small scene and read `graphics.stats`. The offscreen
 * screen comes first in every test, since the GL calls need its context.
 */
#include "engine/render/textures.h"

#include <gtest/gtest.h>

#include <fstream>
#include <thread>

#include "engine/base/log.h"
#include "engine/scene/draw_ahead.h"
#include "engine/scene/resources.h"
#include "tests/support/offscreen.h"
#include "tests/support/temp_folder.h"

using namespace engine;

namespace {

// What is packed takes a quarter of the room or less, and looks the same.
TEST(Textures, SurfacesArePackedWhileTheyAreInUse) {
    Offscreen screen;
    ASSERT_TRUE(screen.app->has_display());
    if (!card_takes_blocks()) GTEST_SKIP() << "this card knows no blocks";
    constexpr int kSide = 128;
    struct Case {
        const char* otherwise;
        bool srgb;
        // For the picture's red, green and blue: the place in the RGBA read back where each is
        // found. -1 leaves that one out of the comparison, and {0, 3, 2} looks for green in alpha.
        int channels[3];  // where the card has them
    };
    for (const Case& it :
         {Case{"white", true, {0, 1, 2}}, Case{"flat", false, {0, 1, -1}}, Case{"white", false, {0, 3, 2}}}) {
        Image image(kSide, kSide);
        // A smooth slope: red rises with x, green with y, and blue from 0.5 to just under 0.7, so
        // that the three differ and a mixed-up channel shows in the error.
        for (int y = 0; y < kSide; ++y)
            for (int x = 0; x < kSide; ++x)
                image.set(x, y, {float(x) / kSide, float(y) / kSide, 0.5f + 0.2f * float(x) / kSide, 1});
        TexturePtr texture = make_texture("slope", image, it.srgb);
        texture->may_lose = true;
        Textures textures;
        textures.packs = true;
        textures.get(texture, it.otherwise, true);
        // Taken between `get` and `finish_packing`, so it counts the texture as it was first put
        // on the card.
        int64_t before = textures.bytes();
        textures.finish_packing();
        // Whole numbers for "less than 2/7 of before", which is a quarter with a little to spare.
        // 65536 bytes, the finest level alone, would have to shrink below about 18725.
        EXPECT_LT(textures.bytes() * 7 / 2, before);
        // Asked for again, because a name kept from before the packing need not be the one in use
        // now.
        glBindTexture(GL_TEXTURE_2D, textures.get(texture, it.otherwise, true));
        std::vector<uint8_t> got(size_t(kSide * kSide * 4));
        // The driver unpacks the blocks to four bytes a pixel here, so the result can be compared
        // with the source byte by byte.
        glGetTexImage(GL_TEXTURE_2D, 0, GL_RGBA, GL_UNSIGNED_BYTE, got.data());
        double error = 0;
        int numbers = 0;
        for (size_t i = 0; i < got.size() / 4; ++i)
            for (size_t k = 0; k < 3; ++k)
                if (it.channels[k] >= 0) {
                    error +=
                        std::abs(int(got[4 * i + size_t(it.channels[k])]) - int(image.pixels[4 * i + k]));
                    ++numbers;
                }
        // The mean difference over the compared channels, in steps of 255. Packing loses
        // something, so equality would be too much to ask.
        EXPECT_LT(error / numbers, 3) << it.otherwise << it.srgb;
    }
}

// A thousand pictures of an island would fill the memory before anybody sees a tenth of them.
TEST(Textures, APictureWaitsInItsFileUntilItIsDrawn) {
    Offscreen screen;
    ASSERT_TRUE(screen.app->has_display());
    TempFolder folder;
    constexpr int kSide = 256;
    Image image(kSide, kSide);
    for (std::byte& it : image.pixels) it = std::byte(200);
    std::vector<std::byte> file = write_png(image);
    // Both files hold the same picture. `name[1]` tells them apart: 's' is written whole, 'c' gets
    // the first half of the bytes, so its beginning is intact and the damage shows only once the
    // pixels are read.
    for (const char* name : {"/seen.png", "/cut_off.png"})
        std::ofstream(folder.path + name, std::ios::binary)
            .write(reinterpret_cast<const char*>(file.data()),
                   std::streamsize(file.size()) / (name[1] == 's' ? 1 : 2));
    Files::mount(folder.path);
    ErrorCatcher errors;
    TexturePtr seen = load_texture("seen.png"), cut_off = load_texture("cut_off.png");
    ASSERT_TRUE(seen && cut_off);
    EXPECT_EQ(seen->image.width, kSide);
    // The size is known from loading, but no pixels are held yet.
    EXPECT_TRUE(seen->image.pixels.empty());

    Textures textures;
    // Gives the width of what would be drawn now: 1 while the picture is still out, `kSide` once
    // it is there. The `get` inside also does the asking, so calling this has an effect.
    auto side = [&](const TexturePtr& texture) {
        GLint width = 0;
        glBindTexture(GL_TEXTURE_2D, textures.get(texture));
        glGetTexLevelParameteriv(GL_TEXTURE_2D, 0, GL_TEXTURE_WIDTH, &width);
        return width;
    };
    EXPECT_EQ(side(seen), 1) << "nobody waits for it";
    textures.read_asked(false);
    // Gives the reading up to 60,000 waits of a millisecond, about a minute, and leaves as soon as
    // the width changes. `take_read` has to be called in the loop, for that is where finished
    // pictures are taken over.
    for (int i = 0; i < 60'000 && side(seen) == 1; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        textures.take_read();
    }
    EXPECT_EQ(side(seen), kSide);
    textures.exchange_packed(0);
    // Having been on the card must not leave a second copy of the pixels in memory.
    EXPECT_TRUE(seen->image.pixels.empty());
    textures.begin_scene();
    // The gentle sweep keeps the picture, though a new scene has begun. With `true` everything
    // goes, down to zero bytes.
    textures.sweep(false);
    EXPECT_GT(textures.bytes(), 0);
    textures.sweep(true);
    EXPECT_EQ(textures.bytes(), 0);

    EXPECT_EQ(side(cut_off), 1);
    // The damage is not noticed before the file is read, so asking alone reports nothing.
    EXPECT_TRUE(errors.lines.empty());
    // With `true` the result is there on return and needs no waiting loop. Even the damaged file
    // then gives a texture of full size, and one line of error.
    textures.read_asked(true);
    EXPECT_EQ(side(cut_off), kSide);
    EXPECT_EQ(errors.lines.size(), 1u);
}

// One look from a plane would fill the card, though hardly any of what it shows covers more than some pixels.
TEST(Textures, APictureGrowsAsOneComesNear) {
    Offscreen screen;
    ASSERT_TRUE(screen.app->has_display());
    Game::Use use(screen.game);
    TempFolder folder;
    constexpr int kSide = 1024;
    Image image(kSide, kSide);
    for (std::byte& it : image.pixels) it = std::byte(200);
    const std::vector<std::byte> file = write_png(image);
    std::ofstream(folder.path + "/wall.png", std::ios::binary)
        .write(reinterpret_cast<const char*>(file.data()), std::streamsize(file.size()));
    Files::mount(folder.path);
    auto material = make_material({1, 1, 1, 1});
    material->set("albedo_tex", load_texture("wall.png"));
    screen.game.root().add<Camera>();
    MeshObject& wall = screen.game.root().add<MeshObject>(make_mesh(quad_surface({2, 2})));
    wall.change().material = material;

    Graphics& graphics = screen.game.state<Graphics>();
    // The finest level alone: 1024 * 1024 * 4 = 4194304 bytes. Smaller levels come on top, hence
    // "at least" for the nearest look below.
    constexpr int64_t kWhole = int64_t(kSide) * kSide * 4;
    auto bytes_from = [&](float metres) {
        wall.set_position({0, 0, -metres});
        screen.picture();
        return graphics.stats.texture_bytes;
    };
    // The looks go from far to near, so the picture has to grow from one to the next. A wall 2 m
    // wide at 200 m must stay under a tenth of the whole.
    const int64_t far = bytes_from(200);
    EXPECT_LT(far, kWhole / 10);
    const int64_t nearer = bytes_from(2.5f);
    EXPECT_GT(nearer, far);
    EXPECT_LT(nearer, kWhole);
    EXPECT_GE(bytes_from(0.5f), kWhole);
}

// A whole town would hold up the frame in which one turns round to it.
TEST(Meshes, AreOnTheCardBeforeAnybodySeesThem) {
    Offscreen screen;
    ASSERT_TRUE(screen.app->has_display());
    Game::Use use(screen.game);
    Graphics& graphics = screen.game.state<Graphics>();
    Camera& camera = screen.game.root().add<Camera>();
    screen.picture();
    const int64_t before = graphics.stats.mesh_bytes;
    // The camera looks along -z, so at +20 this lies behind it and is not drawn.
    screen.game.root().add<MeshObject>(make_mesh(sphere_surface(1, 64, 32))).set_position({0, 0, 20});
    std::this_thread::sleep_for(std::chrono::milliseconds(1100));  // it looks for new ones once a second
    screen.picture();
    screen.picture();
    EXPECT_EQ(graphics.stats.objects, 0);
    const int64_t ready = graphics.stats.mesh_bytes;
    EXPECT_GT(ready, before);
    // Half a turn brings the sphere into view. The mesh bytes must not change now, or it was
    // loaded in the very frame that shows it.
    camera.set_yaw(kPi);
    screen.picture();
    EXPECT_GT(graphics.stats.objects, 0);
    EXPECT_EQ(graphics.stats.mesh_bytes, ready);
}

// What a match shows first must not hold it up: all of it is on the card already.
TEST(Textures, WhatWasDrawnAheadCostsNothingNew) {
    Offscreen screen;
    ASSERT_TRUE(screen.app->has_display());
    Game::Use use(screen.game);
    Graphics& graphics = screen.game.state<Graphics>();
    screen.game.root().add<Camera>();
    auto material = make_material({1, 1, 1, 1});
    material->set("albedo_tex", make_texture("wide", Image(256, 256)));
    MeshPtr mesh = make_mesh(sphere_surface(1, 32, 16));
    // A new object on each call, over the same mesh and material. One is drawn ahead and another
    // is shown later, so what was made ready must belong to what they share.
    auto thing = [&] {
        auto it = make<MeshObject>(mesh);
        it->change().material = material;
        return it;
    };
    screen.picture();
    int64_t before = graphics.stats.texture_bytes + graphics.stats.mesh_bytes;
    draw_ahead(thing());
    // Has nothing to draw, yet counts as one waiting and must leave the queue like the other.
    draw_ahead(make<Placed>());
    EXPECT_EQ(left_to_draw_ahead(), 2u);
    // The bound of ten pictures keeps a stuck queue from hanging the test; the check below then
    // fails.
    for (int i = 0; i < 10 && left_to_draw_ahead() > 0; ++i) screen.picture(1);
    EXPECT_EQ(left_to_draw_ahead(), 0u);
    int64_t ready = graphics.stats.texture_bytes + graphics.stats.mesh_bytes;
    // The wide picture alone takes 256 * 256 * 4 = 262144 bytes, and the sphere's mesh has to come
    // on top of that.
    EXPECT_GT(ready, before + 256 * 256 * 4);
    screen.game.root().add(thing()).set_position({0, 0, -4});
    screen.picture();
    EXPECT_GT(graphics.stats.objects, 0);
    EXPECT_EQ(graphics.stats.texture_bytes + graphics.stats.mesh_bytes, ready);
}

}  // namespace
