#pragma once
// The list of what the game asks of its data (standin/assets.tsv), and the pack that was made for it.
#include <string>
#include <vector>

#include "engine/base/result.h"

namespace standin_test {

struct Row {
    std::vector<std::string> files;  // "a_{0..2}.wav" gives three
    std::string kind;
    std::string expected;  // the rules, in words and numbers
    int first;             // the stage that needs it; 1 is there from the start, 0: to be left out
};
// Rows that name files; rules for whole folders are left out.
std::vector<Row> manifest();

std::vector<std::string> spread(const std::string& pattern);
std::vector<std::byte> read_made(const std::string& path);  // empty when it isn't there

}  // namespace standin_test
