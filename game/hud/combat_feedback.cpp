#include "game/hud/combat_feedback.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/noise.h"
#include "engine/ui/controls.h"
#include "game/core/settings.h"
#include "game/core/sound/combat_sounds.h"
#include "game/core/sound/sfx.h"
#include "game/core/splat_texture.h"
#include "game/shared/luck.h"
#include "game/worldkit/post_fx.h"

namespace game {
namespace {

constexpr float kLongestFlash = 4;  // [s]

}  // namespace

SoundPlayer& CombatFeedback::player(SoundPlayer*& held, float volume_db) {
    if (!held) held = &add<SoundPlayer>();
    held->volume_db = volume_db;
    return *held;
}

void CombatFeedback::hit(bool killed, bool headshot) {
    if (!killed && marker.left > 0 && marker.kill) return;  // a kill's mark stays
    marker = {killed ? 0.25f : 0.15f, killed, headshot};
}

void CombatFeedback::kill_mark(bool headshot, std::string_view weapon, std::string_view victim, float dist) {
    double now = double(Clock::milliseconds()) / 1000;
    streak_ = now - last_kill_ < double(KillMedal::STREAK_WINDOW) ? streak_ + 1 : 1;
    last_kill_ = now;
    medal = KillMedal{0,        KillMedal::kind_of(weapon, headshot),
                      streak_,  std::string(victim),
                      headshot, std::string(weapon),
                      dist};

    SoundPlayer& sound = player(kill_sound_, -4);
    sound.sound = CombatSounds::killmark_sound(headshot);
    bool recorded = sound.sound && sound.sound->name.starts_with("assets/");
    sound.pitch = recorded ? 1 : 1 + 0.08f * float(std::min(streak_ - 1, 5));
    sound.play();
}

void CombatFeedback::armor_break() {
    armor_break_left = ARMOR_BREAK_TIME;
    SoundPlayer& sound = player(crack_, 7);
    sound.sound = Sfx::stream("abate/colete_quebra");
    sound.pitch = sound.sound ? luck(0.97f, 1.03f) : luck(1.25f, 1.4f);
    if (!sound.sound) sound.sound = Sfx::impact("vidro");
    sound.play();
}

void CombatFeedback::enemy_downed() {
    SoundPlayer& sound = player(down_, -2);
    sound.sound = Sfx::stream("abate/derrubou");
    sound.play();
}

void CombatFeedback::flash_blind(float seconds, Control& over) {
    if (seconds <= 0.05f) return;
    if (!flash_) {
        Panel& panel = over.add<Panel>(Box().with_fill({1, 1, 0.97f, 1}));
        panel.pointer = Pointer::ignored;
        panel.fill_parent();
        flash_ = &panel;
    }
    flash_fade_.stop();
    Control* white = flash_.get();
    white->set_opacity(1);
    Tween fade(*white);
    fade.wait(0.45f * seconds).run(0.55f * seconds, Curve::linear, [white](float t) {
        white->set_opacity(1 - t);
    });
    flash_fade_ = fade.running();

    SoundPlayer& sound = player(ring_, -22 + 13 * clamp01(seconds / kLongestFlash));
    sound.sound = Sfx::ear_ring();
    sound.play();
    PostFX::suppress(1);
}

void CombatFeedback::add_blood(float amount) {
    if (!GameSettings::v("blood").flag()) return;
    int count = std::clamp(trunc_i(double(amount) / 7) + 2, 2, 7);
    for (int i = 0; i < count; ++i) {
        int edge = Game::current().fx_rng.whole(0, 3);
        float u = luck(0.05f, 0.95f), v = luck(0, 0.2f);
        const Vec2 places[] = {{u, v}, {u, 1 - v}, {v, u}, {1 - v, u}};
        float size = luck(0.22f, 0.42f) * std::clamp(amount / 22, 0.8f, 1.6f);
        blood_.push_back(
            {places[edge], size, luck(0, 2 * kPi), 0, std::clamp(0.6f + amount / 50, 0.65f, 0.97f)});
    }
    if (blood_.size() > MOST_BLOOD) blood_.erase(blood_.begin(), blood_.end() - MOST_BLOOD);
}

void CombatFeedback::update(float dt, const VitalsView& vitals) {
    marker.left -= dt;
    armor_break_left -= dt;
    if (medal && (medal->t += dt) > KillMedal::MARK_TIME) medal.reset();
    for (Splat& it : blood_) it.t += dt;
    std::erase_if(blood_, [](const Splat& it) { return it.t >= BLOOD_TIME; });

    float k = low_health_k(vitals);
    if (k <= 0) {
        if (heart_) heart_->stop();
        return;
    }
    SoundPlayer& heart = player(heart_, -6 + 10 * k);
    heart.pitch = heart_rate(k);
    if (heart.playing()) return;
    heart.sound = Sfx::heartbeat();
    heart.play();
}

float CombatFeedback::low_health_k(const VitalsView& vitals) {
    if (!vitals.alive || vitals.match_over || vitals.health >= LOW_HEALTH) return 0;
    return std::clamp((LOW_HEALTH - vitals.health) / 30, 0.05f, 1.0f);
}

// It has run in from the corners: thin where it ends, in tongues, and dark.
static const TexturePtr& blood_at_rim() {
    static const TexturePtr texture = [] {
        constexpr int n = 256;
        const SimplexNoise tongues{5, 0.11, 3}, torn{11, 0.06, 3};
        Image image(n, n);
        for (int y = 0; y < n; ++y)
            for (int x = 0; x < n; ++x) {
                const Vec2 from_middle = Vec2(float(x) + 0.5f, float(y) + 0.5f) / float(n) * 2.0f - 1.0f;
                const Vec2 way = normalise(from_middle) * 60.0f;
                const float reach = 0.06f * float(tongues.at(way.x, way.y)) + 0.05f * float(torn.at(x, y));
                const float share =
                    clamp01((glm::length(from_middle) / std::sqrt(2.0f) + reach - 0.64f) / 0.36f);
                const float thick = 0.1f * smoothstep(0, 0.06f, share) + 0.85f * std::pow(share, 1.4f);
                image.set(x, y, white(clamp01(thick)));
            }
        return make_texture("blood_at_rim", std::move(image), true, false);
    }();
    return texture;
}

void CombatFeedback::draw_low_health(const HudPaint& hud, const VitalsView& vitals) const {
    auto blood = [&](float alpha, float beyond) {
        hud.p.picture(blood_at_rim(),
                      {-beyond * hud.w, -beyond * hud.h, (1 + 2 * beyond) * hud.w, (1 + 2 * beyond) * hud.h},
                      {0.36f, 0.01f, 0.01f, alpha});
    };
    float hurt = 1 - vitals.health / std::max(vitals.max_health, 1.0f);
    float alpha = std::clamp(0.55f * hurt + 0.6f * clamp01(1 - 2 * vitals.since_hit), 0.0f, 0.9f);
    if (float k = low_health_k(vitals); k > 0) {
        float beat = std::fmod(vitals.clock * heart_rate(k), 1.0f);
        float pulse = std::exp(-7 * beat) + 0.7f * std::exp(-11 * std::abs(beat - 0.26f));
        alpha = clamp01(0.5f + 0.3f * k + 0.28f * pulse);
        blood(0.6f * alpha, 0.12f);
    }
    if (alpha > 0.02f) blood(alpha, 0);
}

void CombatFeedback::draw_screen_blood(const HudPaint& hud) const {
    for (const Splat& it : blood_) {
        float fade = 1 - clamp01((it.t - 0.4f * BLOOD_TIME) / (0.6f * BLOOD_TIME));
        float side = it.size * hud.h;
        hud.p.push_transform({it.pos.x * hud.w, it.pos.y * hud.h}, it.rot);
        constexpr float kThin = 0.55f;  // or it would hide whoever shoots
        hud.p.picture(splat_texture(), {-side / 2, -side / 2, side, side},
                      {0.5f, 0.02f, 0.02f, kThin * it.a * fade});
        hud.p.pop();
    }
}

void CombatFeedback::draw_damage_direction(const HudPaint& hud, const VitalsView& vitals) {
    if (vitals.since_hit > 1.2f || vitals.hit_by_self) return;
    float middle = -kPi / 2 + vitals.hit_bearing;
    hud.p.arc(hud.c, 140 * hud.s, middle - 0.32f, middle + 0.32f,
              {1, 0.15f, 0.1f, 0.85f * (1 - vitals.since_hit / 1.2f)}, 10 * hud.s);
}

void CombatFeedback::draw_armor_break(const HudPaint& hud) const {
    if (armor_break_left <= 0) return;
    const float s = hud.s, e = ARMOR_BREAK_TIME - armor_break_left;
    const float a = 0.9f * clamp01(armor_break_left / 0.3f), grown = 1 + 0.6f * e;
    const float w = 9 * s * grown, h = 11 * s * grown;
    const Vec2 o = hud.c + Vec2(30, -26) * s;
    for (float side : {-1.0f, 1.0f}) {
        float gap = side * (1.5f + 6 * e) * s;
        const Vec2 half[] = {o + Vec2(gap, -h), o + Vec2(gap + side * w, -0.7f * h),
                             o + Vec2(gap + side * w, 0.1f * h), o + Vec2(gap, h)};
        hud.p.polyline(half, black(0.5f * a), 4 * s, true);  // or it would be lost before fire and sky
        hud.p.polygon(half, {0.55f, 0.8f, 1, 0.35f * a});
        hud.p.polyline(half, {0.75f, 0.9f, 1, a}, 1.6f * s, true);
    }
}

}  // namespace game
