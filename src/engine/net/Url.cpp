/*
 * Splits a web address into its parts and puts them together again in one spelling, so that two
 * addresses can be compared as text.
 */
#include "engine/net/Url.h"

#include <algorithm>
#include <charconv>

#include "common/Utf8.h"

namespace qel {

std::string Url::text() const {
  std::string text = (secure ? "https://" : "http://") + inSmallLetters(host);
  if (port != (secure ? 443 : 80)) text += ":" + std::to_string(port);
  text += target;
  return text.substr(0, text.find_last_not_of('/') + 1);
}

std::optional<Url> parseUrl(std::string_view text) {
  for (const char c : text)
    if (static_cast<unsigned char>(c) <= ' ' || c == 127) return {};
  Url url;
  if (text.starts_with("https://"))
    url.secure = true;
  else if (!text.starts_with("http://"))
    return {};
  text.remove_prefix(url.secure ? 8 : 7);
  const std::size_t slash = std::min(text.find_first_of("/?#"), text.size());
  url.target = text.substr(slash, text.find('#') - slash);
  if (!url.target.starts_with('/')) url.target.insert(0, "/");
  const std::string_view place = text.substr(0, slash);
  // The search starts at the "]", so in "[::1]:80" it finds the colon at 5 and none inside the
  // address.
  const std::size_t colon = std::min(place.find(':', place.starts_with('[') ? place.find(']') : 0), place.size());
  url.host = place.substr(0, colon);
  if (url.host.empty() || url.host.find('@') != std::string::npos) return {};
  url.port = url.secure ? 443 : 80;
  if (colon == place.size()) return url;
  const char* const end = place.data() + place.size();
  const auto [stop, error] = std::from_chars(place.data() + colon + 1, end, url.port);
  if (error != std::errc() || stop != end || url.port < 0 || url.port > 65535) return {};
  return url;
}

}  // namespace qel
