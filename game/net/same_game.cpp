#include "game/net/same_game.h"

#include "engine/base/text.h"
#include "game/content/asset_names.h"
#include "game/content/prop_sizes.h"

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

}  // namespace

std::vector<int64_t> asset_fingerprints() {
    std::vector<int64_t> fingerprints;
    for (const Kind& kind : kKinds) {
        // The sizes of props shape worlds too.
        const bool props = kind.folder == std::string_view("assets/realistic");
        fingerprints.push_back(names_fingerprint(kind.folder) ^ (props ? measured_fingerprint() : 0));
    }
    return fingerprints;
}

std::string assets_that_differ(const std::vector<int64_t>& mine, const std::vector<int64_t>& theirs) {
    std::vector<std::string> words;
    for (size_t i = 0; i < std::size(kKinds); ++i)
        if (i >= mine.size() || i >= theirs.size() || mine[i] != theirs[i]) words.push_back(kKinds[i].word);
    return join(words, ", ");
}

}  // namespace game
