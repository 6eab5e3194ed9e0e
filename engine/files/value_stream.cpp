/*
 * Packs values into bytes and builds compressed files of them. A value is one byte for its kind
 * and then its content; Encoder and Decoder mirror each other, so a change to one needs the same
 * change in the other. Decoder draws from a Source, which is either a span in memory or the
 * decompressing state of a ValueReader, so both ways share the same code. A file is a header, the
 * stamp and one zstd stream: ValueWriter leaves room for the header, takes values through add and
 * fills the header in at finish. ValueReader::open checks header, checksum and stamp before next
 * hands out values.
 */
#include "engine/files/value_stream.h"

#include <zstd.h>

#include <bit>
#include <cstring>

#include "engine/base/hash.h"

namespace engine {

static_assert(std::endian::native == std::endian::little, "numbers are copied as they lie in memory");

namespace {

// --- writing ---------------------------------------------------------------------------------------------
struct Encoder {
    Bytes& out;

    void raw(const void* from, size_t size) {
        auto* bytes = static_cast<const std::byte*>(from);
        out.insert(out.end(), bytes, bytes + size);
    }
    // The top bit says that more follows: 300 becomes 0xAC 0x02, that is 44 with the bit set, then
    // 2 for 2 * 128.
    void count(uint64_t n) {  // seven bits a byte, the lowest first
        for (; n >= 128; n >>= 7) out.push_back(static_cast<std::byte>(n | 128));
        out.push_back(static_cast<std::byte>(n));
    }

    void operator()(std::monostate) {}
    void operator()(bool v) { out.push_back(static_cast<std::byte>(v)); }
    // Folds the sign into the lowest bit, so that small negative numbers stay short too: 0, -1, 1,
    // -2 become 0, 1, 2, 3. Numbers from -64 to 63 take one byte.
    void operator()(int64_t v) { count(static_cast<uint64_t>(v) << 1 ^ static_cast<uint64_t>(v >> 63)); }
    // Copied as they lie in memory, so the layout of these types is part of the format.
    template <class T>
    requires std::is_trivially_copyable_v<T>
    void operator()(const T& v) { raw(&v, sizeof v); }
    void operator()(const std::string& v) { count(v.size()), raw(v.data(), v.size()); }
    template <class T>
    void operator()(const std::vector<T>& v) {
        count(v.size()), raw(v.data(), v.size() * sizeof(T));
    }
    // The byte is the place of the kind in Value::Held, by which read_kind finds it again. An
    // empty value is this byte alone.
    void operator()(const Value& v) {
        out.push_back(static_cast<std::byte>(v.held().index()));
        std::visit(*this, v.held());
    }
    // Chosen before the template for vectors, which would copy the insides of the values, pointers
    // included.
    void operator()(const List& v) {
        count(v.size());
        for (const Value& item : v) (*this)(item);
    }
    void operator()(const Record& v) {
        count(v.size());
        // Keys go out as whole values with their kind byte, so that 7 and "7" stay apart.
        for (const auto& [key, value] : v) {
            (*this)(std::visit([](const auto& k) { return Value(k); }, key));
            (*this)(value);
        }
    }
};

// --- reading ---------------------------------------------------------------------------------------------
struct Source {
    virtual ~Source() = default;
    // False when the bytes do not suffice; the decoder then gives up the whole value.
    virtual bool take(void* to, size_t size) = 0;
    // Announced counts are measured against this before memory is taken for them.
    virtual uint64_t left() const = 0;
};

struct SpanSource : Source {
    // Refers to the caller's span and moves it on, so after decode it begins behind the value and
    // the next one can be read from it.
    explicit SpanSource(std::span<const std::byte>& from) : from(from) {}
    bool take(void* to, size_t size) override {
        if (size > from.size()) return false;
        // An empty target may have a null pointer, which memcpy must not get even for 0 bytes.
        if (size) std::memcpy(to, from.data(), size);
        from = from.subspan(size);
        return true;
    }
    uint64_t left() const override { return from.size(); }
    std::span<const std::byte>& from;
};

struct Decoder {
    Source& from;

    // `depth` is the number of lists and records around this value, 0 for the outermost.
    bool value(Value& out, int depth) {
        uint8_t kind;
        return from.take(&kind, 1) &&
               read_kind(kind, out, depth, std::make_index_sequence<std::variant_size_v<Value::Held>>());
    }

private:
    // Compares `kind` with one place after the other and reads the type that stands there. The
    // `true` behind the comma ends the search even if that read failed; a kind beyond the list
    // matches none and leaves `ok` false.
    template <size_t... kinds>
    bool read_kind(uint8_t kind, Value& out, int depth, std::index_sequence<kinds...>) {
        bool ok = false;
        (void)((kind == kinds &&
                (ok = read_as<std::variant_alternative_t<kinds, Value::Held>>(out, depth), true)) ||
               ...);
        return ok;
    }

    template <class T>
    bool read_as(Value& out, int depth) {
        T held{};
        if (!read(held, depth)) return false;
        // An empty value leaves `out` as it is, so callers pass a fresh one.
        if constexpr (!std::is_same_v<T, std::monostate>) out = std::move(held);
        return true;
    }

    // The reverse of Encoder::count: 0xAC 0x02 gives 44 + 2 * 128 = 300. After ten bytes that all
    // announce another it gives up, as 64 bits are full by then.
    bool count(uint64_t& n) {
        n = 0;
        for (int shift = 0; shift < 64; shift += 7) {
            uint8_t byte;
            if (!from.take(&byte, 1)) return false;
            n |= uint64_t{byte & 127u} << shift;
            if (byte < 128) return true;
        }
        return false;
    }
    bool count_of(size_t& n, size_t smallest) {  // of things of which each takes so many bytes
        uint64_t wide;
        // Divided rather than multiplied, since a huge count times its size could wrap round. With
        // 100 bytes left and 12 for each thing, 8 pass and 9 are refused.
        if (!count(wide) || wide > from.left() / smallest) return false;
        n = static_cast<size_t>(wide);
        return true;
    }

    bool read(std::monostate&, int) { return true; }
    bool read(bool& v, int) {
        uint8_t byte;
        // Encoder writes 0 or 1, so anything else is damage.
        if (!from.take(&byte, 1) || byte > 1) return false;
        v = byte;
        return true;
    }
    bool read(int64_t& v, int) {
        uint64_t n;
        if (!count(n)) return false;
        // The bracket is 0 for an even n and all ones for an odd one: 4 gives 2, and 3 gives 1
        // with all bits turned, which is -2.
        v = static_cast<int64_t>(n >> 1 ^ (~(n & 1) + 1));
        return true;
    }
    template <class T>
    requires std::is_trivially_copyable_v<T>
    bool read(T& v, int) { return from.take(&v, sizeof v); }
    template <class Packed>
    bool read_packed(Packed& v) {
        // `step` is as many items as fit into 1 MiB. Counts are checked against left(), but for a
        // file that is just the size its header states, so memory grows step by step: 2.5 MiB take
        // three rounds.
        constexpr size_t each = sizeof(typename Packed::value_type), step = (1 << 20) / each;
        size_t size;
        if (!count_of(size, each)) return false;
        for (size_t at = 0; at < size; at = v.size()) {  // memory only for what really comes
            v.resize(std::min(size, at + step));
            if (!from.take(v.data() + at, (v.size() - at) * each)) return false;
        }
        return true;
    }
    bool read(std::string& v, int) { return read_packed(v); }
    template <class T>
    bool read(std::vector<T>& v, int) {
        return read_packed(v);
    }
    bool read(List& v, int depth) {
        size_t size;
        // The outermost list has depth 0, so 64 inside each other pass and the next is refused. An
        // item takes at least its kind byte, hence the 1.
        if (depth >= kDeepestValue || !count_of(size, 1)) return false;
        for (size_t i = 0; i < size; ++i)
            if (!value(v.emplace_back(), depth + 1)) return false;
        return true;
    }
    bool read(Record& v, int depth) {
        size_t size;
        // Key and value take at least a byte each.
        if (depth >= kDeepestValue || !count_of(size, 2)) return false;
        std::vector<Record::Entry> entries;
        for (size_t i = 0; i < size; ++i) {
            Value key;
            Record::Entry& entry = entries.emplace_back();
            // The key is read at the greatest depth, where a list or record is refused at once; of
            // the other kinds only texts and whole numbers get past the lines below.
            if (!value(key, kDeepestValue) || !value(entry.value, depth + 1)) return false;
            if (auto* text = key.as<std::string>())
                entry.key = std::move(*text);
            else if (auto* whole = key.as<int64_t>())
                entry.key = *whole;
            else
                return false;
        }
        // Of equal keys the last one stays, as in read_json.
        v = Record::of(std::move(entries));
        return true;
    }
};

// --- files -----------------------------------------------------------------------------------------------
constexpr std::string_view kMark = "plaxval1";

// Goes into the file as it lies in memory, so the order and size of its members must stay.
struct Header {
    char mark[8];
    int64_t checksum;      // of all that follows it
    uint64_t size;         // of the values before compression
    uint64_t stamp_bytes;  // the stamp follows, then the compressed values
};
static_assert(sizeof(Header) == 32);
// Skips the mark and the checksum, 8 bytes each. Both sizes, the stamp and the compressed values
// are covered; the checksum cannot cover itself.
constexpr size_t kGuarded = 16;  // where the guarded part begins

int64_t checksum(std::span<const std::byte> file) {
    return StableHash().add_bytes(file.subspan(kGuarded)).value();
}

}  // namespace

void encode(const Value& value, Bytes& to) { Encoder{to}(value); }

Result<Value> decode(std::span<const std::byte>& from) {
    SpanSource source(from);
    Value value;
    if (!Decoder{source}.value(value, 0)) return Error{"damaged value"};
    return value;
}

// Encoded values gather in `plain`, and compress() moves them into `file` behind header and stamp.
// `size` adds up the bytes before compression, which the reader needs to know where the values
// end.
struct ValueWriter::State {
    ZSTD_CStream* stream = ZSTD_createCStream();
    Bytes file, plain;
    uint64_t size = 0;

    ~State() { ZSTD_freeCStream(stream); }

    void compress(ZSTD_EndDirective how) {
        ZSTD_inBuffer in{plain.data(), plain.size(), 0};
        // `left` starts at 1 so that the loop runs even without input, which ZSTD_e_end needs to
        // close the stream; it then goes on until zstd has nothing left to put out. With
        // ZSTD_e_continue it is enough that the input has been taken.
        for (size_t left = 1; left > 0 || in.pos < in.size;) {
            size_t at = file.size();
            file.resize(at + ZSTD_CStreamOutSize());
            ZSTD_outBuffer out{file.data() + at, file.size() - at, 0};
            left = ZSTD_compressStream2(stream, &out, &in, how);
            // Cuts off the room that zstd did not use.
            file.resize(at + out.pos);
            if (how == ZSTD_e_continue && in.pos == in.size) break;
        }
        size += plain.size();
        plain.clear();
    }
};

ValueWriter::ValueWriter(std::string_view stamp) : state_(std::make_unique<State>()) {
    Header header{};
    header.stamp_bytes = stamp.size();
    // Keeps the place of the header, all zeros; finish() writes the real one over it.
    Encoder{state_->file}.raw(&header, sizeof header);
    Encoder{state_->file}.raw(stamp.data(), stamp.size());
}

ValueWriter::~ValueWriter() = default;

void ValueWriter::add(const Value& value) {
    encode(value, state_->plain);
    // Small values are gathered up to 64 KiB, which saves a call of the compressor for each.
    if (state_->plain.size() > 1 << 16) state_->compress(ZSTD_e_continue);
}

// Comes last and once, as it moves the file out of the state.
Bytes ValueWriter::finish() {
    state_->compress(ZSTD_e_end);
    Bytes file = std::move(state_->file);
    Header header;
    std::memcpy(&header, file.data(), sizeof header);
    std::memcpy(header.mark, kMark.data(), kMark.size());
    header.size = state_->size;
    // Size and mark must be in the file before the checksum is taken, since the size is covered by
    // it. The checksum field lies before the covered part, so writing it afterwards changes
    // nothing that was summed.
    std::memcpy(file.data(), &header, sizeof header);
    header.checksum = checksum(file);
    std::memcpy(file.data(), &header, sizeof header);
    return file;
}

struct ValueReader::State : Source {
    ZSTD_DStream* stream = ZSTD_createDStream();
    Bytes file;
    ZSTD_inBuffer in{};
    // Counts what lies unread in `ahead` as well.
    uint64_t size = 0;  // still to come
    static constexpr size_t kAhead = 1 << 16;
    Bytes ahead;  // decompressed for the next small parts
    size_t used = 0;

    ~State() override { ZSTD_freeDStream(stream); }

    // Uses up `ahead` first, then takes the rest from the stream. With 4 bytes unread and 10
    // wanted, 4 are copied, `ahead` is filled anew and 6 more come from its start, which `used` =
    // 6 records.
    bool take(void* to, size_t wanted) override {
        if (wanted > size) return false;
        size -= wanted;
        auto* out = static_cast<std::byte*>(to);
        size_t ready = std::min(wanted, ahead.size() - used);
        if (ready) std::memcpy(out, ahead.data() + used, ready);
        used += ready, out += ready, wanted -= ready;
        if (wanted == 0) return true;
        // Large parts go straight to their target without the detour through `ahead`, which is
        // used up by now.
        if (wanted >= kAhead) return decompress(out, wanted);
        // `size` has been lowered by the whole request already, so size + wanted is what the
        // stream still holds. Asking for more would make decompress fail at the end of the file.
        ahead.resize(std::min<uint64_t>(kAhead, size + wanted));
        used = wanted;
        if (!decompress(ahead.data(), ahead.size())) return false;
        std::memcpy(out, ahead.data(), wanted);
        return true;
    }
    // Fills `to` completely or fails; zstd may need several calls for it.
    bool decompress(void* to, size_t wanted) {
        ZSTD_outBuffer out{to, wanted, 0};
        while (out.pos < out.size) {
            size_t before_in = in.pos, before_out = out.pos;
            if (ZSTD_isError(ZSTD_decompressStream(stream, &out, &in))) return false;
            if (in.pos == before_in && out.pos == before_out) return false;  // the bytes end too early
        }
        return true;
    }
    uint64_t left() const override { return size; }
};

ValueReader::ValueReader(std::unique_ptr<State> state) : state_(std::move(state)) {}
ValueReader::ValueReader(ValueReader&&) noexcept = default;
ValueReader::~ValueReader() = default;

Result<ValueReader> ValueReader::open(Bytes file, std::string_view stamp) {
    Header header;
    if (file.size() < sizeof header) return Error{"too short"};
    std::memcpy(&header, file.data(), sizeof header);
    if (std::string_view(header.mark, kMark.size()) != kMark) return Error{"not a file of values"};
    // The stamp's length is checked first, so that the view below stays within the file.
    // Subtracting cannot wrap round, as the file has at least the size of the header.
    if (header.stamp_bytes > file.size() - sizeof header || header.checksum != checksum(file))
        return Error{"damaged"};
    std::string_view held(reinterpret_cast<const char*>(file.data()) + sizeof header, header.stamp_bytes);
    if (held != stamp) return Error{"made by another version"};
    auto state = std::make_unique<State>();
    state->file = std::move(file);
    // Set after the move, as it points into the file where it now lies. The state stays in its
    // place when the ValueReader is moved, so the pointer remains good.
    state->in = {state->file.data(), state->file.size(), sizeof header + header.stamp_bytes};
    state->size = header.size;
    return ValueReader(std::move(state));
}

bool ValueReader::more() const { return state_->size > 0; }

Result<Value> ValueReader::next() {
    Value value;
    if (more() && Decoder{*state_}.value(value, 0)) return value;
    // After a failure nothing more is read: more() turns false, and a loop over it ends. Damage
    // and the plain end give the same error.
    state_->size = 0;
    return Error{"no more values"};
}

}  // namespace engine
