/*
 * Writes short WAV files into a pack under the test's folder and mounts that pack, so lookups by
 * name find real files. Resources are forgotten before and after each test, so a sound cached from
 * one pack can't answer for the next.
 */
#pragma once
// Short recordings under the names that a test asks for.
#include <fstream>
#include <string_view>

#include "engine/data/sound.h"
#include "engine/scene/resources.h"
#include "tests/game/core/core_test.h"

namespace game {

class RecordingsTest : public CoreTest {
protected:
    RecordingsTest() { forget_resources(); }
    ~RecordingsTest() override {
        Files::unmount_all();
        forget_resources();
    }
    // "passos/grama_0", ...; its length tells them apart.
    void record(std::initializer_list<std::string_view> ids, float seconds = 0.5f) {
        for (std::string_view id : ids) {
            Sound sound;
            sound.samples.assign(static_cast<size_t>(seconds * static_cast<float>(sound.rate)), 1000);
            std::filesystem::path path = folder / "pack/assets/sounds" / (std::string(id) + ".wav");
            std::filesystem::create_directories(path.parent_path());
            auto bytes = write_wav(sound);
            std::ofstream(path, std::ios::binary)
                .write(reinterpret_cast<const char*>(bytes.data()),
                       static_cast<std::streamsize>(bytes.size()));
        }
        // Unmounting first leaves the pack mounted once, however often record() is called.
        Files::unmount_all();
        Files::mount((folder / "pack").string());
    }
};

}  // namespace game
