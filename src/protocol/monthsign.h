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
///     month                 a row of "MonthlySign"
///     records {window: 1 when members may open it again today, 2 when that is all}
///     signed                the day of the last, counted from 1970
///     sum, step             evenings towards the steps of "MonthSignStep", over months, and how many steps were taken
namespace qel::protocol::monthsign {

inline const std::string kCheckin = "player.checkin.";

struct Opened {
  Written<std::vector<Reward>> rewards;
  FIELDS(rewards)
};
struct TakeStep {
  Count days;  // so many evenings
  FIELDS(days)
};
inline constexpr Ask<> kEnterSignIn{12401};                    // brings the data up to date
inline constexpr Ask<Nothing, Opened> kGetDailyReward{12402};  // today's window, or the same again for members
inline constexpr Ask<TakeStep, Opened> kGetAccReward{12403};

}  // namespace qel::protocol::monthsign
