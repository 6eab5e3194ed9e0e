#include "game/core/accents.h"

#include <unordered_map>

#include "engine/base/text.h"
#include "engine/ui/control.h"
#include "game/core/input_setup.h"

namespace game {
namespace {

struct FixedTexts {
    std::unordered_map<std::string, std::string> by_text;
};
constexpr size_t kMostTexts = 6000;

FixedTexts& fixed_texts() { return Game::current().state<FixedTexts>(); }

bool is_upper(char c) { return c >= 'A' && c <= 'Z'; }
bool is_letter(char c) { return is_upper(c) || (c >= 'a' && c <= 'z'); }
bool is_digit(char c) { return c >= '0' && c <= '9'; }

std::string_view accented(const std::string& plain) {
    static const auto words = [] {
        std::unordered_map<std::string_view, std::string_view> map;
        for (const AccentedWord& word : Accents::WORDS) map.emplace(word.plain, word.accented);
        return map;
    }();
    auto it = words.find(plain);
    return it == words.end() ? std::string_view() : it->second;
}

std::string fix_word(std::string_view word) {
    std::string plain(word);
    size_t capitals = 0;
    for (char& c : plain) {
        if (!is_upper(c)) continue;
        ++capitals;
        c = static_cast<char>(c - 'A' + 'a');
    }
    std::string_view form = accented(plain);
    if (form.empty()) return std::string(word);
    if (capitals == 0) return std::string(form);
    if (capitals == word.size()) return word.size() > 2 ? to_upper(form) : std::string(word);
    if (capitals == 1 && is_upper(word[0])) return capitalised(form);
    return std::string(word);
}

std::string_view hinted_action(std::string_view key) {
    for (const KeyHint& hint : Accents::HINTS) {
        if (hint.key == key) return hint.action;
    }
    return {};
}

// The bytes at the start of `text` that belong to a word: ASCII letters, and those with accents (0xC3 and one more).
size_t word_length(std::string_view text) {
    size_t at = 0;
    while (at < text.size())
        if (is_letter(text[at]))
            ++at;
        else if (text[at] == '\xC3' && at + 1 < text.size())
            at += 2;
        else
            break;
    return at;
}

std::string fix_words(std::string_view text) {
    std::string fixed;
    while (!text.empty()) {
        const size_t length = word_length(text);
        fixed += length ? fix_word(text.substr(0, length)) : std::string(1, text[0]);
        text.remove_prefix(std::max(length, size_t(1)));
    }
    return fixed;
}

// "Faca 8 abates" asks for them, any other "Faca" is the knife.
std::string call_to_do(std::string text) {
    constexpr std::string_view kDo = "Faca ";
    for (size_t at = text.find(kDo); at != std::string::npos; at = text.find(kDo, at + kDo.size()))
        if (at + kDo.size() < text.size() && is_digit(text[at + kDo.size()]))
            text.replace(at, kDo.size(), "Faça ");
    return text;
}

// As written, until the player binds another or takes a gamepad.
std::string key_or_written(std::string_view written, std::string_view action) {
    bool own = written.empty() || GameInputSounds::pad_active() || GameInputSounds::fingers_active() ||
               GameInputSounds::binds_of(action) != GameInputSounds::default_binds(action);
    return own ? GameInputSounds::key_of(action) : std::string(written);
}

// Before what gamepads and phones have in place of a key: "Tecla {4|grenade}", "com a tecla {5|heal}".
void name_button(std::string& before, std::string_view action) {
    const bool has_keys = !GameInputSounds::pad_active() && !GameInputSounds::fingers_active();
    if (has_keys || !GameInputSounds::can_press(action)) return;  // "Tecla L" stays one
    constexpr std::pair<std::string_view, std::string_view> kWords[] = {{" a tecla ", " o botão "},
                                                                        {"Tecla ", "Botão "}};
    for (const auto& [key, button] : kWords)
        if (before.ends_with(key)) before.replace(before.size() - key.size(), key.size(), button);
}

// In one pass: with two keys exchanged, a filled hint would otherwise be taken for the other one.
std::string fill_keys(std::string_view text) {
    std::string filled;
    size_t after_key = std::string::npos, key_length = 0;
    for (size_t at = 0; at < text.size();) {
        size_t open = std::min(text.find_first_of("[{", at), text.size());
        filled += text.substr(at, open - at);
        if (open == text.size()) break;
        size_t close = text.find(text[open] == '[' ? ']' : '}', open);
        std::string_view inside =
            text.substr(open + 1, close == std::string_view::npos ? 0 : close - open - 1);
        size_t bar = inside.find('|');
        std::string_view action = hinted_action(inside);
        if (text[open] == '[' && !action.empty()) {
            name_button(filled, action);
            filled += "[" + GameInputSounds::key_of(action) + "]";
            at = close + 1;
        } else if (text[open] == '{' && bar != std::string_view::npos) {
            const std::string key = key_or_written(inside.substr(0, bar), inside.substr(bar + 1));
            name_button(filled, inside.substr(bar + 1));
            if (after_key == open && std::max(key_length, letters(key)) > 1)
                filled += ' ';  // "WASD", but "Cima Baixo"
            filled += key;
            at = after_key = close + 1;
            key_length = letters(key);
        } else {
            filled += text[open];
            at = open + 1;
        }
    }
    return filled;
}

}  // namespace

std::string Accents::fix(std::string_view text) {
    if (text.empty()) return {};
    auto& known = fixed_texts().by_text;
    std::string key(text);
    if (auto it = known.find(key); it != known.end()) return it->second;

    std::string fixed = fill_keys(key);
    fixed = fix_words(call_to_do(std::move(fixed)));
    if (known.size() > kMostTexts) known.clear();
    known.emplace(std::move(key), fixed);
    return fixed;
}

bool Accents::can_be_done(std::string_view text) {
    for (size_t at = text.find('{'); at != std::string_view::npos; at = text.find('{', at + 1)) {
        const std::string_view inside = text.substr(at + 1, text.find('}', at) - at - 1);
        if (!GameInputSounds::can_press(inside.substr(inside.find('|') + 1))) return false;
    }
    return true;
}

void Accents::clear() {
    fixed_texts().by_text.clear();
    Controls::of_current().retranslate();
}

void Accents::install() { Controls::of_current().translate = fix; }

}  // namespace game
