/*
 * Holds the bodies of Record and Value. A Record is a plain vector of entries: lookups walk
 * through it with find_entry and a test for a text or a whole key, and added keys go to the end.
 * The typed reads of a Record look up the key and pass on to the read of the same name in Value,
 * which answers with the fallback when the kind does not fit. Missing lists and records are
 * answered with shared empty ones.
 */
#include "engine/files/value.h"

#include <algorithm>
#include <numeric>

namespace engine {

namespace {

// list() and record() return references, so there must be something lasting to refer to when
// nothing fits.
const List kNoList;
const Record kNoRecord;

// The pointer is const or not as the entries are, and holds until entries are added or erased.
template <class Entries, class Match>
auto* find_entry(Entries& entries, Match match) {
    auto at = std::find_if(entries.begin(), entries.end(), match);
    return at == entries.end() ? nullptr : &*at;
}

auto is_text(std::string_view key) {
    return [key](const Record::Entry& e) {
        auto* text = std::get_if<std::string>(&e.key);
        return text && *text == key;
    };
}

// Variants compare their kind first, so the whole number 7 does not match the text "7".
auto is_whole(int64_t key) {
    return [key](const Record::Entry& e) { return e.key == Record::Key(key); };
}

}  // namespace

// --- record ----------------------------------------------------------------------------------------------
Record::Record() = default;
// These stand here because the class only declares Entry, and copying, moving or destroying the
// vector needs it complete.
Record::Record(const Record&) = default;
Record::Record(Record&&) noexcept = default;
Record& Record::operator=(const Record&) = default;
Record& Record::operator=(Record&&) noexcept = default;
Record::~Record() = default;
void Record::clear() { entries_.clear(); }

// A new key starts with an empty value. The reference holds until the next key is added, which may
// move the entries.
Value& Record::operator[](std::string_view key) {
    if (Entry* e = find_entry(entries_, is_text(key))) return e->value;
    return entries_.emplace_back(Entry{std::string(key), {}}).value;
}

// Matches whole keys alone. In a record read from JSON, where the key is the text "7", this adds a
// second entry, while find(7) gets the text one.
Value& Record::operator[](int64_t key) {
    if (Entry* e = find_entry(entries_, is_whole(key))) return e->value;
    return entries_.emplace_back(Entry{key, {}}).value;
}

const Value* Record::find(std::string_view key) const {
    const Entry* e = find_entry(entries_, is_text(key));
    return e ? &e->value : nullptr;
}

const Value* Record::find(int64_t key) const {
    const Entry* e = find_entry(entries_, is_whole(key));
    return e ? &e->value : find(std::to_string(key));
}

bool Record::erase(std::string_view key) { return std::erase_if(entries_, is_text(key)) > 0; }

// The order counts: the same entries added in another order are not equal.
bool Record::operator==(const Record& other) const { return entries_ == other.entries_; }

// Sorts places instead of entries, so that the order of adding survives. Equal keys then lie side
// by side, and being stable the sort keeps them as they came, so each but the last is struck out.
// Keys a, b, a give the order 0, 2, 1; place 0 goes and b, a remain. This spares a search through
// the record for every key.
Record Record::of(std::vector<Entry> entries) {
    std::vector<size_t> order(entries.size());
    std::iota(order.begin(), order.end(), size_t{0});
    std::stable_sort(order.begin(), order.end(),
                     [&](size_t a, size_t b) { return entries[a].key < entries[b].key; });
    std::vector<bool> stays(entries.size(), true);
    for (size_t i = 1; i < order.size(); ++i)
        if (entries[order[i - 1]].key == entries[order[i]].key) stays[order[i - 1]] = false;
    Record out;
    for (size_t i = 0; i < entries.size(); ++i)
        if (stays[i]) out.entries_.push_back(std::move(entries[i]));
    return out;
}

bool Record::flag(std::string_view key, bool otherwise) const {
    return has(key) ? find(key)->flag(otherwise) : otherwise;
}
int64_t Record::whole(std::string_view key, int64_t otherwise) const {
    return has(key) ? find(key)->whole(otherwise) : otherwise;
}
double Record::real(std::string_view key, double otherwise) const {
    return has(key) ? find(key)->real(otherwise) : otherwise;
}
std::string Record::text(std::string_view key, std::string_view otherwise) const {
    return has(key) ? find(key)->text(otherwise) : std::string(otherwise);
}
const List& Record::list(std::string_view key) const { return has(key) ? find(key)->list() : kNoList; }
const Record& Record::record(std::string_view key) const {
    return has(key) ? find(key)->record() : kNoRecord;
}

// --- value -----------------------------------------------------------------------------------------------
Value::Value() = default;
Value::Value(const Value&) = default;
Value::Value(Value&&) noexcept = default;
Value& Value::operator=(const Value&) = default;
Value& Value::operator=(Value&&) noexcept = default;
Value::~Value() = default;

Value::Value(Flag v) : held_(v.v) {}
Value::Value(Whole v) : held_(v.v) {}
// Widened without loss, but as<float>() does not exist for it: the kind held is double.
Value::Value(float v) : held_(double{v}) {}
Value::Value(double v) : held_(v) {}
// Needs a text closed by a zero; null is not allowed.
Value::Value(const char* v) : held_(std::string(v)) {}
Value::Value(std::string_view v) : held_(std::string(v)) {}
Value::Value(std::string v) : held_(std::move(v)) {}
Value::Value(IVec2 v) : held_(v) {}
Value::Value(Vec2 v) : held_(v) {}
Value::Value(Vec3 v) : held_(v) {}
Value::Value(Quat v) : held_(v) {}
Value::Value(const Transform& v) : held_(v) {}
Value::Value(Color v) : held_(v) {}
Value::Value(List v) : held_(std::move(v)) {}
Value::Value(Record v) : held_(std::move(v)) {}
Value::Value(Bytes v) : held_(std::move(v)) {}
Value::Value(std::vector<float> v) : held_(std::move(v)) {}
Value::Value(std::vector<int32_t> v) : held_(std::move(v)) {}
Value::Value(std::vector<Vec3> v) : held_(std::move(v)) {}
Value::Value(std::vector<Color> v) : held_(std::move(v)) {}

// The kind counts too: the whole number 1 and the real 1.0 are not equal.
bool Value::operator==(const Value& other) const { return held_ == other.held_; }

bool Value::flag(bool otherwise) const {
    const bool* held = as<bool>();
    return held ? *held : otherwise;
}

// 3.0 gives 3, while 3.5 gives the fallback. The bound keeps the cast within int64_t, beyond which
// it is undefined; infinity and what is not a number fail it as well.
int64_t Value::whole(int64_t otherwise) const {
    if (auto* held = as<int64_t>()) return *held;
    const double* real = as<double>();
    return real && std::abs(*real) < 0x1p63 && *real == std::floor(*real) ? static_cast<int64_t>(*real)
                                                                          : otherwise;
}

// Whole numbers beyond 2^53 may be rounded here.
double Value::real(double otherwise) const {
    if (auto* held = as<double>()) return *held;
    const int64_t* whole = as<int64_t>();
    return whole ? static_cast<double>(*whole) : otherwise;
}

std::string Value::text(std::string_view otherwise) const {
    const std::string* held = as<std::string>();
    return held ? *held : std::string(otherwise);
}

// The reference points into this value and holds only while the value lives and keeps its list.
const List& Value::list() const { return as<List>() ? *as<List>() : kNoList; }
const Record& Value::record() const { return as<Record>() ? *as<Record>() : kNoRecord; }

}  // namespace engine
