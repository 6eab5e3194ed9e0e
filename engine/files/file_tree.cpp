/*
 * Reads packaged files through PhysicsFS and holds the rule for paths that the user's folder
 * shares. Calls that take a path within the tree check it with plain_path first, then let started
 * bring the library up on first use. The three ways of reading share read_all, which differs only
 * in the container it fills and the most it takes. Nothing is found until mount has added a folder
 * or pack.
 */
#include "engine/files/file_tree.h"

#include <physfs.h>

#include <algorithm>

#include "engine/base/text.h"
#include "engine/files/beginning.h"

namespace engine {

namespace {

// The name of a file or folder that every system takes as it stands. Windows refuses some letters and the names
// of old devices, whatever their ending, and loses a dot or a space at the end.
bool plain_name(std::string_view name) {
    if (name.empty()) return true;  // behind the last "/"
    constexpr std::string_view kLetters = "\\:<>\"|?*";
    auto refused = [&](char c) {
        // The cast keeps bytes of UTF-8 letters from counting as negative and so as control
        // characters.
        return static_cast<unsigned char>(c) < ' ' || std::ranges::count(kLetters, c);
    };
    // The test for a dot at the end also refuses "." and "..", which keeps a path from climbing
    // out of its folder.
    if (std::ranges::any_of(name, refused) || name.back() == '.' || name.back() == ' ') return false;
    // Windows looks only at the part before the first dot: "nul.tar.gz" is tested as "nul", and
    // "con .txt" as "con".
    const std::string stem = to_lower(trimmed(name.substr(0, name.find('.'))));
    // Refuses "com1" to "com9" and the same for "lpt"; "com", "com10" and "common" pass.
    if (stem.starts_with("com") || stem.starts_with("lpt"))
        return stem.size() != 4 || stem[3] < '1' || stem[3] > '9';
    constexpr std::string_view kDevices[] = {"con", "prn", "aux", "nul", "conin$", "conout$"};
    return std::ranges::find(kDevices, stem) == std::end(kDevices);
}

bool started() {
    // Runs once, even with several threads. A failed start is remembered and not tried again.
    static const bool ok = [] {
        if (!PHYSFS_init(nullptr)) return false;
        PHYSFS_permitSymbolicLinks(1);  // developers link their asset folders
        return true;
    }();
    return ok;
}

// Has to follow the failed call directly, as asking for the code also clears it.
std::string reason() { return PHYSFS_getErrorByCode(PHYSFS_getLastErrorCode()); }

template <class Held>
Result<Held> read_all(std::string_view path, size_t most = SIZE_MAX) {
    if (!plain_path(path)) return Error{"refused path " + std::string(path)};
    PHYSFS_File* file = started() ? PHYSFS_openRead(std::string(path).c_str()) : nullptr;
    if (!file) return Error{std::string(path) + ": " + reason()};
    // A pack may claim any length for a file: only what comes is kept.
    constexpr size_t kPiece = 16 << 20;
    const auto length = std::min(size_t(std::max<PHYSFS_sint64>(PHYSFS_fileLength(file), 0)), most);
    Held held;
    while (held.size() < length) {
        // The first piece is at most 16 MiB, later ones at most as large as what has already come.
        // 100 MiB arrive as 16, 16, 32 and 36, so a false length costs little memory before the
        // read fails.
        const size_t before = held.size(), wanted = std::min(length - before, std::max(kPiece, before));
        held.resize(before + wanted);
        const PHYSFS_sint64 got = PHYSFS_readBytes(file, held.data() + before, wanted);
        // Both a short read and the -1 of an error end here.
        if (got == PHYSFS_sint64(wanted)) continue;
        PHYSFS_close(file);
        return Error{std::string(path) + ": ends too early"};
    }
    PHYSFS_close(file);
    return held;
}

}  // namespace

bool plain_path(std::string_view path) {
    if (path.empty() || path.front() == '/') return false;
    // `at` may equal the size: after a trailing "/" one more, empty name is looked at, and then
    // the loop ends.
    for (size_t at = 0; at <= path.size();) {
        size_t end = std::min(path.find('/', at), path.size());
        if (!plain_name(path.substr(at, end - at))) return false;
        at = end + 1;
    }
    return true;
}

bool Files::mount(const std::string& folder_or_pack, bool replaces) {
    // The last argument of PHYSFS_mount means "append", hence the negation: `replaces` puts the
    // mount in front of the earlier ones.
    return started() && PHYSFS_mount(folder_or_pack.c_str(), nullptr, !replaces);
}

void Files::unmount_all() {
    if (!started()) return;
    char** mounted = PHYSFS_getSearchPath();
    // The list is the library's copy, so unmounting does not disturb the walk; it has to be freed.
    for (char** path = mounted; path && *path; ++path) PHYSFS_unmount(*path);
    PHYSFS_freeList(mounted);
}

bool Files::exists(std::string_view path) {
    return plain_path(path) && started() && PHYSFS_exists(std::string(path).c_str());
}

int64_t Files::length(std::string_view path) {
    PHYSFS_Stat stat{};
    if (!exists(path) || !PHYSFS_stat(std::string(path).c_str(), &stat)) return 0;
    // PhysicsFS gives -1 for a size it does not know, which becomes 0.
    return std::max<int64_t>(stat.filesize, 0);
}

Result<Bytes> Files::read(std::string_view path) { return read_all<Bytes>(path); }
Result<Bytes> read_beginning(std::string_view path, size_t most) { return read_all<Bytes>(path, most); }
Result<std::string> Files::read_text(std::string_view path) { return read_all<std::string>(path); }

std::vector<std::string> Files::list(std::string_view folder) {
    std::vector<std::string> names;
    std::string base(folder);
    if ((!base.empty() && !plain_path(base)) || !started()) return names;
    char** found = PHYSFS_enumerateFiles(base.c_str());
    for (char** name = found; name && *name; ++name) {
        PHYSFS_Stat stat;
        bool is_folder =
            PHYSFS_stat((base + "/" + *name).c_str(), &stat) && stat.filetype == PHYSFS_FILETYPE_DIRECTORY;
        names.push_back(std::string(*name) + (is_folder ? "/" : ""));
    }
    PHYSFS_freeList(found);
    std::sort(names.begin(), names.end());
    return names;
}

}  // namespace engine
