#pragma once

#include <functional>

#include "qel/base/Service.h"
#include "qel/gameplay/monthsign/model/MonthSign.h"
#include "qel/gameplay/reward/model/Reward.h"

/// The house of the month, for other features.
namespace qel {

struct OpenMonthSignIn {
  // Once it is gone.
  std::function<void()> closeFunc = {};
};
inline constexpr Popup<OpenMonthSignIn> kMonthSignInView{"MonthSignInView"};

/// What members get twice, and the way to a membership.
inline constexpr Popup<Reward> kMonthSignInRecTipsView{"MonthSignInRecTipsView"};

struct WindowOpened {
  Rewards rewards;
};
inline constexpr Event<WindowOpened> EVT_MONTHSIGNIN_RECEIVE_REWARD_SUC{"EVT_MONTHSIGNIN_RECEIVE_REWARD_SUC"};
/// A new day, with a new window or a new house: an open one closes.
inline constexpr Event<> EVT_MONTHSIGNIN_RESET_DONE{"EVT_MONTHSIGNIN_RESET_DONE"};

/// Opens the house once an evening, and its windows when the player taps them.
class MonthSignInSystem : public Service {
 public:
  explicit MonthSignInSystem(Client& client);

  /// As it stands now; don't keep it.
  MonthSign getMonthSignModel() const { return MonthSign(world()); }
  void requestGetDailyReward();
  void requestGetAccReward(int days, std::function<void(const Rewards&)> callback);
  /// Somebody has become a member on the way from here: today's window opens again, if it is one of those.
  bool receiveVipReward();
  /// Where one becomes a member, or what that still waits for.
  void showMembers() const;
  /// It doesn't open by itself any more today.
  void setSeenToday();

 private:
  void followDays();
  /// Whether the house is still to open by itself today.
  bool isDue() const;
  bool isFoyerQuiet() const;
  /// The first time that the foyer is quiet in the evening.
  void openByItself();
  std::int64_t _day = 0;
  Connection _waiting;
  // At home, since the start of the game.
  bool _hasArrived = false;
};

}  // namespace qel
