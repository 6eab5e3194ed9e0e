/*
 * Brings the installed game up to date before the menu opens, showing progress and choices on the
 * way. enter() wires the callbacks of downloads_ and goes on to the menu where place_.checks is
 * false; otherwise start() resumes a half-done installation or begins the check for Android or
 * desktop. animate() drives the work each frame: it advances downloads_ and, once look_ has ended,
 * turns found_ into a restart or a download. The step_ that these methods set decides what paint()
 * shows, and a failed download ends in _fail() with its buttons or in turn_to_newest().
 */
#include "game/distribution/atualizador.h"

#include <fmt/format.h>

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/scene/graphics.h"
#include "engine/scene/resources.h"
#include "engine/scene/window.h"
#include "game/core/accents.h"
#include "game/core/input_setup.h"
#include "game/distribution/build_settings.h"
#include "game/distribution/packs.h"
#include "game/shared/network.h"
#include "game/shared/user_data.h"

namespace game {
namespace {

constexpr Color kAccent{1, 0.45f, 0.12f}, kGround{0.086f, 0.094f, 0.11f};
constexpr std::string_view LOGO = "assets/ui/logo_plaxentor.png";

std::string _mb(int64_t bytes) {
    const double size = double(bytes) / (1 << 20);
    return bytes >= 10 << 20 ? printf_text("%.0f MB", size) : printf_text("%.1f MB", size);
}

// Ends this run, and the new one begins from the new files: a script moves them on Windows, which holds those of a
// running program.
bool start_anew(const Installation& installed, bool again) {
#ifdef _WIN32
    const bool started = installed.folder.write_text(
                             "atualizar.bat", installed.restart_script(Machine::process_id(), again)) &&
                         Machine::start_program("cmd.exe", {"/c", "atualizar.bat"}, installed.folder.path());
#else
    // This run holds the player's files until it has ended, half a minute at most.
    constexpr std::string_view kWhenFree =
        "i=0; while kill -0 {} 2>/dev/null && [ $i -lt 300 ]; do sleep 0.1; i=$((i+1)); done; exec \"$0\" "
        "\"$@\"";
    // With sh -c the argument after the script becomes $0, so exec starts the installed program in
    // the shell's place; whatever follows it reaches the program through $@.
    std::vector<std::string> arguments{"-c", fmt::format(kWhenFree, Machine::process_id()),
                                       installed.folder.full_path(installed.program)};
    // finish() stands on the left so that it runs whatever again is; the extra argument is passed
    // only if it returns false and again is set.
    if (!installed.finish() && again) arguments.push_back("--retomada=1");
    const bool started = Machine::start_program("/bin/sh", arguments, installed.folder.path());
#endif
    if (started) Game::current().quit();
    return started;
}

// An installer that is fetched over a plain line could be anybody's.
std::string secure(std::string address) { return address.starts_with("https://") ? std::move(address) : ""; }

}  // namespace

Atualizador::Place Atualizador::Place::of_this_machine() {
    // Two games that fetch the same files would spoil each other's.
    const bool checks = !Machine::development_run() && Graphics::has_display() && !another_game_keeps_data;
    // The server comes from the build settings here, not from a file, and secure() leaves it empty
    // unless it starts with https.
    if (Machine::android)
        return {
            true, checks, Folder(Machine::user_folder()), {}, secure(BuildSettings::get().android_server)};
    Place here{false, checks, Folder(Machine::program_folder()), Machine::program_name(), {}};
    // The system's shell, which puts new files into their places on Windows, works in no folder of another machine.
    if (here.folder.path().starts_with("\\\\")) return here;
    // The file is optional: if it can't be read, server stays empty. One closing slash is cut
    // because ask_manifest() puts its own between server and file name.
    if (Result<std::string> server = here.folder.read_text(URL_FILE)) here.server = trimmed(*server);
    if (here.server.ends_with('/')) here.server.pop_back();
    return here;
}

Atualizador::Atualizador(Place place) : restart(start_anew), place_(std::move(place)) {}

void Atualizador::enter() {
    fill_parent();
    downloads_.finished = [this] { place_.android ? _android_finish() : _restart(); };
    downloads_.failed = [this](std::string why) {
        // animate() clears untouched_ when found_->moved is set; a desktop download that then
        // fails goes to turn_to_newest() rather than to the choices of _fail().
        if (!place_.android && !untouched_) return turn_to_newest(why);
        _fail(std::move(why), !place_.android || _android_has_data());
    };
    // Deferred with later(), so the scene isn't changed while enter() is still at work on it.
    if (!place_.checks) return later([this] { _go_menu(); });
    logo_ = load_texture(LOGO);
    start();
}

void Atualizador::start() {
    if (half_installed(place_.folder))
        go_on_installing();
    else
        place_.android ? _android_start() : start_desktop();
}

void Atualizador::_go_menu() {
    if (Network::current().dedicated()) return;  // the service opens the match by itself
    const std::string mode = Machine::argument("modo");
    constexpr std::string_view kDirect[] = {"br", "tdm", "zona"};
    const bool direct = std::ranges::find(kDirect, mode) != std::end(kDirect);
    const std::vector<std::string> scenes = game().scenes();
    game().change_scene(direct && std::ranges::count(scenes, mode) ? mode : "menu");
}

// The signature lies beside the manifest. Both together have the time that one may take.
void Atualizador::ask_manifest(std::string file_name, Answered answered) {
    struct Both {
        WebAnswer text, signature;
        int left = 2;
    };
    // Shared by the two requests, which may end in either order: each counts left down, and the
    // one that reaches 0 reports. The caller is thus answered once, and the struct lives as long
    // as a callback holds it.
    auto both = std::make_shared<Both>();
    auto ask = [&](std::string_view end, WebAnswer Both::*part) {
        // The time makes the address change from one check to the next, so that a cache on the way
        // doesn't hand out an old manifest.
        WebRequest request{.address = printf_text("%s/%s%s?t=%d", place_.server, file_name, std::string(end),
                                                  Clock::unix_time())};
        request.seconds = CHECK_TIMEOUT;
        // The callback captures by copy, because ask_manifest() and its arguments may be gone when
        // the answer comes.
        game().state<Web>().ask(*this, std::move(request), [=](const WebAnswer& it) {
            (*both).*part = it;
            if (--both->left > 0) return;
            if (!both->text.ok() || !both->signature.ok()) return answered(Error{"did not come"});
            answered(accepted(BuildSettings::get().update_key, file_name, both->text.body,
                              std::as_bytes(std::span(both->signature.body))));
        });
    };
    ask("", &Both::text);
    ask(".sig", &Both::signature);
}

void Atualizador::download(std::vector<FileEntry> queue, std::string status) {
    step_ = Step::DOWNLOADING;
    status_ = std::move(status);
    detail_.clear();
    downloads_.start(place_.folder, place_.server, std::move(queue));
}

std::string Atualizador::version_line() const {
    return printf_text("Baixando atualização  v%s", install_.now.versao);
}

// --- when something is wrong, or to be chosen --------------------------------------------------------------

void Atualizador::_fail(std::string message, bool can_play) {
    // Trying again is offered in each case, playing on only if can_play; that choice drops the
    // journal and mounts the packs, unless they are loaded, before the menu opens.
    std::vector<Choice> choices{{"TENTAR DE NOVO", [this] { _try_again(); }}};
    if (can_play)
        choices.push_back({"JOGAR SEM ATUALIZAR", [this] {
                               install_.drop_journal();
                               if (!pacotes_carregados()) mount_installed_packs();
                               _go_menu();
                           }});
    say(place_.android ? "Não deu para baixar" : "Não deu para atualizar", std::move(message),
        std::move(choices));
}

void Atualizador::say(std::string status, std::string detail, std::vector<Choice> choices) {
    step_ = Step::ERROR;
    status_ = std::move(status);
    detail_ = std::move(detail);
    _show_buttons(std::move(choices));
}

void Atualizador::_show_buttons(std::vector<Choice> choices) {
    for (Button* old : std::exchange(buttons_, {})) old->free();
    const float k = ui()->menu_scale(), width = 260 * k, gap = 24 * k,
                height = (place_.android ? 64 : 52) * k;
    const auto count = float(choices.size());
    Row& row = add<Row>(gap);
    // Two choices at k = 1 take 2 * 260 + 24 = 544 pixels, from 272 left of the middle to 272
    // right of it.
    const float all = count * width + (count - 1) * gap;
    row.place({0.5f, -all / 2}, {0.74f, 0}, {0.5f, all / 2}, {0.74f, height});
    ButtonStyle style(ui()->font_size(22));
    style.bold = true;
    for (Choice& choice : choices) {
        Button& button = row.add<Button>(std::move(choice.caption), style);
        button.min_size = {width, height};
        // Nothing may follow action(): it can free this very button, as _try_again() does.
        button.clicked.connect(*this, [action = std::move(choice.action)] {
            GameInputSounds::click();
            action();
        });
        buttons_.push_back(&button);
    }
}

// At the start they were left alone: an installation had begun. Nothing of it has moved.
void Atualizador::mount_installed_packs() const {
    for (const std::string& name : place_.folder.list())
        if (name.starts_with("dados_") && name.ends_with(".zip"))
            mount_data_pack(place_.folder.full_path(name));
    forget_resources();
}

void Atualizador::_try_again() {
    for (Button* old : std::exchange(buttons_, {})) old->free();
    detail_.clear();
    // With a manifest and a current file, downloads_.again() is enough; without them the whole
    // check starts over.
    if (has_manifest_ && downloads_.current()) {
        step_ = Step::DOWNLOADING;
        status_ = version_line();
        return downloads_.again();
    }
    step_ = Step::CHECKING;
    status_ = "Procurando atualizações...";
    start();
}

// --- the picture -------------------------------------------------------------------------------------------

Atualizador::Step Atualizador::phase() const {
    // Derived from downloads_ instead of stored, so step_ needs no update when a file passes from
    // loading to verifying.
    return step_ == Step::DOWNLOADING && downloads_.step() == Downloads::Step::verifying ? Step::VERIFYING
                                                                                         : step_;
}

void Atualizador::animate(float dt) {
    time_ += dt;
    downloads_.frame(dt);
    // look_ is reset first, so this runs once for each look. untouched_ must be set before
    // download(), whose failure callback reads it; with no file missing the restart follows at
    // once.
    if (look_ && look_->ended()) {
        look_.reset();
        untouched_ = !found_->moved;
        found_->missing.empty() ? _restart() : download(found_->missing, version_line());
    }
    repaint();
}

void Atualizador::paint(Painter& p) {
    const float w = size().x, h = size().y, k = ui()->menu_scale(), y = 0.56f * h;
    p.rect({0, 0, w, h}, kGround);
    auto centred = [&](float baseline, std::string_view text, float size, Color color) {
        Painter::TextStyle style{.size = ui()->font_size(size), .color = color};
        style.align = Align::center;
        style.width = w;
        style.bold = true;
        p.text({0, baseline}, text, style);
    };
    if (logo_) {
        const float wide = std::min(0.42f * w, 720 * k),
                    high = wide * float(logo_->image.height) / float(std::max(logo_->image.width, 1));
        p.picture(logo_, {(w - wide) / 2, 0.2f * h, wide, high});
    }
    centred(y, to_upper(status_), 30, {});

    const Step now = phase();
    if (now == Step::DOWNLOADING || now == Step::VERIFYING || now == Step::RESTARTING) {
        // Restarting shows a full bar whatever was loaded. With 30 of 120 MB the share is 0.25; a
        // total of 0 counts as 1 in the division.
        const int64_t total = downloads_.total(), got = now == Step::RESTARTING ? total : downloads_.got();
        const float share =
            now == Step::RESTARTING ? 1 : clamp01(float(double(got) / std::max<double>(double(total), 1)));
        const float wide = std::min(0.5f * w, 820 * k), left = (w - wide) / 2;
        p.rect({left, y + 26 * k, wide, 10 * k}, Color{}.with_alpha(0.1f));
        p.rect({left, y + 26 * k, wide * share, 10 * k}, kAccent);
        std::string line = printf_text("%d%%   ·   %s de %s", int(share * 100), _mb(got), _mb(total));
        if (now == Step::DOWNLOADING && downloads_.speed() > 0)
            line += printf_text("   ·   %.1f MB/s", downloads_.speed() / (1 << 20));
        if (now == Step::VERIFYING) line += "   ·   conferindo arquivo...";
        centred(y + 70 * k, line, 20, Color{}.with_alpha(0.7f));
        if (const FileEntry* file = downloads_.current())
            centred(y + 98 * k,
                    printf_text("Arquivo %d de %d:  %s", int(downloads_.index()) + 1, int(downloads_.count()),
                                file->nome),
                    16, Color{}.with_alpha(0.4f));
    }
    // 0 to 3 dots, one more each third of a second, then none again: at 0.7 s, 2.1 is cut to 2.
    if (now == Step::CHECKING) centred(y + 40 * k, std::string(size_t(3 * time_) % 4, '.'), 30, kAccent);
    float at = y + 50 * k;
    if (!detail_.empty())
        for (const std::string& line : split(detail_, "\n")) {
            centred(at, line, 20, {1, 0.75f, 0.6f});
            at += 28 * k;
        }
}

}  // namespace game
