#include "game/net/same_game.h"

#include "engine/base/hash.h"
#include "engine/base/text.h"
#include "engine/files/file_tree.h"

namespace game {
using namespace engine;

namespace {

struct Kind {
    const char *folder, *word;
};
// What worlds, soldiers and guns are made of. A missing sound or font disturbs nobody else.
constexpr Kind kKinds[] = {
    {"assets/custom", "soldados e modelos"},
    {"assets/guns", "armas"},
    {"assets/mapa", "ilha"},
    {"assets/mapas_bomba", "arenas"},
    {"assets/realistic", "cenario"},
    {"assets/toon_shooter", "objetos"},
};

void add_names(const std::string& folder, StableHash& hash) {
    for (const std::string& name : Files::list(folder)) {
        hash.add(name);
        if (name.ends_with('/')) add_names(folder + "/" + name.substr(0, name.size() - 1), hash);
    }
    hash.add("/");
}

}  // namespace

std::vector<int64_t> asset_prints() {
    std::vector<int64_t> prints;
    for (const Kind& kind : kKinds) {
        StableHash hash;
        add_names(kind.folder, hash);
        prints.push_back(hash.value());
    }
    return prints;
}

std::string assets_that_differ(const std::vector<int64_t>& mine, const std::vector<int64_t>& theirs) {
    std::vector<std::string> words;
    for (size_t i = 0; i < std::size(kKinds); ++i)
        if (i >= mine.size() || i >= theirs.size() || mine[i] != theirs[i]) words.push_back(kKinds[i].word);
    return join(words, ", ");
}

}  // namespace game
