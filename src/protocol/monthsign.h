#pragma once

#include <string>
#include <vector>

#include "protocol/Ask.h"

namespace qel {
struct Reward;
}

/// What client and server say to each other about the house of the month, where each evening lights a window.
///
///   player.checkin
///     begins                the first day of its month, counted from 1970
///     records {window: 1 when members may open it again today, 2 when that is all}
///     signed                the day of the last one, counted alike
///     sum, step             evenings towards the steps of "MonthSignStep", over months, and how many steps were taken
namespace qel::protocol::monthsign {

inline const std::string kCheckin = "player.checkin.";

struct Present {
  Written<std::vector<Reward>> rewards;
  FIELDS(rewards)
};
struct Step {
  // So many evenings
  int days = 0;
  FIELDS(days)
};
/// Brings the data up to date.
inline constexpr Ask<> kEnterSignIn{12401};
/// Today's window, or the same again for members.
inline constexpr Ask<Nothing, Present> kGetDailyReward{12402};
inline constexpr Ask<Step, Present> kGetAccReward{12403};

}  // namespace qel::protocol::monthsign
