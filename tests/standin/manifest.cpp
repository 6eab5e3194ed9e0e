/*
 * Reads the list of wanted files and the bytes of those that were made. manifest() keeps the lines
 * that name files and widens their first field through spread(); tests hand the paths to
 * read_made(), which looks below pack_folder(). The list has a relative path, so the working
 * directory must hold standin/, and without it there are simply no rows.
 */
#include "tests/standin/manifest.h"

#include <filesystem>
#include <fstream>

#include "engine/base/text.h"
#include "tests/support/pack_folder.h"

namespace standin_test {

// Replaces the first braces and calls itself for the rest: "{a,b}_{1..2}" gives a_1, a_2, b_1,
// b_2. Leading zeros of a range are lost.
std::vector<std::string> spread(const std::string& pattern) {
    size_t open = pattern.find('{'), close = pattern.find('}', open);
    if (open == std::string::npos || close == std::string::npos) return {pattern};
    std::string inside = pattern.substr(open + 1, close - open - 1);
    std::vector<std::string> choices;
    if (size_t dots = inside.find(".."); dots != std::string::npos) {
        for (int i = std::stoi(inside); i <= std::stoi(inside.substr(dots + 2)); ++i)
            choices.push_back(std::to_string(i));
    } else {
        choices = engine::split(inside, ",");
    }
    std::vector<std::string> out;
    for (const std::string& choice : choices)
        for (std::string& rest : spread(pattern.substr(0, open) + choice + pattern.substr(close + 1)))
            out.push_back(std::move(rest));
    return out;
}

std::vector<Row> manifest() {
    std::ifstream file("standin/assets.tsv");
    std::vector<Row> rows;
    for (std::string line; std::getline(file, line);) {
        std::vector<std::string> fields = engine::split(line, "\t");
        if (fields.size() < 6 || !fields[0].starts_with("assets/")) continue;
        if (fields[0].find_first_of("*<#") != std::string::npos) continue;
        // stoi throws if the sixth field doesn't begin with a number.
        rows.push_back({spread(fields[0]), fields[1], fields[2], std::stoi(fields[5])});
    }
    return rows;
}

std::vector<std::byte> read_made(const std::string& path) {
    std::filesystem::path full = std::filesystem::path(pack_folder()) / path;
    std::error_code error;
    uintmax_t size = std::filesystem::file_size(full, error);
    if (error) return {};
    std::vector<std::byte> bytes(size);
    std::ifstream(full, std::ios::binary).read(reinterpret_cast<char*>(bytes.data()), std::streamsize(size));
    return bytes;
}

}  // namespace standin_test
