#pragma once

#include <functional>
#include <memory>

#include "common/Random.h"
#include "qel/battle/controller/DualPlayerLogic.h"

namespace qel {

/// Plays for a player: looks at the battle every frame and sends the same inputs that a person would.
class AutoStrategy {
 public:
  using Send = std::function<Outcome(const BattleInput&)>;
  virtual ~AutoStrategy() = default;
  virtual void step() = 0;
  /// Battle time before which the strategy does nothing, unless something happens.
  virtual double restsUntil() const = 0;
  /// Whether the next step() begins a combo.
  virtual bool isAboutToOpen() const = 0;
  bool enabled = true;
};

/// The strategy that the setup asks for; null for none. It draws its own random numbers, never the battle's.
std::unique_ptr<AutoStrategy> makeAutoStrategy(DualPlayerLogic& logic, BattlePlayer& player, std::int64_t seed,
                                               AutoStrategy::Send send);

}  // namespace qel
