#include "tools/crowded/worst_moments.h"

#include "engine/input/input.h"
#include "game/core/settings.h"
#include "game/distribution/perf_guard.h"
#include "game/player/player.h"
#include "game/shared/bodies.h"
#include "game/shared/events.h"
#include "game/shared/hud_calls.h"
#include "game/shared/mode.h"
#include "game/shared/screens.h"
#include "game/shared/shop.h"
#include "game/shared/touch.h"
#include "game/shared/vehicle.h"
#include "game/shared/world_items.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

constexpr std::string_view kNames[] = {"Gavião Real", "Lobo-guará do Cerrado", "Ana", "Escorpião"};
constexpr std::string_view kGuns[] = {"awm", "barrett", "ak47", "m4a1", "shotgun", "magnum"};
constexpr std::string_view kWeapons[] = {"Remington 870", "Faca", "Granada", "AWM Dourada"};
constexpr std::string_view kThings[] = {"Munição de sniper x10", "Mochila cheia", "Você pegou a C4",
                                        "Nova arma: Desert Eagle", "De volta com 40 de vida!"};
constexpr std::string_view kItems[] = {"bandage", "medkit", "plate",   "vant",         "lanterna",
                                       "seringa", "frag",   "molotov", "visao_noturna"};

}  // namespace

WorstMoments::WorstMoments(uint64_t seed) : rng_(seed) {
    line_.match_settings.seed = int64_t(seed);
    line_.match_settings.bots = 9;
    line_.make_current();
}

void WorstMoments::step(float dt) {
    next_in_ -= dt;
    auto* me = dynamic_cast<Player*>(Fighter::local());
    if (!me || next_in_ > 0 || Mode::current().state == Mode::State::LOADING) return;
    next_in_ = float(rng_.real(0, at_most));
    press_keys();
    happen(*me);
}

void WorstMoments::press_keys() {
    constexpr std::pair<const char*, double> kHeld[] = {
        {"ads", 0.45},     {"fire", 0.25},        {"map_big", 0.04}, {"scoreboard", 0.08}, {"jump", 0.2},
        {"interact", 0.3}, {"move_forward", 0.3}, {"crouch", 0.1},   {"sprint", 0.1}};
    constexpr const char* kTapped[] = {"buy_menu", "inventory", "reload",   "heal",     "plate",   "uav",
                                       "grenade",  "weapon_1",  "weapon_2", "weapon_3", "inspect", "ping"};
    Input& input = Input::of_current();
    input.release_all();
    for (const auto& [action, often] : kHeld)  // phones have no button for the table
        if (chance(often) && !(touch_wanted() && action == std::string_view("scoreboard")))
            input.press(action);
    if (chance(0.3)) input.press(kTapped[rng_.whole(0, int(std::size(kTapped)) - 1)]);
    const Screens& screens = Screens::current();
    const bool in_menu = screens.in_menu() || !screens.may_draw_hud();
    const auto tap = [&input](int code) {
        for (const bool down : {true, false}) input.push(InputEvent::of_key(code, down));
    };
    if (chance(in_menu ? 0.5 : 0.02)) tap(key::escape);
    if (chance(0.08)) tap(key::enter);  // into the chat, and out of it
}

void WorstMoments::happen(Player& me) {
    if (chance(0.5)) tell_news();
    if (chance(0.2)) be_told();
    if (chance(0.25) && me.alive) befall(me);
    if (chance(0.12) && me.alive) go_somewhere(me);
    if (chance(0.1) && Shop::present()) Shop::current().deploy_player();  // some shops no key leads out of
    line_.lost = chance(0.05);
    if (PerfGuard* guard = game().root().find<PerfGuard>(); guard && chance(0.1)) {  // the machine is slow
        GameSettings::apply_preset(2);
        GameSettings::values()["show_fps"] = int64_t(rng_.whole(0, 1));
        guard->baixar();
    }
}

void WorstMoments::tell_news() {
    const auto any = [this](const auto& of) { return of[rng_.whole(0, int(std::size(of)) - 1)]; };
    HudCalls& screen = HudCalls::current();
    switch (rng_.whole(0, 3)) {
        case 0: return screen.kill_mark(chance(0.5), any(kWeapons), any(kNames), float(rng_.real(1, 300)));
        case 1: return screen.pickup_flash(any(kThings), {1, 0.85f, 0.4f});
        case 2: return screen.enemy_downed();
        default: screen.armor_break();
    }
}

void WorstMoments::be_told() {
    const std::string_view who = kNames[rng_.whole(0, int(std::size(kNames)) - 1)];
    if (chance(0.5))
        return HudCalls::current().chat_line(
            who, chance(0.5)
                     ? "Vou pela esquerda"
                     : "Cuidado com a AWM, ele acerta de muito longe e já derrubou dois de nós na ponte");
    const Vec3 way{float(rng_.real(-20, 20)), float(rng_.real(0, 4)), float(rng_.real(-20, 20))};
    const Fighter* me = Fighter::local();
    constexpr std::string_view kKinds[] = {"inimigo", "item", "destino"};
    Events::current().marked(
        {me->world_position() + way, kKinds[rng_.whole(0, 2)], chance(0.5) ? who : "", who});
}

void WorstMoments::befall(Player& me) {
    Weapon& gun = *me.weapon;
    Damage shot;
    shot.name = "AK-47";
    switch (rng_.whole(0, 6)) {
        case 0: {
            const auto& all = Mode::current().combatants;
            Object* by = all.size() > 1 ? all[1].get() : nullptr;
            me.take_damage(chance(0.4) ? 1000 : float(rng_.real(5, 60)), me.world_position() + kUp, by, shot);
            return;
        }
        case 1: me.health = float(rng_.real(1, 100)); return;
        case 2:
            gun.give_weapon(kGuns[rng_.whole(0, int(std::size(kGuns)) - 1)]);
            gun.attach_optic(chance(0.7) ? "8x" : "4x");
            return;
        case 3: gun.ammo = 0; return;
        case 4: me.has_revida = chance(0.5); return;
        default: gun.inv.add(kItems[rng_.whole(0, int(std::size(kItems)) - 1)], 2);
    }
}

// To something that the player can use, into a car, high into the air, or far away: into water or fire.
void WorstMoments::go_somewhere(Player& me) {
    Object& match = *Game::current().scene();
    const Vec3 from = me.world_position();
    if (me.vehicle) me.exit_vehicle(true);
    auto one_of = [this](const auto& all) { return all[size_t(rng_.whole(0, int(all.size()) - 1))]; };
    const auto cars = match.find_all<VehicleBody>();
    const auto things = match.find_all<WorldItem>();
    const auto chests = match.find_all<ChestBody>();
    switch (rng_.whole(0, 5)) {
        case 0:
            if (!cars.empty()) me.enter_vehicle(*one_of(cars));
            return;
        case 1:
            if (!things.empty()) me.respawn_at(one_of(things)->world_position());
            return;
        case 2:
            if (!chests.empty()) me.respawn_at(one_of(chests)->world_position() + Vec3(0.8f, 0, 0));
            return;
        case 3: me.respawn_at(from + Vec3(0, float(rng_.real(20, 80)), 0)); return;
        case 4: me.respawn_at({float(rng_.real(-190, 190)), 2, float(rng_.real(-190, 190))}); return;
        default:
            if (const Vec3 zone = Mode::current().zone_pos(); somewhere(zone)) me.respawn_at(zone);
    }
}

}  // namespace game
