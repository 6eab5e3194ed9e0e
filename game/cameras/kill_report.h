#pragma once
// Reports of suspicious kills, kept in the user's folder: the killer's way in the seconds before the kill. Nothing
// is sent.
#include "game/cameras/recorder.h"

namespace game {

struct KillReport {
    static constexpr std::string_view FILE = "denuncias.json";
    std::string who, weapon;
    bool headshot = false;
    std::string mode;
    History path;       // of the killer
    float death_t = 0;  // [s] of the recorder's clock at the death

    bool save() const;  // false: it could not be stored
};

}  // namespace game
