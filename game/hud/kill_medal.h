#pragma once
// The medal of a kill, with streaks.
#include <optional>
#include <string>

#include "game/hud/hud_paint.h"

namespace game {

enum class MedalKind : uint8_t { abate, cabeca, faca, granada };

struct KillMedal {
    static constexpr float MARK_TIME = 2.3f;   // [s] that the medal is seen
    static constexpr float STREAK_WINDOW = 5;  // [s] between two kills of one streak
    float t = 0;                               // [s] since the kill
    MedalKind kind = MedalKind::abate;
    int streak = 1;
    std::string victim;
    bool headshot = false;
    std::string weapon;
    float dist = -1;  // [m] of the shot; -1: it is not shown

    static MedalKind kind_of(std::string_view weapon, bool headshot);
    std::string title() const;
    std::string subtitle() const;
};

void draw_kill_mark(const HudPaint& hud, const KillMedal& medal);
void draw_medal(const HudPaint& hud, const KillMedal& medal, Vec2 middle);

}  // namespace game
