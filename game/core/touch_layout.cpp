/*
 * Turns a table of buttons, measured in hundredths of the screen's height, into pixel positions
 * for one screen, and draws them. layout() builds the defaults first, then lets changed() lay the
 * saved settings over them by button id; an entry that read() rejects leaves its button as the
 * table has it. No layout is kept between calls, so a new screen size or setting shows with the
 * next call.
 */
#include "game/core/touch_layout.h"

#include <algorithm>
#include <optional>

#include "engine/ui/font.h"
#include "engine/ui/shades.h"
#include "game/core/settings.h"

namespace game {
namespace {

using Kind = TouchButton::Kind;

struct Row {
    std::string_view id, action;
    Vec2 share, offset;  // from that share of the screen, in hundredths of its height
    float radius;
    std::string_view label;
    Kind kind = Kind::hold;
};

constexpr Vec2 kCorner{1, 1}, kBelow{0.5f, 1}, kAbove{0.5f, 0};

// Ids are unique, since saved changes are found by them, while two rows share the action fire.
// label_of() takes the first match, and both fire rows have no label.
const Row kRows[] = {
    {"fire", "fire", kCorner, {-25, -44}, 10, ""},
    {"ads", "ads", kCorner, {-11, -60}, 8.5f, "MIRA", Kind::toggle},
    {"jump", "jump", kCorner, {-9, -36}, 6.5f, "PULAR"},
    {"crouch", "crouch", kCorner, {-9, -23}, 6, "AGACH."},
    {"prone", "prone", kCorner, {-24, -24}, 5, "DEITAR"},
    {"reload", "reload", kCorner, {-42, -34}, 5.5f, "RECAR."},
    {"grenade", "grenade", kCorner, {-42, -56}, 5, "GRANADA"},
    {"interact", "interact", kCorner, {-62, -46}, 6, "PEGAR"},
    {"fire_l", "fire", {0, 0.38f}, {14, 0}, 6.5f, ""},
    {"plate", "plate", kBelow, {-42, -8}, 5, "PLACA"},
    {"heal", "heal", kBelow, {-30, -8}, 5, "CURA"},
    {"w1", "weapon_1", kBelow, {-16, -8}, 5.5f, "ARMA 1"},
    {"w2", "weapon_2", kBelow, {-2, -8}, 5.5f, "ARMA 2"},
    {"w3", "weapon_3", kBelow, {11, -8}, 5, "FACA"},
    {"pause", "toggle_mouse", kAbove, {-12, 20}, 4, "II"},
    {"bag", "inventory", kAbove, {0, 20}, 4, "MOCH."},
    {"map", "map_big", kAbove, {12, 20}, 4, "MAPA"},
    {"auto", "", kAbove, {-24, 20}, 4, "AUTO", Kind::automatic},
    {"shop", "buy_menu", kAbove, {24, 20}, 4, "LOJA"},
};

// Takes integers as well as doubles, so a saved 1 counts like 1.0; other types, infinity and NaN
// give nothing, and read() then drops the whole entry.
std::optional<float> number(const Value& value) {
    if (!value.as<double>() && !value.as<int64_t>()) return {};
    const double it = value.real();
    return std::isfinite(it) ? std::optional(float(it)) : std::nullopt;
}

}  // namespace

std::string_view TouchLayout::label_of(std::string_view action) {
    if (action == "sprint") return "JOYSTICK";  // pushed all the way
    const auto row = std::ranges::find(kRows, action, &Row::action);
    return row == std::end(kRows) ? "" : row->label.empty() ? "FOGO" : row->label;
}

std::vector<TouchButton> TouchLayout::default_layout(Vec2 screen, bool shop) {
    constexpr float kOffCrosshair = 13;  // from the middle of a narrow screen
    const float u = screen.y / 100;
    std::vector<TouchButton> buttons;
    for (const Row& row : kRows) {
        if (!shop && row.id == "shop") continue;
        // At 1920 x 1080 u is 10.8, so fire lands at 1920 - 270 = 1650 and 1080 - 475.2 = 604.8.
        Vec2 center = row.share * screen + row.offset * u;
        // At 1440 x 1080 the table alone gives 770.4, close to the middle at 720; the limit moves
        // it to 860.4. At 1920 x 1080 it stays at 1250.4.
        if (row.id == "interact") center.x = std::max(center.x, screen.x / 2 + kOffCrosshair * u);
        buttons.push_back({row.id, row.action, center, row.radius * u, row.label, row.kind});
    }
    return buttons;
}

std::vector<TouchButton> TouchLayout::layout(Vec2 screen, bool shop) {
    return changed(default_layout(screen, shop), screen, GameSettings::v("touch_layout").record());
}

std::vector<TouchButton> TouchLayout::changed(std::vector<TouchButton> buttons, Vec2 screen,
                                              const Record& changes) {
    for (TouchButton& button : buttons) {
        Change change;
        if (!read(changes.find(button.id), change)) continue;
        button.center = change.place * screen;
        button.radius *= change.size;
    }
    return buttons;
}

bool TouchLayout::read(const Value* entry, Change& into) {
    if (!entry || entry->list().size() < 3) return false;
    const List& list = entry->list();
    const std::optional<float> x = number(list[0]), y = number(list[1]), size = number(list[2]);
    if (!x || !y || !size) return false;
    // Clamping keeps the centre on the screen and the size usable: {1.2, 0.5, 3} becomes {1, 0.5,
    // 2.5}. into is written only here, after the checks have passed.
    into = {{clamp01(*x), clamp01(*y)}, std::clamp(*size, SMALLEST, LARGEST)};
    return true;
}

Value TouchLayout::entry(const Change& change) { return List{change.place.x, change.place.y, change.size}; }

// The word grows with the button but not below 2.4 u: with u = 10.8, a radius of 108 gives 41
// pixels, one of 54 gives 25 instead of 20.
int TouchButton::letters(float u) const { return std::max(int(std::max(0.38f * radius, 2.4f * u)), 1); }

Rect TouchButton::bounds(float u) const {
    const float wide = std::max(2 * radius, Font::standard().width(label, letters(u), true));
    return {center.x - wide / 2, center.y - radius, wide, 2 * radius};
}

void TouchButton::draw(Painter& p, float u, const Look& look) const {
    const Color own = fires() ? TouchLayout::PLAXEN : white(1);
    p.disc(center, radius, own.with_alpha(look.fill));
    p.ring(center, radius, look.color == Color{} ? own.with_alpha(look.ring) : look.color, look.ring_width);
    if (label.empty()) {
        const float r = 0.35f * radius, line = std::max(0.3f * u, 1.5f);
        p.ring(center, r, white(0.85f), line);
        for (Vec2 way : {Vec2(1, 0), Vec2(0, 1)})
            p.line(center - 1.5f * r * way, center + 1.5f * r * way, white(0.85f), line);
        return;
    }
    const int size = letters(u);
    // Twice the button's diameter, so a word wider than the disc still has room and stays centred
    // on it.
    const float wide = 4 * radius;
    p.text({center.x - wide / 2, Font::standard().baseline(center.y - radius, 2 * radius, size)}, label,
           {.size = size,
            .color = white(0.9f),
            .outline = 3,
            .outline_color = black(0.5f),
            .align = Align::center,
            .width = wide,
            .bold = true});
}

}  // namespace game
