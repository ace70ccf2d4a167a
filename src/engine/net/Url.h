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

  /// The whole address, in the same spelling for all that lead to the same place: "http://Play.example:80/" gives
  /// "http://play.example".
  std::string text() const;
};

/// Nothing for what is no address of the web. Blanks and control characters would change the request around them.
std::optional<Url> parseUrl(std::string_view text);

}  // namespace qel
