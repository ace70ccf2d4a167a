#pragma once

#include <optional>
#include <set>
#include <string>

#include "qel/base/Actor.h"

namespace qel {

/// Tells on the home screen when the player has got new sects. A sect is new when its first hero has come to the
/// player. Sects that open to all players at some level are no news.
class SectNews : public Actor {
 public:
  explicit SectNews(Client& client);

 private:
  // The sects to which one of the player's heroes belongs.
  std::set<std::string> sects() const;
  void tell();
  // The sects that are no news: known since the login, or already told. Empty before the login.
  std::optional<std::set<std::string>> _known;
};

}  // namespace qel
