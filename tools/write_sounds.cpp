// write_sounds FOLDER: every sound that the game makes in code, as a WAV file.
#include <filesystem>
#include <fstream>
#include <iostream>

#include "engine/tree/game.h"
#include "tools/gallery/sounds.h"

int main(int count, char** words) {
    // The comma operator prints the message and yields the exit code: 2 for wrong usage, 1 for a
    // failed write.
    if (count != 2) return std::cerr << "write_sounds FOLDER\n", 2;
    engine::Game game;
    engine::Game::Use use(game);
    std::filesystem::create_directories(words[1]);
    for (const auto& [name, sound] : gallery::sounds_made_in_code()) {
        std::filesystem::path path = std::filesystem::path(words[1]) / (name + ".wav");
        auto bytes = engine::write_wav(*sound);
        std::ofstream out(path, std::ios::binary);
        out.write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size()));
        // Flushing here brings out errors that the destructor would swallow, and a file that
        // failed to open ends up here too. Sounds written before the failure stay in the folder.
        if (!out.flush()) return std::cerr << "write_sounds: cannot write " << path << '\n', 1;
        std::cout << path.string() << '\n';
    }
}
