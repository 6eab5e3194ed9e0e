#pragma once
// Values that keep their kind through files, caches and messages.
#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "engine/base/bytes.h"
#include "engine/base/math.h"

namespace engine {

class Value;
using List = std::vector<Value>;

inline constexpr int kDeepestValue = 64;  // lists and records inside each other; readers refuse more

// A record with its keys in the order in which they were added; keys are texts or whole numbers. Keys are
// searched one after the other, which suits records of up to some hundred entries.
class Record {
public:
    using Key = std::variant<std::string, int64_t>;
    struct Entry;  // {key, value}

    Record();
    Record(const Record&);
    Record(Record&&) noexcept;
    Record& operator=(const Record&);
    Record& operator=(Record&&) noexcept;
    ~Record();

    Value& operator[](std::string_view key);  // adds it when missing
    Value& operator[](int64_t key);
    const Value* find(std::string_view key) const;
    const Value* find(int64_t key) const;  // also as text ("7"), which is how JSON keeps it
    bool has(std::string_view key) const { return find(key) != nullptr; }
    bool erase(std::string_view key);
    void clear();
    size_t size() const;
    bool empty() const { return size() == 0; }
    const Entry* begin() const;
    const Entry* end() const;
    Entry* begin();
    Entry* end();
    bool operator==(const Record&) const;
    static Record of(std::vector<Entry> entries);  // of equal keys the last one stays

    // Reads with a fallback where the key is missing or of another kind.
    bool flag(std::string_view key, bool otherwise = false) const;
    int64_t whole(std::string_view key, int64_t otherwise = 0) const;  // a whole real counts
    double real(std::string_view key, double otherwise = 0) const;     // a whole number counts
    std::string text(std::string_view key, std::string_view otherwise = {}) const;
    const List& list(std::string_view key) const;  // an empty one where it is missing
    const Record& record(std::string_view key) const;

private:
    std::vector<Entry> entries_;
};

template <class T>
concept WholeKind = std::integral<T> && !std::same_as<T, bool>;

class Value {
public:
    // Files and messages hold a kind as its place in this list: new kinds go to the end.
    using Held = std::variant<std::monostate, bool, int64_t, double, std::string, IVec2, Vec2, Vec3, Quat,
                              Transform, Color, List, Record, Bytes, std::vector<float>, std::vector<int32_t>,
                              std::vector<Vec3>, std::vector<Color>>;

    Value();  // the bodies stand in the source: copying 18 kinds is much to compile in every file
    Value(const Value&);
    Value(Value&&) noexcept;
    Value& operator=(const Value&);
    Value& operator=(Value&&) noexcept;
    ~Value();

    template <std::same_as<bool> T>  // a template, since otherwise every pointer would turn into a flag
    Value(T v) : Value(Flag{v}) {}
    template <WholeKind T>
    Value(T v) : Value(Whole{static_cast<int64_t>(v)}) {}
    Value(float v);
    Value(double v);
    Value(const char* v);
    Value(std::string_view v);
    Value(std::string v);
    Value(IVec2 v);
    Value(Vec2 v);
    Value(Vec3 v);
    Value(Quat v);
    Value(const Transform& v);
    Value(Color v);
    Value(List v);
    Value(Record v);
    Value(Bytes v);
    Value(std::vector<float> v);
    Value(std::vector<int32_t> v);
    Value(std::vector<Vec3> v);
    Value(std::vector<Color> v);

    bool empty() const { return held_.index() == 0; }
    template <class T>
    const T* as() const {
        return std::get_if<T>(&held_);
    }
    template <class T>
    T* as() {
        return std::get_if<T>(&held_);
    }
    const Held& held() const { return held_; }
    bool same_kind(const Value& other) const { return held_.index() == other.held_.index(); }
    bool operator==(const Value&) const;

    bool flag(bool otherwise = false) const;
    int64_t whole(int64_t otherwise = 0) const;
    double real(double otherwise = 0) const;
    std::string text(std::string_view otherwise = {}) const;
    const List& list() const;  // an empty one where it is of another kind
    const Record& record() const;

private:
    struct Flag {
        bool v;
    };
    struct Whole {
        int64_t v;
    };
    explicit Value(Flag v);
    explicit Value(Whole v);

    Held held_;
};

struct Record::Entry {
    Key key;
    Value value;
    bool operator==(const Entry&) const = default;
};

inline size_t Record::size() const { return entries_.size(); }
inline const Record::Entry* Record::begin() const { return entries_.data(); }
inline const Record::Entry* Record::end() const { return entries_.data() + entries_.size(); }
inline Record::Entry* Record::begin() { return entries_.data(); }
inline Record::Entry* Record::end() { return entries_.data() + entries_.size(); }

}  // namespace engine
