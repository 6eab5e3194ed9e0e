#include "engine/audio/openal.h"

#ifdef _WIN32
#include <windows.h>

#include "engine/base/log.h"

namespace engine {

#define DEFINE(name) decltype(&::name) name = nullptr;
OPENAL_FUNCTIONS(DEFINE)

static bool load() {
    HMODULE library = LoadLibraryExW(L"OpenAL32.dll", nullptr,
                                     LOAD_LIBRARY_SEARCH_APPLICATION_DIR | LOAD_LIBRARY_SEARCH_SYSTEM32);
    if (!library) {
        complain("[som] OpenAL32.dll is not beside the program: the game stays silent");
        return false;
    }
    bool all = true;
    auto find = [&](auto& function, const char* name) {
        function = reinterpret_cast<std::remove_reference_t<decltype(function)>>(
            reinterpret_cast<void*>(GetProcAddress(library, name)));
        all = all && function;
    };
#define FIND(name) find(name, #name);
    OPENAL_FUNCTIONS(FIND)
    if (!all) complain("[som] OpenAL32.dll lacks functions: the game stays silent");
    return all;
}

bool openal_found() {
    static const bool found = load();
    return found;
}

}  // namespace engine
#else
bool engine::openal_found() { return true; }
#endif
