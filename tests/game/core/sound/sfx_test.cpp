/*
 * Checks which recording, bus and volume a sound gets, and which surface name is found under a
 * point. The first test looks recordings up in a pack written for it. The room tests place boxes
 * around a camera, play a sound through Sfx and read the outcome from the player it leaves in the
 * tree.
 */
#include "game/core/sound/sfx.h"

#include "engine/scene/graphics.h"
#include "game/core/sound/combat_sounds.h"
#include "game/shared/bodies.h"
#include "game/shared/fighter.h"
#include "game/shared/game_map.h"
#include "game/shared/water.h"
#include "tests/game/core/sound/recordings.h"

namespace game {
namespace {

using SfxTest = RecordingsTest;

TEST_F(SfxTest, RecordingsAreFoundByWeaponAndSurface) {
    Game::Use use(*game);
    record({"armas/mp5", "armas/magnum_longe", "passos/grama_corre_0", "abate/abate_cabeca"});
    // Nothing is recorded under "kriss", so it must borrow the file of "mp5". The volume still
    // goes by the weapon asked for: 0 for one and -2 for the other.
    EXPECT_EQ(Sfx::gun("kriss"), Sfx::stream("armas/mp5"));
    EXPECT_TRUE(Sfx::gun("kriss"));
    EXPECT_EQ(Sfx::gun_db("kriss"), 0);
    EXPECT_EQ(Sfx::gun_db("mp5"), -2);
    EXPECT_TRUE(Sfx::gun_far("mark23"));
    EXPECT_FALSE(Sfx::gun("ak47"));
    // Only variant 0 of the running step exists, so twenty draws show that a random choice keeps
    // to recorded variants. The walking step below has none and does not fall back on the running
    // one.
    for (int i = 0; i < 20; ++i) EXPECT_TRUE(Sfx::step("grama", true));  // whichever is drawn
    EXPECT_FALSE(Sfx::step("grama", false));

    EXPECT_EQ(CombatSounds::killmark_sound(true), Sfx::stream("abate/abate_cabeca"));
    EXPECT_EQ(CombatSounds::killmark_sound(false)->samples.size(), 13230u);  // made in code
    EXPECT_EQ(CombatSounds::killmark_sound(false), CombatSounds::killmark_sound(false));
}

// A listener at the door of a room, 5 m from its far wall at z = -5, looking in.
struct RoomTest : CoreTest {
    Game::Use use{*game};
    Camera& camera = game->root().add<Camera>();
    SoundPtr sound = std::make_shared<Sound>();

    RoomTest() {
        camera.set_position({0, 1.7f, 0});
        // The box spans z from -4.9 to -5.1 and y from 0 to 3, so the line from the ear at 1.7 to
        // a point at z = -8 crosses it.
        put<StaticBody>({0, 1.5f, -5}, {10, 3, 0.2f});
        sound->samples.resize(22050);
    }
    template <class T>
    T& put(Vec3 at, Vec3 size, BodyLayers layer = collision::world) {
        auto body = make<T>();
        body->clear_shapes();
        body->add_shape(box_shape(size));
        body->set_layers(layer, 0);
        T& there = game->root().add(std::move(body));
        there.set_world_position(at);
        return there;
    }
    std::string route(Vec3 at) {  // the bus, and the volume when it is not 0
        Sfx::play_at(&game->root(), at, sound, 0, 1, 500);
        // The new player has to be the root's last child. Players of earlier calls stay in the
        // tree, so nothing may be added between play_at() and this line.
        auto& player = static_cast<SoundPlayer3D&>(*game->root().children().back());
        EXPECT_EQ(player.world_position(), at);
        EXPECT_TRUE(player.playing());
        return player.bus + (player.volume_db == 0 ? "" : std::to_string(int(player.volume_db)));
    }
};

TEST_F(RoomTest, WallsMuffleAndWhatIsBehindIsDull) {
    EXPECT_EQ(route({0, 1, -3}), "");
    EXPECT_EQ(route({3, 1.3f, 0}), "");  // at the side
    EXPECT_EQ(route({0, 1, 8}), "Atras");
    EXPECT_EQ(route({0, 1, -8}), "Abafado-7");
    // The same wall is in between, yet at 90 m the sound stays on the plain bus and loses 4 dB
    // instead of 7. At 600 m the point lies beyond the 500 that route() passes.
    EXPECT_EQ(route({0, 1, -90}), "-4");  // of what is far away, more comes round
    EXPECT_EQ(route({0, 1, -600}), "");   // not heard at all
    EXPECT_EQ(route({0, 1.3f, -4.9f}), "") << "a bullet that strikes the wall";
    camera.set_yaw(kPi);
    EXPECT_EQ(route({0, 1, -8}), "Abafado-7");  // whatever its direction
    EXPECT_EQ(route({0, 1, -600}), "Atras");
    EXPECT_EQ(Hearing::of_current().bus("Abafado").low_pass, 750);
    EXPECT_EQ(Hearing::of_current().bus("Atras").low_pass, 5500);

    // Both boxes are hit halfway to their points: from height 1.7 to 1.3 the line is at 1.5 where
    // z = 4. The door muffles, while the box on the cover layer does not.
    put<StaticBody>({0, 1.5f, 4}, {2, 3, 0.1f}, collision::doors);
    put<StaticBody>({4, 1.5f, 4}, {2, 3, 0.1f}, collision::cover);
    EXPECT_EQ(route({0, 1.3f, 8}), "Abafado-7");
    EXPECT_EQ(route({8, 1.3f, 8}), "");

    camera.give_up();
    // With no camera in use there is no ear, so the wall no longer counts. The distance is 0 too,
    // where the camera's height alone would make it 1.7.
    EXPECT_EQ(route({0, 1, -8}), "");
    EXPECT_EQ(Sfx::listener_dist(camera, {0, 0, 0}), 0);
}

TEST_F(RoomTest, FightersAndVehiclesHideNothing) {
    put<CharacterBody>({0, 0, -1.5f}, {0.6f, 4, 0.2f});
    EXPECT_EQ(route({0, 1, -8}), "Abafado-7");  // the wall behind the fighter does
    EXPECT_EQ(route({0, 1, -4}), "");
    put<VehicleBody>({0, 0, -2}, {2, 4, 0.2f});
    put<CharacterBody>({0, 0, -2.5f}, {0.6f, 4, 0.2f});
    // Three bodies stand before the wall, which is the fourth thing met and still muffles. The
    // fighter at z = -3 makes it the fifth, and the search ends before it.
    EXPECT_EQ(route({0, 1, -8}), "Abafado-7");
    put<CharacterBody>({0, 0, -3}, {0.6f, 4, 0.2f});
    EXPECT_EQ(route({0, 1, -8}), "");  // nobody looks past four
}

TEST_F(RoomTest, SurfacesUnderThePoint) {
    struct Field : GameMap {
        std::string_view ground_surface(Vec3 at) const override { return at.x > 40 ? "terra" : "grama"; }
    } field;
    field.make_current();
    Body& walker = put<CharacterBody>({0, 0.5f, 10}, {1, 1, 1});
    put<StaticBody>({0, -0.5f, 10}, {2, 1, 2}).surface = "madeira";
    put<StaticBody>({10, -0.5f, 10}, {2, 1, 2});
    put<VehicleBody>({20, -0.5f, 10}, {2, 1, 2});
    put<RigidBody>({25, -0.5f, 10}, {2, 1, 2});
    put<StaticBody>({40, -0.5f, 10}, {20, 1, 2}).terrain = true;
    auto& merged = put<StaticBody>({60, -0.5f, 10}, {2, 1, 2});
    merged.add_shape(box_shape({2, 1, 2}), {Mat3(1), {4, 0, 0}}, "metal");

    struct Case {
        Vec3 at;
        const char* surface;
    };
    // The box at x = 60 shows that a shape's own surface goes before the body's: its second shape,
    // 4 m on, is "metal". At x = 80 there is no body, and "grama" is the fallback, since the map
    // would have said "terra" there.
    for (const Case& c : {Case{{0, 0, 10}, "madeira"},
                          {{10, 0, 10}, "concreto"},
                          {{20, 0, 10}, "metal"},
                          {{25, 0, 10}, "concreto"},
                          {{35, 0, 10}, "grama"},
                          {{45, 0, 10}, "terra"},
                          {{60, 0, 10}, "concreto"},
                          {{64, 0, 10}, "metal"},
                          {{0, 0.7f, 10}, "grama"},
                          {{80, 0, 10}, "grama"}}) {
        EXPECT_EQ(Sfx::surface_at(walker, c.at), c.surface) << c.at.x;
    }
    Water::get().water_y = 0.5f;
    EXPECT_EQ(Sfx::surface_at(walker, {0, 0, 10}), "madeira");  // a level alone is no water
    // Water needs both the level above the point, 0.5 over 0, and a test that says yes. At x = 0
    // it then hides the wooden floor; at x = 10 the test says no and the floor counts again.
    Water::get().water_test = [](Vec3 at) { return at.x < 5; };
    EXPECT_EQ(Sfx::surface_at(walker, {0, 0, 10}), "agua");
    EXPECT_EQ(Sfx::surface_at(walker, {10, 0, 10}), "concreto");
}

}  // namespace
}  // namespace game
