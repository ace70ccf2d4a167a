/*
 * Turns amounts into the map kept as "paid" and back; both ways go through merged(), so ids are
 * unique and amounts of zero or less drop out.
 */
#include "qel/gameplay/develop/model/Paid.h"

#include "qel/gameplay/develop/model/hero/Reborn.h"

namespace qel {

Value writePaid(const Amounts& paid) {
  Value written = Value::map();
  for (const Amount& one : merged(paid)) written.set(one.id, one.amount);
  return written;
}

Amounts readPaid(const Value& written) {
  Amounts paid;
  for (const auto& [id, amount] : written.members()) paid.push_back({std::string(id), amount.integer()});
  return merged(paid);
}

// The second piece gets kEquipStar followed by "2"; other types ignore `equipType`.
std::string paidName(std::string_view type, int equipType) {
  return std::string(type) + (type == HeroRebornType::kEquipStar ? std::to_string(equipType) : "");
}

}  // namespace qel
