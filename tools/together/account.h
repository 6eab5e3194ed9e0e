#pragma once
// What a machine knows of the match that it plays, a line for each thing, in order: all machines must tell the same.
#include <string>
#include <vector>

namespace game {

std::vector<std::string> account_of_match();  // of the current game
int print_differences(const std::vector<std::string>& host, const std::vector<std::string>& client);

}  // namespace game
