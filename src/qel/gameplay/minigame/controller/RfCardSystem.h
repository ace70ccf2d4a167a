#pragma once

#include <functional>
#include <string>

#include "qel/base/Actor.h"

namespace qel {

class RfCard;
struct MiniGameState;

/// Opens the daily game Pairs and sends the player's pick.
class RfCardSystem : public Actor {
 public:
  using Actor::Actor;

  const RfCard& getRfCard() const;
  /// Opens the popup of the game. `callback` runs when it is closed.
  void tryEnter(std::function<void()> callback = {});
  /// Sends the picked colour and shows the rewards. Only success calls `callback`.
  void requestRfCardReward(const std::string& cardType, std::function<void()> callback);
  /// What the Fairground's main screen shows of the game.
  MiniGameState state() const;
};

}  // namespace qel
