/*
 * Turns JSON text into a Value and a Value back into JSON text. On reading, the parser reports one
 * part after the other to Builder, which keeps a stack of the lists and records still open; a
 * finished value goes into the innermost of them, or becomes the root when none is open. On
 * writing, Writer visits what a Value holds and calls itself for what lies inside, appending to
 * one string. Kinds that JSON does not know are written as texts or lists, so they come back as
 * those and not as the kind they were.
 */
#include "engine/files/json.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>

#include "engine/base/text.h"

namespace engine {

namespace {

// Puts values together as the parser meets their parts.
class Builder : public nlohmann::json::json_sax_t {
public:
    Value root;
    std::string why = "not JSON";

    bool null() override { return add({}); }
    bool boolean(bool v) override { return add(v); }
    bool number_integer(int64_t v) override { return add(v); }
    // Whole numbers without a minus sign arrive here. 9223372036854775807 stays whole; anything
    // above it does not fit int64_t and becomes a real, which may lose its last digits.
    bool number_unsigned(uint64_t v) override {
        return v <= INT64_MAX ? add(static_cast<int64_t>(v)) : add(static_cast<double>(v));
    }
    bool number_float(double v, const std::string&) override { return add(v); }
    bool string(std::string& v) override { return add(std::move(v)); }
    bool binary(binary_t&) override { return false; }
    // Kept until the value arrives; add then moves it into the new entry.
    bool key(std::string& v) override { return open_.back().key = std::move(v), true; }
    bool start_object(size_t) override { return open(true); }
    bool start_array(size_t) override { return open(false); }
    bool end_object() override { return close(); }
    bool end_array() override { return close(); }
    // False ends the parse, and read_json hands out `why` as the error.
    bool parse_error(size_t at, const std::string&, const nlohmann::detail::exception&) override {
        why = "not JSON from byte " + std::to_string(at) + " on";
        return false;
    }

private:
    struct Open {
        bool record = false;
        std::string key;  // of the value that comes next
        std::vector<Record::Entry> entries;
        List items;
    };

    bool add(Value v) {
        if (open_.empty()) return root = std::move(v), true;
        Open& in = open_.back();
        if (in.record)
            in.entries.push_back({std::move(in.key), std::move(v)});
        else
            in.items.push_back(std::move(v));
        return true;
    }
    // With 64 open already the next one is refused, so a text full of opening brackets cannot grow
    // the stack without end.
    bool open(bool record) {
        if (open_.size() >= kDeepestValue) return why = "too many lists inside each other", false;
        open_.emplace_back().record = record;
        return true;
    }
    // Taken off the stack before add, so that the finished value lands in the one around it.
    // Record::of keeps the last of equal keys: {"a":1,"a":2} gives 2.
    bool close() {
        Open done = std::move(open_.back());
        open_.pop_back();
        return add(done.record ? Value(Record::of(std::move(done.entries))) : Value(std::move(done.items)));
    }

    std::vector<Open> open_;
};

void write_text(std::string& out, std::string_view text) {
    out += '"';
    for (size_t at = 0; at < text.size();) {
        char32_t c = next_letter(text, at);
        if (c == '"' || c == '\\')
            out += '\\', out += static_cast<char>(c);
        else if (c == '\n')
            out += "\\n";
        else if (c < 0x20 || c == 0x7f)
            out += fmt::format("\\u{:04x}", static_cast<uint32_t>(c));
        else
            append_letter(out, c);
    }
    out += '"';
}

struct Writer {
    std::string out;
    JsonStyle style;
    bool sorted;
    int depth = 0;

    void line() {
        if (style == JsonStyle::indented) out.append("\n").append(static_cast<size_t>(depth) * 2, ' ');
    }

    // Without items it gives "[]" or "{}" on one line, since `first` is then still true at the
    // end. The depth falls before the last line break, which puts the closing bracket under the
    // line that opened the group.
    template <class Items, class Write>
    void group(char open, char close, const Items& items, Write write) {
        out += open;
        ++depth;
        bool first = true;
        for (const auto& item : items) {
            if (!std::exchange(first, false)) out += ',';
            line();
            write(item);
        }
        --depth;
        if (!first) line();
        out += close;
    }

    template <class... T>
    void point(T... parts) {  // "(1.5, 0, -3)"
        out += '"';
        // "(" before the first part, ", " before those that follow.
        const char* before = "(";
        ((out += std::exchange(before, ", ") + fmt::format("{}", parts)), ...);
        out += ")\"";
    }

    void operator()(std::monostate) { out += "null"; }
    void operator()(bool v) { out += v ? "true" : "false"; }
    void operator()(int64_t v) { out += std::to_string(v); }
    void operator()(int32_t v) { out += std::to_string(v); }
    void operator()(std::byte v) { out += std::to_string(std::to_integer<int>(v)); }
    // JSON has no word for infinity or for what is not a number.
    void operator()(double v) { out += std::isfinite(v) ? real_text(v) : "null"; }
    void operator()(float v) { out += std::isfinite(v) ? real_text(v) : "null"; }
    void operator()(const std::string& v) { write_text(out, v); }
    void operator()(IVec2 v) { point(v.x, v.y); }
    void operator()(Vec2 v) { point(v.x, v.y); }
    void operator()(Vec3 v) { point(v.x, v.y, v.z); }
    void operator()(Quat v) { point(v.x, v.y, v.z, v.w); }
    void operator()(Color v) { point(v.r, v.g, v.b, v.a); }
    void operator()(const Transform& t) {
        (*this)(std::vector<Vec3>{t.basis[0], t.basis[1], t.basis[2], t.origin});
    }
    void operator()(const Value& v) { std::visit(*this, v.held()); }
    template <class T>
    void operator()(const std::vector<T>& items) {
        group('[', ']', items, [&](const T& item) { (*this)(item); });
    }
    void operator()(const Record& record) {
        std::vector<std::pair<std::string, const Value*>> entries;
        // JSON knows only texts as keys, so 7 becomes "7". The values are pointed at, not copied.
        // Sorting goes by text, which puts "10" before "9".
        for (const auto& [key, value] : record) {
            auto* text = std::get_if<std::string>(&key);
            entries.emplace_back(text ? *text : std::to_string(std::get<int64_t>(key)), &value);
        }
        if (sorted)
            std::stable_sort(entries.begin(), entries.end(),
                             [](auto& a, auto& b) { return a.first < b.first; });
        group('{', '}', entries, [&](const auto& entry) {
            write_text(out, entry.first);
            out += style == JsonStyle::indented ? ": " : ":";
            (*this)(*entry.second);
        });
    }
};

}  // namespace

Result<Value> read_json(std::string_view text) {
    Builder builder;
    if (!nlohmann::json::sax_parse(text, &builder)) return Error{builder.why};
    return std::move(builder.root);
}

std::string write_json(const Value& value, JsonStyle style, bool sorted_keys) {
    Writer writer{{}, style, sorted_keys};
    writer(value);
    return std::move(writer.out);
}

}  // namespace engine
