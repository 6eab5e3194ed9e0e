#pragma once
// What the settings service keeps in a Game; only for its own files.
#include <optional>
#include <utility>
#include <vector>

#include "engine/tree/timing.h"
#include "game/core/settings.h"

namespace game {

Record default_settings();  // every key, in the order of the file

struct SettingsState : System {
    ~SettingsState() override;
    void frame_end(float) override;

    Record values = default_settings();
    bool loaded = false;
    bool changed = false;  // since the file was written
    bool applying = false;
    bool apply_again = false;  // a subscriber has changed a setting
    std::string what_changed;  // a key; empty: many
    Ref<GameSettings> service;
    Signal<std::string_view> notify;
    std::optional<std::pair<int64_t, int64_t>> window;  // mode and resolution, as last applied

    struct Lit {
        std::weak_ptr<Environment> environment;
        Ref<SunLight> sun;
        bool has_sun;
    };
    std::vector<Lit> environments;

    static SettingsState& get();  // of the current game; reads the file at the first call
};

}  // namespace game
