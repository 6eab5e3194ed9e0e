/*
 * Checks how weapon pictures are requested, drawn and kept, without a graphics card. A request
 * returns null at first and opens a view, the fixture answers the view's read-back with a picture
 * of the test's choice, and later requests find the finished texture. The number of answers tells
 * how often something was really drawn.
 */
#include "engine/scene/graphics.h"
#include "engine/scene/resources.h"
#include "game/content/assets.h"
#include "game/content/weapon_portrait.h"
#include "game/core/tables/weapon_data.h"
#include "tests/game/content/pack.h"

namespace game {
namespace {

// In place of the graphics card: hands each view the picture that it waits for.
class Portraits : public PackTest {
protected:
    // The flag is global, so the destructor has to take it back for the tests that follow.
    Portraits() { Graphics::set_has_display(true); }
    ~Portraits() override { Graphics::set_has_display(false); }
    int deliver(const Image& picture, int frames = 12) {
        int delivered = 0;
        for (int i = 0; i < frames; ++i) {
            game.turn(kStep);
            // The list is swapped for an empty one before the callbacks run, so a callback may ask
            // for another read-back without disturbing the loop.
            for (View* view : game.root().find_all<View>())
                for (View::ReadBack& it : std::exchange(view->read_backs, {})) it.done(picture), ++delivered;
        }
        return delivered;
    }
    Image gun{4, 2};
    void SetUp() override {
        // One white pixel is enough to make the picture count as drawn; without it this would be
        // an empty one.
        gun.set(1, 1, {1, 1, 1, 1});
        for (const char* id : {"ak47", "m4a1"})  // else workers read them
            load_model(Assets::file(WeaponData::get_def(id).mesh));
    }
};

TEST_F(Portraits, AreDrawnOnceEach) {
    EXPECT_EQ(WeaponPortrait::get_tex("ak47"), nullptr);
    EXPECT_EQ(WeaponPortrait::get_tex("ak47"), nullptr);
    EXPECT_EQ(WeaponPortrait::get_tex("ak47", "holo"), nullptr);
    EXPECT_EQ(WeaponPortrait::get_tex("laser"), nullptr);
    // Four requests but two drawings: the repeated one joins the first, and the unknown weapon
    // opens no view.
    EXPECT_EQ(deliver(gun), 2);
    EXPECT_TRUE(WeaponPortrait::get_tex("ak47"));
    EXPECT_NE(WeaponPortrait::get_tex("ak47"), WeaponPortrait::get_tex("ak47", "holo"));
    EXPECT_EQ(deliver(gun), 0);
    EXPECT_TRUE(game.root().find_all<View>().empty());
}

TEST_F(Portraits, ThatStayEmptyAreGivenUpAfterThreeTries) {
    WeaponPortrait::get_tex("ak47");
    // Twelve frames are offered and three used. After that even a good picture is not asked for.
    EXPECT_EQ(deliver({}), 3);
    EXPECT_EQ(WeaponPortrait::get_tex("ak47"), nullptr);
    EXPECT_EQ(deliver(gun), 0);

    WeaponPortrait::get_tex("m4a1");
    // One failed try is not the end: the picture delivered next is accepted.
    EXPECT_EQ(deliver(Image(4, 2), 1), 1);  // nothing to be seen in it
    deliver(gun);
    EXPECT_TRUE(WeaponPortrait::get_tex("m4a1"));
}

}  // namespace
}  // namespace game
