#pragma once
// What frames cost the graphics card, by kind of thing and by pass: which of them is worth making simpler.
#include <deque>

#include "engine/render/drawn_shares.h"

namespace tools {

class FrameCosts {
public:
    void add(const engine::DrawnShares& frame);
    void print() const;  // an average of the last ones

private:
    std::deque<decltype(engine::DrawnShares::shares)> last_;
};

}  // namespace tools
