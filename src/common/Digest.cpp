/*
 * Computes checksums with OpenSSL, apart from the CRC-32, and converts bytes to hexadecimal digits
 * or Base64 and back. Both hashes return their raw bytes through toHex(), two digits for each
 * byte.
 */
#include "common/Digest.h"

#include <openssl/evp.h>
#include <openssl/sha.h>

namespace qel {

std::string toHex(const unsigned char* bytes, std::size_t count) {
  static constexpr char kDigits[] = "0123456789abcdef";
  std::string text;
  // The high half comes first: 175 gives "af".
  for (std::size_t i = 0; i < count; ++i) text += {kDigits[bytes[i] >> 4], kDigits[bytes[i] & 15]};
  return text;
}

std::string sha256(std::string_view content) {
  unsigned char hash[SHA256_DIGEST_LENGTH];
  SHA256(reinterpret_cast<const unsigned char*>(content.data()), content.size(), hash);
  return toHex(hash, sizeof hash);
}

std::string md5(std::string_view content) {
  unsigned char hash[EVP_MAX_MD_SIZE];
  unsigned int size = 0;
  EVP_Digest(content.data(), content.size(), hash, &size, EVP_md5(), nullptr);
  return toHex(hash, size);
}

std::uint32_t crc32(std::string_view content) {
  std::uint32_t crc = ~0u;
  for (const char c : content) {
    crc ^= static_cast<unsigned char>(c);
    // Works from the lowest bit up, with the polynomial mirrored to match. Empty content gives 0.
    for (int bit = 0; bit < 8; ++bit) crc = crc >> 1 ^ (crc & 1 ? 0xEDB88320u : 0);
  }
  return ~crc;
}

std::string base64_encode(std::string_view bytes) {
  // EVP_EncodeBlock also writes a closing zero, hence the extra byte: 4 bytes need 8 signs and 1
  // more, which resize() cuts off again.
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
  const int size =
      EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                      reinterpret_cast<const unsigned char*>(bytes.data()), static_cast<int>(bytes.size()));
  text.resize(static_cast<std::size_t>(size));
  return text;
}

std::optional<std::string> base64_decode(std::string_view text) {
  if (text.size() % 4 != 0) return {};
  const std::size_t padding = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
  const std::string_view signs = text.substr(0, text.size() - padding);
  // A "=" before the padding fails here too, as in "A===".
  if (signs.find_first_not_of("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/") != signs.npos)
    return {};
  std::string bytes(text.size() / 4 * 3, '\0');
  EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()), reinterpret_cast<const unsigned char*>(text.data()),
                  static_cast<int>(text.size()));
  // EVP_DecodeBlock decodes padding as zero bytes: "TQ==" fills 3 bytes, of which 1 remains.
  bytes.resize(bytes.size() - padding);
  return bytes;
}

}  // namespace qel
