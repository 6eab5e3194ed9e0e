// Soles and tyres on soft ground, by day and from the height of the eyes.
#include "game/worldkit/ground_marks.h"

#include "game/worldkit/scene/built_map.h"
#include "tools/gallery/gallery.h"

GALLERY("ground_marks", "Footprints and tyre marks on earth") {
    using namespace game;
    gallery::look_from(root, {0.6f, 1.5f, 3.2f}, {0.2f, 0, 0.4f}, 60);
    MapBuilder b;
    BuiltMap map(root, b);
    map.setup_environment();
    b.box({0, -0.5f, 0}, {60, 1, 60}, MapBuilder::DIRT);
    map.flush();
    CharacterBody& walker = root.add<CharacterBody>();
    for (int i = 0; i < 12; ++i) {
        walker.set_position({-0.5f - 0.1f * float(i), 0, 2.4f - 0.7f * float(i)});
        GroundMarks::foot(walker, "terra", {-0.14f, 0, -1}, i % 2 ? 1 : -1);
    }
    for (int i = 0; i < 12; ++i)
        for (float side : {-0.75f, 0.75f}) {
            const float bend = 0.02f * float(i * i);
            GroundMarks::tyre(walker, {1.5f + side + bend, 0, 2.6f - 0.9f * float(i)},
                              {0.045f * float(i), 0, -1}, 0.28f, 0.95f);
        }
}
