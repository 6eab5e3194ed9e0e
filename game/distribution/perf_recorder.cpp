#include "game/distribution/perf_recorder.h"

#include <algorithm>
#include <cctype>
#include <cstring>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/printf_text.h"
#include "engine/base/prof.h"
#include "engine/files/file_tree.h"
#include "engine/files/folder.h"
#include "engine/net/web.h"
#include "engine/physics/physics.h"
#include "engine/scene/graphics.h"
#include "engine/scene/window.h"
#include "game/core/settings.h"
#include "game/distribution/build_settings.h"
#include "game/shared/fighter.h"
#include "game/shared/game_map.h"
#include "game/shared/network.h"
#include "game/shared/notes.h"
#include "game/shared/screens.h"
#include "game/shared/touch.h"
#include "game/shared/version.h"

namespace game {
namespace {

constexpr size_t kLeastFrames = 30;
constexpr float kNear = 60;  // [m]
constexpr Key kKey = key::f1 + 7;

// What all frame callbacks take, from the end of the clips to that of the skeletons.
struct CallbackClock : System {
    int64_t began = 0, took = 0;  // [µs]
    void animate(float) override { began = Clock::microseconds(); }
    void pose(float) override { took = Clock::microseconds() - began; }
};

double ms(int64_t microseconds) { return double(microseconds) / 1000; }
int mib(int64_t bytes) { return int(bytes >> 20); }

std::string version() {  // "v2.00"
    const std::string_view name = "PLAXENTOR ";
    std::string_view text = VERSION.substr(0, VERSION.find("  -"));
    if (text.starts_with(name)) text.remove_prefix(name.size());
    return std::string(text);
}

std::string on_off(std::string_view key) { return GameSettings::v(key).flag() ? "true" : "false"; }

// As the match is when its recording ends.
PerfHead head_of_match(const std::string& date, std::string_view reason) {
    const Mode& mode = Mode::current();
    const Graphics& graphics = Graphics::of_current();
    const Vec2 drawn = Vec2(graphics.window) * graphics.options.render_scale;
    PerfHead head{
        .version = version(),
        .mode = mode.mode_id() == "br" ? "Battle Royale" : "Mata-mata",
        .map = GameMap::current().map_name,
        .date = date,
        .reason = std::string(reason),
        .device =
            printf_text("%s  |  %s  |  %s  |  %d nucleos  |  renderizador %s", Machine::device_model(),
                        Machine::processor(), Machine::adapter, Machine::threads(),
                        std::string(Graphics::render_kind() == RenderKind::phone ? "celular" : "desktop")),
        .screen = printf_text("(%d, %d)  |  desenho 3D (%d, %d)  |  memoria do jogo %d MB, livre no aparelho"
                              " %d MB, placa %d MB",
                              graphics.window.x, graphics.window.y, int(drawn.x), int(drawn.y),
                              mib(Machine::own_memory()), mib(Machine::available_memory()),
                              mib(graphics.stats.card_bytes()))};
    const auto quality = size_t(std::clamp<int64_t>(GameSettings::v("quality").whole(), 0,
                                                    std::ssize(GameSettings::QUALITY_NAMES) - 1));
    head.graphics = printf_text(
        "qualidade %s, sombras %d, grama %d, distancia %.0f, escala %.2f, vsync %s, limite fps %d",
        std::string(GameSettings::QUALITY_NAMES[quality]), GameSettings::v("shadows").whole(),
        GameSettings::v("grass").whole(), GameSettings::v("view_distance").real(),
        GameSettings::v("render_scale").real(), on_off("vsync"), GameSettings::v("max_fps").whole());
    head.bots = int(mode.combatants.size()) - 1;
    return head;
}

}  // namespace

void PerfRecorder::attach(Object& mode) {
    if (!Network::current().dedicated()) mode.add<PerfRecorder>();
}

void PerfRecorder::ready() {
    set_runs_last(true);  // it sees the whole frame
    Label& label = add<Label>("", ui()->font_size(16), Color{1, 0.75f, 0.3f});
    label.outline = 5 * std::max(ui()->menu_scale(), 0.6f);
    label.outline_color = {0, 0, 0, 1};
    const Side left{0, 24};
    // A phone has its map in the corner, and a button.
    const Side top = touch_wanted() ? Side{0.47f, 0} : Side{0, 140};
    label.place(left, top, left, top);
    label.set_visible(false);
    Notes::current().add(label);
    label_ = &label;
}

void PerfRecorder::tell(std::string text, float seconds) {
    label_->set_text(std::move(text));
    label_left_ = seconds;
}

bool PerfRecorder::leftover_input(const InputEvent& event) {
    if (!event.is_key(kKey) || !event.pressed || event.repeat) return false;
    recording_ ? _stop_and_save("parado no F8") : _start();
    return true;
}

void PerfRecorder::leave() { _stop_and_save("saiu da partida"); }

// --- each frame --------------------------------------------------------------------------------------------

void PerfRecorder::begin_by_itself() {
    const Fighter* me = Fighter::local();
    const bool is_played = game().scene() == parent() || Machine::variable_set("PLAXEN_GRAVAR");
    if (began_ || !is_played || Mode::current().state != Mode::State::PLAYING) return;
    if (!me || !me->is_alive() || me->is_skydiving()) return;
    began_ = true;
    _start();
}

void PerfRecorder::frame(float dt) {
    const bool has_room = Screens::current().may_draw_hud();  // otherwise it waits
    if (has_room) label_left_ = std::max(label_left_ - dt, 0.0f);
    label_->set_visible(has_room && label_left_ > 0);
    if (!recording_) return begin_by_itself();

    const int64_t now = Clock::microseconds();
    const double took = ms(now - std::exchange(last_clock_, now));
    measures_.time += dt;
    since_info_ += dt;
    if (since_info_ >= 0.5f) _update_info();
    measures_.frame(took, Prof::take(), place_, near_, alive_, game().step_number());
    count_second(dt, took);
    if (const std::string_view reason = end_of_match(dt); !reason.empty()) _stop_and_save(reason);
}

void PerfRecorder::count_second(float dt, double took) {
    const FrameStats& drawn = Graphics::of_current().stats;
    second_.time += dt;
    ++second_.frames;
    second_.worst_ms = std::max(second_.worst_ms, took);
    second_.draws += drawn.draw_calls;
    second_.objects += drawn.objects;
    if (second_.time < 1) return;
    measures_.second({int(measures_.time),
                      second_.frames / double(second_.time),
                      second_.worst_ms,
                      place_,
                      near_,
                      alive_,
                      {ms(drawn.cpu_microseconds), ms(drawn.gpu_microseconds), second_.draws / second_.frames,
                       second_.objects / second_.frames, ms(game().state<CallbackClock>().took),
                       ms(PhysicsWorld::of_current().last_step_microseconds()), drawn.triangles / 1000.0}});
    second_ = {};
}

std::string_view PerfRecorder::end_of_match(float dt) {
    const Mode& mode = Mode::current();
    if (mode.state != Mode::State::PLAYING) return "fim da partida";
    const Fighter* me = Fighter::local();
    const bool waits = Machine::android && mode.mode_id() == "br" && me && !me->is_alive();
    dead_time_ = waits ? dead_time_ + dt : 0;
    return dead_time_ > 2 ? "morreu" : "";
}

void PerfRecorder::_update_info() {
    since_info_ = 0;
    const Fighter* me = Fighter::local();
    if (!me) return;
    const Vec3 here = me->world_position();
    near_ = alive_ = 0;
    for (const Ref<Fighter>& one : Mode::current().combatants) {
        if (!one || !one->is_alive()) continue;
        ++alive_;
        if (one != me && glm::distance(one->world_position(), here) < kNear) ++near_;
    }
    place_ = "campo";
    float nearest = kInfinity;
    for (const MapPlace& place : GameMap::current().all_places()) {
        const float away = flat_distance(place.pos, here);
        if (away < std::max(2 * (place.r > 0 ? place.r : 20), 40.0f) && away < nearest)
            nearest = away, place_ = place.name;
    }
    if (me->is_skydiving()) place_ = "no ar";
}

// --- a recording -------------------------------------------------------------------------------------------

void PerfRecorder::_start() {
    recording_ = Prof::on = true;
    Prof::take();
    ++Graphics::of_current().gpu_watchers;
    last_clock_ = Clock::microseconds();
    measures_ = {};
    second_ = {};
    dead_time_ = 0;
    date_ = Clock::local_date().in_name();
    game().state<CallbackClock>();  // it measures from now on
    _update_info();
    tell(touch_wanted() ? "GRAVANDO DESEMPENHO" : "GRAVANDO DESEMPENHO  (F8 para parar e salvar)", 4);
}

void PerfRecorder::_stop_and_save(std::string_view reason) {
    if (!std::exchange(recording_, false)) return;
    Prof::on = false;
    Prof::take();
    --Graphics::of_current().gpu_watchers;
    if (measures_.frames.size() >= kLeastFrames) _save(reason);
}

// The sources' own, two folders above the program.
static std::string project_folder() {
    const std::string& program = Machine::program_folder();
    return program.substr(0, program.rfind("/build"));
}

void PerfRecorder::_save(std::string_view reason) {
    constexpr std::string_view kFolder = "desempenho/", kBegins = "partida_";
    constexpr size_t kMost = 30;
    const std::string name = printf_text("%s%s.txt", kBegins, date_), file = std::string(kFolder) + name;
    std::string text = perf_report(head_of_match(date_, reason), measures_);
    const bool kept = UserFiles::write_text(file, text);  // else it may still be sent
    if (Machine::development_run()) Folder(project_folder()).write_text("notas/" + file, text);
    if (kept) say("Desempenho salvo em {}", UserFiles::full_path(file));
    UserFiles::keep_newest(kFolder, kBegins, kMost);
    tell(kept ? printf_text("Desempenho salvo: %s", name) : "Nao foi possivel salvar o desempenho.", 5);
    if (Machine::android || Machine::variable_set("PLAXEN_ENVIAR")) _upload(name, std::move(text));
}

void PerfRecorder::_upload(const std::string& file, std::string text) {
    const std::string& server = BuildSettings::get().report_server;
    if (server.empty()) return;
    std::string name = Machine::device_model() + "_" + file;
    for (char& letter : name)
        if (!std::isalnum(static_cast<unsigned char>(letter)) && !std::strchr("-_.", letter)) letter = '_';
    WebRequest request{.address = server + "/relatorios/" + name, .method = "PUT", .body = std::move(text)};
    request.headers = {"Content-Type: text/plain; charset=utf-8"};
    request.seconds = 20;
    // It outlives the match.
    game().state<Web>().ask(game().root(), std::move(request), [](const WebAnswer& it) {
        say("Relatorio enviado: resultado {}, codigo {}", it.result, it.status);
    });
}

}  // namespace game
