#pragma once

#include <string>
#include <string_view>

namespace qel {

/// SHA-256 in hexadecimal digits: tells whether a file is the one that was meant.
std::string sha256(std::string_view content);

std::string toHex(const unsigned char* bytes, std::size_t count);

}  // namespace qel
