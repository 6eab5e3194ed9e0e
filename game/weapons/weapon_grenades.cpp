// Grenades: held ready while the button is down, thrown when it is let go. The fuse burns from the moment at
// which the pin is drawn.
#include <algorithm>

#include "engine/input/input.h"
#include "game/core/sound/sfx.h"
#include "game/shared/bodies.h"
#include "game/weapons/grenade.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

constexpr float kFullPower = 1, kShortPower = 0.45f;
bool overhand(float power) { return power > 0.7f; }

}  // namespace

void Weapon::_process_nade(float dt, bool may_attack) {
    const Input& input = Input::of_current();
    if (_cook_on) {
        if (Grenade::cooks(grenade_kind)) {
            _cook_t += dt;
            if (_cook_t >= Grenade::fuse_of(grenade_kind) - kCountdownEnd) return _blow_in_hand();
        }
        if (may_attack && input.pressed(overhand(_cook_power) ? "fire" : "ads")) return;
        _cook_on = false;
        return throw_grenade(grenade_kind, _cook_power);
    }
    if (!may_attack || swap_timer > 0 || throw_timer > 0 || !std::exchange(pull_.due, false)) return;
    _start_cook(pull_.button == "fire" ? kFullPower : kShortPower);
}

void Weapon::_start_cook(float power) {
    if (!has_grenade(grenade_kind)) return;
    _cook_on = true;
    _cook_t = 0;
    _cook_power = power;
    if (Grenade::cooks(grenade_kind)) _play_fx(Sfx::stream("recarga/seco"), -6, 1.5f);
}

float Weapon::cook_left() const {
    if (!_cook_on || !Grenade::cooks(grenade_kind)) return -1;
    return std::max(Grenade::fuse_of(grenade_kind) - _cook_t, 0.0f);
}

// --- the throw ---------------------------------------------------------------------------------------------

void Weapon::throw_grenade(std::string_view kind, float power) {
    if (throw_timer > 0 || !has_grenade(kind)) return;
    reloading = false;
    ads = 0;
    throw_timer = THROW_TIME;
    _throw_power = power;
    _throw_pending = kind;
}

void Weapon::run_throw(float dt) {
    if (throw_timer <= 0) return;
    const bool over = countdown(throw_timer, dt);
    if (!_throw_pending.empty() && throw_timer <= THROW_TIME * (1 - RELEASE) + kCountdownEnd)
        _release_grenade();
    if (over) _after_throw();
}

void Weapon::forget_throw() {
    if (leaves_hand().empty()) return;  // it has gone already
    _cook_on = false;
    _cook_t = throw_timer = 0;
    _throw_pending.clear();
    after_throw_.reset();
    forget_pull();
}

void Weapon::_release_grenade() {
    const std::string kind = std::exchange(_throw_pending, "");
    const float held = std::exchange(_cook_t, 0.0f);
    if (!has_grenade(kind)) return;
    use_up_grenade(kind);
    // A player who has taken the wheel meanwhile is seen from behind, and throws the grenade out of the window.
    const Placed& eye = holder().vehicle ? player.head() : camera;
    const Vec3 from = eye.world_position(), hand = from + eye.forward() * 0.4f + eye.right() * 0.15f;
    const Vec3 start = holder().vehicle ? hand : before_walls(from, hand, collision::world);
    const Vec3 velocity = eye.forward() * (THROW_SPEED * _throw_power) +
                          Vec3(0, overhand(_throw_power) ? 3.0f : 1.5f, 0) + holder().velocity * 0.6f;
    const float burnt = Grenade::cooks(kind) ? held + THROW_TIME * RELEASE : 0;
    Grenade::throw_from(holder(), kind, start, velocity, burnt);
}

void Weapon::_after_throw() {
    if (!is_holding_grenade()) return;
    if (after_throw_ && can_use(*after_throw_)) return put_in_hand(*after_throw_);
    if (!has_grenade(grenade_kind)) {
        const std::string next = _next_grenade();
        if (next.empty()) {
            if (!gun_in(_last_gun) && no_knife) return;  // with empty hands
            return put_in_hand(gun_in(_last_gun) ? _last_gun : KNIFE);
        }
        take_kind(next);
    }
    rebuild_model();
    swap_timer = SWAP_TIME;
}

void Weapon::_blow_in_hand() {
    const float fuse = Grenade::fuse_of(grenade_kind);
    const Vec3 hand = holder().world_position() + Vec3(0, 1, 0);
    _cook_on = false;
    _cook_t = 0;
    use_up_grenade(grenade_kind);
    Grenade::throw_from(holder(), grenade_kind, hand, Vec3(0), fuse);
    _after_throw();
}

// --- how many ----------------------------------------------------------------------------------------------

void Weapon::use_up_grenade(std::string_view kind) {
    if (!infinite_grenades) inv.remove(kind, 1);
    hand_empty = true;
}

std::map<std::string, int> Weapon::grenades() const {
    std::map<std::string, int> counts;
    for (std::string_view kind : WeaponData::GRENADE_ORDER) counts[std::string(kind)] = inv.count(kind);
    return counts;
}

void Weapon::set_grenades(const std::map<std::string, int>& counts) {
    for (const auto& [kind, count] : counts) inv.set_count(kind, count);
}

void Weapon::reset_grenades() {
    for (const GrenadeKind& kind : WeaponData::GRENADES) inv.set_count(kind.id, kind.start);
}

bool Weapon::add_grenade(std::string_view kind) { return inv.add(kind, 1) > 0; }

bool Weapon::has_grenade(std::string_view kind) const { return infinite_grenades || inv.count(kind) > 0; }

int Weapon::grenade_count() const {
    int count = 0;
    for (std::string_view kind : WeaponData::GRENADE_ORDER) count += inv.count(kind);
    return count;
}

std::string Weapon::_next_grenade() const {
    const auto& order = WeaponData::GRENADE_ORDER;
    const size_t count = std::size(order),
                 now = size_t(std::ranges::find(order, grenade_kind) - std::begin(order));
    for (size_t i = 1; i < count; ++i) {
        std::string_view kind = order[(now + i) % count];
        if (has_grenade(kind)) return std::string(kind);
    }
    return {};
}

// A click that is over was meant for the kind before.
void Weapon::take_kind(std::string_view kind) {
    grenade_kind = kind;
    if (!Input::of_current().pressed(pull_.button)) forget_pull();
}

void Weapon::select_grenades() {
    if (throw_timer > 0 || _cook_on) return after_throw_.reset();
    const std::string next = _next_grenade();
    if (is_holding_grenade()) {
        if (next.empty()) return;
        take_kind(next);
        rebuild_model();
        swap_timer = 0.6f * SWAP_TIME;
        return;
    }
    if (!has_grenade(grenade_kind) && !next.empty()) grenade_kind = next;
    switch_to(NADES);
}

}  // namespace game
