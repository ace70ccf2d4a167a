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
  using Actor::Actor;

  /// Functions that are open now and were not told yet: those with an entrance, and those that "UnlockSystem" gives a
  /// place in the order of news. Whoever comes for the first time is not told
  /// what was open from the start.
  std::vector<std::string> due() const;
  /// Shows them one after another; `shown` runs after each.
  void tellAll(std::function<void(const std::string& function)> shown);

 private:
  std::vector<std::string> open() const;
  std::vector<NewFunction> notesFor(const std::vector<std::string>& functions) const;
  void remember(const std::vector<std::string>& functions) const;
};

}  // namespace qel
