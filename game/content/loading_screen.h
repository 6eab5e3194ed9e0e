#pragma once
// Covers everything while a match is built, and goes by itself once the match is played.
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/control.h"
#include "game/shared/loading.h"

namespace game {

struct LoadingArt {
    std::string_view content;  // "br", or an arena
    std::string_view picture, caption;
};

class LoadingScreen : public Control, public Loading {
public:
    static constexpr int LAYER = 90;
    static constexpr float ART_TIME = 7, TIP_TIME = 6;  // [s]
    static const std::span<const LoadingArt> ARTS, NIGHT_ARTS;
    static const std::span<const std::string_view> TIPS;

    // On a layer of its own. Content without pictures shows those of battle royale.
    static LoadingScreen& create(Object& parent, std::string_view title, std::string_view map_name,
                                 std::string_view art_key = "br");
    std::string mode_title, map_title, info;  // `info`: a line about the match, or none

    void set_progress(float share, std::string_view stage) override;
    void passo(std::string_view sub) override;
    void show_world() override;
    void finish();
    float shown() const { return _shown; }  // of the bar, 0 to 1
    const std::string& stage() const { return stage_; }

    void enter() override;
    void leave() override;
    void frame(float dt) override;
    void paint(Painter& p) override;

private:
    struct Pen;
    struct Art {
        std::string path = {};
        std::string_view caption = {};
        int number = 0;           // it drifts one way or the other
        TexturePtr picture = {};  // null until a worker has read it
        float time = 0;           // [s] that it has been shown
    };
    void choose_art(bool night);
    void watch_match();
    void turn_pages(float dt);
    void take_art();
    void move_bar(float dt);
    void fade_out(float dt);
    void draw_art(Painter& p) const;
    void draw_match(const Pen& pen) const;
    void draw_tip(const Pen& pen) const;
    void draw_bar(const Pen& pen) const;

    std::string art_key_ = "br";
    float progress_ = 0, _shown = 0;
    float since_set_ = 0;  // [s] since the last report; meanwhile the bar creeps on
    std::string stage_ = "Preparando";

    std::vector<Art> arts_;
    size_t next_art_ = 0;
    Art art_, previous_;  // the picture that is shown, and the one under it while the new one fades in
    bool art_due_ = false;
    bool night_ = false;
    std::vector<std::string_view> tips_;  // those of TIPS that apply to this way of playing
    size_t tip_ = 0;
    float tip_time_ = 0;

    float t_ = 0, fade_ = 1;
    bool closing_ = false, covers_ = false;
};

}  // namespace game
