#pragma once

#include <map>
#include <string>
#include <vector>

#include "config/Rows.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

/// A row of "HeroSoulLib": a soul that heroes wear.
struct HeroSoulLibRow {
  static const RowKind kTable;
  // `type` is a HeroSoulType. The soul has the name and the effects of `soulSkill`.
  std::string id, type, soulSkill;
  int star = 1, quality = 1, index = 0, levelMax = 1;
  // 1 for souls made from pieces, 2 for heroes' fixed souls, 3 for souls from the soul temple.
  int ifHidden = 0;
  // Only heroes with one of these flags may wear the soul; all may when there are none.
  std::vector<std::string> limitFlags;
  // The price in the soul temple: `currency`, and what `item1` to `item4` ask for.
  struct Price {
    std::string item;
    std::int64_t amount = 0;
    FIELDS(item, amount)
  };
  std::vector<Price> currency;
  Value item1, item2, item3, item4;
  COLUMNS(id, type, soulSkill, star, quality, index, levelMax, ifHidden, limitFlags, currency, item1, item2, item3,
          item4)

  /// The currencies of the price, without the items.
  Amounts price() const {
    Amounts price;
    for (const auto& [item, amount] : currency) price.push_back({item, amount});
    return price;
  }
  /// {"Item1": what it asks for}; empty for a soul that isn't made in the soul temple.
  std::map<std::string, Value> recipe() const {
    std::map<std::string, Value> places{{"Item1", item1}, {"Item2", item2}, {"Item3", item3}, {"Item4", item4}};
    std::erase_if(places, [](const auto& place) { return place.second.isNull(); });
    return places;
  }
};

}  // namespace qel
