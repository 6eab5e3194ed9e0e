#pragma once
#include <cstdint>
#include <string>

namespace game {

// A fingerprint of the names of all assets below a folder: which ones there are decides what is built with them.
int64_t names_fingerprint(const std::string& folder);
// The same with the length of each file, which tells nearly always that one was replaced by another.
int64_t files_fingerprint(const std::string& folder);
// A fingerprint of everything in the files of a small folder.
int64_t contents_fingerprint(const std::string& folder);

}  // namespace game
