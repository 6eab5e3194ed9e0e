#pragma once
// A game with a real context and no window, for tests that look at pixels.
#include "engine/app/app.h"
#include "engine/files/file_tree.h"

struct Offscreen {
    engine::Game game;
    std::unique_ptr<engine::App> app;
    explicit Offscreen(engine::RenderKind kind = engine::RenderKind::desktop,
                       engine::IVec2 size = {160, 90}) {
        engine::Files::mount(".");  // tests run in the project's folder
        engine::AppOptions options;
        options.offscreen = true;
        options.sound = false;
        options.kind = kind;
        options.size = size;
        app = std::make_unique<engine::App>(game, options);
    }
    engine::Image picture(int frames = 2) {
        for (int i = 0; i < frames; ++i) app->advance(1.0 / 60, true);
        return app->picture();
    }
};
