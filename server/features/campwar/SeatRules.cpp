/*
 * Turns table values and a few numbers into the weights, strengths and payments of the Seat War,
 * without keeping any state.
 */
#include "server/features/campwar/SeatRules.h"

#include <algorithm>
#include <cmath>

namespace qel {

double seatTickets(const Value& rules, int level, bool heldByLeader, bool wanted) {
  // Level 0 gives no tickets, so drawSeat() never draws such a seat.
  double tickets = level;
  if (heldByLeader) tickets *= rules["Leader"].number(1);
  if (wanted) tickets *= rules["Wanted"].number(1);
  return tickets;
}

double neighbourStrength(const Value& rules, int step, int missing) {
  const double low = rules["Ladder"].at(0).number(), high = rules["Ladder"].at(1).number();
  const auto steps = static_cast<double>(std::max<std::int64_t>(rules["Company"].integer() - 1, 1));
  const double keener = std::clamp(missing * rules["Keener"].number(), 0.0, rules["KeenerLimit"].number());
  // With a "Ladder" from 0.5 to 1.1 and a "Company" of 4, step 1 gives 0.5 + 0.6 * 1 / 3 = 0.7,
  // before the extra for missing players.
  return low + (high - low) * step / steps + keener;
}

double attributeFactorFor(const Value& rules, int seats) {
  const double from = rules["Seats"].at(0).number(), to = rules["Seats"].at(1).number();
  return 1 + rules["Banner"].number() * std::clamp((from - seats) / (from - to), 0.0, 1.0);
}

double keptAfterWin(const Value& rules, double victor, double loser) {
  const Value& reckoned = rules["Reckoned"];
  const double rate = loser / std::max(1.0, victor);
  // With a "Loss" of 0.5 and a "Power" of 2, a loser half as strong costs 0.125, so 0.875 is kept.
  return std::max(reckoned["Least"].number(),
                  1 - reckoned["Loss"].number() * std::pow(rate, reckoned["Power"].number()));
}

std::int64_t crystalsFor(const Value& rules, std::int64_t left) {
  // Rounds down before the limit applies: 2550 goods at a "Rate" of 100 give 25.
  return std::min(left / std::max<std::int64_t>(1, rules["Rate"].integer()), rules["Limit"].integer());
}

}  // namespace qel
