/*
 * Turns a key code into the label a player reads, the same on any keyboard layout: fixed names
 * come from a table, runs of neighbouring codes are counted out, and a code that neither covers
 * becomes its own character or a numbered fallback.
 */
#include <iterator>

#include "engine/base/text.h"
#include "engine/input/input.h"

namespace engine {

std::string key_name(Key key) {
    struct Name {
        Key key;
        const char* name;
    };
    // The list is searched from the top, so of two entries with one key the first would win. Num 0
    // stands here because its code follows that of Num 9, outside the run counted below.
    static constexpr Name names[] = {
        {key::space, "Space"},
        {key::enter, "Enter"},
        {key::escape, "Esc"},
        {key::backspace, "Backspace"},
        {key::tab, "Tab"},
        {key::minus, "-"},
        {key::equal, "="},
        {key::usb(47), "["},
        {key::usb(48), "]"},
        {key::usb(49), "\\"},
        {key::usb(51), ";"},
        {key::usb(52), "'"},
        {key::usb(53), "`"},
        {key::comma, ","},
        {key::period, "."},
        {key::slash, "/"},
        {key::caps_lock, "Caps Lock"},
        {key::usb(70), "Print Screen"},
        {key::usb(71), "Scroll Lock"},
        {key::usb(72), "Pause"},
        {key::insert, "Insert"},
        {key::home, "Home"},
        {key::page_up, "Page Up"},
        {key::del, "Delete"},
        {key::end, "End"},
        {key::page_down, "Page Down"},
        {key::right, "Right"},
        {key::left, "Left"},
        {key::down, "Down"},
        {key::up, "Up"},
        {key::usb(83), "Num Lock"},
        {key::usb(84), "Num /"},
        {key::usb(85), "Num *"},
        {key::usb(86), "Num -"},
        {key::usb(87), "Num +"},
        {key::pad_enter, "Num Enter"},
        {key::usb(98), "Num 0"},
        {key::usb(99), "Num ."},
        {key::usb(100), "<"},
        {key::usb(101), "Menu"},
        {key::control, "Ctrl"},
        {key::shift, "Shift"},
        {key::alt, "Alt"},
        {key::usb(227), "Win"},
        {key::right_control, "Right Ctrl"},
        {key::right_shift, "Right Shift"},
        {key::right_alt, "Alt Gr"},
        {key::usb(231), "Right Win"},
    };
    for (const Name& it : names)
        if (it.key == key) return it.name;
    // Relies on F1 to F12 having consecutive codes: f12 is usb(69), and 69 - 58 + 1 gives "F12".
    if (key >= key::f1 && key <= key::f12) return "F" + std::to_string(key - key::f1 + 1);
    if (key >= key::usb(89) && key <= key::usb(97)) return "Num " + std::to_string(key - key::usb(89) + 1);
    std::string name;
    // Space was found in the table, so characters begin at 33. An unlisted usb(104) becomes "Key
    // 104"; codes below 32 leave the name empty.
    if (key > 32 && key < 4096)
        append_letter(name, char32_t(key));
    else if (key >= 4096)
        name = "Key " + std::to_string(key - 4096);
    return name;
}

}  // namespace engine
