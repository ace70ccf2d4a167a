#include "qel/gameplay/adventure/model/AdventureLoad.h"

#include <algorithm>

namespace qel {

AdventureLoad AdventureLoad::at(std::int64_t now, const AdventureRate& rate, const AdventureWatch& watch) const {
  if (rate.seconds <= 0 || now <= time) return *this;
  const auto cyclesUntil = [&](std::int64_t moment) {
    return std::max<std::int64_t>(0, (std::min(moment, now) - time) / rate.seconds);
  };
  const std::int64_t cycles = cyclesUntil(now);
  const std::int64_t watched = std::max<std::int64_t>(0, cyclesUntil(watch.until) - cyclesUntil(watch.from));
  const double grown = amount + rate.amount * (static_cast<double>(cycles) + static_cast<double>(watched) * rate.bonus);
  // After a move to a stop that earns less, more goods can lie on the cart than it holds there. They stay.
  return {std::max(amount, std::min(grown, rate.most)), time + cycles * rate.seconds};
}

}  // namespace qel
