/*
 * Turns 16 bytes from the system's random source, or the SHA-256 of a text, into hexadecimal
 * digits.
 */
#include "server/Secrets.h"

#include <array>
#include <openssl/sha.h>
#include <unistd.h>

#include "foundation/bytes/Hashing.h"
#include "platform/core/Error.h"

namespace Server {

std::string Secret() {
    std::array<uint8_t, 16> bytes;
    // A failure throws, since the array would otherwise hold uninitialised bytes.
    if (getentropy(bytes.data(), bytes.size()) != 0)
        throw Platform::InvalidOperation("The system gives no random numbers");
    return Foundation::ToHashString(bytes);
}

std::string Digest(std::string_view text) {
    std::array<uint8_t, SHA256_DIGEST_LENGTH> digest;
    SHA256(reinterpret_cast<const uint8_t*>(text.data()), text.size(), digest.data());
    return Foundation::ToHashString(digest);
}

}
