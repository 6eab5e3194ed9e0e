// Ladders of the named places, climbed with the player's own keys: up, over the top, and there the player stays.
#include "game/maps/places/places.h"
#include "game/worldkit/ladder.h"
#include "tests/game/player/player_test.h"

namespace game {
namespace {

// All that is solid, moved so that the ladder stands at the origin.
void put(Placed& world, const MapBuilder& b, const MapLadder& ladder) {
    for (const MapBody& from : b.bodies) {
        auto body = make<StaticBody>();
        for (const MapBody::Piece& piece : from.shapes) {
            const Vec3 size = piece.form.size;
            // A cylinder becomes a square box with sides of 1.9 times size.x: a size.x of 1 gives
            // 1.9 by 1.9.
            const bool round = piece.form.kind == MapForm::Kind::cylinder;
            body->add_shape(box_shape(round ? Vec3(1.9f * size.x, size.y, 1.9f * size.x) : size), piece.at);
        }
        // Only the horizontal part of the foot is taken off. Heights stay as built, which is why
        // the ladder below is set at foot.y and not at 0.
        body->set_local({from.at.basis, from.at.origin - flat(ladder.foot)});
        world.add(std::move(body));
    }
    auto made = Ladder::make(ladder.height);
    made->set_position({0, ladder.foot.y, 0});
    made->set_yaw(ladder.yaw);
    world.add(std::move(made)).face_as_placed();
}

class PlaceLadders : public PlayerTest, public testing::WithParamInterface<std::string_view> {};

TEST_P(PlaceLadders, LeadUpAndOverTheTop) {
    // The fixed seed builds the same place on every run, so a ladder that fails can be found
    // again.
    MapBuilder b(20261019);
    struct Shore : Land {  // for the beach of the drawn coast
        Shore() { drawn_coast = true; }
        double coast_dist(Vec3) const override { return -20; }
    } const land;
    Found found;
    Places(b, land, found).build(GetParam(), Vec3(0), 30);
    int climbed = 0;
    for (const MapLadder& ladder : b.ladders) {
        // A ladder counts as part of a house within half its longer side plus 1 m: for a house of
        // 8 by 12 that is 7 m. Such ladders are passed over except in the castle.
        const bool of_a_house = std::ranges::any_of(b.built, [&](const BuiltHouse& house) {
            return flat_distance(house.base, ladder.foot) < std::max(house.size.x, house.size.z) / 2 + 1;
        });
        if (of_a_house && GetParam() != "castelo") continue;
        Placed& stage = world.add<Placed>();
        put(stage, b, ladder);
        const Vec3 front = from_yaw_front(ladder.yaw);
        const float plinth = GetParam() == "canteiro_obras" ? 1.2f : 0;  // [m] of the crane
        place(front * 0.5f + Vec3(0, ladder.foot.y + plinth + 0.05f, 0));
        player->set_yaw(ladder.yaw);
        hold("move_forward");
        // The time to climb what is left above the plinth, and 0.4 s to step over the top. The
        // second without keys then shows that the player stays up there.
        seconds((ladder.height - plinth) / Player::CLIMB_SPEED + 0.4f);
        let_go("move_forward");
        seconds(1);
        // With the foot at 2 and a height of 5 the feet must be above 6.3.
        EXPECT_GT(feet().y, ladder.foot.y + ladder.height - 0.7f)
            << GetParam() << ": the ladder at " << ladder.foot.x << " " << ladder.foot.y << " "
            << ladder.foot.z << "; the player is at " << feet().x << " " << feet().y << " " << feet().z;
        player->free();
        stage.free();
        // The player and the stage must be gone before the next ladder, which is set up at the
        // same origin.
        steps(2);
        ++climbed;
    }
    // Without this a place with no ladder to climb would pass unnoticed.
    EXPECT_GT(climbed, 0);
}
INSTANTIATE_TEST_SUITE_P(All, PlaceLadders,
                         testing::Values("castelo", "estacao_radar", "canteiro_obras", "farol", "porto",
                                         "vila_antiga", "praia"));

}  // namespace
}  // namespace game
