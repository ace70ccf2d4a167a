#pragma once

#include <functional>
#include <memory>

#include "common/Random.h"
#include "qel/battle/controller/DualPlayerLogic.h"

namespace qel {

/// Plays for somebody: looks at the battle every frame and sends the same inputs that a person would.
class AutoStrategy {
 public:
  using Send = std::function<Outcome(const BattleInput&)>;
  virtual ~AutoStrategy() = default;
  virtual void step() = 0;
  /// It does nothing before then, unless something happens.
  virtual double restsUntil() const = 0;
  /// Whether its next step opens a scene.
  virtual bool isAboutToOpen() const = 0;
  bool enabled = true;
};

/// The strategy that the setup asks for; null for none. Its draws never touch the battle's.
std::unique_ptr<AutoStrategy> makeAutoStrategy(DualPlayerLogic& logic, BattlePlayer& player, std::int64_t seed,
                                               AutoStrategy::Send send);

}  // namespace qel
