#pragma once

#include <string>

/// What client and server say to each other about the house of the month, where each evening lights a window.
///
///   player.checkin
///     month                 a row of "MonthlySign"
///     records {window: 1 when members may open it again today, 2 when that is all}
///     signed                the day of the last, counted from 1970
///     sum, step             evenings towards the steps of "MonthSignStep", over months, and how many steps were taken
namespace qel::protocol::monthsign {

inline const std::string kCheckin = "player.checkin.";

enum Opcode : int {
  kEnterSignIn = 12401,     // {}: brings the data up to date
  kGetDailyReward = 12402,  // {} -> {rewards}: today's window, or the same again for members
  kGetAccReward = 12403,    // {days} -> {rewards}: the step of so many evenings
};

}  // namespace qel::protocol::monthsign
