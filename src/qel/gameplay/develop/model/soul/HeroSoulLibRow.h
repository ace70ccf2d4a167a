#pragma once

#include <map>
#include <string>
#include <vector>

#include "config/Rows.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

/// A row of "HeroSoulLib": a shadow that heroes wear.
struct HeroSoulLibRow {
  static const RowKind kTable;
  // HeroSoulType; the skill bears its name and its effects.
  std::string id, type, soulSkill;
  int star = 1, quality = 1, index = 0, levelMax = 1;
  // 1 for those made from pieces, 2 for heroes' own, 3 for those from the temple.
  int ifHidden = 0;
  // Of heroes who may wear it; without them all.
  std::vector<std::string> limitFlags;
  // What the temple takes for it: money, and what lies in each place.
  struct Price {
    std::string item;
    std::int64_t amount = 0;
    FIELDS(item, amount)
  };
  std::vector<Price> currency;
  Value item1, item2, item3, item4;
  COLUMNS(id, type, soulSkill, star, quality, index, levelMax, ifHidden, limitFlags, currency, item1, item2, item3,
          item4)

  /// The money alone.
  Amounts price() const {
    Amounts price;
    for (const auto& [item, amount] : currency) price.push_back({item, amount});
    return price;
  }
  /// {"Item1": what lies there}; empty for one that is not made in the temple.
  std::map<std::string, Value> recipe() const {
    std::map<std::string, Value> places{{"Item1", item1}, {"Item2", item2}, {"Item3", item3}, {"Item4", item4}};
    std::erase_if(places, [](const auto& place) { return place.second.isNull(); });
    return places;
  }
};

}  // namespace qel
