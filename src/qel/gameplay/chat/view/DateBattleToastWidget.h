#pragma once

#include "qel/base/BaseWidget.h"
#include "qel/utils/Countdown.h"

namespace qel {

/// The player's call for a duel waits: how long still, and the way to take it back. It hangs over everything.
class DateBattleToastWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/DateBattleHomeWait.csb";
  /// It goes by itself with the invitation.
  static void show(Client& client);
  DateBattleToastWidget(Client& client, Node& view);

 private:
  void close();
  Countdown _countdown;
};

}  // namespace qel
