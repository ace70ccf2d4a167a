#pragma once

#include <string>
#include <vector>

#include "qel/gameplay/autochess/model/AutoChess.h"

namespace qel {

/// What cards are sorted and narrowed by.
enum class ChessCategory { kStar = 1, kQuality = 2, kType = 3, kSect = 4 };
inline constexpr ChessCategory kChessCategories[] = {ChessCategory::kStar, ChessCategory::kQuality,
                                                     ChessCategory::kType, ChessCategory::kSect};

/// One factor that narrows the cards; without a value all of them show.
struct ChessCondition {
  ChessCategory type = ChessCategory::kStar;
  std::string value;
  // A text key
  std::string text;
  bool operator==(const ChessCondition&) const = default;
};
/// All factors of a category, in the order in which they are offered.
std::vector<ChessCondition> getChessFactors(ChessCategory category);

/// So many cards of one kind and quality.
struct ChessEntry {
  ChessCard card;
  int count = 0;
};
/// What the player owns, sorted: by the category first, the better and rarer ones before others.
std::vector<ChessEntry> getChessEntries(const AutoChess& cards, ChessCategory sort, const ChessCondition& filter);

}  // namespace qel
