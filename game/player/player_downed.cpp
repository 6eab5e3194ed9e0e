// Wounded on the ground: with a syringe, and enough time, the player gets up again.
#include <algorithm>

#include "engine/base/printf_text.h"
#include "game/player/player.h"
#include "game/player/player_swim.h"
#include "game/shared/game_map.h"
#include "game/shared/hud_calls.h"
#include "game/shared/mode.h"
#include "game/shared/water.h"
#include "game/weapons/weapon.h"

namespace game {

// Turns a deadly hit into a wound that the player can survive. Going down already spends the
// syringe; pressing fire only starts the injection, and its time must run out before the player
// stands. If the wait ends first, whoever struck the player down gets the kill. Each step also
// crawls, falls and breathes, and each of these can end before the healing counts.
bool Player::try_go_down(const Damage& damage) {
    if (downed || damage.storm || is_skydiving()) return false;
    // Getting out moves the player, so the depth of the water can only be tested afterwards.
    exit_vehicle(true);
    // Beside a jet-ski the player would sink to the bottom and lie there.
    const bool deep = swimming || Water::in_water(feet() + Vec3(0, SWIM_DEPTH, 0));
    if (deep || !weapon->inv.remove("seringa", 1)) return false;
    end_activity();
    cancel_heal();
    downed = true;
    // While this runs take_damage ignores hits; later one that uses up the health kills, as nobody
    // goes down twice.
    wounded_.grace = DOWNED_GRACE;
    downed_left = SYRINGE_TIME;
    downed_wait = DOWNED_WAIT;
    syringe_on = false;
    health = 1;
    is_crouching = false;
    is_prone = true;
    weapon->ads = 0;
    _reset_lean();
    return true;
}

void Player::use_syringe() {
    if (!downed || syringe_on) return;
    syringe_on = true;
    heal_sound("curas/seringa", -8);
}

void Player::process_downed(float dt) {
    countdown(wounded_.grace, dt);
    bool healed = false;
    if (syringe_on) {
        healed = countdown(downed_left, dt);
    } else if (Mode::current().state != Mode::State::ENDED) {  // a champion waits for no syringe
        const bool over = countdown(downed_wait, dt);
        // Asked before the end of the wait, so a press in the very last step still counts.
        if (can_act() && Input::of_current().just_pressed("fire")) {
            use_syringe();
        } else if (over) {
            die(wounded_.by.get(), false, {});
            return;
        }
    }

    Vec3 crawl = wished_way(move_input()) * DOWNED_SPEED;
    const float most = underwater ? DIVE_SPEED : kInfinity, fall = std::max(velocity.y - GRAVITY * dt, -most);
    velocity = {crawl.x, is_on_floor() ? 0 : fall, crawl.z};
    move(dt);
    if (!activity<Swim>().breathe(dt, wounded_.by.get())) return;
    update_height(dt);
    // During the grace take_damage refuses this too, and the next step tries again.
    if (feet().y < GameMap::BOTTOM) {
        take_damage(9999, feet(), nullptr, {});
        return;
    }
    if (healed) get_up();
}

void Player::get_up() {
    downed = syringe_on = false;
    leave_prone(false);
    health = SYRINGE_HP;
    weapon->fire_hold = true;
    HudCalls::current().pickup_flash(printf_text("De volta com %d de vida!", int(SYRINGE_HP)),
                                     {0.5f, 1, 0.6f});
}

}  // namespace game
