#pragma once

#include <optional>
#include <string>
#include <vector>

#include "qel/gameplay/autochess/api.h"
#include "qel/gameplay/autochess/controller/AutoChessSystem.h"
#include "qel/gameplay/autochess/model/ChessEntries.h"

namespace qel {

// The pages of Cork Chess, its table and its popups. Nobody else opens them.
inline constexpr InnerView<> kAutoChessChallengeView{"AutoChessChallengeView"};
inline constexpr InnerView<> kAutoChessComposeView{"AutoChessComposeView"};
inline constexpr Popup<> kAutoChessRewardTipsView{"AutoChessRewardTipsView"};
inline constexpr View<> kBattleChessReadyView{"BattleChessReadyView"};

/// A fight that the server has decided already.
struct BattleChessFight {
  int stageId = 1;
  int power = 0;
  std::vector<CorkPiece> fightCards;
  AccountsFinished serverData;
  FIELDS(stageId, power, fightCards, serverData)
};
inline constexpr View<BattleChessFight> kBattleChessFightView{"BattleChessFightView"};

/// Another reward card, for Prisms.
struct BattleChessBuyCard {
  int costNum = 0;
  int posIndex = 0;
  FIELDS(costNum, posIndex)
};
inline constexpr Popup<BattleChessBuyCard> kBattleChessBuyCardTipView{"BattleChessBuyCardTipView"};

/// Without a condition the popup was only closed.
struct ChessChecked {
  std::optional<ChessCondition> checkCondition;
};
inline constexpr Popup<None, ChessChecked> kAutoChessComposeCheckView{"AutoChessComposeCheckView"};

struct ChooseMaterial {
  ChessCard cardData;
  ComposeMaterialType materialType = ComposeMaterialType::kSameId;
  ComposeMaterials selectCache;
};
/// The chosen card; without an id none was.
inline constexpr Popup<ChooseMaterial, ChessCard> kAutoChessComposePopupView{"AutoChessComposePopupView"};

}  // namespace qel
