// standin OUTPUT_FOLDER [words...]: makes the stand-in asset pack, or only the assets whose path holds one of
// the words. "source=guns/ak47" takes the assets of standin/guns/ak47.cpp; "made=FOLDER" tells of a pack that holds all
// that these are made of.
#include <atomic>
#include <filesystem>
#include <fstream>

#include "engine/base/clock.h"
#include "engine/base/jobs.h"
#include "engine/base/log.h"
#include "standin/kit/assets.h"
#include "standin/maps/kit/made.h"

namespace {

using namespace standin;

bool wanted(const Entry& entry, const std::vector<std::string>& words) {
    if (words.empty()) return true;
    for (const std::string& word : words) {
        if (word == "source=" + entry.source) return true;
        for (const std::string& path : entry.paths)
            if (path.find(word) != std::string::npos) return true;
    }
    return false;
}

// Written beside its place and renamed, so that a game that runs never reads half a file.
bool write(const std::filesystem::path& path, const Bytes& bytes) {
    std::error_code error;
    std::filesystem::create_directories(path.parent_path(), error);
    std::filesystem::path beside = path;
    beside += ".new";
    {
        std::ofstream file(beside, std::ios::binary);
        file.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
        if (!file.flush()) return false;
    }
    std::filesystem::rename(beside, path, error);
    return !error;
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 2) {
        complain("standin OUTPUT_FOLDER [words...]");
        return 2;
    }
    std::filesystem::path folder = arguments[1];
    std::vector<std::string> words(arguments + 2, arguments + count);
    std::erase_if(words, [](const std::string& word) {
        const bool told = word.starts_with("made=");
        if (told) read_made_from(word.substr(5));
        return told;
    });
    std::vector<const Entry*> chosen;
    for (const Entry& entry : entries())
        if (wanted(entry, words)) chosen.push_back(&entry);

    int64_t started = Clock::milliseconds();
    std::atomic<int> failures = 0;
    Jobs::each(chosen.size(), [&](size_t i) {
        const Entry& entry = *chosen[i];
        int64_t begun = Clock::milliseconds();
        std::vector<Bytes> files = entry.make();
        for (size_t k = 0; k < entry.paths.size(); ++k) {
            if (k < files.size() && !files[k].empty() && write(folder / entry.paths[k], files[k])) continue;
            complain("{} could not be made", entry.paths[k]);
            ++failures;
        }
        if (!words.empty()) say("{:6} ms  {}", Clock::milliseconds() - begun, entry.paths[0]);
    });
    say("{} assets in {:.1f} s", chosen.size(), static_cast<double>(Clock::milliseconds() - started) / 1000);
    return failures ? 1 : 0;
}
