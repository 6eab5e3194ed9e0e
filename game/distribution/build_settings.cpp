/*
 * Keeps one changeable set of settings, filled on the first call.
 */
#include "game/distribution/build_settings.h"

namespace game {

BuildSettings& BuildSettings::get() {
    static BuildSettings settings{UPDATE_KEY, ANDROID_UPDATE_SERVER, REPORT_SERVER, SERVER_LIST};
    return settings;
}

}  // namespace game
