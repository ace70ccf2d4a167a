#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace qel {

/// SHA-256 in hexadecimal digits: tells whether a file is the one that was meant.
std::string sha256(std::string_view content);

/// MD5 in hexadecimal digits. Neither MD5 nor CRC-32 is secure: they only serve where others ask for such a checksum.
std::string md5(std::string_view content);
std::uint32_t crc32(std::string_view content);

std::string base64_encode(std::string_view bytes);
/// Empty when the text is no Base64.
std::optional<std::string> base64_decode(std::string_view text);

std::string toHex(const unsigned char* bytes, std::size_t count);

}  // namespace qel
