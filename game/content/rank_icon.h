#pragma once
// The insignia of career ranks: a shield with chevrons, rockers, stars or laurels.
#include "engine/ui/control.h"

namespace game {
using namespace engine;

class RankIcon : public Control {
public:
    explicit RankIcon(int rank = 0) : rank_(rank) { pointer = Pointer::ignored; }
    int rank() const { return rank_; }
    void paint(Painter& p) override { draw_rank(p, rank_, {0, 0, size().x, size().y}); }

    static void draw_rank(Painter& p, int rank, Rect r);

private:
    int rank_;
};

}  // namespace game
