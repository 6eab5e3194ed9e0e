#pragma once
// Keeps a match playable on a weak machine. Slowly: while frames take too long, one graphics setting after another
// becomes lighter. Quickly: the picture is drawn a little smaller while the frame rate dips. Frames that only wait for a
// slow monitor are none of its business: it goes by the rate that the machine could reach.
#include <array>
#include <string_view>

#include "engine/files/value.h"
#include "engine/ui/controls.h"

namespace game {
using namespace engine;

struct GuardStep {
    std::string_view key;
    Value lighter;
    std::string_view description;
};

class PerfGuard : public Layer {
public:
    static const std::array<GuardStep, 10> DEGRAUS;
    static constexpr float ALVO_FPS = 50;
    static constexpr float JANELA = 8;                     // [s] that are measured together
    static constexpr float ESPERA = 5;                     // [s] after a step
    static constexpr float DYN_BAIXO = 50, DYN_ALTO = 57;  // frames a second
    static constexpr float DYN_MIN = 0.85f;

    PerfGuard() : Layer(120) {}
    void ready() override;
    void frame(float dt) override;
    void leave() override { watch_card(false); }

    // Takes the next step that makes the match lighter; returns its name, or "".
    std::string_view baixar();
    float dyn_fator() const { return factor_; }  // on the setting "render_scale"

private:
    struct RateWindow {            // frames that are measured together
        float time = 0, work = 0;  // [s]
        int frames = 0;
        float add(float dt, float length);  // possible frames a second once it is full, else 0
    };
    static bool _ativo();
    static bool _dyn_ativo();
    void watch_card(bool on);
    void guard(float dt);
    void adapt(float dt);
    void _dyn_aplica(float factor);

    Ref<Label> notice_;
    bool watches_card_ = false;
    float notice_left_ = 0, wait_;
    RateWindow window_, short_window_;
    int calm_ = 0;  // short windows in a row that were fast
    float factor_ = 1;
};

}  // namespace game
