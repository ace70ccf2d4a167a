#pragma once

#include <string>
#include <vector>

#include "protocol/Ask.h"

namespace qel {
struct Reward;
}

/// What client and server say to each other about the calendar of the month. It is a house where the player opens one
/// window each day.
///
///   player.checkin
///     begins                the first day of the month, as the number of days since 1970
///     records {window: 1 when a member can open it a second time today, 2 when it is done}
///     signed                the day on which the last window was opened, counted like `begins`
///     sum, step             days that count for the rewards of "MonthSignStep", and how many of these rewards were
///                           taken; both go on when the month changes
namespace qel::protocol::monthsign {

inline const std::string kCheckin = "player.checkin.";

struct SignInReward {
  Written<std::vector<Reward>> rewards;
  FIELDS(rewards)
};
struct Step {
  // The number of days that the reward takes.
  int days = 0;
  FIELDS(days)
};
/// Brings the data up to date.
inline constexpr Ask<> kEnterSignIn{12401};
/// Opens today's window, or opens it again for members.
inline constexpr Ask<Nothing, SignInReward> kGetDailyReward{12402};
inline constexpr Ask<Step, SignInReward> kGetAccReward{12403};

}  // namespace qel::protocol::monthsign
