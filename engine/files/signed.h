#pragma once
// Digests of files, and texts that carry their publisher's signature. Keys and digests are hexadecimal.
#include <atomic>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "engine/base/bytes.h"
#include "engine/base/result.h"

namespace engine {

std::string sha256_of(std::string_view text);
// The digest of a file of any size, read in pieces. `done` counts the bytes that have been read; setting `leave` to
// true ends it.
struct Hashing {
    std::atomic<int64_t> done = 0;  // [bytes]
    std::atomic<bool> leave = false;
};
Result<std::string> sha256_of_file(const std::string& full_path, Hashing* progress = nullptr);

// An empty or unreadable key accepts no text.
bool signed_by(std::string_view public_key, std::string_view text, std::span<const std::byte> signature);

struct SigningKeys {
    std::string secret, open;
};
SigningKeys new_signing_keys();
Bytes signature_of(std::string_view secret_key, std::string_view text);  // empty for a bad key

}  // namespace engine
