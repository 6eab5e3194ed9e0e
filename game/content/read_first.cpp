#include "game/content/read_first.h"

#include <atomic>
#include <map>
#include <memory>

#include "engine/base/first_job.h"
#include "engine/files/file_tree.h"
#include "engine/scene/graphics.h"
#include "engine/scene/resources.h"

namespace game {
using namespace engine;

bool read_first(const std::string& model_file) {
    if (!Graphics::has_display() || ready(model_file) || !Files::exists(model_file)) return true;
    struct Reading {
        std::map<std::string, std::shared_ptr<std::atomic_bool>> now;
    };
    std::shared_ptr<std::atomic_bool>& reading = Game::current().state<Reading>().now[model_file];
    if (reading && *reading) return false;
    reading = std::make_shared<std::atomic_bool>(true);
    run_first([model_file, reading] {
        load_model(model_file);
        *reading = false;
    });
    return false;
}

}  // namespace game
