/*
 * Keeps the map and stage of the running load in the game's state and writes them to one small
 * file as "map|stage > sub|memory". stage() sets both, passo() adds a detail to them, and
 * clear_trail() empties the title, after which write() does nothing. take_crash_note() has to run
 * before the next load writes its own trail over the old one.
 */
#include "game/content/loading_trail.h"

#include "engine/base/printf_text.h"
#include "engine/base/text.h"
#include "engine/files/file_tree.h"
#include "engine/scene/graphics.h"
#include "game/shared/user_data.h"

namespace game {
namespace {

constexpr int64_t kMegabyte = 1 << 20;

std::string memory() {
    const FrameStats& card = Graphics::of_current().stats;
    const int64_t left = Machine::available_memory() / kMegabyte;
    return printf_text("jogo %d MB, placa %d MB, livre %s", Machine::own_memory() / kMegabyte,
                       card.card_bytes() / kMegabyte,
                       left > 0 ? printf_text("%d MB", left) : std::string("?"));
}

}  // namespace

void LoadingTrail::stage(std::string_view map, std::string_view stage) {
    LoadingTrail& trail = Game::current().state<LoadingTrail>();
    trail.title_ = map;
    trail.stage_ = stage;
    write("");
}

void LoadingTrail::passo(std::string_view sub) { write(sub); }

void LoadingTrail::write(std::string_view sub) {
    const LoadingTrail& trail = Game::current().state<LoadingTrail>();
    // A late passo() after the end of a load stops here and leaves no file behind.
    if (trail.title_.empty() || !keeps_user_data()) return;
    std::string stage = trail.stage_;
    if (!sub.empty()) stage.append(" > ").append(sub);
    UserFiles::write_later(TRAIL_FILE, trail.title_ + '|' + stage + '|' + memory());
}

void LoadingTrail::clear_trail() {
    Game::current().state<LoadingTrail>().title_.clear();
    if (keeps_user_data()) UserFiles::remove(TRAIL_FILE);  // not that of another game
}

std::string LoadingTrail::take_crash_note() {
    if (!keeps_user_data() || !UserFiles::exists(TRAIL_FILE)) return {};  // another game may be loading now
    const Result<std::string> text = UserFiles::read_text(TRAIL_FILE);
    // Removed before it is taken apart, so that even an unreadable trail is reported once.
    clear_trail();
    const std::vector<std::string> parts = split(text ? *text : std::string(), "|");
    // Without all three parts there is no map or stage to name, so the note stays general.
    if (parts.size() < 3) return "O jogo fechou sozinho durante o carregamento do mapa.";
    return printf_text("O jogo fechou sozinho carregando %s.\nEtapa: %s\nMemoria: %s", parts[0], parts[1],
                       parts[2]);
}

}  // namespace game
