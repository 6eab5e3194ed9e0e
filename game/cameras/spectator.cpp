#include "game/cameras/spectator.h"

#include <algorithm>

#include "engine/input/input.h"
#include "engine/ui/controls.h"
#include "game/bots/bot.h"
#include "game/cameras/below_menus.h"
#include "game/core/accents.h"
#include "game/core/input_setup.h"
#include "game/core/settings.h"
#include "game/hud/minimap.h"
#include "game/player/player.h"
#include "game/shared/bodies.h"
#include "game/shared/mode.h"
#include "game/shared/screens.h"

namespace game {
namespace {

constexpr float kFov = 75;       // degrees, from behind
constexpr float kBehind = 3.2f;  // [m]

}  // namespace

bool& Spectator::first_person() {
    struct Choice {
        bool first_person = true;
    };
    return Game::current().state<Choice>().first_person;
}

void Spectator::enter() {
    camera_ = &add<Camera>();
    camera_->fov = kFov;
    GameSettings::keep_far(*camera_);
    camera_->sees = camera_->sees & ~Unseen::HIDE_LAYER;
    hands_ = std::make_unique<WatchedHands>(*this, *camera_);

    const Controls& ui = Controls::of_current();
    Column& rows = add<BelowMenus>(5).add<Column>(4);
    words_ = &rows;
    auto line = [&](std::string text, float size, Color color, float outline) -> Label& {
        Label& it = rows.add<Label>(std::move(text), ui.font_size(size), color);
        it.align = Align::center;
        it.outline = outline * ui.menu_scale();
        it.outline_color = {0, 0, 0, 0.8f};
        return it;
    };
    status_ = &line("", 30, {1, 0.85f, 0.4f}, 8);
    status_->translated = false;  // players' names stand in it
    const bool on_phone = GameInputSounds::fingers_active();
    line(on_phone
             ? "[TOQUE] proximo"
             : "[{CLIQUE / ESPACO|jump}] proximo     [{BOTAO DIREITO|ads}] anterior     [F] 1a/3a pessoa     "
               "[{ESC|toggle_mouse}] menu",
         on_phone ? 24 : 17, {1, 1, 1, 0.8f}, 6)
        .wraps = true;

    _pick(0);
    _snap();
    frame(0);
    camera_->make_current();
}

void Spectator::leave() {
    unseen_.give_back();
    _mark(nullptr);
}

// --- whom --------------------------------------------------------------------------------------------------

std::vector<Fighter*> Spectator::_candidates() const {
    const Mode& mode = Mode::current();
    std::vector<Fighter*> living;
    for (const Ref<Fighter>& one : mode.combatants)
        if (one && one->alive && one != &player_ && mode.can_spectate(*one)) living.push_back(one.get());
    std::stable_partition(living.begin(), living.end(), [](const Fighter* who) { return is_person(*who); });
    return living;
}

void Spectator::_pick(int step, const Fighter* preferred) {
    const std::vector<Fighter*> all = _candidates();
    const int count = int(all.size());
    if (count == 0) {
        target = nullptr;
        return;
    }
    const auto place_of = [&](const Fighter* who) { return int(std::ranges::find(all, who) - all.begin()); };
    int at = preferred ? place_of(preferred) : count;
    if (at == count) {
        at = place_of(target.get());
        at = at < count ? pos_mod(at + step, count) : step < 0 ? count - 1 : 0;
    }
    target = all[size_t(at)];
}

void Spectator::on_kill(Object* killer, const Fighter& victim) {
    if (target == &victim) _last_killer = dynamic_cast<Fighter*>(killer);
}

void Spectator::next_after_death(float dt) {
    constexpr float kLooksOn = 1.2f;  // [s] at the fallen
    if (target && target->alive) {
        _switch_t = 0;  // the player may have stopped watching while the last fighter fell
        return;
    }
    _switch_t += dt;
    if (target && _switch_t <= kLooksOn) return;
    _switch_t = 0;
    target = nullptr;
    _pick(0, std::exchange(_last_killer, nullptr).get());
    _snap();
}

// The watched fighter moves at the full rate.
void Spectator::_mark(Fighter* who) {
    if (_marked == who) return;
    if (_marked) _marked->spectated = false;
    _marked = who;
    if (who) who->spectated = true;
}

bool Spectator::leftover_input(const InputEvent& event) {
    if (Screens::current().in_menu()) return false;
    const Input& input = Input::of_current();
    if (input.presses(event, "jump") || (event.is_button(mouse::left) && event.pressed)) {
        _pick(1);
        return true;
    }
    if (input.presses(event, "ads") || (event.is_button(mouse::right) && event.pressed)) {
        _pick(-1);
        return true;
    }
    if (input.presses(event, "interact")) {
        first_person() = !first_person();
        _orbit_yaw = _orbit_pitch = 0;
        _snap();
        return true;
    }
    if (event.kind == InputEvent::Kind::mouse_motion && !first_person()) {
        const float sensitivity = 0.004f * float(GameSettings::v("mouse_sensitivity").real());
        _orbit_yaw -= event.motion.x * sensitivity;
        _orbit_pitch = std::clamp(_orbit_pitch - event.motion.y * sensitivity, -0.6f, 1.1f);
    }
    return false;
}

// --- in each frame -----------------------------------------------------------------------------------------

void Spectator::frame(float dt) {
    next_after_death(dt);
    tell();
    if (!target) return;
    _mark(target.get());
    if (first_person() && target->alive) return _first_person(dt);
    unseen_.give_back();
    hands_->hide();
    third_person(dt);
}

// Between the small map and as much room on the other side.
void Spectator::place_words() {
    constexpr float kFromBottom = 150, kMap = kSmallMap + 56;  // pixels of a menu of 1080; units of the HUD
    const Controls& ui = Controls::of_current();
    if (std::exchange(placed_for_, ui.window) == ui.window) return;
    const float side = kMap * HudPaint::scale(ui.window.y);
    words_->place({0, side}, {1, -kFromBottom * ui.menu_scale()}, {1, -side}, {1, 0});
}

void Spectator::tell() {
    place_words();
    const Mode& mode = Mode::current();
    const auto lives = [](const Ref<Fighter>& one) { return one && one->alive; };
    const int counted = mode.fighters_left();  // also those who wait for their return
    const int left = counted >= 0 ? counted : int(std::ranges::count_if(mode.combatants, lives));
    std::string text =
        target ? Accents::fill(left == 1 ? "ASSISTINDO: %s     (%d vivo)" : "ASSISTINDO: %s     (%d vivos)",
                               target->display_name, left)
               : Accents::fix("Ninguem vivo para assistir");
    if (text != status_->text()) status_->set_text(std::move(text));
}

void Spectator::_snap() {
    if (!target) return;
    now_ = _rig();
    const Eyes eyes = seen_now();
    _yaw = eyes.yaw, _pitch = eyes.pitch;
    _buf.clear();
}

// --- from behind -------------------------------------------------------------------------------------------

Spectator::Place Spectator::_rig() const {
    const float yaw = yaw_of(*target) + _orbit_yaw;
    const Vec3 ahead = from_yaw_forward(yaw), right = normalise(glm::cross(ahead, kUp)),
               head = target->drawn_position() + eyes_of(*target, yaw_of(*target));
    Vec3 eye = head - kBehind * std::cos(_orbit_pitch) * ahead + 0.7f * right +
               Vec3(0, 0.5f + kBehind * std::sin(_orbit_pitch), 0);
    if (const Hit wall =
            PhysicsWorld::of_current().ray(head, eye, {.mask = collision::world, .self = target.get()}))
        eye = wall.point + 0.3f * normalise(head - wall.point);
    const bool circles = std::abs(_orbit_yaw) > 0.05f || std::abs(_orbit_pitch) > 0.05f;
    return {eye, circles ? head - Vec3(0, 0.2f, 0) : head + 8.0f * ahead - Vec3(0, 0.6f, 0)};
}

void Spectator::third_person(float dt) {
    const Place wanted = _rig();
    now_.eye = lerp(now_.eye, wanted.eye, ease(8, dt));
    now_.look = lerp(now_.look, wanted.look, ease(12, dt));
    camera_->fov = kFov;
    const Vec3 way = now_.look - now_.eye;
    camera_->set_world({glm::length(way) > 0.1f ? looking_along(way) : camera_->world().basis, now_.eye});
}

// --- through a fighter's eyes ------------------------------------------------------------------------------

Spectator::Eyes Spectator::seen_now() const {
    return {_clock, target->drawn_position(), yaw_of(*target), aim_pitch(*target)};
}

Spectator::Eyes Spectator::_buffered(float t) const {
    const auto next = std::ranges::lower_bound(_buf, t, {}, &Eyes::at);
    if (next == _buf.begin()) return _buf.front();
    if (next == _buf.end()) return _buf.back();
    const Eyes &a = *std::prev(next), &b = *next;
    const float k = clamp01((t - a.at) / std::max(b.at - a.at, 0.0001f));
    return {t, lerp(a.feet, b.feet, k), angle_blend(a.yaw, b.yaw, k), lerp(a.pitch, b.pitch, k)};
}

void Spectator::_first_person(float dt) {
    constexpr float kJump = 3;  // [m]: another fighter
    unseen_.hide(*target);
    _eye_at += (shape_of(*target).leaning(target->lean) - _eye_at) * ease(10, dt);
    _clock += dt;
    Eyes seen = seen_now();
    const auto* bot = dynamic_cast<const BotSoldier*>(target.get());
    if (bot && bot->puppet) {
        _buf.push_back(seen);
        while (_buf.size() > 2 && _buf[1].at < _clock - BUFFER) _buf.pop_front();
        seen = _buffered(_clock - BUFFER);
    }
    const Vec3 wanted = seen.feet + from_yaw(seen.yaw) * _eye_at;
    const float height =
        std::abs(_eye.y - wanted.y) > kJump ? wanted.y : lerp(_eye.y, wanted.y, ease(16, dt));
    // Stairs are softened; on level ground that would make the eyes lag behind.
    _eye = {wanted.x, height, wanted.z};
    _yaw = angle_blend(_yaw, seen.yaw, ease(12, dt));
    _pitch += (seen.pitch - _pitch) * ease(12, dt);
    camera_->set_world({from_euler({_pitch, _yaw, 0}), _eye});

    hands_->follow(*target, shown_doing(*target), {_eye - from_yaw(seen.yaw) * _eye_at, _yaw, _pitch, aims()},
                   dt);
    camera_->fov = hands_->fov();
    now_ = {_eye, _eye + 8.0f * camera_->forward()};
}

bool Spectator::aims() const {
    constexpr float kRecent = 0.8f, kFar = 14;  // [s, m]
    const auto* bot = dynamic_cast<const BotSoldier*>(target.get());
    if (!bot || bot->puppet) return target->is_aiming;
    const Fighter* enemy = bot->target();
    return enemy && bot->time - bot->last_shot_time < kRecent &&
           glm::distance(enemy->world_position(), bot->world_position()) > kFar;
}

}  // namespace game
