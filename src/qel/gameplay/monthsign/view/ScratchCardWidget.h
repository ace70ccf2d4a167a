#pragma once

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/activity/model/ScratchersActivity.h"

namespace qel {

/// The card of the day below its soot, on the screen that has "fortune" and "auto". A finger wipes it; who has wiped
/// enough of them may let the next ones wipe themselves.
class ScratchCardWidget : public BaseWidget {
 public:
  ScratchCardWidget(Client& client, Node& view);
  /// There is one today, and whoever runs the game has not closed them.
  static bool isOffered(Client& client);
  /// Today's is still covered.
  static bool isWaiting(Client& client);

  /// After another reward, when the player lets them.
  void wipeByItself();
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
