/*
 * Computes checksums and digests over bytes with zlib and OpenSSL and writes digests as text.
 */
#include "foundation/bytes/Hashing.h"

#include <openssl/evp.h>
#include <zlib.h>

namespace Foundation::inline Utils {

uint32_t CRC32::GetCrc32(std::span<const uint8_t> buffer) {
    // Gives the same number as the constexpr overload does for the same bytes.
    return uint32_t(crc32_z(0, buffer.data(), buffer.size()));
}

std::string ToHashString(std::span<const uint8_t> digest) {
    constexpr char digits[] = "0123456789abcdef";
    std::string text;
    for (const uint8_t byte : digest) {
        // The high half comes first: 0x0F gives 0f.
        text += digits[byte >> 4];
        text += digits[byte & 15];
    }
    return text;
}

std::string Md5(std::string_view bytes) {
    uint8_t digest[16];
    EVP_Digest(bytes.data(), bytes.size(), digest, nullptr, EVP_md5(), nullptr);
    return ToHashString(digest);
}

}
