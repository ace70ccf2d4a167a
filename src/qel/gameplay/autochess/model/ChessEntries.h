#pragma once

#include <string>
#include <vector>

#include "qel/gameplay/autochess/model/AutoChess.h"

namespace qel {

/// What chess cards are sorted and filtered by.
enum class ChessCategory { kStar = 1, kQuality = 2, kType = 3, kSect = 4 };
inline constexpr ChessCategory kChessCategories[] = {ChessCategory::kStar, ChessCategory::kQuality,
                                                     ChessCategory::kType, ChessCategory::kSect};

/// A filter for chess cards. With an empty value all cards pass.
struct ChessCondition {
  ChessCategory type = ChessCategory::kStar;
  std::string value;
  // A text key
  std::string text;
  bool operator==(const ChessCondition&) const = default;
};
/// All filters of a category, in the order in which they are offered.
std::vector<ChessCondition> getChessFactors(ChessCategory category);

/// A card that the player owns, and how many of it.
struct ChessEntry {
  ChessCard card;
  int count = 0;
};
/// The owned cards that pass `filter`, sorted by `sort` first, then by quality and stars, the best first.
std::vector<ChessEntry> getChessEntries(const AutoChess& cards, ChessCategory sort, const ChessCondition& filter);

}  // namespace qel
