#pragma once

#include <string>
#include <string_view>

#include "common/Value.h"

namespace qel {

class World;

/// The texts of letters: the values of their placeholders, and how long the letters stay.
class MailText {
 public:
  explicit MailText(World& world) : _world(world) {}

  /// How long a letter stays, such as "Stays for 6 days."
  std::string getExpireTimeStr(double seconds) const;
  static bool isRichText(std::string_view text) { return text.find("<font") != std::string_view::npos; }
  /// The values for a letter's placeholders: its custom data, and names for the ids in them.
  Value params(const Value& customData) const;
  std::string getRealContent(std::string_view content, const Value& customData) const;

 private:
  World& _world;
};

}  // namespace qel
