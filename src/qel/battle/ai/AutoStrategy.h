#pragma once

#include <functional>
#include <memory>

#include "common/Random.h"
#include "qel/battle/controller/DualPlayerLogic.h"

namespace qel {

/// Plays for a player: it looks at the battle in every frame, and sends the same inputs that a person could.
class AutoStrategy {
 public:
  using Send = std::function<Outcome(const BattleInput&)>;
  virtual ~AutoStrategy() = default;
  virtual void step() = 0;
  /// The battle time until which the strategy does nothing, unless something else happens before.
  virtual double restsUntil() const = 0;
  /// Whether the next step() begins a combo.
  virtual bool isAboutToOpen() const = 0;
  /// Goes on for a person whose turn it is: plays something at once, and the rest of the turn as usual. To be called
  /// while the battle still waits for that person.
  virtual void takeOver() = 0;
  bool enabled = true;
};

/// Makes the strategy that the player's setup asks for; null for AIKind::None. The strategy has a random generator of
/// its own and never uses the battle's.
std::unique_ptr<AutoStrategy> makeAutoStrategy(DualPlayerLogic& logic, BattlePlayer& player, std::int64_t seed,
                                               AutoStrategy::Send send);

}  // namespace qel
