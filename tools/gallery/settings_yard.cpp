// A yard in which every setting of the picture shows.
#include "game/hud/hud.h"
#include "game/hud/pause_menu.h"
#include "game/hud/training_panel.h"
#include "game/player/player.h"
#include "game/worldkit/scene/built_map.h"
#include "tools/gallery/gallery.h"

// The player is made before the heads-up layer because Hud takes it by reference. The ground, 700
// long and centred at z -300, runs from 50 to -650 and so still lies under the farthest box.
GALLERY(
    "settings_yard",
    "Change the settings here (Esc): long shadows, a floor that mirrors, a lamp with its glow, a coloured "
    "corner that lights itself, edges, and things out to 600 m") {
    using namespace game;
    MapBuilder b;
    BuiltMap map(root, b);
    map.setup_environment();
    b.box({0, -0.5f, -300}, {300, 1, 700}, {0.42f, 0.43f, 0.4f});
    for (int i = 0; i < 12; ++i) {
        // The distance grows with the square of the count, so gaps widen with depth: the first box
        // stands 4.2 m away, the second 16.8 m, the twelfth about 606 m.
        const float away = 8.0f * float((i + 1) * (i + 1)) / 1.9f;
        b.box({i % 2 ? 6.0f : -6.0f, 2, -away}, {2, 4, 2}, {0.5f, 0.36f, 0.26f});
    }
    b.box({-3, 1.5f, -7}, {0.2f, 3, 4}, {0.8f, 0.08f, 0.05f});
    b.box({-1.5f, 1.5f, -9}, {3, 3, 0.2f}, {0.9f, 0.9f, 0.88f});
    b.glowing_box({3, 2.5f, -7}, {1.2f, 0.15f, 0.15f}, {1, 0.95f, 0.8f});
    for (int i = 0; i < 9; ++i)
        b.visual_box({1.2f + 0.25f * float(i), 1, -6}, {0.03f, 2, 0.03f}, {0.1f, 0.1f, 0.1f});
    map.flush();

    auto mirror = make_material({0.05f, 0.06f, 0.07f, 1}, 0.05f);
    auto pool = make<MeshObject>(make_mesh(plane_surface({5, 5})));
    pool->change().material = mirror;
    // The ground's top is at y 0. Two centimetres of lift keep the two faces from sharing a plane
    // and flickering.
    pool->set_position({1.5f, 0.02f, -4});
    root.add(std::move(pool));

    Player& me = root.add<Player>();
    Layer& screen = root.add<Layer>(1);
    screen.add<Hud>(me).add_panel<TrainingPanel>();
    screen.add<PauseMenu>();
}
