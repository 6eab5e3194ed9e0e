#include "engine/base/alone.h"

#ifdef _WIN32
#include <share.h>
#else
#include <sys/file.h>
#endif

namespace engine {

std::FILE* open_alone(const std::filesystem::path& path) {
#ifdef _WIN32
    return _wfsopen(path.c_str(), L"a", _SH_DENYWR);
#else
    // "e": programs that this one starts don't hold it as well, such as the next game after an update.
    std::FILE* file = std::fopen(path.c_str(), "ae");
    if (!file || flock(fileno(file), LOCK_EX | LOCK_NB) == 0) return file;
    std::fclose(file);
    return nullptr;
#endif
}

}  // namespace engine
