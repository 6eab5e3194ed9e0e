#pragma once
// Values as bytes, for messages and caches.
#include <memory>
#include <span>
#include <string_view>

#include "engine/base/bytes.h"
#include "engine/base/result.h"
#include "engine/files/value.h"

namespace engine {

void encode(const Value& value, Bytes& to);
// Reads one value from the beginning of the bytes and moves on behind it. Builds nothing but data, and no
// more of it than the bytes can hold.
Result<Value> decode(std::span<const std::byte>& from);

// Several values in a row, compressed. A checksum guards them; the stamp names the program and the assets that they
// were made with, and a reader that asks for another stamp gets nothing.
class ValueWriter {
public:
    explicit ValueWriter(std::string_view stamp);
    ~ValueWriter();
    void add(const Value& value);
    Bytes finish();

private:
    struct State;
    std::unique_ptr<State> state_;
};

class ValueReader {
public:
    static Result<ValueReader> open(Bytes file, std::string_view stamp);
    ValueReader(ValueReader&&) noexcept;
    ~ValueReader();
    bool more() const;
    Result<Value> next();

private:
    struct State;
    explicit ValueReader(std::unique_ptr<State> state);
    std::unique_ptr<State> state_;
};

}  // namespace engine
