#pragma once

#include <functional>
#include <string>

#include "qel/base/Actor.h"

namespace qel {

class RfCard;
struct MiniGameStall;

/// Pairs: opens the card and hands in the pick.
class RfCardSystem : public Actor {
 public:
  using Actor::Actor;

  const RfCard& getRfCard() const;
  /// Calls back when the card is closed again.
  void tryEnter(std::function<void()> callback = {});
  /// Shows what it brought; calls back on success alone.
  void requestRfCardReward(const std::string& cardType, std::function<void()> callback);
  /// What its car on the wheel says.
  MiniGameStall stall() const;
};

}  // namespace qel
