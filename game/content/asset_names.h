#pragma once
#include <cstdint>
#include <string>

namespace game {

// One number for the names of all assets below a folder: which ones there are decides what is built of them.
int64_t names_fingerprint(const std::string& folder);
// And one for all that stands in the files of a small folder.
int64_t contents_fingerprint(const std::string& folder);

}  // namespace game
