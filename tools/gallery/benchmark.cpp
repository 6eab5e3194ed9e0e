// What the graphics benchmark draws while it measures.
#include "game/distribution/benchmark.h"

#include "engine/ui/controls.h"
#include "tools/gallery/gallery.h"

GALLERY("benchmark", "The scene that measures the card") {
    game::Benchmark& it = root.add<game::Benchmark>();
    root.add<::engine::ViewBox>(it.find<::engine::View>()).fill_parent();
}
