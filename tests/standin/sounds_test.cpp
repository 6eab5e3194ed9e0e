/*
 * Measures the pack's sounds against what the manifest asks for in words. The texts of a row are
 * searched for length, peak and attack, and those numbers become limits for each of its wav files.
 * A separate test leaves the rows aside and compares the loudness of footsteps with that of guns,
 * by fixed file names.
 */
#include <gtest/gtest.h>

#include <regex>
#include <set>

#include "engine/base/math.h"
#include "engine/data/sound.h"
#include "standin/synth/signal.h"
#include "tests/standin/manifest.h"

namespace {

using namespace engine;
using namespace standin_test;

// An empty read counts as a missing file, which is forgiven where row.first is 0.
TEST(StandinPack, HoldsAllThatIsAskedFor) {
    for (const Row& row : manifest())
        for (const std::string& file : row.files)
            EXPECT_TRUE(row.first == 0 || !read_made(file).empty()) << file << ": " << row.expected;
}

TEST(StandinPack, SoundsAreAsLongAndLoudAsTheirRowsAsk) {
    const std::regex hands("/(recarga|curas)/|pegar_|bau_|colete_placa|passaros");
    // "0.5 to 1.2 s" fills both groups; "0.8 s" leaves the second unmatched, and the one number
    // then serves as both ends.
    std::regex length_text("([0-9.]+)(?: to ([0-9.]+))? s\\b"), soft_text("peak ([0-9]+) dB below");
    for (const Row& row : manifest()) {
        std::smatch length;
        if (row.kind != "sound" || row.expected.starts_with("Door") ||
            !std::regex_search(row.expected, length, length_text))
            continue;
        double shortest = std::stod(length[1]), longest = length[2].matched ? std::stod(length[2]) : shortest;
        std::smatch below;
        const bool soft = std::regex_search(row.expected, below, soft_text);
        const double loudest = soft ? double(from_db(-std::stof(below[1]))) : 1;
        const bool from_afar = row.expected.starts_with("The same shot");  // as soft as its gun asks
        bool shot = row.expected.find("attack in the first 5 ms") != std::string::npos;
        std::set<std::vector<int16_t>> variants;
        for (const std::string& file : row.files) {
            std::vector<std::byte> bytes = read_made(file);
            // Missing files are the business of the test above, so they are passed over here.
            if (bytes.empty() || !file.ends_with(".wav")) continue;
            Result<Sound> sound = read_sound(bytes);
            ASSERT_TRUE(sound) << file << ": " << sound.why();
            EXPECT_TRUE(sound->channels == 1 || file.find("/musica/") != std::string::npos) << file;
            EXPECT_TRUE(sound->rate == 22050 || sound->rate == 44100) << file;
            // With 15 percent of slack, "0.5 to 1.2 s" accepts lengths between 0.425 and 1.38 s.
            // "or more" lifts the upper limit.
            EXPECT_GT(sound->seconds(), 0.85 * shortest) << file;
            bool open_ended = row.expected.find("or more") != std::string::npos;
            EXPECT_TRUE(open_ended || sound->seconds() < 1.15 * longest) << file;

            int peak = 0;
            for (int16_t v : sound->samples) peak = std::max(peak, std::abs(int(v)));
            // A magazine is not as loud as the gun that it goes into.
            const bool step = file.find("/passos/") != file.npos;
            // The first match wins: handling, then steps, then the row's own peak. At 0.3 the peak
            // must lie between 8700 and 9831.
            const double full = std::regex_search(file, hands) ? 0.3 : step ? 0.5 : loudest;
            EXPECT_GT(peak, step || from_afar ? 300 : full * 29000) << file;
            // The extra 1 admits -32768, whose size is one more than 32767.
            EXPECT_LE(peak, full * 32767 + 1) << file;
            // Finds the first sample at half the peak; the peak itself ends the search at the
            // latest. For a shot it must come within 5 ms, which is rate / 200, or 220 samples at
            // 44100.
            size_t rise = 0;
            while (std::abs(int(sound->samples[rise])) < peak / 2) ++rise;
            EXPECT_TRUE(!shot || rise < size_t(sound->rate / 200)) << file;
            // Variants are compared within their row, sample by sample.
            EXPECT_TRUE(variants.insert(sound->samples).second) << file << " repeats another variant";
        }
    }
}

// A file that cannot be read fails the test and is then measured as an empty signal.
double loudness_of(const std::string& file) {
    const Result<Sound> sound = read_sound(read_made(file));
    EXPECT_TRUE(sound) << file;
    standin::Signal s;
    for (int16_t v : sound ? sound->samples : std::vector<int16_t>()) s.push_back(float(v) / 32768);
    return standin::loudness(s);
}

// The game plays a stranger's steps 10 dB louder than they are, so that one hears them come.
TEST(StandinPack, StepsNeverDrownGunsAndSoftGroundIsSoftest) {
    double softest_gun = 0;
    for (const char* gun : {"ak47", "m4a1", "scar", "mp5", "pistola"})
        softest_gun = std::min(softest_gun, loudness_of("assets/sounds/armas/" + std::string(gun) + ".wav"));
    for (int i = 0; i < 8; ++i) {
        auto run = [&](const std::string& on) {
            return loudness_of("assets/sounds/passos/" + on + "_corre_" + std::to_string(i) + ".wav");
        };
        // The 12 covers the 10 dB that the game adds and leaves 2 to spare.
        EXPECT_LT(run("metal"), softest_gun - 12) << i;
        EXPECT_LT(run("concreto"), run("metal") + 0.5) << i;
        // Together with the line above, this puts grass more than 2.5 below metal.
        EXPECT_LT(run("grama"), run("concreto") - 3) << i;
    }
}

}  // namespace
