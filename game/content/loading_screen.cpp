/*
 * Draws a loading picture over the whole window with the match's titles, a tip and a progress bar,
 * and removes itself once the match is played. Reports come in through set_progress() and from the
 * current Mode, which frame() looks at before it moves pictures, tip and bar. finish() starts the
 * closing: the bar runs to its end, then the screen fades and frees its layer. Pictures are read
 * by workers, and the old one stays until the next is there. Reported stages also go to
 * LoadingTrail, which must be cleared at the end of a load.
 */
#include "game/content/loading_screen.h"

#include <algorithm>

#include "engine/base/printf_text.h"
#include "engine/base/text.h"
#include "engine/files/file_tree.h"
#include "engine/scene/graphics.h"
#include "engine/scene/resources.h"
#include "engine/ui/font.h"
#include "engine/ui/shades.h"
#include "game/content/loading_trail.h"
#include "game/content/warm_up.h"
#include "game/core/accents.h"
#include "game/shared/mode.h"
#include "game/shared/weather.h"

namespace game {
namespace {

constexpr Color ACCENT{1, 0.62f, 0.2f}, CYAN{0.45f, 0.85f, 0.95f};
constexpr float kSide = 70;                             // of the design, like all lengths here
constexpr float kCrossFade = 1.2f, kFirstFade = 0.25f;  // [s]

std::string path_of(std::string_view name) { return "assets/ui/" + std::string(name) + ".png"; }
// Null until a worker has read it: nobody waits for a file.
TexturePtr when_read(const std::string& path) {
    if (ready(path)) return load_texture(path);
    request(path);
    return nullptr;
}

}  // namespace

// Paints in pixels of a window of 1920 x 1080; `right` and `bottom` are its edges there.
struct LoadingScreen::Pen {
    Painter& p;
    float s, right, bottom;

    Rect at(Rect r) const { return {r.x * s, r.y * s, r.w * s, r.h * s}; }
    // Never below 11 pixels: size 17 at a scale of 0.5 gives 8.5, which becomes 11. width()
    // measures with this same size and divides by the scale, so things placed beside a text still
    // clear it in a small window.
    int px(float size) const { return std::max(int(std::round(size * s)), 11); }
    float width(std::string_view text, float size, bool bold) const {
        return Font::standard().width(Accents::fix(text), px(size), bold) / s;
    }
    void text(Vec2 baseline, std::string_view text, float size, Color color, bool bold = false,
              Align align = Align::left, float width = -1) const {
        p.text(baseline * s, Accents::fix(text),
               {.size = px(size), .color = color, .align = align, .width = width * s, .bold = bold});
    }
};

LoadingScreen& LoadingScreen::create(Object& parent, std::string_view title, std::string_view map_name,
                                     std::string_view art_key) {
    auto made = make<LoadingScreen>();
    made->mode_title = title;
    made->map_title = map_name;
    // An unknown key leaves "br" in place. Titles and key are set before the screen joins the
    // tree, because enter() reads them.
    if (std::ranges::count(ARTS, art_key, &LoadingArt::content)) made->art_key_ = art_key;
    return parent.add<Layer>(LAYER).add(std::move(made));
}

void LoadingScreen::enter() {
    fill_parent();
    // In a pause at the very beginning the menu must be seen, not this screen's last picture.
    set_runs_when_paused(true);
    Loading::make_current();
    ++Graphics::of_current().covered, covers_ = true;
    for (std::string_view tip : TIPS)
        if (Accents::can_be_done(tip)) tips_.push_back(tip);
    // The first tip is drawn by lot; from there turn_pages() goes on in order.
    tip_ = size_t(game().fx_rng.whole(0, int(tips_.size()) - 1));
    choose_art(false);
    // Written before the first report comes, so that a crash right at the start is noted as well.
    LoadingTrail::stage(map_title, stage_);
}

// Also ends a load that never reached finish(): the world is uncovered, and no trail is left that
// the next start would take for a crash.
void LoadingScreen::leave() {
    show_world();
    LoadingTrail::clear_trail();
}

// Builds the list of pictures anew. art_ and previous_ are left alone, so at nightfall the day
// picture stays until the night one is read and fades in over it.
void LoadingScreen::choose_art(bool night) {
    night_ = night;
    arts_.clear();
    next_art_ = 0;
    auto take = [&](const LoadingArt& art) {
        std::string path = path_of(art.picture);
        if (art.content == art_key_ && Files::exists(path))
            arts_.push_back({.path = std::move(path), .caption = art.caption});
    };
    if (night) std::ranges::for_each(NIGHT_ARTS, take);
    // Reached by day, and by night if the key has no night picture on disk.
    if (arts_.empty()) {
        std::ranges::for_each(ARTS, take);
        game().fx_rng.shuffle(arts_);
    }
    for (size_t i = 0; i < arts_.size(); ++i) {
        arts_[i].number = int(i);
        read_ahead(arts_[i].path);
    }
    // Due at once: otherwise a night picture would wait until the present one has had its seven
    // seconds.
    art_due_ = true;
}

// --- what it is told ---------------------------------------------------------------------------------------

void LoadingScreen::set_progress(float share, std::string_view stage) {
    // Keeps the highest share: a report of 0.3 after one of 0.5 leaves 0.5. It still restarts the
    // clock of the creep.
    progress_ = std::max(progress_, clamp01(share));
    since_set_ = 0;
    if (stage == stage_) return;
    stage_ = stage;
    // finish() has removed the trail by then; a late report must not write it again, or the next
    // start would tell of a crash.
    if (!closing_) LoadingTrail::stage(map_title, stage);
}

void LoadingScreen::passo(std::string_view sub) { LoadingTrail::passo(sub); }

void LoadingScreen::show_world() {
    // Called from finish() and leave() and through Loading, yet the shared count goes down just
    // once for the one step up in enter().
    if (std::exchange(covers_, false)) --Graphics::of_current().covered;
}

void LoadingScreen::finish() {
    show_world();
    LoadingTrail::clear_trail();
    progress_ = 1;
    stage_ = "Pronto!";
    closing_ = true;
    pointer = Pointer::ignored;
}

// --- each frame --------------------------------------------------------------------------------------------

void LoadingScreen::frame(float dt) {
    dt = std::min(dt, 0.1f);  // a long frame of loading is no leap on the screen
    t_ += dt;
    since_set_ += dt;
    watch_match();
    turn_pages(dt);
    move_bar(dt);
    fade_out(dt);
    repaint();
}

void LoadingScreen::watch_match() {
    if (!Mode::present()) return;
    const Mode& match = Mode::current();
    // Comes before the loading text, which would otherwise replace "Pronto!".
    if (!closing_ && match.state == Mode::State::PLAYING) finish();
    // This text changes the stage on the screen but not in the trail. Its "..." is cut off because
    // draw_bar() adds moving dots of its own.
    if (!closing_ && !match.loading_text.empty()) {
        stage_ = match.loading_text;
        if (stage_.ends_with("...")) stage_.resize(stage_.size() - 3);
    }
    // choose_art() sets night_, so the switch is made once, and nothing here goes back to day.
    if (!night_ && WeatherView::current().is_night) choose_art(true);
}

void LoadingScreen::turn_pages(float dt) {
    tip_time_ += dt;
    if (tip_time_ > TIP_TIME) tip_time_ = 0, tip_ = (tip_ + 1) % tips_.size();
    // Both clocks run, so the outgoing picture keeps moving beneath the new one.
    art_.time += dt, previous_.time += dt;
    take_art();
}

// The next picture takes over when its time has come and it is there.
void LoadingScreen::take_art() {
    // Stays set while the next picture is unread, so the following frames ask for it again.
    art_due_ |= art_.time >= ART_TIME;
    if (arts_.empty() || !art_due_) return;
    Art& next = arts_[next_art_];
    if (next.path == art_.path) {  // the only one, or the first of a list that was shuffled anew
        next_art_ = (next_art_ + 1) % arts_.size();
        return;
    }
    if (!next.picture) next.picture = when_read(next.path);
    if (!next.picture) return;
    next_art_ = (next_art_ + 1) % arts_.size();
    // A copy is shown. The list keeps the texture and a time of 0, so a picture that comes round
    // again starts afresh and needs no second read.
    previous_ = std::exchange(art_, next);
    art_due_ = false;
}

// It never stands still, and never says that it is done before it is.
void LoadingScreen::move_bar(float dt) {
    const float creep = (progress_ < 0.9f ? 0.09f : 0.03f) * ease(0.12f, since_set_);
    // Until finish() the bar stops at 0.99: a share of 0.97 with a creep of 0.03 would make 1, but
    // 99% is shown.
    const float to = closing_ ? progress_ : std::min(progress_ + creep, 0.99f);
    _shown = toward(_shown, to, (closing_ ? 1.2f : 0.6f) * dt);
}

void LoadingScreen::fade_out(float dt) {
    if (!closing_ || _shown < 0.999f) return;
    // Starts when the bar is full, and takes 1 / 2.2, about 0.45 s.
    fade_ -= 2.2f * dt;
    set_opacity(fade_);
    if (fade_ <= 0) parent()->free();  // with its layer
}

// --- the picture -------------------------------------------------------------------------------------------

void LoadingScreen::paint(Painter& p) {
    draw_art(p);
    const float s = ui()->menu_scale();
    const Pen pen{p, s, size().x / s, size().y / s};
    draw_match(pen);
    draw_tip(pen);
    draw_bar(pen);
}

void LoadingScreen::draw_art(Painter& p) const {
    const float w = size().x, h = size().y;
    p.rect({0, 0, w, h}, {0.03f, 0.035f, 0.045f});
    auto draw = [&](const Art& art, float opacity) {
        if (!art.picture) return;
        // It ends with its time: a night has one picture, which would grow for as long as the match loads.
        const float way = std::min(art.time, ART_TIME + kCrossFade) / ART_TIME;
        const float side = art.number % 2 ? 1.0f : -1.0f;
        // The picture overhangs the window by more than it drifts, so no edge comes into view: at
        // time 0 it is 1.05 times as large, which leaves 2.5% on each side, and is shifted by 1%.
        // Halfway, at 3.5 s, the shift is 0.
        const float larger = 1.05f + 0.05f * way;
        const Rect r{(1 - larger) * w / 2 + side * 0.02f * w * (way - 0.5f), (1 - larger) * h / 2, larger * w,
                     larger * h};
        p.picture(art.picture, r, white(opacity), Painter::Fit::covering);
    };
    if (!arts_.empty()) {
        if (art_.time < kCrossFade) draw(previous_, 1);
        // The first picture has nothing beneath it but the dark ground, so it comes in faster than
        // the later ones.
        draw(art_, clamp01(art_.time / (previous_.picture ? kCrossFade : kFirstFade)));
    } else if (TexturePtr hall = when_read(path_of("menu_bg"))) {
        p.picture(hall, {0, 0, w, h}, {0.55f, 0.55f, 0.55f, 1}, Painter::Fit::covering);
    }
    // Shades over the left part, the lower half and the top keep the texts readable on bright
    // pictures; they must follow the picture and precede the texts.
    const Color dark = black(0.82f), none = black(0);
    p.rect_gradient({0, 0, 0.62f * w, h}, dark, none, none, dark);
    p.rect_gradient({0, 0.5f * h, w, 0.5f * h}, none, none, dark, dark);
    p.rect_gradient({0, 0, w, 0.2f * h}, black(0.5f), black(0.5f), none, none);
}

void LoadingScreen::draw_match(const Pen& pen) const {
    // The written name stands in for a file that does not exist. One that exists but is still
    // unread leaves the place empty, so the text does not flash up first.
    if (const std::string logo = path_of("logo_plaxentor"); !Files::exists(logo))
        pen.text({kSide, 110}, "PLAXENTOR", 60, white(1), true);
    else if (TexturePtr read = when_read(logo))
        pen.p.picture(read, pen.at({kSide - 20, 44, 480, 100}), {}, Painter::Fit::fitted);

    const float right = pen.right - kSide;
    constexpr std::string_view kLoading = "CARREGANDO A PARTIDA";
    pen.text({right - 400, 100}, kLoading, 22, white(0.85f), true, Align::right, 400);
    const Vec2 wheel = pen.s * Vec2(right - pen.width(kLoading, 22, true) - 30, 93);
    pen.p.ring(wheel, 12 * pen.s, white(0.16f), 3 * pen.s);
    pen.p.arc(wheel, 12 * pen.s, 5 * t_, 5 * t_ + 1.7f, ACCENT, 3 * pen.s);

    const float top = pen.bottom - 420;
    const Rect tag{kSide, top, pen.width("MODO DE JOGO", 18, true) + 24, 30};
    pen.p.rect(pen.at(tag), ACCENT);
    pen.text({tag.x + 12, tag.y + 21}, "MODO DE JOGO", 18, {0.09f, 0.05f, 0.02f}, true);
    pen.text({kSide, top + 104}, mode_title, 84, white(1), true);
    pen.text({kSide, top + 152}, "MAPA", 24, white(0.55f), true);
    pen.text({kSide + pen.width("MAPA", 24, true) + 14, top + 152}, to_upper(Accents::fix(map_title)), 30,
             ACCENT, true);
    pen.text({kSide, top + 188}, info, 22, white(0.8f));

    // The caption changes with its picture: half visible 0.4 s after the start and again 0.3 s
    // before the end. If the next picture is late, the term turns negative and the caption stays
    // hidden. A single picture keeps its caption throughout.
    const float seen =
        arts_.size() > 1 ? clamp01(std::min(art_.time / 0.8f, (ART_TIME - art_.time) / 0.6f)) : 1;
    pen.text({right - 700, 150}, art_.caption, 20, white(0.7f * seen), true, Align::right, 700);
}

void LoadingScreen::draw_tip(const Pen& pen) const {
    constexpr float kWidth = 620, kHeight = 132;
    const Rect card{pen.right - kSide - kWidth, pen.bottom - 140 - kHeight, kWidth, kHeight};
    pen.p.rect(pen.at(card), {0.02f, 0.025f, 0.03f, 0.66f});
    pen.p.rect(pen.at({card.x, card.y, 3, kHeight}), CYAN);
    pen.text({card.x + 24, card.y + 34}, "DICA DE CAMPO", 18, CYAN, true);
    pen.text({card.x + 24, card.y + 34}, printf_text("%d / %d", tip_ + 1, tips_.size()), 17, white(0.5f),
             true, Align::right, kWidth - 48);
    // Wrapping works in window pixels, so the width is scaled here, while the lines are placed in
    // design units below.
    const std::vector<std::string> lines =
        Font::standard().wrap(Accents::fix(tips_[tip_]), pen.px(22), (kWidth - 48) * pen.s);
    for (size_t i = 0; i < std::min<size_t>(lines.size(), 2); ++i)
        pen.text({card.x + 24, card.y + 68 + 29 * float(i)}, lines[i], 22, white(0.92f));
    pen.p.rect(pen.at({card.x, card.y + kHeight - 2, kWidth * tip_time_ / TIP_TIME, 2}),
               CYAN.with_alpha(0.7f));
}

void LoadingScreen::draw_bar(const Pen& pen) const {
    const Rect bar{kSide, pen.bottom - 62, pen.right - 2 * kSide, 8};
    std::string doing = to_upper(Accents::fix(stage_));
    // One to three dots: at 0.5 s, 2.5 * 0.5 gives 1, thus two dots; at 1.3 s it gives 3, whose
    // remainder is 0, thus one.
    if (!closing_) doing.append(1 + size_t(2.5f * t_) % 3, '.');
    pen.text({bar.x, bar.y - 16}, doing, 22, white(0.9f), true);
    pen.text({bar.x, bar.y - 16}, printf_text("%d%%", round_i(100 * _shown)), 26, ACCENT, true, Align::right,
             bar.w);
    pen.p.rect(pen.at(bar), white(0.14f));
    const float filled = bar.w * _shown;
    pen.p.rect(pen.at({bar.x, bar.y, filled, bar.h}), ACCENT);
    for (float share : {0.25f, 0.5f, 0.75f})
        pen.p.rect(pen.at({bar.x + share * bar.w, bar.y, 2, bar.h}), black(0.5f));
    if (closing_) return;
    const float pulse = 0.5f + 0.5f * std::sin(5 * t_);
    const Rect glow = pen.at({bar.x + filled - 26, bar.y - 16, 52, 40});
    pen.p.ellipse_gradient(glow, ACCENT.with_alpha(0.35f + 0.35f * pulse), ACCENT.with_alpha(0));
}

}  // namespace game
