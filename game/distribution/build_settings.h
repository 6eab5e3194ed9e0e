#pragma once
// Addresses and keys that whoever publishes the game gives to the build: -DUPDATE_KEY=... and so on (CMakeLists.txt of
// this folder's parent). Empty ones switch off what needs them. Tests put in their own.
#include <string>

namespace game {

struct BuildSettings {
    std::string update_key;  // opens the signature of update manifests
    std::string
        android_server;  // of updates for phones, without a "/" at the end; desktops read theirs from a file
    std::string report_server;  // takes performance reports
    std::string server_list;    // of game servers, where no file beside the program names one
    static BuildSettings& get();
};

}  // namespace game
