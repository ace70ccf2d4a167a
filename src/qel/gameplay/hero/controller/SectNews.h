#pragma once

#include <optional>
#include <set>
#include <string>

#include "qel/base/Actor.h"

namespace qel {

/// Announces new sects on the home screen. A sect is new when the player gets the first of its heroes. Sects that open
/// by the player's level are not announced.
class SectNews : public Actor {
 public:
  explicit SectNews(Client& client);

 private:
  // The sects to which one of the player's heroes belongs.
  std::set<std::string> sectsOfHeroes() const;
  void announce();
  // The sects that need no announcement: had at the login, or already announced. Without a value before the login.
  std::optional<std::set<std::string>> _known;
};

}  // namespace qel
