#pragma once
// Addresses and keys that the publisher of the game gives to the build: -DUPDATE_KEY=... and so on
// (game/CMakeLists.txt). An empty one switches off what needs it. Tests set their own.
#include <string>

namespace game {

struct BuildSettings {
    std::string update_key;  // checks the signature of update manifests
    // Of updates for phones, without a "/" at the end; desktops read theirs from a file.
    std::string android_server;
    std::string report_server;  // takes performance reports
    std::string server_list;    // of game servers, where no file beside the program names one
    static BuildSettings& get();
};

}  // namespace game
