#include "game/content/read_first.h"

#include <set>

#include "engine/base/first_job.h"
#include "engine/files/file_tree.h"
#include "engine/scene/graphics.h"
#include "engine/scene/resources.h"

namespace game {
using namespace engine;

bool read_first(const std::string& model_file) {
    if (!Graphics::has_display() || ready(model_file) || !Files::exists(model_file)) return true;
    struct Begun {
        std::set<std::string> files;
    };
    if (Game::current().state<Begun>().files.insert(model_file).second)
        run_first([model_file] { load_model(model_file); });
    return false;
}

}  // namespace game
