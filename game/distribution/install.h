#pragma once
// Puts downloaded and checked files ("x.novo") into their places. Before the first one moves, the new manifest is
// written beside the installed one, as "versao_instalada.json.novo": as long as that is there, an installation has
// begun and has not ended, and the next start goes on with it. The program moves first, since its file may be held; the
// manifest moves last.
#include <string>
#include <string_view>
#include <vector>

#include "engine/files/signed.h"
#include "game/distribution/manifest.h"

namespace game {

inline constexpr std::string_view LOCAL_MANIFEST = "versao_instalada.json",
                                  ANDROID_MANIFEST = "versao_dados_android.json", NEW_FILE = ".novo";

bool half_installed(const Folder& folder);

struct Installation {
    Folder folder;
    std::string_view manifest_name = LOCAL_MANIFEST;
    std::string program = {};  // its file's name; empty: it is not among the files
    Manifest now = {};
    Record before = {};

    bool write_journal() const;
    void drop_journal() const { folder.remove(std::string(manifest_name) + std::string(NEW_FILE)); }
    // What the journal names; none where it cannot be read.
    static Result<Installation> found(Folder folder, std::string_view manifest_name, std::string program);

    // Reads every file that changed: what has neither arrived nor moved has to be fetched again.
    struct State {
        std::vector<FileEntry> missing;
        bool moved = false;  // at least one: the old release is no longer whole
    };
    State look(Hashing& progress) const;

    std::vector<std::string> to_move() const;    // that have a ".novo"
    std::vector<std::string> to_delete() const;  // beside the program, and no longer part of the release
    bool finish() const;                         // here and now; false where a file could not be moved
    // For Windows, where nobody replaces a running program: waits for its end, moves, and starts the game again.
    // `again`: the game learns that this was the second time.
    std::string restart_script(int process, bool again) const;
};

}  // namespace game
