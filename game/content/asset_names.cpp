#include "game/content/asset_names.h"

#include "engine/base/hash.h"
#include "engine/files/file_tree.h"

namespace game {
using namespace engine;

static void add_names(const std::string& folder, StableHash& hash, bool lengths) {
    for (const std::string& name : Files::list(folder)) {
        hash.add(name);
        if (name.ends_with('/'))
            add_names(folder + "/" + name.substr(0, name.size() - 1), hash, lengths);
        else if (lengths)
            hash.add(Files::length(folder + "/" + name));
    }
    hash.add("/");
}

int64_t contents_fingerprint(const std::string& folder) {
    StableHash hash;
    for (const std::string& name : Files::list(folder))
        if (const auto file = Files::read(folder + "/" + name)) hash.add(name).add_bytes(*file);
    return hash.value();
}

int64_t names_fingerprint(const std::string& folder) {
    StableHash hash;
    add_names(folder, hash, false);
    return hash.value();
}

int64_t files_fingerprint(const std::string& folder) {
    StableHash hash;
    add_names(folder, hash, true);
    return hash.value();
}

}  // namespace game
