/*
 * Draws small scenes off screen with the desktop and the phone renderer and checks single pixels
 * of the result. A test puts cameras, boxes and lights under the root or under a View, changes the
 * shared environment and options, and asks for a number of frames; the last one comes back as an
 * image of 96 by 54. Views of their own are read back through a callback instead. Checks mostly
 * compare pixels with each other, or with wide limits, because the two renderers need not agree to
 * the last digit. With the 60 degree camera, one metre at a distance of one metre is about 47
 * pixels.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "engine/base/log.h"
#include "engine/files/file_tree.h"
#include "engine/scene/light.h"
#include "engine/scene/reflection_probe.h"
#include "engine/scene/room_light.h"
#include "tests/support/offscreen.h"
#include "tests/support/temp_folder.h"

using namespace engine;

namespace {

// Small pictures from both renderers; what they show is told apart by colour.
struct Picture : testing::TestWithParam<RenderKind> {
    // The members below refer to this one's game and are made in the order of declaration, so it
    // has to stay first.
    Offscreen screen{GetParam(), {96, 54}};
    Game::Use use{screen.game};
    Graphics& graphics = screen.game.state<Graphics>();
    Object& root = screen.game.root();
    ErrorCatcher errors;

    // Effects that spread a colour to its neighbours are off, so that a pixel shows one surface.
    // Tests that need them switch them on.
    Picture() {
        graphics.options.antialiasing = Antialiasing::none;
        graphics.environment->glow = graphics.environment->occlusion = false;
        graphics.environment->background_color = {0, 0, 0, 1};
    }
    // An error logged during a test, such as from a shader, fails it even when the pixels are
    // right.
    ~Picture() override {
        for (const std::string& line : errors.lines) ADD_FAILURE() << line;
    }
    // The camera serves whatever it is put under: the main picture for the root, or a View's own
    // picture.
    Camera& camera(Object& under) {
        Camera& it = under.add<Camera>();
        it.fov = 60;
        it.make_current();
        return it;
    }
    // Each box gets its own mesh and material, so a caller may change the returned one without
    // touching the others.
    MeshObject& box(Object& under, Vec3 at, Vec3 size, Color color, Blend blend = Blend::opaque) {
        MeshObject& it = under.add<MeshObject>(make_mesh(box_surface(size)));
        it.change().material = make_material(color);
        it.change().material->blend = blend;
        it.set_position(at);
        return it;
    }
    // Alpha counts too. The usual tolerance of 0.02 is about five steps of an 8-bit channel.
    static bool near(Color a, Color b, float by = 0.02f) {
        return std::abs(a.r - b.r) < by && std::abs(a.g - b.g) < by && std::abs(a.b - b.b) < by &&
               std::abs(a.a - b.a) < by;
    }
};

TEST_P(Picture, AViewGivesBackTheColoursThatItWasGivenAndNothingElse) {
    View& view = root.add<View>();
    view.size = {60, 40};
    view.transparent = view.unlit = true;
    view.antialiasing = Antialiasing::none;
    Camera& eye = camera(view);
    // 4 m over 40 rows are 10 pixels a metre around the middle (30, 20). The box at (-1, -1) is
    // therefore at pixel (20, 30), as rows count downwards, and the one at (1, 1) at (40, 10).
    eye.ortho_height = 4;
    // Red on the left, green above: which way round the picture is.
    box(view, {-1, -1, -5}, Vec3(1), {0.8f, 0.2f, 0.1f, 1});
    box(view, {1, 1, -5}, Vec3(1), {0.2f, 0.6f, 0.3f, 1});
    // No camera sees this one.
    box(view, {1, -1, -5}, Vec3(1), {0, 0, 0, 1}).change().layers = draw_layers::own_body;
    Image got;
    // The image arrives some frames after it was asked for, so the request comes before the
    // drawing. If it never came, the width below would be wrong and stop the test before a pixel
    // is read.
    view.read_back(2, [&](Image image) { got = std::move(image); });
    screen.picture(3);
    ASSERT_EQ(got.width, 60);
    EXPECT_TRUE(near(got.color(20, 30), {0.8f, 0.2f, 0.1f, 1})) << got.color(20, 30).r;
    EXPECT_TRUE(near(got.color(40, 10), {0.2f, 0.6f, 0.3f, 1})) << got.color(40, 10).g;
    EXPECT_EQ(got.color(40, 30).a, 0);
    EXPECT_EQ(got.color(20, 10).a, 0);
}

TEST_P(Picture, TheEyeIsUsedToTheLightAfterACutButNotAfterAFlight) {
    constexpr float kFar = 400, kEachFrame = 10;  // [m]
    graphics.environment->auto_exposure = true;
    graphics.environment->auto_exposure_min = 0.1f, graphics.environment->auto_exposure_max = 8;
    // Each wall is 400 m wide, one around x 0 and one around x 400, so they meet at x 200.
    for (float x : {0.0f, kFar})  // a bright wall, and then a dark one
        box(root, {x, 0, -5}, {kFar, 40, 1}, x > 0 ? Color{0.25f, 0.25f, 0.25f, 1} : Color{1, 1, 1, 1})
            .change()
            .material->unshaded = true;
    Camera& eye = camera(root);
    auto seen_from = [&](float x, int frames) {
        eye.set_position({x, 0, 0});
        return screen.picture(frames).color(48, 27).r;
    };
    // Time for the exposure to settle on the bright wall.
    seen_from(0, 60);
    // The order matters: the first value is the very first frame after the jump, the second comes
    // 300 frames on, when the exposure has surely settled.
    const float at_once = seen_from(kFar, 1), later = seen_from(kFar, 300);
    EXPECT_NEAR(at_once, later, 0.02f);

    seen_from(0, 60);
    float flying = 0;
    // Steps of 10 m are no cut. The flight ends beyond the seam at 200, before the dark wall, with
    // an exposure still partly set for the bright one, and so the wall looks darker than it does
    // later.
    for (float x = 0; x < 0.6f * kFar; x += kEachFrame) flying = seen_from(x, 1);
    EXPECT_LT(flying, later - 0.05f);
}

TEST_P(Picture, APictureOfOneChannelIsGrey) {
    View& view = root.add<View>();
    view.size = {60, 40};
    view.transparent = view.unlit = true;
    view.antialiasing = Antialiasing::none;
    camera(view).ortho_height = 4;
    // The same half grey once in a single channel and once in the default format.
    Image grey(8, 8, PixelFormat::r8), full(8, 8);
    for (int i = 0; i < 64; ++i)
        for (Image* it : {&grey, &full}) it->set(i % 8, i / 8, {0.5f, 0.5f, 0.5f, 1});
    // Both ways of making a texture are tried: with colors in the upper row, at pixel row 10, and
    // without in the lower, at row 30. The one-channel box is on the left each time.
    for (const bool colors : {true, false}) {
        const float y = colors ? 1 : -1;
        box(view, {-1, y, -5}, Vec3(1), {1, 1, 1, 1})
            .change()
            .material->set("albedo_tex", make_texture("grey", grey, colors));
        box(view, {1, y, -5}, Vec3(1), {1, 1, 1, 1})
            .change()
            .material->set("albedo_tex", make_texture("full", full, colors));
    }
    Image got;
    view.read_back(2, [&](Image image) { got = std::move(image); });
    screen.picture(3);
    ASSERT_EQ(got.width, 60);
    for (const int y : {10, 30}) {
        const Color one = got.color(20, y);
        EXPECT_TRUE(near(one, got.color(40, y))) << one.r << " " << one.g << " " << one.b << " at " << y;
        // Two black boxes would also be alike, so the grey must be there as well.
        EXPECT_GT(one.g, 0.3f);
    }
}

TEST_P(Picture, WallsDoNotCutWhatIsInHandAndGlassShowsWhatIsBehindIt) {
    Camera& eye = camera(root);
    graphics.environment->ambient_energy = 1;
    box(root, {0, 0, -1}, {4, 4, 0.1f}, {0.7f, 0, 0, 1});
    MeshObject& gun = box(eye, {-0.8f, 0, -2}, Vec3(0.8f), {0, 0.7f, 0, 1});  // farther than the wall
    gun.change().layers = draw_layers::weapon;
    // This pane covers about columns 55 to 68 and the nearer one about 62 to 71. Column 61 thus
    // shows the far pane alone and column 66 both.
    box(root, {0.2f, 0, -0.7f}, {0.2f, 0.2f, 0.01f}, {0, 0, 1, 0.5f}, Blend::alpha);
    box(root, {0.2f, 0, -0.5f}, {0.1f, 0.1f, 0.01f}, {0, 1, 0, 0.5f}, Blend::alpha);
    Image image = screen.picture();
    Color hand = image.color(26, 27), wall = image.color(48, 8), both = image.color(66, 27),
          pane = image.color(61, 27);
    EXPECT_GT(hand.g, 2 * hand.r);
    EXPECT_GT(wall.r, 2 * wall.g);
    EXPECT_GT(pane.b, 2 * pane.g);
    EXPECT_GT(pane.r, 0.1f);    // the wall behind it
    EXPECT_GT(both.g, both.b);  // the nearer pane lies over the farther one
    EXPECT_GT(both.b, 0.1f);
}

// Whatever else the picture needs to know of what lies behind; no row differs from the next.
TEST_P(Picture, AShallowLagoonIsSeenFromFarAway) {
    Camera& eye = camera(root);
    // The far edge of the planes is about 1670 m from the eye and has to be drawn too.
    eye.far = 5000;
    eye.set_position({0, 150, 860});
    eye.look_at({0, 0, 300});
    graphics.environment->background_color = {0.2f, 0.4f, 0.9f, 1};
    graphics.environment->ambient_energy = 1;
    MeshObject& bed = root.add<MeshObject>(make_mesh(plane_surface({1600, 1600})));
    bed.change().material = make_material({0.8f, 0, 0, 1});
    // Unshaded, the bed keeps its red of 0.8 in any light, so a red of 0.7 or more means that no
    // water was drawn over it.
    bed.change().material->unshaded = true;
    // The water is only 0.75 m deep, very little beside the distances at which depths must be told
    // apart.
    bed.set_position({0, -0.75f, 0});
    MeshObject& water = root.add<MeshObject>(make_mesh(plane_surface({1600, 1600})));
    const MaterialPtr look = water.change().material = std::make_shared<Material>();
    look->program = "water";
    look->blend = Blend::alpha;
    look->set("sea", 1.0);
    for (bool occlusion : {false, true})
        for (Antialiasing edges : {Antialiasing::none, Antialiasing::msaa4}) {
            SCOPED_TRACE(testing::Message() << "occlusion " << occlusion << ", edges " << int(edges));
            graphics.environment->occlusion = occlusion;
            graphics.options.antialiasing = edges;
            const Image image = screen.picture(2);
            // From just above the middle down, the picture is water alone. Comparing each row with
            // the one above finds stripes and sudden edges.
            for (int y = 26; y < image.height; ++y) {
                EXPECT_LT(image.color(48, y).r, 0.7f) << "no water at " << y;
                EXPECT_NEAR(image.color(48, y).r, image.color(48, y - 1).r, 0.06f) << y;
            }
        }
}

// Or one sees from the beach where the sea ends.
TEST_P(Picture, FarGroundAndTheSkyMeetInOneColour) {
    Camera& eye = camera(root);
    eye.far = 20000;
    eye.set_position({0, 20, 0});
    Environment& air = *graphics.environment;
    air.background = Environment::Background::sky;
    air.sky = std::make_shared<Material>();
    air.sky->program = "sky";
    air.ambient_from_sky = air.ambient_energy = 1;
    air.fog_density = 0.003f, air.fog_color = {0.3f, 0.3f, 0.3f, 1}, air.fog_from_sky = 0.85f;
    MeshObject& sea = root.add<MeshObject>(make_mesh(plane_surface({30000, 30000})));
    sea.change().material = make_material({0.02f, 0.05f, 0.06f, 1});
    const Image image = screen.picture(2);
    // The eye looks level, so the horizon falls between rows 26 and 27.
    const int horizon = image.height / 2;
    EXPECT_NEAR(image.color(48, horizon - 1).g, image.color(48, horizon).g, 0.04f);
    // Fog lies over the far one alone.
    EXPECT_GT(image.color(48, horizon).g, image.color(48, image.height - 1).g + 0.1f);
}

TEST_P(Picture, TheSunThrowsShadowsOnlyWhereSomethingStands) {
    Camera& eye = camera(root);
    eye.set_position({0, 6, 0});
    // Looking straight down from 6 m, a metre of ground is about 8 pixels, and x still runs to the
    // right.
    eye.set_pitch(-kPi / 2);
    graphics.environment->ambient_energy = 0.1f;
    root.add<MeshObject>(make_mesh(plane_surface({20, 20}))).change().material =
        make_material({0.5f, 0.5f, 0.5f, 1});
    MeshObject& post = box(root, {-1, 1, 0}, {1, 2, 1}, {0.5f, 0.5f, 0.5f, 1});
    // The post itself is not drawn, so the pixels show the ground and its shadow and never the
    // post's top.
    post.change().shadow = Shadow::only;
    box(root, {-9, 5, 2.5f}, Vec3(1), {1, 1, 1, 1});  // out of sight, but its shadow falls into the picture
    SunLight& sun = root.add<SunLight>();
    // At 45 degrees the post, 2 m high, throws its shadow 2 m to the right, up to x 1.5. Column 52
    // is at about x 0.6, well inside it; column 10 is far to the left in the light.
    sun.look_at({1, -1, 0});  // from the left: the shadow lies to the right
    sun.shadows = true;
    sun.energy = 2;
    sun.shadow_distance = 30;
    Image image = screen.picture();
    float lit = image.color(10, 27).r, dark = image.color(52, 27).r;
    EXPECT_GT(lit, dark + 0.25f);
    // The hidden box is 5 m up, so its shadow falls 5 m to the right, at x -4 and z 2.5, which is
    // this pixel.
    EXPECT_NEAR(image.color(17, 46).r, dark, 0.05f);
    int half = 0;  // neither lit nor dark: only along the shadow's edges
    for (int y = 0; y < image.height; ++y)
        for (int x = 0; x < image.width; ++x)
            half +=
                std::abs(image.color(x, y).r - lit) > 0.05f && std::abs(image.color(x, y).r - dark) > 0.05f;
    // The picture has 5184 pixels. Stripes or spots of false shadow would soon make more than 200
    // of them half dark.
    EXPECT_LT(half, 200);
}

// Or nobody sees a door there, nor who stands before it.
TEST_P(Picture, TheMoonlitGroundLightsWallsThatTheMoonDoesNotReach) {
    camera(root);
    Environment& air = *graphics.environment;
    air.background = Environment::Background::sky;
    air.sky = std::make_shared<Material>();
    air.sky->program = "sky";
    air.ambient_from_sky = 1, air.ambient_energy = 0.34f;
    air.exposure = 6;
    SunLight& moon = root.add<SunLight>();
    // Its light travels towards the camera and strikes the back of the wall. The side that is seen
    // can only gain by light that comes round from sky and ground.
    moon.look_at({0, -0.5f, 1});  // from behind the wall
    moon.color = {0.74f, 0.74f, 1, 1};
    box(root, {0, 0, -5}, {20, 20, 0.2f}, {0.5f, 0.5f, 0.5f, 1});
    auto wall = [&](float moonlight) {
        moon.energy = moonlight;
        // The number must differ between the two calls, or the second would be lit by what was
        // made for the first; the change itself is too small to see.
        air.sky->set("night", 0.75 + 0.0001 * double(moonlight));  // its light is made anew
        return screen.picture(60).color(48, 27).g;
    };
    const float dark = wall(0);
    EXPECT_GT(wall(0.85f), 1.25f * dark);
}

TEST_P(Picture, NoSunComesThroughARoofThoughItsShadowIsThin) {
    Camera& eye = camera(root);
    eye.set_position({0, 1, 0});
    Environment& air = *graphics.environment;
    air.background = Environment::Background::sky;
    air.sky = std::make_shared<Material>();
    air.sky->program = "sky";
    air.ambient_from_sky = 1, air.ambient_energy = 0.02f;
    SunLight& sun = root.add<SunLight>();
    sun.look_at({0, -0.5f, -1});
    sun.energy = 2;
    sun.shadows = true;
    // Such a shadow lets part of the sun through, which is meant for open ground and not for
    // rooms.
    sun.shadow_opacity = 0.6f;
    const Color grey{0.5f, 0.5f, 0.5f, 1};
    box(root, {0, 0, -6}, {30, 8, 0.2f}, grey);    // what one looks at
    box(root, {0, 10, 8}, {60, 30, 0.2f}, grey);   // all lies in the shadow of this
    box(root, {-10, 4, -3}, {20, 0.2f, 8}, grey);  // and the left half under a roof
    const Image image = screen.picture(2);
    // Both pixels are 28 columns from the middle and in the shadow of the big box. Only the left
    // one has the roof overhead, so the difference is the roof's doing.
    EXPECT_LT(image.color(20, 27).g, 0.7f * image.color(76, 27).g);
}

TEST_P(Picture, AStreetsLampLightsALittleOfWhatFacesAwayFromIt) {
    camera(root);
    graphics.environment->ambient_energy = 0;
    box(root, {0, 0, -5}, {4, 4, 0.2f}, {0.5f, 0.5f, 0.5f, 1});
    RoomLight& lamp = root.add<RoomLight>();
    // The lamp is behind the wall, so the side that the camera sees faces away from it.
    lamp.set_position({0, 1, -8});
    lamp.range = 12;
    lamp.energy = 5;
    EXPECT_LT(screen.picture().color(48, 27).r, 0.02f);
    // The same scene again with this one value changed: the wall goes from almost black to plainly
    // lit.
    lamp.around = 0.12f;
    EXPECT_GT(screen.picture().color(48, 27).r, 0.1f);
}

TEST_P(Picture, ALampInAHouseLightsNothingThatJutsOutBeyondItsWalls) {
    Camera& eye = camera(root);
    eye.ortho_height = 5.4f;  // 10 pixels a metre
    graphics.environment->ambient_energy = 0;
    box(root, {0, 0, -5}, {20, 20, 0.1f}, {0.9f, 0.9f, 0.9f, 1});
    RoomLight& lamp = root.add<RoomLight>();
    lamp.set_position({0, 0, -4});
    lamp.range = 12, lamp.attenuation = 0, lamp.energy = 1;
    // Turned by a quarter, the room reaches 3 m to each side and 2 m up and down. Columns 27 and
    // 33 from the middle are 2.7 m and 3.3 m away, inside and outside, and row 23 up is 2.3 m,
    // above the ceiling.
    lamp.walls = {.middle = {0, 0, -4}, .size = {2, 4, 6}, .yaw = kPi / 2, .windows = 0};  // 6 m along x
    Image image = screen.picture();
    EXPECT_GT(image.color(48 + 27, 27).r, 0.2f);
    EXPECT_LT(image.color(48 + 33, 27).r, 0.02f);
    EXPECT_LT(image.color(48, 27 - 23).r, 0.02f);
    // Light now falls out through the windows, but 0.3 m from the wall it stays dark, while at 4.6
    // m the ground is lit.
    lamp.walls.windows = 1;  // a step from the walls
    image = screen.picture();
    EXPECT_LT(image.color(48 + 33, 27).r, 0.02f);
    EXPECT_GT(image.color(48 + 46, 27).r, 0.05f);
    // The house is turned like the room and spans x from -3 to 7. The point at 4.6 m is now in
    // another room of it instead of outdoors, so the windows must not light it.
    lamp.house_middle = {2, 0, -4}, lamp.house_size = {2, 4, 10};  // the next room lies from 3 m on
    EXPECT_LT(screen.picture().color(48 + 46, 27).r, 0.02f);
    lamp.around = 1;  // reaches what looks away from it
    // Behind the wall that is looked at, so that this light comes from the around value alone.
    lamp.set_position({0, 0, -6});
    EXPECT_GT(screen.picture().color(48 + 27, 27).r, 0.2f);
}

TEST_P(Picture, WhatIsBrightColoursWhatStandsBesideIt) {
    if (GetParam() == RenderKind::phone) GTEST_SKIP() << "phones do without";
    camera(root);
    graphics.environment->ambient_energy = 0.3f;
    box(root, {0, 0, -4}, {6, 4, 0.1f}, {0.8f, 0.8f, 0.8f, 1});
    // It stands out from the wall by about 1.6 m and glows by itself, so its red can reach the
    // wall beside it.
    box(root, {-1.5f, 0, -3.2f}, {0.2f, 4, 1.6f}, {1, 0, 0, 1}).change().material->unshaded = true;
    box(root, {0.25f, 0, -1}, {0.1f, 4, 0.1f}, {0, 1, 0, 1}).change().material->unshaded = true;
    auto redder = [&] {
        Color beside = screen.picture(3).color(40, 27);
        return beside.r - beside.g;
    };
    // Measured before the effect is on, so that the check counts only what the effect adds.
    float alone = redder();
    graphics.environment->global_illumination = true;
    EXPECT_GT(redder(), alone + 0.05f);
    // The post covers about columns 58 to 63. Column 68 is wall just beside it in the picture, but
    // 3 m behind it in the room.
    Color behind_post = screen.app->picture().color(68, 27);
    EXPECT_LT(behind_post.g, behind_post.r + 0.05f) << "a post far before a wall colours it";
}

// The mirror stands off the room's middle, and the box is turned: where the picture was taken must not matter.
TEST_P(Picture, AMirrorInARoomShowsItsWalls) {
    camera(root);
    graphics.environment->ambient_energy = 1;
    auto wall = [&](Vec3 at, Vec3 size, Color color) {
        box(root, at, size, color).change().material->unshaded = true;
    };
    // Unshaded walls of one pure colour each, so the colour in the mirror names the wall that it
    // shows.
    wall({-2, 0, -1}, {0.1f, 3, 6}, {1, 0, 0, 1});
    wall({2, 0, -2.5f}, {0.1f, 3, 3}, {0, 1, 0, 1});  // the far half of the right wall
    wall({2, 0, 0.5f}, {0.1f, 3, 3}, {0, 0, 1, 1});
    MeshObject& mirror = box(root, {0, 0, -1.6f}, {1, 1, 0.02f}, {1, 1, 1, 1});
    mirror.change().material = make_material({1, 1, 1, 1}, 0, 1);
    // At 45 degrees the line of sight turns off to the right at the mirror's own z. At -1.6 it
    // meets the green half, which ends at z -1.
    mirror.set_yaw(kPi / 4);  // shows what is to the right of it
    ReflectionProbe& probe = root.add<ReflectionProbe>();
    // Turned by a quarter, the size of 6 by 4 becomes 4 along x and 6 along z, which fits the
    // walls: x from -2 to 2 and z from -4 to 2.
    probe.set_local({from_yaw(kPi / 2), {0, 0, -1}});
    probe.size = {6, 3, 4};
    probe.taken_from = {1, -0.5f, 0.3f};
    auto shown = [&] { return screen.picture(8).color(48, 27); };
    const Color right = shown();
    EXPECT_GT(right.g, 0.5f);
    EXPECT_GT(right.g, 2 * (right.r + right.b));
    mirror.set_yaw(-kPi / 4);
    // One frame is enough: the mirror moved, but the room and its picture did not.
    EXPECT_GT(screen.picture(1).color(48, 27).r, 0.5f);
    // From z -0.7 the same angle meets the blue half, so the reflection depends on where the
    // mirror stands and not only on its direction.
    mirror.set_position({0, 0, -0.7f});
    mirror.set_yaw(kPi / 4);
    EXPECT_GT(screen.picture(1).color(48, 27).b, 0.5f);
    probe.set_visible(false);
    // Without the probe the blue wall is gone from the mirror, and red and blue are about even.
    EXPECT_LT(std::abs(shown().b - shown().r), 0.2f);

    // A new match under another sky begins: its first picture knows nothing of the old one's rooms.
    probe.set_visible(true);
    EXPECT_GT(shown().b, 0.5f);
    probe.free();
    Environment& air = *graphics.environment;
    air.background = Environment::Background::sky;
    air.sky = std::make_shared<Material>();
    air.sky->program = "sky";
    // Just one frame: the blue must be gone at once and not fade over the next few.
    const Color first = screen.picture(1).color(48, 27);
    EXPECT_LT(std::abs(first.b - first.r), 0.2f);
}

// Ground needs more images than a program has room for.
TEST_P(Picture, RainDarkensTheGroundButNotUnderARoof) {
    Camera& eye = camera(root);
    eye.set_position({0, 6, 0});
    eye.look_at({0, 0, -12});
    graphics.environment->ambient_energy = 1;
    auto stone = std::make_shared<Material>();
    stone->program = "surface";
    MeshObject& ground = root.add<MeshObject>(make_mesh(plane_surface({80, 80})));
    ground.change().material = stone;
    box(root, {-8, 9, -12}, {12, 0.2f, 14}, {0.5f, 0.5f, 0.5f, 1});  // over the left half, above the eye
    // The sum of green over a patch of 16 by 12 pixels. The tests use quotients of two such sums
    // at the same place, so the pattern of the stone and the light on it cancel out.
    auto light = [&](const Image& image, int x) {
        float sum = 0;
        for (int y = 22; y < 34; ++y)
            for (int k = 0; k < 16; ++k) sum += image.color(x + k, y).g;
        return sum;
    };
    const Image dry = screen.picture();
    graphics.set_global("weather_wet", 1.0f);
    const Image wet = screen.picture();
    // Columns 8 to 23 are under the roof and stay within 2 percent. Columns 70 to 85 are in the
    // open and must lose more than a tenth.
    EXPECT_NEAR(light(wet, 8) / light(dry, 8), 1, 0.02f);
    EXPECT_LT(light(wet, 70) / light(dry, 70), 0.9f);

    // A portrait has other things in other lists, also where roofs were looked at just before.
    eye.set_position({0, 6, 5});
    const Image before = screen.picture(1);
    // A second view with its own objects and no roof is added between two otherwise equal frames.
    // The sheltered ground in the main picture must not turn wet through it.
    View& portrait = root.add<View>();
    portrait.size = {20, 20};
    camera(portrait);
    box(portrait, {0, 0, -3}, Vec3(1), {1, 1, 1, 1});
    EXPECT_NEAR(light(screen.picture(1), 8) / light(before, 8), 1, 0.02f);
}

TEST_P(Picture, ManyImagesAreLayersOfOneArray) {
    TempFolder folder;
    std::filesystem::create_directories(folder.path + "/shaders");
    std::ofstream text(folder.path + "/shaders/many.glsl");
    text << "@parameters\nimages ground white";
    // With ground and white that makes 25 images in one program.
    for (int i = 0; i < 23; ++i) text << " layer" << i;
    // The box is split by position: left of the middle layer3, on the right layer22 below and
    // layer1 above. Each number has to lead to the right layer of the array.
    text << "\n@surface\nvoid surface(inout Surface it) {\n"
            "    float which = at.object_position.x < 0.0 ? layer3 : at.object_position.y < 0.0 ? layer22 : "
            "layer1;\n"
            "    it.albedo = texture(ground, vec3(at.uv, which)).rgb;\n}\n";
    // The text has to be on disk before the folder is mounted and the program is looked for.
    text.close();
    Files::mount(folder.path);

    auto plain = [](int size, Color color) {
        Image image(size, size);
        for (int y = 0; y < size; ++y)
            for (int x = 0; x < size; ++x) image.set(x, y, color);
        return make_texture("plain", std::move(image));
    };
    auto material = std::make_shared<Material>();
    material->program = "many";
    material->unshaded = true;
    material->set("layer3", plain(16, {0.8f, 0.2f, 0.1f, 1}));
    material->set("layer22", plain(4, {0.2f, 0.6f, 0.3f, 1}));  // takes the size of the others
    View& view = root.add<View>();
    view.size = {60, 40};
    view.unlit = true;
    view.antialiasing = Antialiasing::none;
    // 10 pixels a metre again, so the box of 3 m covers columns 15 to 45 and rows 5 to 35, and the
    // three pixels read below lie in its three parts.
    camera(view).ortho_height = 4;
    box(view, {0, 0, -5}, Vec3(3), {}).change().material = material;
    Image got;
    view.read_back(1, [&](Image image) { got = std::move(image); });
    screen.picture(2);
    EXPECT_TRUE(near(got.color(22, 20), {0.8f, 0.2f, 0.1f, 1})) << got.color(22, 20).r;
    EXPECT_TRUE(near(got.color(38, 28), {0.2f, 0.6f, 0.3f, 1})) << got.color(38, 28).g;
    EXPECT_TRUE(near(got.color(38, 12), {1, 1, 1, 1})) << got.color(38, 12).g;  // never set
}
// Small pictures, each a part of a pixel beside the others.
TEST_P(Picture, SeveralSmallOnesMakeOneOfTheWindowsSizeAndKeepNothingThatHasGone) {
    if (GetParam() == RenderKind::phone) GTEST_SKIP() << "phones enlarge each by itself";
    SunLight& sun = root.add<SunLight>();
    sun.shadows = false;
    camera(root);
    // Narrow slats, slightly tilted, have long slanting edges, which show best what a coarse
    // picture loses.
    for (int i = 0; i < 9; ++i)
        box(root, {float(i - 4), 0, -7}, {0.4f, 9, 0.1f}, {0.8f, 0.8f, 0.8f, 1}).set_rotation({0, 0, 0.2f});
    MeshObject& guest = box(root, {0, 0, -3}, Vec3(1), {0.9f, 0.1f, 0.1f, 1});
    // The guest is shown for 3 frames and then hidden for 40, so what is left of it in earlier
    // frames counts against the result.
    const auto seen = [&](Antialiasing edges, float scale) {
        graphics.options.antialiasing = edges;
        graphics.options.render_scale = scale;
        guest.set_visible(true);
        screen.picture(3);
        guest.set_visible(false);
        return screen.picture(40);
    };
    // The mean difference of a byte, from 0 to 255. Both images must have the same size, as they
    // do here because the result has the window's size at each scale.
    const auto unlike = [](const Image& a, const Image& b) {
        double sum = 0;
        for (size_t i = 0; i < a.pixels.size(); ++i) sum += std::abs(int(a.pixels[i]) - int(b.pixels[i]));
        return sum / double(a.pixels.size());
    };
    // The full picture is the measure. At half the scale, frames put together over time must come
    // much nearer to it than a single enlarged one: at least 40 percent of the error has to go.
    const Image full = seen(Antialiasing::msaa4, 1), alone = seen(Antialiasing::msaa4, 0.5f),
                together = seen(Antialiasing::temporal, 0.5f);
    EXPECT_LT(unlike(together, full), 0.6 * unlike(alone, full));

    // The temporal setting from the last call above still holds. At this scale the small pixels do
    // not line up with those of the window, 96 columns becoming about 74.
    graphics.options.render_scale = 0.77f;
    const Image before = screen.picture(60);
    EXPECT_LT(unlike(before, screen.picture(1)), 1) << "what stands still shimmers";

    guest.set_visible(true);
    screen.picture(20);
    guest.set_visible(false);
    // Two frames after the guest went. The slats are as red as they are green, so more red than
    // green here could only be the guest's.
    const Color there = screen.picture(2).color(48, 27);
    EXPECT_LT(there.r - there.g, 0.05f) << "it leaves a trail";
}

// Each test runs once for either renderer, and GetParam tells it which one it has.
INSTANTIATE_TEST_SUITE_P(Both, Picture, testing::Values(RenderKind::desktop, RenderKind::phone));

}  // namespace
