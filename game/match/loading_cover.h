#pragma once
// Stands before everything while a match is built, and goes once it is played.
#include "engine/ui/control.h"
#include "game/hud/loading_view.h"
#include "game/shared/loading.h"

namespace game {

class LoadingCover : public Control, public Loading {
public:
    static constexpr int LAYER = 90;
    LoadingCover(std::string map, std::string info) : map_(std::move(map)), info_(std::move(info)) {}
    void set_progress(float share, std::string_view stage) override;

    void enter() override;
    void frame(float dt) override;
    void paint(Painter& p) override;

private:
    LoadingView view_;
    std::string map_, info_;
    float share_ = 0;
    std::string stage_;
};

}  // namespace game
