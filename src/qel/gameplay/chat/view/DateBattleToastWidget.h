#pragma once

#include "qel/base/BaseWidget.h"
#include "qel/utils/Countdown.h"

namespace qel {

/// Stands above all screens while the player's invitation to a duel waits. Shows the time left and a button to cancel.
class DateBattleToastWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/DateBattleHomeWait.csb";
  /// The widget closes by itself when the invitation is over.
  static void show(Client& client);
  DateBattleToastWidget(Client& client, Node& view);

 private:
  void close();
  Countdown _countdown;
};

}  // namespace qel
