/*
 * Reads sectioned text into a record of records and writes it back in the same form. readable_part
 * does the parsing, and parse turns its first fault into an error; load and save add the user's
 * folder. Every value in sections_ is itself a Record: readable_part and set, which add sections,
 * see to that, and text and erase rely on it.
 */
#include "engine/files/config_file.h"

#include <algorithm>

#include "engine/base/text.h"
#include "engine/files/file_tree.h"
#include "engine/files/value_text.h"

namespace engine {

namespace {

// Any other name is quoted on writing. A bare key `a=b` would come back as the key `a`.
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
    std::string fault;
    ConfigFile file = readable_part(text, fault);
    if (!fault.empty()) return Error{fault};
    return file;
}

ConfigFile ConfigFile::readable_part(std::string_view text, std::string& fault) {
    ConfigFile file;
    // Points into file.sections_. It is taken anew at each heading, the one place where the parser
    // adds sections.
    Record* section = nullptr;
    size_t at = text.starts_with("\xEF\xBB\xBF") ? 3 : 0;  // some editors begin so
    // Reads a heading or an entry, from `at` to behind it; returns what is wrong with it.
    auto read_one = [&]() -> std::string {
        const bool heading = text[at] == '[';
        Result<std::string> name = read_name(text, at += heading, heading ? ']' : '=');
        // Cleared before the name is checked: keys under a broken heading are then reported, and
        // do not land in the section before it.
        if (heading) section = nullptr;
        if (!name) return name.why();
        if (!heading && !section) return "a key stands before the first section";
        // A heading has no value, but passes through the same check for leftover text on its line.
        Result<Value> value = heading ? Value() : read_value(text, at);
        if (!value) return value.why();
        at = std::min(text.find_first_not_of(" \t\r", at), text.size());
        if (at < text.size() && text[at] != '\n') return "more text follows";
        // A key that comes twice keeps its last value.
        if (!heading) return (*section)[*name] = std::move(*value), "";
        // A heading that comes again goes on with its section and keeps the entries read so far.
        Value& held = file.sections_[*name];
        if (held.empty()) held = Record();
        section = held.as<Record>();
        return "";
    };
    for (;;) {
        at = text.find_first_not_of(" \t\r\n", at);
        if (at == std::string_view::npos) return file;
        const size_t began = at;
        if (text[at] != ';') {  // a remark
            const std::string why = read_one();
            if (why.empty()) continue;
            const std::string_view before = text.substr(0, at);
            if (fault.empty())
                fault = "line " + std::to_string(std::ranges::count(before, '\n') + 1) + ": " + why;
        }
        // Goes on from the line where the entry began, not from where it failed. An unclosed quote
        // may have run over the lines below, and these still get their turn. Remarks are skipped
        // here too.
        at = std::min(text.find('\n', began), text.size());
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
// The text is made during the call, so later changes to this object do not reach the waiting
// write.
void ConfigFile::save_later(const std::string& path, const std::string& copy) const {
    UserFiles::write_later(path, text(), copy);
}

void ConfigFile::set(std::string_view section, std::string_view key, Value value) {
    Value& held = sections_[section];
    if (held.empty()) held = Record();
    (*held.as<Record>())[key] = std::move(value);
}

// The pointer leads into this object and should not be kept across changes to it.
const Value* ConfigFile::find(std::string_view section, std::string_view key) const {
    const Record* held = this->section(section);
    return held ? held->find(key) : nullptr;
}

// Returns a copy. A value that is present comes back as it is, even if its kind differs from that
// of `otherwise`.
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

// A section stays, and is still listed, after its last key has gone. The cast is allowed because
// this method is not const.
void ConfigFile::erase(std::string_view section, std::string_view key) {
    if (Value* held = const_cast<Value*>(sections_.find(section))) held->as<Record>()->erase(key);
}

}  // namespace engine
