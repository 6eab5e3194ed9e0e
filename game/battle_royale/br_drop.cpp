// Planes, bots and vehicles: what is there when the match begins, and how everybody comes down.
#include <algorithm>

#include "engine/base/printf_text.h"
#include "game/battle_royale/br_mode.h"
#include "game/player/player.h"
#include "game/shared/makers.h"
#include "game/shared/match_options.h"
#include "game/shared/network.h"

namespace game {

void BRMode::add_bots() {
    const Network& net = Network::current();
    const int count = net.is_online() ? net.match_settings.bots : MatchOptions::current().bot_count;
    Rng& rng = game().fx_rng;
    // Online the match settings say which plane is this player's; alone it is a toss between the
    // two.
    const int mine = net.is_online() ? net.match_settings.plane_of(net.my_id()) : rng.whole(0, 1);
    planes_.take_off(world(), Flight::two(map->half, rng), mine, map->half);

    const std::vector<std::string> names = shuffled_names();
    // One distance along the flight for each bot, used below under the same index.
    const std::vector<float> jumps = DropPlan::spread(count, Flight::length(map->half), rng);
    DropPlan plan(*map);
    for (int i = 0; i < count; ++i) {
        // The bots take turns: with two flights, bots 0, 2 and 4 sit in the first and 1, 3 and 5
        // in the second.
        const size_t plane = size_t(i) % planes_.flights().size();
        auto bot = Makers::current().bot();
        bot->team = i + 1;
        bot->display_name = names[size_t(i) % names.size()];
        // When the names run out they start again with a number: with 30 names, bot 30 gets the
        // first name and " 2".
        if (const int pass = i / int(names.size())) bot->display_name += printf_text(" %d", pass + 1);
        bot->random_level();
        bot->set_weapon("pistola");
        bot->plates = Player::START_PLATES;
        bot->frags = bot->smokes = 0;
        bot->set_position(planes_.plane(plane).position() - Vec3(0, 8, 0));
        BotSoldier& it = add_bot(std::move(bot));
        it.show_name(false);
        // Boarded after add_bot(), which takes ownership and hands back the reference that is used
        // here.
        planes_.board(it, plane, plan.plan(jumps[size_t(i)], planes_.flights()[plane], rng));
    }
}

// Where they wanted to jump only the last host knew.
void BRMode::seat_again() {
    const float length = Flight::length(map->half);
    Rng& rng = game().fx_rng;
    DropPlan plan(*map);
    for (const Ref<Fighter>& one : combatants) {
        auto* bot = dynamic_cast<BotSoldier*>(one.get());
        // Puppets are seated by their own machine, and bots that have jumped already need no seat.
        if (!bot || bot->puppet || bot->sky_state != SkyState::PLANE) continue;
        const Vec3 here = bot->world_position();
        if (!planes_.flying()) {  // it has come to its end meanwhile, over the sea
            const Vec3 coast = *clamp_to_map(here, Player::INLAND);
            const Vec3 aside = from_yaw_forward(float(rng.real(0, 2 * kPi)));
            const float far = float(rng.real(0, DropPlan::REACH));
            // Clamped a second time, because the random step aside from the coast may lead out to
            // sea again.
            bot->jump_from_plane(off_lairs(*clamp_to_map(coast + aside * far, Player::INLAND)));
            continue;
        }
        const size_t plane = planes_.nearest(here);
        // Drawn between where the planes are now and the end, since a place already passed could
        // no longer be used.
        const float jump = float(rng.real(planes_.travel(), length));
        planes_.board(*bot, plane, plan.plan(jump, planes_.flights()[plane], rng));
    }
}

void BRMode::fly(float dt) {
    if (!planes_.flying()) return;
    planes_.step(dt);
    // Read after the step and before the jumpers are taken: those who leave at the very end are
    // over the sea and are moved inland.
    const bool over = planes_.at_end();
    for (const Ref<BotSoldier>& bot : planes_.take_jumpers())
        if (over) bot->teleport_to(*clamp_to_map(bot->world_position(), Player::INLAND));
    if (!over) return;
    if (plays_here() && player->sky_state == SkyState::PLANE) {
        constexpr float kBack = 8;  // [m/s]
        // Both are worked out before the jump. The place and the speed are then set after it, so
        // that they are what remains.
        const Vec3 back = -planes_.my_flight().dir * kBack,
                   place = *clamp_to_map(player->feet(), Player::INLAND);
        player->jump_from_plane();
        player->set_position(place);
        player->velocity = back;
    }
    // Last, once my_flight() has been read for the player.
    planes_.go();
}

std::optional<Vec3> BRMode::clamp_to_map(Vec3 p, float margin) const {
    // With a half size of 500 and a margin of 20 the limit is 480, so x = 530 becomes 480. The
    // margin must not exceed the half size, or std::clamp() gets its bounds the wrong way round.
    const float most = map->half - margin;
    const Vec3 inside{std::clamp(p.x, -most, most), p.y, std::clamp(p.z, -most, most)};
    const Vec3 land = map->land_point(inside, margin);
    // Only x and z move and the height stays as given. There is a value in every case, which is
    // why callers read it without a test.
    return Vec3(land.x, p.y, land.z);
}

}  // namespace game
