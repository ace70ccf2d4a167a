#pragma once

#include <string>
#include <vector>

#include "qel/base/Actor.h"
#include "qel/gameplay/home/api.h"

namespace qel {

/// Tells players once what has opened for them. What was told follows them to other devices, so nothing is missed when
/// somebody leaves between the fight and the foyer, and nothing is told twice.
class NewFunctions : public Actor {
 public:
  explicit NewFunctions(Client& client);

  /// Functions that are open now and were not told yet: those with an entrance, and those that "UnlockSystem" gives a
  /// place in the order of news. Whoever comes for the first time is not told what was open from the start.
  std::vector<std::string> due() const;
  /// The first that leads on at once has a window of its own, one after a fight. All others are named in passing, so
  /// that none is news when somebody has been there already, and have a red point until somebody goes in. `shown` runs
  /// for each that was told.
  using Shown = std::function<void(const std::string& function)>;
  void tell(const Shown& shown);
  void forget(const std::string& function) const;

 private:
  std::vector<std::string> open() const;
  void remember(const std::vector<std::string>& functions) const;
  void nameDoors(const std::vector<std::string>& doors, const Shown& shown);
  // Since the last fight.
  bool _hasTold = false;
};

}  // namespace qel
