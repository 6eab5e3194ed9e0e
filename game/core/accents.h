#pragma once
// The game's texts are written with or without accents; they get missing accents when they are shown, and the keys
// that are bound now: "[F]" is a hint of the list below, "{Shift|sprint}" the key of any action, Shift until the
// player binds another or takes a gamepad ("{|fire}": always as it is bound). Every text of a control passes here by
// itself; painted texts call fix(). Texts that players typed (names, chat) do neither: labels with them have
// `translated` off, and fill() puts them into a text untouched.
#include <span>
#include <string>
#include <string_view>

#include "engine/base/printf_text.h"

namespace game {
using namespace engine;

struct AccentedWord {
    std::string_view plain, accented;  // in lower case
};

struct KeyHint {
    std::string_view key;  // as written between the square brackets
    std::string_view action;
};

class Accents {
public:
    static const std::span<const AccentedWord> WORDS;
    static constexpr KeyHint HINTS[] = {
        {"F", "interact"},  {"N", "buy_menu"},   {"B", "fire_mode"},    {"T", "inspect"},
        {"R", "reload"},    {"X", "plate"},      {"L", "flashlight"},   {"V", "night_vision"},
        {"M", "map_big"},   {"I", "inventory"},  {"Z", "prone"},        {"C", "crouch"},
        {"Q", "lean_left"}, {"E", "lean_right"}, {"TAB", "scoreboard"}, {"ESPACO", "jump"},
        {"1", "weapon_1"},  {"2", "weapon_2"},   {"3", "weapon_3"},     {"4", "grenade"},
        {"5", "heal"},      {"6", "medkit"},     {"7", "uav"},
    };

    static std::string fix(std::string_view text);
    template <class... A>
    // Only the format gets its accents.
    static std::string fill(std::string_view format, const A&... values) {
        return printf_text(fix(format), values...);
    }
    // False: it names a key for which the player's gamepad or touch screen has no button.
    static bool can_be_done(std::string_view text);
    static void clear();    // after a rebind and a change between keyboard and gamepad
    static void install();  // as the interface's translation
};

}  // namespace game
