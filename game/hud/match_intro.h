#pragma once
// The banner that tells what is played, where, and how to win. It goes by itself.
#include <string>

#include "engine/ui/control.h"

namespace game {
using namespace engine;

class MatchIntro : public Control {
public:
    static constexpr float TIME = 4.2f;  // [s]

    MatchIntro(std::string title, std::string map, std::string info);
    static void show_on(Control& parent, std::string title, std::string map, std::string info);

    void animate(float dt) override;
    void paint(Painter& p) override;
    Rect band() const { return band_; }  // where it stands now; without a size while it does not show

private:
    void draw(Painter& p, Rect place) const;

    Rect band_;
    std::string title_, map_, info_;
    float t_ = 0;  // [s]
};

}  // namespace game
