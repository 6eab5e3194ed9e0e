#include "engine/files/config_file.h"

#include <algorithm>

#include "engine/base/text.h"
#include "engine/files/file_tree.h"
#include "engine/files/value_text.h"

namespace engine {

namespace {

bool plain_name(std::string_view name) {
    return !name.empty() && std::all_of(name.begin(), name.end(), [](char c) {
        return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_' ||
               c == '-' || c == '.' || c == '/';
    });
}
std::string name_text(std::string_view name) { return plain_name(name) ? std::string(name) : quoted(name); }

// Reads a name up to the mark that ends it.
Result<std::string> read_name(std::string_view text, size_t& at, char end) {
    std::string name;
    if (text[at] == '"') {
        Result<Value> held = read_value(text, at);
        if (!held) return Error{held.why()};
        name = held->text();
        while (at < text.size() && text[at] == ' ') ++at;
    } else {
        size_t stop = text.find_first_of(std::string{end, '\n'}, at);
        if (stop == std::string_view::npos) stop = text.size();
        name = trimmed(text.substr(at, stop - at));
        at = stop;
    }
    if (at >= text.size() || text[at] != end) return Error{std::string("'") + end + "' is missing"};
    ++at;
    return name;
}

}  // namespace

Result<ConfigFile> ConfigFile::parse(std::string_view text) {
    ConfigFile file;
    Record* section = nullptr;
    size_t at = 0;
    auto broken = [&](const std::string& why) {
        auto line = std::count(text.begin(),
                               text.begin() + static_cast<std::ptrdiff_t>(std::min(at, text.size())), '\n') +
                    1;
        return Error{"line " + std::to_string(line) + ": " + why};
    };
    for (;;) {
        at = text.find_first_not_of(" \t\r\n", at);
        if (at == std::string_view::npos) return file;
        if (text[at] == ';') {  // a remark
            at = std::min(text.find('\n', at), text.size());
            continue;
        }
        if (text[at] == '[') {
            Result<std::string> name = read_name(text, ++at, ']');
            if (!name) return broken(name.why());
            Value& held = file.sections_[*name];
            if (held.empty()) held = Record();
            section = held.as<Record>();
        } else {
            Result<std::string> name = read_name(text, at, '=');
            if (!name) return broken(name.why());
            if (!section) return broken("a key stands before the first section");
            Result<Value> value = read_value(text, at);
            if (!value) return broken(value.why());
            (*section)[*name] = std::move(*value);
        }
        at = std::min(text.find_first_not_of(" \t\r", at), text.size());
        if (at < text.size() && text[at] != '\n') return broken("more text follows");
    }
}

std::string ConfigFile::text() const {
    std::string out;
    for (const auto& [name, section] : sections_) {
        if (!out.empty()) out += "\n";
        out += "[" + name_text(std::get<std::string>(name)) + "]\n";
        for (const auto& [key, value] : section.record())
            out += name_text(std::get<std::string>(key)) + "=" + write_value(value) + "\n";
    }
    return out;
}

Result<ConfigFile> ConfigFile::load(const std::string& path) {
    Result<std::string> text = UserFiles::read_text(path);
    if (!text) return Error{text.why()};
    return parse(*text);
}

bool ConfigFile::save(const std::string& path) const { return UserFiles::write_text(path, text()); }
void ConfigFile::save_later(const std::string& path, const std::string& copy) const {
    UserFiles::write_later(path, text(), copy);
}

void ConfigFile::set(std::string_view section, std::string_view key, Value value) {
    Value& held = sections_[section];
    if (held.empty()) held = Record();
    (*held.as<Record>())[key] = std::move(value);
}

const Value* ConfigFile::find(std::string_view section, std::string_view key) const {
    const Record* held = this->section(section);
    return held ? held->find(key) : nullptr;
}

Value ConfigFile::get(std::string_view section, std::string_view key, Value otherwise) const {
    const Value* held = find(section, key);
    return held ? *held : otherwise;
}

const Record* ConfigFile::section(std::string_view name) const {
    const Value* held = sections_.find(name);
    return held ? held->as<Record>() : nullptr;
}

std::vector<std::string> ConfigFile::sections() const {
    std::vector<std::string> names;
    for (const auto& [name, section] : sections_) names.push_back(std::get<std::string>(name));
    return names;
}

void ConfigFile::erase(std::string_view section, std::string_view key) {
    if (Value* held = const_cast<Value*>(sections_.find(section))) held->as<Record>()->erase(key);
}

}  // namespace engine
