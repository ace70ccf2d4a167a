#pragma once

#include <string>
#include <vector>

#include "qel/base/Actor.h"
#include "qel/gameplay/home/api.h"

namespace qel {

/// Announces each unlocked function once. What was announced is noted on the server, so nothing is missed when somebody
/// leaves between the fight and the home screen, and nothing is told twice on another device.
class NewFunctions : public Actor {
 public:
  explicit NewFunctions(Client& client);

  /// Unlocked functions that were not announced yet: those with an entrance, and those that have an `unlockOrder` in
  /// "UnlockSystem". A new player isn't told what was open from the start.
  std::vector<std::string> due() const;
  /// Announces all that is due. The first function with a link gets a popup of its own, but only one after each fight.
  /// The others are named in a tip, and have a red point until the player visits them. `shown` runs for each that was
  /// announced.
  using Shown = std::function<void(const std::string& function)>;
  void tell(const Shown& shown);
  void forget(const std::string& function) const;

 private:
  std::vector<std::string> unlocked() const;
  void remember(const std::vector<std::string>& functions) const;
  void nameFunctions(const std::vector<std::string>& functions, const Shown& shown);
  // A popup has already announced a function since the last fight.
  bool _hasShownPopup = false;
};

}  // namespace qel
