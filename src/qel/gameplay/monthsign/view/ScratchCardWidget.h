#pragma once

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/activity/model/ScratchersActivity.h"

namespace qel {

/// The scratch card of the day, on a screen with the nodes "fortune" and "auto". The player scratches it with a finger.
/// After a certain number of cards he can let the next ones be scratched automatically.
class ScratchCardWidget : public BaseWidget {
 public:
  ScratchCardWidget(Client& client, Node& view);
  /// Whether there is a card today, and the server has not switched cards off.
  static bool isOffered(Client& client);
  /// Whether today's card is still covered.
  static bool isWaiting(Client& client);

  /// Scratches today's card automatically, if the player has switched that on.
  void scratchAutomatically();
  /// A card is just being revealed.
  bool isBusy() const { return _busy; }

 private:
  const ScratchersActivity* card() const;
  void refresh();
  void coverUp();
  void reveal(int how);
  void switchAuto();
  void act(int operation, std::function<void(const Value& answer)> done = {});

  bool _begun = false, _busy = false;
};

}  // namespace qel
