/*
 * Hashes the bytes with libsodium and spells the result in lowercase hexadecimal.
 */
#include "engine/files/digest.h"

#include <sodium.h>

namespace engine {

std::string digest(std::string_view bytes) {
    unsigned char hash[crypto_hash_sha256_BYTES];
    crypto_hash_sha256(hash, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
    // One more for the closing zero that sodium_bin2hex writes; pop_back takes it off again.
    std::string text(2 * sizeof hash + 1, '\0');
    sodium_bin2hex(text.data(), text.size(), hash, sizeof hash);
    text.pop_back();
    return text;
}

}  // namespace engine
