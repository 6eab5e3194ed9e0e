/*
 * Handles UTF-8 text one code point at a time, and splits, joins and parses strings. Decoding and
 * encoding are a pair: changes of case decode a letter, map it and encode it again, while counting
 * and cutting only decode to find where letters end. Malformed bytes never stop a loop, because
 * each decoding step moves on by at least one byte.
 */
#include "engine/base/text.h"

#include <fmt/format.h>

#include <charconv>

namespace engine {

namespace {

bool between(char32_t c, char32_t a, char32_t b) { return c >= a && c <= b; }

// Latin letters with accents; the alphabets of Western and Central Europe.
char32_t upper(char32_t c) {
    if (between(c, 'a', 'z')) return c - 32;
    // 0xf7 is the division sign and has no capital, just as 0xd7 in the other direction is the
    // multiplication sign.
    if (between(c, 0xe0, 0xfe) && c != 0xf7) return c - 32;
    if (c == 0xff) return 0x178;
    // Here capitals are even and their small letters follow, so clearing the low bit is enough:
    // 0x101 becomes 0x100. The dotless i is the exception.
    if (between(c, 0x100, 0x137) || between(c, 0x14a, 0x177)) return c == 0x131 ? 'I' : c & ~char32_t{1};
    // In these ranges the capitals are odd instead: 0x142 becomes 0x141.
    if (between(c, 0x139, 0x148) || between(c, 0x179, 0x17e)) return c % 2 == 0 ? c - 1 : c;
    return c;
}

char32_t lower(char32_t c) {
    if (between(c, 'A', 'Z')) return c + 32;
    if (between(c, 0xc0, 0xde) && c != 0xd7) return c + 32;
    if (c == 0x178) return 0xff;
    if (between(c, 0x100, 0x137) || between(c, 0x14a, 0x177)) return c == 0x130 ? 'i' : c | 1;
    if (between(c, 0x139, 0x148) || between(c, 0x179, 0x17e)) return c % 2 == 1 ? c + 1 : c;
    return c;
}

// Malformed bytes come out as the encoded 0xfffd, so the result can be longer than the reserved
// size.
template <class Change>
std::string changed(std::string_view text, Change change) {
    std::string out;
    out.reserve(text.size());
    for (size_t at = 0; at < text.size();) append_letter(out, change(next_letter(text, at)));
    return out;
}

}  // namespace

// Needs at < text.size(). A malformed sequence gives 0xfffd and uses up only its first byte, so
// reading resumes at the very next one.
char32_t next_letter(std::string_view text, size_t& at) {
    auto byte = [&](size_t i) { return static_cast<unsigned char>(text[i]); };
    char32_t first = byte(at++);
    if (first < 0x80) return first;
    int more = first >= 0xf0 ? 3 : first >= 0xe0 ? 2 : 1;
    if (first < 0xc2 || first > 0xf4) return 0xfffd;
    // The mask keeps the payload of the lead byte: 5, 4 or 3 bits for 1, 2 or 3 further bytes. The
    // bytes c3 a9 give 3, then 3 << 6 | 0x29 = 0xe9.
    char32_t letter = first & (0x3fu >> more);
    size_t end = at;
    for (int i = 0; i < more; ++i, ++end) {
        if (end >= text.size() || (byte(end) & 0xc0) != 0x80) return 0xfffd;
        letter = letter << 6 | (byte(end) & 0x3f);
    }
    // A letter must use its shortest form, or one letter could be spelled in several ways.
    // Surrogates are refused as well.
    bool too_long = letter < (more == 2 ? 0x800u : more == 3 ? 0x10000u : 0x80u);
    if (too_long || letter > 0x10ffff || between(letter, 0xd800, 0xdfff)) return 0xfffd;
    at = end;
    return letter;
}

// The caller must pass a valid code point, as nothing is checked here.
void append_letter(std::string& text, char32_t c) {
    auto put = [&](char32_t byte) { text += static_cast<char>(byte); };
    if (c < 0x80) {
        put(c);
    } else if (c < 0x800) {
        put(0xc0 | c >> 6), put(0x80 | (c & 0x3f));
    } else if (c < 0x10000) {
        put(0xe0 | c >> 12), put(0x80 | (c >> 6 & 0x3f)), put(0x80 | (c & 0x3f));
    } else {
        put(0xf0 | c >> 18), put(0x80 | (c >> 12 & 0x3f)), put(0x80 | (c >> 6 & 0x3f)),
            put(0x80 | (c & 0x3f));
    }
}

std::string to_upper(std::string_view text) { return changed(text, upper); }
std::string to_lower(std::string_view text) { return changed(text, lower); }

std::string capitalised(std::string_view text) {
    if (text.empty()) return {};
    std::string out;
    size_t at = 0;
    append_letter(out, upper(next_letter(text, at)));
    // The rest is copied byte for byte, malformed parts included.
    return out.append(text.substr(at));
}

// Counts code points, so a combining accent counts by itself.
size_t letters(std::string_view text) {
    size_t count = 0;
    for (size_t at = 0; at < text.size(); ++count) next_letter(text, at);
    return count;
}

// A count beyond the end gives the whole text; the cut never falls inside a well-formed letter.
std::string first_letters(std::string_view text, size_t count) {
    size_t at = 0;
    while (count-- > 0 && at < text.size()) next_letter(text, at);
    return std::string(text.substr(0, at));
}

// With empty parts kept, "a,,b" gives three parts and an empty text gives one. An empty separator
// leaves the text whole.
std::vector<std::string> split(std::string_view text, std::string_view by, bool keep_empty) {
    std::vector<std::string> parts;
    for (size_t at = 0;;) {
        size_t end = by.empty() ? std::string_view::npos : text.find(by, at);
        std::string_view part = text.substr(at, end == std::string_view::npos ? end : end - at);
        if (keep_empty || !part.empty()) parts.emplace_back(part);
        if (end == std::string_view::npos) return parts;
        at = end + by.size();
    }
}

std::string join(const std::vector<std::string>& parts, std::string_view with) {
    std::string out;
    for (size_t i = 0; i < parts.size(); ++i) out.append(i ? with : "").append(parts[i]);
    return out;
}

std::string replaced(std::string text, std::string_view what, std::string_view with) {
    if (what.empty()) return text;
    // The search goes on behind the inserted text, so replacing "a" with "aa" ends.
    for (size_t at = 0; (at = text.find(what, at)) != std::string::npos; at += with.size())
        text.replace(at, what.size(), with);
    return text;
}

std::string trimmed(std::string_view text) {
    constexpr std::string_view blanks = " \t\r\n";
    size_t begin = text.find_first_not_of(blanks);
    if (begin == std::string_view::npos) return {};
    return std::string(text.substr(begin, text.find_last_not_of(blanks) - begin + 1));
}

// The number must fill the whole text: blanks, a leading plus, an empty text or an overflow give
// nothing.
std::optional<int64_t> read_whole(std::string_view text) {
    int64_t value = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return value;
}

std::optional<double> read_real(std::string_view text) {
    double value = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error == std::errc::invalid_argument || end != text.data() + text.size()) return std::nullopt;
    if (error == std::errc::result_out_of_range) return std::nullopt;
    return value;
}

// Keeps a real number recognisable as one: 3 becomes "3.0". The letters e and n spare exponents,
// inf and nan the suffix.
template <class T>
static std::string shortest(T value) {
    std::string text = fmt::format("{}", value);
    if (text.find_first_of(".en") == std::string::npos) text += ".0";
    return text;
}
std::string real_text(double value) { return shortest(value); }
std::string real_text(float value) { return shortest(value); }

}  // namespace engine
