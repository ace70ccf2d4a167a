#pragma once

#include <string>
#include <vector>

#include "qel/base/Actor.h"
#include "qel/gameplay/home/api.h"

namespace qel {

/// Announces each unlocked function once. The server notes what was announced. So no announcement is lost when the
/// player closes the game between a fight and the home screen, and none is repeated on another device.
class NewFunctions : public Actor {
 public:
  explicit NewFunctions(Client& client);

  /// Unlocked functions that were not announced yet: those with an entrance, and those that have an `unlockOrder` in
  /// "UnlockSystem". Functions that were unlocked from the start are not announced to a
  /// new player.
  std::vector<std::string> due() const;
  /// Announces all that is due. The first function with a link gets a popup of its own, but only one after each fight.
  /// The others are named in a tip, and have a red point until the player visits them. `shown` is called for each
  /// function that was announced.
  using Shown = std::function<void(const std::string& function)>;
  void tell(const Shown& shown);
  /// The function doesn't have to be announced any more.
  void forget(const std::string& function) const;

 private:
  /// All unlocked functions that can be announced.
  std::vector<std::string> unlocked() const;
  /// Notes these functions as announced.
  void remember(const std::vector<std::string>& functions) const;
  /// Announces these functions in a tip.
  void nameFunctions(const std::vector<std::string>& functions, const Shown& shown);
  // Whether a popup has already announced a function since the last fight.
  bool _hasShownPopup = false;
};

}  // namespace qel
