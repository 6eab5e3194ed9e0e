#pragma once
// Puts downloaded and checked files ("x.novo") into their places. Before the first one moves, the new manifest is
// written beside the installed one, as "versao_instalada.json.novo": while that file exists, an installation has
// begun and has not ended, and the next start goes on with it. The program moves first, since another process may
// hold its file; the manifest moves last.
#include <string>
#include <string_view>
#include <vector>

#include "engine/files/signed.h"
#include "game/distribution/manifest.h"

namespace game {

inline constexpr std::string_view LOCAL_MANIFEST = "versao_instalada.json",
                                  ANDROID_MANIFEST = "versao_dados_android.json", NEW_FILE = ".novo",
                                  DAMAGED = ".danificado";  // set aside until it comes again

// What runs, for a report: "PLAXENTOR v2.00 (2701021140)", or the day on which it was built where no release was installed.
std::string installed_release();

bool half_installed(const Folder& folder);
// What to tell the player where so many bytes could not be written; "" while the disk has room for them.
std::string full_disk(const Folder& folder, int64_t bytes);

struct Installation {
    Folder folder;
    std::string_view manifest_name = LOCAL_MANIFEST;
    std::string program = {};  // its file's name; empty: it is not among the files
    Manifest now = {};
    Record before = {};

    bool write_journal() const;
    void drop_journal() const { folder.remove(std::string(manifest_name) + std::string(NEW_FILE)); }
    // Goes on with another release. Files of two lie there by now, so that each has to be looked at; false when that
    // can't be noted down.
    bool turn_to(Manifest another);
    // The installation that the journal names; none where it cannot be read.
    static Result<Installation> found(Folder folder, std::string_view manifest_name, std::string program);

    // Reads every changed file: those that have neither arrived nor moved must be fetched again.
    struct State {
        std::vector<FileEntry> missing;
        bool moved = false;  // at least one file has moved: the old release is no longer whole
    };
    State look(Hashing& progress) const;

    std::vector<std::string> to_move() const;              // files that have a ".novo"
    bool folder_stands_at(const std::string& name) const;  // which a file takes: it moves to "x.velho", whole
    std::vector<std::string> to_delete() const;  // beside the program, and no longer part of the release
    bool finish() const;                         // in this process; false when a file could not be moved
    // For Windows, where a running program cannot be replaced: a script waits for its end, moves the files and
    // starts the game again. `again`: tells the game that this was the second time.
    std::string restart_script(int process, bool again) const;
};

}  // namespace game
