/*
 * Finds the entry whose first path is asked for and gives its files, read from the pack folder or
 * made by the entry itself. The two are never mixed: one file that is absent or empty in the pack
 * sends the whole entry to its maker.
 */
#include "standin/maps/kit/made.h"

#include <algorithm>
#include <filesystem>
#include <fstream>

namespace standin {
namespace {

std::filesystem::path& pack() {
    static std::filesystem::path folder;
    return folder;
}

Bytes read(const std::filesystem::path& path) {
    std::error_code error;
    Bytes bytes(std::filesystem::is_regular_file(path, error) ? std::filesystem::file_size(path, error) : 0);
    std::ifstream(path, std::ios::binary)
        .read(reinterpret_cast<char*>(bytes.data()), std::streamsize(bytes.size()));
    return bytes;
}

}  // namespace

void read_made_from(std::string folder) { pack() = std::move(folder); }

std::vector<Bytes> files_of(const std::string& path) {
    for (const Entry& entry : entries()) {
        if (entry.paths.front() != path) continue;
        std::vector<Bytes> files;
        if (!pack().empty())
            for (const std::string& it : entry.paths) files.push_back(read(pack() / it));
        // With no pack folder set, files is empty and the entry makes its own.
        if (files.empty() || std::ranges::any_of(files, &Bytes::empty)) return entry.make();
        return files;
    }
    return {};
}

}  // namespace standin
