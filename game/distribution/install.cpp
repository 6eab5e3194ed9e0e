/*
 * Carries an update from downloaded files to a finished installation. An Installation sets the new
 * manifest against the record of the old release: look() tells what must still be fetched, and
 * to_move() and to_delete() derive the remaining work from that record and the folder as it
 * stands. finish() or the script from restart_script() then moves files, deletes old ones and
 * turns the journal into the installed manifest, in that order. Progress is kept in the folder
 * alone, so after a break found() can take up the journal again: files that have moved have no
 * ".novo" any more and drop out of the list.
 */
#include "game/distribution/install.h"

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <filesystem>

#include "engine/base/text.h"
#include "engine/files/json.h"
#include "engine/scene/window.h"
#include "game/shared/version.h"

namespace game {
namespace {

std::string fresh(std::string_view name) { return std::string(name) + std::string(NEW_FILE); }
std::string aside(std::string_view name) { return std::string(name) + ".velho"; }

}  // namespace

std::string installed_release() {
    namespace fs = std::filesystem;
    const Folder here(Machine::program_folder());
    // Without two spaces and a hyphen in VERSION, find() gives npos and the whole text stays.
    std::string name(VERSION.substr(0, VERSION.find("  -")));
    // A build of 0 counts as no installed release, and the program file's date is shown instead.
    if (const auto build = int64_t(installed_manifest(here, LOCAL_MANIFEST).real("build")))
        return fmt::format("{} ({})", name, build);
    const std::string program = here.full_path(Machine::program_name());
    std::error_code error;
    const auto built = std::chrono::file_clock::to_sys(
        fs::last_write_time(std::u8string(program.begin(), program.end()), error));
    // The day is cut in UTC, so a program built late in a Brazilian evening shows the next day.
    const std::chrono::year_month_day day(std::chrono::floor<std::chrono::days>(built));
    return fmt::format("{} (compilado {}-{:02}-{:02})", name, int(day.year()), unsigned(day.month()),
                       unsigned(day.day()));
}

bool half_installed(const Folder& folder) {
    return folder.exists(fresh(LOCAL_MANIFEST)) || folder.exists(fresh(ANDROID_MANIFEST));
}

std::string full_disk(const Folder& folder, int64_t bytes) {
    constexpr int64_t kMegabyte = 1 << 20;
    const std::string& path = folder.path();
    std::error_code error;
    const auto free = std::filesystem::space(std::u8string(path.begin(), path.end()), error).available;
    // A failed query gives the same empty text as a disk with enough room.
    if (error || free >= uint64_t(bytes)) return {};
    // Rounds up, so that one missing byte is still told as 1 MB: with 10,000,000 bytes wanted and
    // 8,000,000 free, 3,048,575 / 1,048,576 gives 2.
    const int64_t lacking = (bytes - int64_t(free) + kMegabyte - 1) / kMegabyte;
    return fmt::format(
        "O disco do jogo está cheio: faltam {} MB para a atualização.\n"
        "Libere espaço e tente de novo.",
        lacking);
}

// Writes the record as it was received, not the parsed fields, since this same text becomes the
// installed manifest in the end.
bool Installation::write_journal() const {
    return folder.write_text(fresh(manifest_name), write_json(now.received, JsonStyle::indented));
}

// Works on a copy, and this object changes only when both files are written. The list of names
// goes first: if the journal then fails, the old one still stands beside names without hashes,
// which makes look() read every file.
bool Installation::turn_to(Manifest another) {
    Installation next = *this;
    List names;  // without their hashes
    // Names of both releases are kept, so that to_delete() can still find what either of them left
    // behind.
    for (const Record* release : {&before, &now.received})
        for (const Value& one : release->list("arquivos")) {
            Record name;
            name["nome"] = one.record().text("nome");
            names.push_back(name);
        }
    next.before["arquivos"] = names;
    next.now = std::move(another);
    if (!folder.write_text(manifest_name, write_json(next.before, JsonStyle::indented)) ||
        !next.write_journal())
        return false;
    *this = std::move(next);
    return true;
}

// A journal that can't be read is an error, but an installed manifest that can't be read is not:
// `before` is then empty and every file counts as changed.
Result<Installation> Installation::found(Folder folder, std::string_view manifest_name, std::string program) {
    const Result<std::string> text = folder.read_text(fresh(manifest_name));
    if (!text) return Error{text.why()};
    Result<Manifest> now = Manifest::read(*text);
    if (!now) return Error{now.why()};
    const Record before = installed_manifest(folder, manifest_name);
    return Installation{std::move(folder), manifest_name, std::move(program), std::move(*now), before};
}

Installation::State Installation::look(Hashing& progress) const {
    State state;
    // After turn_to() files of two releases lie there, even if none of them is of this one.
    state.moved = std::ranges::any_of(before.list("arquivos"),
                                      [](const Value& it) { return it.record().text("sha256").empty(); });
    // The size is asked first because it spares reading the whole file when it already differs.
    auto holds = [&](const std::string& name, const FileEntry& entry) {
        if (folder.size_of(name) != entry.tamanho) return false;
        const Result<std::string> digest = sha256_of_file(folder.full_path(name), &progress);
        return digest && *digest == to_lower(entry.sha256);
    };
    // Files that were there before and are the same need no look, those of an unknown release all do.
    std::vector<FileEntry> changed = to_download(now, before, folder);
    // A file has arrived if its ".novo" fits, and has moved if the one in place fits. A ".novo"
    // left beside a fitting file has to go, or to_move() would list it and put it over the right
    // one.
    for (const FileEntry& entry : changed) {
        if (holds(fresh(entry.nome), entry)) continue;
        if (holds(entry.nome, entry)) {
            state.moved = true;
            folder.remove(fresh(entry.nome));  // another release's
        } else {
            state.missing.push_back(entry);
        }
    }
    return state;
}

std::vector<std::string> Installation::to_move() const {
    std::vector<std::string> names;
    // Beside a file that stays as it is may lie what an earlier update left behind, of another release or cut short.
    for (const FileEntry& entry : to_download(now, before, folder))
        if (folder.exists(fresh(entry.nome))) names.push_back(entry.nome);
    // The code pack stands apart from `arquivos`, so the loop above doesn't see it.
    if (now.codigo && folder.exists(fresh(now.codigo->nome))) names.push_back(now.codigo->nome);
    // The others keep the manifest's order. If the program can't be moved, the update stops before
    // another file has changed.
    std::ranges::stable_partition(names, [&](const std::string& name) { return name == program; });
    return names;
}

bool Installation::folder_stands_at(const std::string& name) const {
    return folder.exists(name) && folder.size_of(name) < 0;
}

// Only names from the old manifest are candidates, so files that the player added stay. They are
// checked again because installed_manifest() doesn't check names. With "a.zip" and "x/b.zip" both
// gone from the new release, only "a.zip" is deleted.
std::vector<std::string> Installation::to_delete() const {
    std::vector<std::string> names;
    for (const Value& one : before.list("arquivos")) {
        const std::string name = one.record().text("nome");
        if (updatable_name(name) && name.find('/') == name.npos && name != program && !now.lists(name))
            names.push_back(name);
    }
    return names;
}

// Stops at the first failed move and leaves the journal, so that a later call goes on with the
// files that still have a ".novo".
bool Installation::finish() const {
    namespace fs = std::filesystem;
    for (const std::string& name : to_move()) {
        std::error_code none;
        if (name == program)  // a download is no program yet
            fs::permissions(folder.full_path(fresh(name)),
                            fs::perms::owner_exec | fs::perms::group_exec | fs::perms::others_exec,
                            fs::perm_options::add, none);
        if (folder_stands_at(name) && !folder.rename(name, aside(name))) return false;
        if (!folder.rename(fresh(name), name)) return false;
        // The copy that mount_packs() set aside is dropped only once its replacement stands in
        // place.
        folder.remove(name + std::string(DAMAGED));
    }
    for (const std::string& name : to_delete()) folder.remove(name);
    // Ends the state that half_installed() reports, hence after everything else.
    return folder.rename(fresh(manifest_name), manifest_name);
}

// Waits of a second are pings, since `timeout` wants a console. Whether a file has moved is asked of the folder:
// some systems report a failed move as a success.
std::string Installation::restart_script(int process, bool again) const {
    std::vector<std::string> lines = {"@echo off", "cd /d \"%~dp0\"", ":espera"};
    auto line = [&]<class... A>(fmt::format_string<A...> text, A&&... values) {
        lines.push_back(fmt::format(text, std::forward<A>(values)...));
    };
    // tasklist also succeeds when no process matches, so find looks for the number in its output.
    // The loop goes on while it is found.
    line("tasklist /FI \"PID eq {}\" /NH 2>nul | find \"{}\" >nul", process, process);
    lines.insert(lines.end(), {"if not errorlevel 1 (", "  ping -n 2 127.0.0.1 >nul", "  goto espera", ")"});
    int count = 0;
    // Tries a move up to 30 times, about a second apart, then gives up and jumps to the end.
    // `count` gives each file labels of its own, such as m0 and ok0. The counter is raised on a
    // separate line because cmd fills in %n% when it parses a line.
    auto move = [&](std::string_view file) {
        const std::string name = replaced(std::string(file), "/", "\\");
        const int i = count++;
        line("set n=0");
        line(":m{}", i);
        line("if not exist \"{}.novo\" goto ok{}", name, i);
        line("move /y \"{}.novo\" \"{}\" >nul 2>&1", name, name);
        line("if not exist \"{}.novo\" goto ok{}", name, i);
        line("set /a n+=1");
        line("if %n% lss 30 (ping -n 2 127.0.0.1 >nul & goto m{})", i);
        line("goto fim");
        line(":ok{}", i);
    };
    for (const std::string& name : to_move()) {
        if (const size_t end = name.rfind('/'); end != name.npos) {
            const std::string parent = replaced(name.substr(0, end), "/", "\\");
            line("if not exist \"{}\\\" mkdir \"{}\"", parent, parent);
        }
        if (folder_stands_at(name)) {  // or the file would move into it
            const std::string there = replaced(name, "/", "\\");
            line("move \"{}\" \"{}\" >nul 2>&1", there, aside(there));
            // The trailing backslash asks for a folder. If it is still there, the script gives up
            // and the journal stays.
            line("if exist \"{}\\\" goto fim", there);
        }
        move(name);
    }
    // A failed move jumps past these lines, so old files are deleted only after all moves.
    for (const std::string& name : to_delete()) line("del /q \"{}\" >nul 2>&1", name);
    move(manifest_name);
    // Reached after success and failure alike, so the game starts again in both cases.
    line(":fim");
    line("start \"\" \"{}\"{}", program, again ? " --retomada=1" : "");
    // The bare goto ends the batch file while the rest of its line still runs, so the script can
    // delete itself without cmd looking for a next line.
    line("(goto) 2>nul & del \"%~f0\"");
    return join(lines, "\r\n") + "\r\n";
}

}  // namespace game
