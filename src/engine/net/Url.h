#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace qel {

/// An address of the web, in its parts.
struct Url {
  bool secure = false;
  // An IPv6 address stands in brackets.
  std::string host;
  int port = 0;
  // Path and query, from the "/" on
  std::string target;
};

/// Nothing for what is no address of the web. Blanks and control characters would change the request around them.
std::optional<Url> parseUrl(std::string_view text);

}  // namespace qel
