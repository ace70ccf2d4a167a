/*
 * Turns the player's owned cards into a filtered, sorted list, and offers the filters for it.
 * valuesOf() fixes the order of a category's values, and both the filter choices and the sorting
 * follow it. valueOf() gives a card's value in the same category as text, so the spelling in both
 * must agree for a card to be found.
 */
#include "qel/gameplay/autochess/model/ChessEntries.h"

#include <algorithm>
#include <tuple>

#include "qel/gameplay/develop/model/GameTypes.h"

namespace qel {
namespace {

constexpr int kSects = 8;

std::vector<std::string> valuesOf(ChessCategory category) {
  switch (category) {
    case ChessCategory::kStar:
    case ChessCategory::kQuality:
      return {"5", "4", "3", "2", "1"};
    case ChessCategory::kType:
      return {std::string(HeroType::kDPS), std::string(HeroType::kTank), std::string(HeroType::kGank)};
    case ChessCategory::kSect:
      break;
  }
  std::vector<std::string> sects;
  for (int sect = 1; sect <= kSects; ++sect) sects.push_back("SECT" + std::to_string(sect));
  return sects;
}

std::string valueOf(const AutoChess& cards, const ChessCard& card, ChessCategory category) {
  // Quality belongs to the owned copy and comes from `card`; the other three values come from the
  // config row.
  const auto row = cards.getConfig(card.id);
  switch (category) {
    case ChessCategory::kStar:
      return row["Star"].text();
    case ChessCategory::kQuality:
      return std::to_string(card.quality);
    case ChessCategory::kType:
      return row["Type"].text();
    case ChessCategory::kSect:
      break;
  }
  return row["SectType"].text();
}

}  // namespace

std::vector<ChessCondition> getChessFactors(ChessCategory category) {
  const std::string key = "AutoChessFilterUI_" + std::to_string(static_cast<int>(category)) + "_";
  const bool countsDown = category == ChessCategory::kStar || category == ChessCategory::kQuality;
  std::vector<ChessCondition> factors;
  // Stars and quality end the text key with the value itself, the others with their position from
  // 1. The first star filter gets "AutoChessFilterUI_1_5", the first type filter
  // "AutoChessFilterUI_3_1".
  for (const std::string& value : valuesOf(category))
    factors.push_back({category, value, key + (countsDown ? value : std::to_string(factors.size() + 1))});
  return factors;
}

std::vector<ChessEntry> getChessEntries(const AutoChess& cards, ChessCategory sort, const ChessCondition& filter) {
  std::vector<ChessEntry> entries;
  for (const auto& [id, owned] : cards.getCardsMap()) {
    // Owned cards without a config row are left out, since they have no values to filter or sort
    // by.
    if (cards.getConfig(id).isNull()) continue;
    for (const auto& [quality, count] : owned.getQualities()) {
      const ChessCard card{id, quality};
      if (count > 0 && (filter.value.empty() || valueOf(cards, card, filter.type) == filter.value))
        entries.push_back({card, count});
    }
  }
  const std::vector<std::string> order = valuesOf(sort);
  // Tuples compare from left to right, and the minus signs put high quality and many stars first.
  // A card of the second listed type with quality 5 and 3 stars starts with (1, -5, -3). A value
  // missing from `order` gets the index past its end and sorts last.
  const auto key = [&](const ChessEntry& entry) {
    const auto row = cards.getConfig(entry.card.id);
    return std::make_tuple(std::ranges::find(order, valueOf(cards, entry.card, sort)) - order.begin(),
                           -entry.card.quality, -row["Star"].integer(), row["ShowOrder"].integer());
  };
  std::ranges::sort(entries, [&](const ChessEntry& one, const ChessEntry& other) { return key(one) < key(other); });
  return entries;
}

}  // namespace qel
