/*
 * Draws random bytes from libsodium and spells them as hexadecimal text.
 */
#include "engine/files/random_bytes.h"

#include <sodium.h>

#include <cstdlib>
#include <vector>

namespace engine {

std::string random_key(size_t bytes) {
    if (sodium_init() < 0) std::abort();  // the system gives no random numbers
    std::vector<unsigned char> key(bytes);
    randombytes_buf(key.data(), key.size());
    // One place more for the closing zero that sodium_bin2hex writes; pop_back removes it.
    std::string text(2 * bytes + 1, '\0');
    sodium_bin2hex(text.data(), text.size(), key.data(), key.size());
    text.pop_back();
    return text;
}

}  // namespace engine
