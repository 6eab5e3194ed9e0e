#pragma once
// Makes the load of the next battle royale shorter while the player is in the menu: workers read the files of its
// island and its assets, and its guns are put together for a few milliseconds in each frame. It goes on while the
// match loads.
#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "engine/ui/control.h"

namespace game {
using namespace engine;

class PreCarga : public Object {
public:
    static PreCarga* running();
    static void start();    // to be called each time the menu opens
    static void release();  // other matches need nothing of what was read

    float progress() const;      // 0 to 1
    bool worth_showing() const;  // also for a while after it is done

    void enter() override;
    void frame(float dt) override;

private:
    bool in_menu() const;
    void leave_room();
    void collect_loaded();
    void do_jobs();

    std::deque<std::function<void()>> jobs_;
    std::vector<std::string> requests_;
    size_t job_total_ = 0, request_total_ = 0, looked_at_ = 0;
    float done_t_ = -1;     // [s] since all was done
    bool gave_up_ = false;  // for lack of memory: then the match reads the rest itself
};

class PreCargaCard : public Control {  // shows the progress in the menu
public:
    PreCargaCard() { pointer = Pointer::ignored; }
    void animate(float) override { repaint(); }
    void paint(Painter& p) override;
};

}  // namespace game
