#pragma once

#include <functional>

#include "qel/base/Service.h"
#include "qel/gameplay/monthsign/model/MonthSign.h"
#include "qel/gameplay/reward/model/Reward.h"

/// The monthly sign-in, shown as a house with a window for each day, for other features.
namespace qel {

struct OpenMonthSignIn {
  // Called when the popup has closed.
  std::function<void()> closeFunc = {};
};
inline constexpr Popup<OpenMonthSignIn> kMonthSignInView{"MonthSignInView"};

/// Tells that members get this reward twice, and leads to the membership.
inline constexpr Popup<Reward> kMonthSignInRecTipsView{"MonthSignInRecTipsView"};

struct WindowOpened {
  Rewards rewards;
};
inline constexpr Event<WindowOpened> EVT_MONTHSIGNIN_RECEIVE_REWARD_SUC{"EVT_MONTHSIGNIN_RECEIVE_REWARD_SUC"};
/// A new day has begun, so an open sign-in popup closes.
inline constexpr Event<> EVT_MONTHSIGNIN_RESET_DONE{"EVT_MONTHSIGNIN_RESET_DONE"};

/// The monthly sign-in: opens its popup once a day, and requests the rewards.
class MonthSignInSystem : public Service {
 public:
  explicit MonthSignInSystem(Client& client);

  /// A snapshot of the present state. Don't keep it.
  MonthSign getMonthSignModel() const { return MonthSign(world()); }
  void requestGetDailyReward();
  void requestGetAccReward(int days, std::function<void(const Rewards&)> callback);
  /// Requests the second reward of today's window, if there is one for this player and he is a member now. Returns
  /// whether there was one.
  bool receiveVipReward();
  /// Opens the screen where players become members, or tells what unlocks it.
  void showMembers() const;
  /// The popup doesn't open by itself any more today.
  void setSeenToday();

 private:
  void followDays();
  /// Whether the popup still has to open by itself today.
  bool isDue() const;
  bool isHomeQuiet() const;
  /// Opens the popup if it is still due, once the home screen has been quiet for a moment.
  void openByItself();
  std::int64_t _day = 0;
  Connection _waiting;
  // The home screen has been shown since the game started.
  bool _hasArrived = false;
};

}  // namespace qel
