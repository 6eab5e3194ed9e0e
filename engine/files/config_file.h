#pragma once
// Sectioned key-value text, for settings, progress and the like. Values keep their kind.
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/result.h"
#include "engine/files/value.h"

namespace engine {

class ConfigFile {
public:
    static Result<ConfigFile> parse(std::string_view text);
    // Without the lines that cannot be read; `fault` tells the first of them.
    static ConfigFile readable_part(std::string_view text, std::string& fault);
    static Result<ConfigFile> load(const std::string& path);  // a path of the user's folder
    std::string text() const;
    bool save(const std::string& path) const;  // written beside the file, flushed, then renamed
    // Saves on another thread; several calls in a row make one write. The file that it replaces goes to `copy`, if
    // one is named.
    void save_later(const std::string& path, const std::string& copy = {}) const;

    void set(std::string_view section, std::string_view key, Value value);
    const Value* find(std::string_view section, std::string_view key) const;
    Value get(std::string_view section, std::string_view key, Value otherwise = {}) const;
    const Record* section(std::string_view name) const;
    std::vector<std::string> sections() const;
    void erase(std::string_view section, std::string_view key);
    void clear() { sections_.clear(); }

private:
    Record sections_;
};

}  // namespace engine
