/*
 * Collects what can be made: each Asset puts its paths, its source name and its make function into
 * one sorted list, without calling make.
 */
#include "standin/kit/assets.h"

#include <algorithm>
#include <filesystem>

namespace standin {
namespace {

// Inside a function because global Assets in many files add to it in no fixed order; the first one
// creates it.
std::vector<Entry>& list() {
    static std::vector<Entry> entries;
    return entries;
}

// "guns/ak47" of ".../standin/guns/ak47.cpp".
std::string source_of(const char* file) {
    std::filesystem::path path(file);
    return (path.parent_path().filename() / path.stem()).generic_string();
}

}  // namespace

Asset::Asset(std::string path, std::function<Bytes()> make, const char* file)
    : Asset(
          std::vector<std::string>{std::move(path)},
          [make = std::move(make)] { return std::vector<Bytes>{make()}; }, file) {}

Asset::Asset(std::vector<std::string> paths, std::function<std::vector<Bytes>()> make, const char* file) {
    Entry entry{source_of(file), std::move(paths), std::move(make)};
    auto later = [](const Entry& a, const Entry& b) { return a.paths < b.paths; };
    // Kept sorted on insertion, so that order doesn't matter.
    list().insert(std::upper_bound(list().begin(), list().end(), entry, later), std::move(entry));
}

const std::vector<Entry>& entries() { return list(); }

}  // namespace standin
