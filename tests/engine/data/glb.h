/*
 * Splits a binary glTF file into its JSON text and its binary data, lets a test replace a piece of
 * the text, and joins both into a file again with the lengths worked out anew.
 */
#pragma once
// A binary glTF file taken apart, so that tests can change its text.
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <span>
#include <string>
#include <vector>

namespace engine {

struct Glb {
    std::string text, numbers;

    explicit Glb(std::span<const std::byte> file) {
        std::string all(reinterpret_cast<const char*>(file.data()), file.size());
        uint32_t length;
        // The file header takes 12 bytes and each chunk header 8, so the text starts at 20 and the
        // second chunk's data at 20 + length + 8.
        std::memcpy(&length, &all[12], 4);
        text = all.substr(20, length);
        numbers = all.substr(28 + length);
    }

    // False if the text holds no such piece.
    bool change(std::string_view from, std::string_view to) {
        size_t at = text.find(from);
        if (at == text.npos) return false;
        text.replace(at, from.size(), to);
        return true;
    }

    std::vector<std::byte> join() const {
        // Chunks must end on a multiple of four, and JSON is padded with spaces: 5 bytes get 3, 8
        // get none.
        std::string padded = text + std::string((4 - text.size() % 4) % 4, ' ');
        std::string all = "glTF";
        auto put = [&](uint32_t v) { all.append(reinterpret_cast<const char*>(&v), 4); };
        // 28 is the file header and the two chunk headers.
        put(2), put(uint32_t(28 + padded.size() + numbers.size()));
        put(uint32_t(padded.size())), put(0x4e4f534a);
        all += padded;
        put(uint32_t(numbers.size())), put(0x004e4942);
        all += numbers;
        auto* begin = reinterpret_cast<const std::byte*>(all.data());
        return {begin, begin + all.size()};
    }
};

}  // namespace engine
