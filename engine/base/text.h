#pragma once
// UTF-8 texts.
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

std::string to_upper(std::string_view text);  // accents too: "tática" gives "TÁTICA"
std::string to_lower(std::string_view text);
std::string capitalised(std::string_view text);
size_t letters(std::string_view text);                           // code points
std::string first_letters(std::string_view text, size_t count);  // never cuts a letter in two
// Decodes one letter and moves `at` on; U+FFFD for broken bytes.
char32_t next_letter(std::string_view text, size_t& at);
void append_letter(std::string& text, char32_t letter);
std::vector<std::string> split(std::string_view text, std::string_view by, bool keep_empty = true);
std::string join(const std::vector<std::string>& parts, std::string_view with);
std::string replaced(std::string text, std::string_view what, std::string_view with);
std::string trimmed(std::string_view text);

// Numbers as text, the same in every language of the machine. The whole text must be a number.
std::optional<int64_t> read_whole(std::string_view text);
std::optional<double> read_real(std::string_view text);  // also "inf", "-inf" and "nan"
std::string real_text(double value);  // the shortest that reads back the same: "1.0", "0.1", "1e+30"
std::string real_text(float value);

}  // namespace engine
