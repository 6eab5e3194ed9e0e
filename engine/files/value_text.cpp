/*
 * Turns a Value into readable text and back. write_value visits what the value holds with a
 * Writer, which appends to a single string and visits itself again for lists and records.
 * read_value descends through the text: the first character or word decides the kind, and brackets
 * lead back into the same method one level deeper. A failure leaves its reason in `why` and comes
 * back as false through the levels until read_value makes an Error of it. The names and the order
 * of numbers must agree between the two sides, or a value does not read back as it was.
 */
#include "engine/files/value_text.h"

#include <array>

#include "engine/base/text.h"

namespace engine {

namespace {

// --- writing ---------------------------------------------------------------------------------------------
struct Writer {
    std::string out;

    void number(bool v) { out += v ? "true" : "false"; }
    void number(int64_t v) { out += std::to_string(v); }
    void number(int32_t v) { out += std::to_string(v); }
    // Goes by way of int, as to_string does not take a std::byte.
    void number(std::byte v) { out += std::to_string(std::to_integer<int>(v)); }
    void number(double v) { out += real_text(v); }
    void number(float v) { out += real_text(v); }
    // Three numbers without brackets, so that vec3, vec3s and transform all come out as one flat
    // row.
    void number(Vec3 v) { number(v.x), out += ", ", number(v.y), out += ", ", number(v.z); }
    void number(Color c) { number(c.rgb()), out += ", ", number(c.a); }

    // Elements may be single numbers or things that number() spreads into several: two Vec3 make
    // six numbers with commas between them. An empty row gives `floats()`, which reads back as an
    // empty list.
    template <class Numbers>
    void call(const char* name, const Numbers& numbers) {
        out.append(name).append("(");
        bool first = true;
        for (const auto& n : numbers) {
            if (!std::exchange(first, false)) out += ", ";
            number(n);
        }
        out += ")";
    }

    void operator()(std::monostate) { out += "null"; }
    void operator()(bool v) { number(v); }
    void operator()(int64_t v) { number(v); }
    void operator()(double v) { number(v); }
    void operator()(const std::string& v) { out += quoted(v); }
    void operator()(IVec2 v) { call("ivec2", std::array{v.x, v.y}); }
    void operator()(Vec2 v) { call("vec2", std::array{v.x, v.y}); }
    void operator()(Vec3 v) { call("vec3", std::array{v}); }
    void operator()(Quat v) { call("quat", std::array{v.x, v.y, v.z, v.w}); }
    // Twelve numbers: the three basis vectors, then the origin from index 9 on, where Reader::call
    // looks for it.
    void operator()(const Transform& t) {
        call("transform", std::array{t.basis[0], t.basis[1], t.basis[2], t.origin});
    }
    void operator()(Color v) { call("color", std::array{v}); }
    void operator()(const Bytes& v) { call("bytes", v); }
    void operator()(const std::vector<float>& v) { call("floats", v); }
    void operator()(const std::vector<int32_t>& v) { call("wholes", v); }
    void operator()(const std::vector<Vec3>& v) { call("vec3s", v); }
    void operator()(const std::vector<Color>& v) { call("colors", v); }
    void operator()(const List& v) {
        out += "[";
        for (size_t i = 0; i < v.size(); ++i) {
            if (i) out += ", ";
            // The writer goes in as an lvalue, so what lies inside is appended to the same `out`.
            std::visit(*this, v[i].held());
        }
        out += "]";
    }
    void operator()(const Record& v) {
        out += "{";
        for (const auto& [key, value] : v) {
            // Only the first entry's key has this address, which tells whether a comma is due.
            // This needs the loop to bind to the entries themselves and not to copies.
            if (&key != &v.begin()->key) out += ", ";
            std::visit([&](const auto& k) { (*this)(k); }, key);
            out += ": ";
            std::visit(*this, value.held());
        }
        out += "}";
    }
};

// --- reading ---------------------------------------------------------------------------------------------
class Reader {
public:
    // `at` stays a reference to the caller's variable, which therefore shows how far the reading
    // got.
    Reader(std::string_view text, size_t& at) : text_(text), at_(at) {}

    std::string why;

    // Reads one value; `depth` counts the lists and records around it. `out` is set only when the
    // value is complete, and on false `why` holds the reason.
    bool value(Value& out, int depth) {
        char c = peek();
        if (c == '"') return text(out);
        if (c == '[' || c == '{') {
            // Bounds the recursion: a long run of '[' ends in an error instead of using up the
            // stack.
            if (depth >= kDeepestValue) return fail("too many lists inside each other");
            ++at_;
            return c == '[' ? list(out, depth + 1) : record(out, depth + 1);
        }
        std::string_view word = next_word();
        if (word.empty()) return fail("a value is missing");
        if (word == "null") return out = {}, true;
        if (word == "true" || word == "false") return out = word == "true", true;
        // Whole numbers are tried first, so that `3` stays an int64_t and only what is not whole,
        // like `1.0`, becomes a double.
        if (auto whole = read_whole(word)) return out = *whole, true;
        if (auto real = read_real(word)) return out = *real, true;
        if (!take('(')) return fail("unknown word '" + std::string(word.substr(0, 40)) + "'");
        return call(word, out);
    }

private:
    // Skips blanks and shows the next character without taking it. The end gives '\0', which a
    // text may also contain, so take() checks the position as well.
    char peek() {
        while (at_ < text_.size() && std::string_view(" \t\r\n").find(text_[at_]) != std::string_view::npos)
            ++at_;
        return at_ < text_.size() ? text_[at_] : '\0';
    }
    bool take(char c) { return peek() == c && at_ < text_.size() ? ++at_, true : false; }
    bool fail(std::string reason) { return why = std::move(reason), false; }

    // Signs and dots belong to a word, which keeps `-1.5e+3` in one piece. Any other character
    // ends it, so the word may be empty.
    std::string_view next_word() {
        peek();
        size_t begin = at_;
        auto belongs = [](char c) {
            return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '+' ||
                   c == '-' || c == '.';
        };
        while (at_ < text_.size() && belongs(text_[at_])) ++at_;
        return text_.substr(begin, at_ - begin);
    }

    // Starts on the opening quote and stops behind the closing one.
    bool text(Value& out) {
        std::string held;
        for (++at_; at_ < text_.size(); ++at_) {
            char c = text_[at_];
            if (c == '"') return ++at_, out = std::move(held), true;
            if (c == '\\' && ++at_ < text_.size()) {
                c = text_[at_];
                // Exactly one character follows the backslash, so `\01` is a zero byte and then a
                // 1. A character without a meaning of its own stands for itself, which covers the
                // quote and the backslash.
                c = c == 'n' ? '\n' : c == 't' ? '\t' : c == 'r' ? '\r' : c == '0' ? '\0' : c;
            }
            held += c;
        }
        return fail("a text does not end");
    }

    // A comma is asked for once there is an element, so `[1, 2,]` passes, while `[1 2]` and `[,]`
    // fail.
    bool list(Value& out, int depth) {
        List held;
        while (!take(']')) {
            if (!held.empty() && !take(',')) return fail("',' or ']' is missing");
            if (!held.empty() && take(']')) break;  // a comma behind the last one
            if (!value(held.emplace_back(), depth)) return false;
        }
        return out = std::move(held), true;
    }

    bool record(Value& out, int depth) {
        std::vector<Record::Entry> held;
        while (!take('}')) {
            if (!held.empty() && !take(',')) return fail("',' or '}' is missing");
            if (!held.empty() && take('}')) break;
            Value key;
            // A key is read as if at the deepest level already, so a list or record in its place
            // fails at once. Other kinds are read and then turned away below.
            if (!value(key, kDeepestValue)) return false;
            Record::Entry& entry = held.emplace_back();
            if (auto* text = key.as<std::string>())
                entry.key = std::move(*text);
            else if (auto* whole = key.as<int64_t>())
                entry.key = *whole;
            else
                return fail("a key is neither a text nor a whole number");
            if (!take(':')) return fail("':' is missing");
            if (!value(entry.value, depth)) return false;
        }
        return out = Record::of(std::move(held)), true;
    }

    // Collects all numbers up to the bracket as doubles, then lets the name and their count decide
    // what they make. A double holds every int32_t exactly, so whole numbers lose nothing on the
    // way.
    bool call(std::string_view name, Value& out) {
        std::vector<double> n;
        while (!take(')')) {
            if (!n.empty() && !take(',')) return fail("',' or ')' is missing");
            auto number = read_real(next_word());
            if (!number) return fail("a number is missing");
            n.push_back(*number);
        }
        auto f = [&](size_t i) { return static_cast<float>(n[i]); };
        auto vec3 = [&](size_t i) { return Vec3(f(i), f(i + 1), f(i + 2)); };
        auto color = [&](size_t i) { return Color{f(i), f(i + 1), f(i + 2), f(i + 3)}; };
        auto fits = [&](size_t count) { return n.size() == count; };
        // Must hold before the casts to smaller whole types, which are undefined for a double out
        // of range. NaN fails the comparisons too, and an empty row passes.
        auto all_between = [&](double low, double high) {
            return std::all_of(n.begin(), n.end(), [&](double x) { return x >= low && x <= high; });
        };
        // Makes a list of things that take so many numbers each.
        auto many = [&]<class T>(std::vector<T> held, size_t each, auto make) {
            // With three numbers each, six make two elements; seven leave a rest of 1 and fail.
            if (n.size() % each) return fail("numbers are missing in " + std::string(name));
            held.reserve(n.size() / each);
            for (size_t i = 0; i < n.size(); i += each) held.push_back(make(i));
            return out = std::move(held), true;
        };
        if (name == "ivec2" && fits(2) && all_between(-0x1p31, 0x1p31 - 1))
            return out = IVec2(n[0], n[1]), true;
        if (name == "vec2" && fits(2)) return out = Vec2(f(0), f(1)), true;
        if (name == "vec3" && fits(3)) return out = vec3(0), true;
        // The text has x, y, z, w, but the constructor takes w first.
        if (name == "quat" && fits(4)) return out = Quat(f(3), f(0), f(1), f(2)), true;
        if (name == "color" && fits(4)) return out = color(0), true;
        if (name == "transform" && fits(12))
            return out = Transform{{vec3(0), vec3(3), vec3(6)}, vec3(9)}, true;
        if (name == "bytes" && all_between(0, 255))
            return many(Bytes(), 1, [&](size_t i) { return static_cast<std::byte>(n[i]); });
        if (name == "wholes" && all_between(-0x1p31, 0x1p31 - 1))
            return many(std::vector<int32_t>(), 1, [&](size_t i) { return static_cast<int32_t>(n[i]); });
        if (name == "floats") return many(std::vector<float>(), 1, f);
        if (name == "vec3s") return many(std::vector<Vec3>(), 3, vec3);
        if (name == "colors") return many(std::vector<Color>(), 4, color);
        // A known name with a wrong count or a number out of range ends up here as well.
        return fail("'" + std::string(name.substr(0, 40)) + "' does not take these numbers");
    }

    std::string_view text_;
    size_t& at_;
};

}  // namespace

// Escapes just what Reader::text turns back; all other bytes, such as those of UTF-8, pass
// unchanged.
std::string quoted(std::string_view text) {
    std::string out = "\"";
    for (char c : text) {
        switch (c) {
            case '"': out += "\\\""; break;
            case '\\': out += "\\\\"; break;
            case '\n': out += "\\n"; break;
            case '\r': out += "\\r"; break;
            case '\t': out += "\\t"; break;
            case '\0': out += "\\0"; break;
            default: out += c;
        }
    }
    return out += "\"";
}

std::string write_value(const Value& value) {
    Writer writer;
    std::visit(writer, value.held());
    // A member is not moved by itself on return, so without the move the whole text would be
    // copied.
    return std::move(writer.out);
}

Result<Value> read_value(std::string_view text, size_t& at) {
    Value value;
    Reader reader(text, at);
    if (!reader.value(value, 0)) return Error{reader.why};
    return value;
}

Result<Value> read_value(std::string_view text) {
    size_t at = 0;
    Result<Value> value = read_value(text, at);
    // Blanks may follow the value, anything else may not: `1 2` is an error here, while the other
    // overload would stop behind the 1.
    if (value && !trimmed(text.substr(at)).empty()) return Error{"more text follows the value"};
    return value;
}

}  // namespace engine
