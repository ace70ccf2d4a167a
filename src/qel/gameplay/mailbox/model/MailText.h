#pragma once

#include <string>
#include <string_view>

#include "common/Value.h"

namespace qel {

class World;

/// The words of letters: what ${names} in them stand for, and how long they stay.
class MailText {
 public:
  explicit MailText(World& world) : _world(world) {}

  /// "Stays for 6 days."
  std::string getExpireTimeStr(double seconds) const;
  static bool isRichText(std::string_view text) { return text.find("<font") != std::string_view::npos; }
  /// What a letter's custom data says, and the names of the heroes, places and months in it.
  Value params(const Value& customData) const;
  std::string getRealContent(std::string_view content, const Value& customData) const;

 private:
  World& _world;
};

}  // namespace qel
