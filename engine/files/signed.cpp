/*
 * Computes SHA-256 digests of texts and files, and makes and checks detached signatures, through
 * libsodium. Keys and digests come and go as hexadecimal text, which hex_of and read_hex turn from
 * and into bytes; signatures stay raw bytes. The functions that work with keys call ready() before
 * anything else of the library.
 */
#include "engine/files/signed.h"

#include <sodium.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <vector>

namespace engine {
namespace {

// sodium_init answers 1 when it has run before, so this may be called any number of times.
void ready() {
    if (sodium_init() < 0) std::abort();  // the system gives no random numbers
}

std::string hex_of(const unsigned char* bytes, size_t count) {
    std::string text(2 * count + 1, '\0');
    sodium_bin2hex(text.data(), text.size(), bytes, count);
    text.pop_back();
    return text;
}

// The array sets the length: 32 bytes need exactly 64 digits. Blanks or colons between them are
// refused, as no letters to ignore are given.
template <size_t count>
bool read_hex(std::string_view text, unsigned char (&into)[count]) {
    size_t got = 0;
    return text.size() == 2 * count &&
           sodium_hex2bin(into, count, text.data(), text.size(), nullptr, &got, nullptr) == 0 && got == count;
}

const unsigned char* bytes_of(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}

}  // namespace

std::string sha256_of(std::string_view text) {
    unsigned char digest[crypto_hash_sha256_BYTES];
    crypto_hash_sha256(digest, bytes_of(text), text.size());
    return hex_of(digest, sizeof digest);
}

Result<std::string> sha256_of_file(const std::string& full_path, Hashing* progress) {
    // Through a u8string, so that the path is taken as UTF-8 on Windows too, where c_str() is then
    // wide.
    const std::filesystem::path name(std::u8string(full_path.begin(), full_path.end()));
#ifdef _WIN32
    std::FILE* opened = _wfopen(name.c_str(), L"rb");
#else
    std::FILE* opened = std::fopen(name.c_str(), "rb");
#endif
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(opened, &std::fclose);
    if (!file) return Error{"cannot be read"};
    crypto_hash_sha256_state state;
    crypto_hash_sha256_init(&state);
    std::vector<unsigned char> piece(1 << 20);
    // fread gives 0 at the end and on an error alike, hence the question to ferror below. A file
    // of 2.5 MiB usually comes in pieces of 1, 1 and 0.5 MiB.
    while (const size_t got = std::fread(piece.data(), 1, piece.size(), file.get())) {
        crypto_hash_sha256_update(&state, piece.data(), got);
        if (!progress) continue;
        progress->done += int64_t(got);
        // Looked at once a piece, so at most the piece being read is still finished.
        if (progress->leave) return Error{"was left"};
    }
    if (std::ferror(file.get())) return Error{"ends too early"};
    unsigned char digest[crypto_hash_sha256_BYTES];
    crypto_hash_sha256_final(&state, digest);
    return hex_of(digest, sizeof digest);
}

bool signed_by(std::string_view public_key, std::string_view text, std::span<const std::byte> signature) {
    ready();
    unsigned char key[crypto_sign_PUBLICKEYBYTES];
    // The size is checked first, because the library takes a pointer alone and reads
    // crypto_sign_BYTES from it.
    return read_hex(public_key, key) && signature.size() == crypto_sign_BYTES &&
           crypto_sign_verify_detached(reinterpret_cast<const unsigned char*>(signature.data()),
                                       bytes_of(text), text.size(), key) == 0;
}

SigningKeys new_signing_keys() {
    ready();
    unsigned char open[crypto_sign_PUBLICKEYBYTES], secret[crypto_sign_SECRETKEYBYTES];
    crypto_sign_keypair(open, secret);
    return {hex_of(secret, sizeof secret), hex_of(open, sizeof open)};
}

Bytes signature_of(std::string_view secret_key, std::string_view text) {
    ready();
    unsigned char key[crypto_sign_SECRETKEYBYTES];
    if (!read_hex(secret_key, key)) return {};
    Bytes signature(crypto_sign_BYTES);
    crypto_sign_detached(reinterpret_cast<unsigned char*>(signature.data()), nullptr, bytes_of(text),
                         text.size(), key);
    return signature;
}

}  // namespace engine
