// Reloading: its time, its sounds, its marks, and the magazine that falls.
#include <fmt/format.h>

#include <algorithm>

#include "game/core/sound/sfx.h"
#include "game/shared/bodies.h"
#include "game/shared/luck.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {
constexpr float kOpen = 0.7f, kShell = 0.42f, kFirstShell = 0.55f;  // [s] of a shotgun
constexpr float kFromEmpty = 1.2f;                                  // the action has to be worked too
constexpr float kMagazineLies = 12;                                 // [s]
constexpr size_t kMostMagazines = 8;
}  // namespace

void Weapon::start_reload() {
    const int room = mag_size() - ammo;
    // A full magazine, an empty reserve, a reload already under way or no gun in hand leaves
    // everything as it was.
    if (reloading || !gun_in_hand() || room <= 0 || reserve() == 0) return;
    if (def.model == "shotgun") {
        // The count is fixed here and gives both the length and the shell sounds. With room for 3
        // and 2 in reserve it is 2 shells, so 0.7 + 2 * 0.42 = 1.54 s.
        _shells_to_load = std::min(room, reserve());
        return begin_reload(kOpen + kShell * float(_shells_to_load));
    }
    _shells_to_load = 0;
    // The factors multiply: a reload of 2 s begun on an empty magazine takes 2.4 s, before the
    // quick magazine shortens it.
    begin_reload(def.reload * (ammo == 0 ? kFromEmpty : 1) *
                 (gun_in_hand()->quick ? WeaponData::QUICK_RELOAD_MULT : 1));
}

void Weapon::begin_reload(float seconds) {
    reloading = true;
    reload_timer = _reload_total = seconds;
    // Remembered from the start, because the sound of the action comes late in the reload and
    // depends on how it began.
    _reload_empty = ammo == 0;
}

// Turns the step into a span of elapsed time, from before the countdown to after it. Sounds and
// marks look for their moments in that span, so a long frame that passes several of them still
// gives each one. They run before the finish, so that moments in the last step are not lost.
void Weapon::run_reload(float dt) {
    const float from = _reload_total - reload_timer;
    const bool over = countdown(reload_timer, dt);
    const float to = _reload_total - reload_timer;
    _reload_sounds(from, to);
    reload_marks(from, to);
    if (over) _finish_reload();
}

void Weapon::_finish_reload() {
    reloading = false;
    if (puppet) {
        ammo = mag_size();
        return;
    }
    // Counted anew from what is there at the end. With 7 of 30 loaded and 12 in reserve, 12 rounds
    // go in: 19 loaded, none left. A shotgun's shells also arrive here all at once, not one by one
    // with their sounds.
    const int rounds = std::min(mag_size() - ammo, reserve());
    ammo += rounds;
    set_reserve(reserve() - rounds);
}

void Weapon::puppet_reload(bool on) {
    constexpr float kInPlace = 0.75f;  // of the whole: from there on the hands finish what they do
    if (!on) {
        // Told to stop early, it fills the magazine at once; past three quarters the reload is
        // left to run out by itself.
        if (reloading && reload_progress() < kInPlace) _finish_reload();
        return;
    }
    if (!gun_in_hand() || reloading) return;
    // An empty magazine and a full reserve get past the refusals in start_reload, and make this a
    // reload from empty, with its longer time and the sound of the action.
    ammo = 0;
    set_reserve(999);
    start_reload();
}

// --- sounds ------------------------------------------------------------------------------------------------

// The gun's own recording, that of its family, or the common one.
SoundPtr Weapon::_reload_sfx(std::string_view part) const {
    if (SoundPtr own = Sfx::stream(fmt::format("recarga/{}_{}", def.id, part))) return own;
    if (def.model == "shotgun")
        if (SoundPtr family = Sfx::stream(fmt::format("recarga/shotgun_{}", part))) return family;
    // The common recordings go by other names, so the part is renamed only after the gun's own and
    // its family's were looked for. Other parts keep their name.
    if (part == "sai") part = "pente_sai";
    if (part == "entra") part = "pente_entra";
    if (part == "ferrolho") part = "seco";
    return Sfx::stream(fmt::format("recarga/{}", part));
}

void Weapon::_reload_sounds(float from, float to) {
    // Open at the start and closed at the end, so a moment that falls exactly between two frames
    // sounds once.
    auto due = [&](float at) { return from < at && at <= to; };
    const float total = _reload_total;
    if (def.model == "shotgun") {
        // Three shells sound at 0.55, 0.97 and 1.39 s of 1.96 s, and the closing sound follows at
        // 1.66 s.
        for (int shell = 0; shell < _shells_to_load; ++shell)
            if (due(kFirstShell + kShell * float(shell))) _play_fx(_reload_sfx("cartucho"), -6);
        if (due(total - 0.3f)) {
            if (def.semi)
                _play_fx(Sfx::stream("recarga/seco"), -5, 0.85f);
            else
                _play_fx(_reload_sfx("bomba"), -6);
        }
        return;
    }
    const bool out = due(0.12f * total), in = due(0.58f * total),
               action = _reload_empty && due(0.86f * total);
    if (!out && !in && !action) return;
    // The recording of the magazine coming out stands for the whole set: with it the gun keeps its
    // natural pitch and asks for its own action sound.
    const bool own = Sfx::stream(fmt::format("recarga/{}_sai", def.id)) != nullptr;
    const float pitch = def.slot == 1 && !own ? 1.15f : 1;
    if (out) _play_fx(_reload_sfx("sai"), -6, pitch);
    if (in) _play_fx(_reload_sfx("entra"), -5, pitch);
    if (!action) return;
    if (own)
        _play_fx(_reload_sfx("ferrolho"), -4);
    else if (def.model == "sniper")
        _play_fx(Sfx::stream("recarga/bomba"), -4, 1.2f);
    else
        _play_fx(Sfx::stream("recarga/seco"), -4, 0.75f);
}

// --- what is seen of it ------------------------------------------------------------------------------------

void Weapon::reload_marks(float from, float to) {
    if (!model || def.model == "shotgun") return;
    auto due = [&](float share) { return from < share * _reload_total && share * _reload_total <= to; };
    if (due(MAG_DROP_AT)) {
        // A rocket weapon drops nothing, but the hands still get their mark.
        if (!def.rocket) _drop_old_mag();
        model->mark(HandMark::magazine_falls);
    }
    if (due(0.65f)) model->mark(HandMark::magazine_home);
    if (due(0.88f)) model->mark(HandMark::action_worked);
}

void Weapon::_drop_old_mag() {
    if (!world() || holder().vehicle) return;  // at the wheel it falls between the seats
    WeaponModel::Magazine magazine = model->copy_magazine();
    if (!magazine.model) return;
    auto made = make<RigidBody>();
    made->set_layers(0, collision::world);
    made->mass = 0.4f;
    made->set_blended(false);
    // At least 3 cm a side, so that a very thin magazine still has a solid box.
    made->add_shape(box_shape(glm::max(magazine.bounds.size(), Vec3(0.03f))),
                    {Mat3(1), magazine.bounds.center()});
    made->add(std::move(magazine.model));
    RigidBody& body = world()->add(std::move(made));
    // The model's basis may carry scale; the body gets the bare rotation, whose second axis also
    // gives the push out of the gun.
    const Mat3 basis = orthonormalised(magazine.at.basis);
    body.set_world({basis, magazine.at.origin});
    body.set_velocity(holder().velocity * 0.8f - basis[1] * 1.2f);
    const float x = luck(-6, 6), y = luck(-3, 3), z = luck(-6, 6);
    body.set_angular_velocity({x, y, z});
    after(body, kMagazineLies, [&body] { body.free(); });

    // Entries whose body is already gone are cleared first, so the count below is of those still
    // lying and the front one can be freed. One is added per call, so removing one keeps the
    // limit.
    std::erase_if(_dropped_mags, [](const auto& old) { return !old; });
    _dropped_mags.push_back(&body);
    if (_dropped_mags.size() > kMostMagazines) {
        _dropped_mags.front()->free();
        _dropped_mags.erase(_dropped_mags.begin());
    }
}

}  // namespace game
