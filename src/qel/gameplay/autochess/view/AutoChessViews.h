#pragma once

#include <optional>
#include <string>
#include <vector>

#include "qel/gameplay/autochess/api.h"
#include "qel/gameplay/autochess/controller/AutoChessSystem.h"
#include "qel/gameplay/autochess/model/ChessEntries.h"

namespace qel {

// The pages, screens and popups that only Cork Chess itself opens.
inline constexpr InnerView<> kAutoChessChallengeView{"AutoChessChallengeView"};
inline constexpr InnerView<> kAutoChessComposeView{"AutoChessComposeView"};
inline constexpr Popup<> kAutoChessRewardTipsView{"AutoChessRewardTipsView"};
inline constexpr View<> kBattleChessReadyView{"BattleChessReadyView"};

/// A fight that the server has decided already.
struct BattleChessFight {
  int stageId = 1;
  int power = 0;
  std::vector<CorkPiece> fightCards;
  ChessFightResult serverData;
  FIELDS(stageId, power, fightCards, serverData)
};
inline constexpr View<BattleChessFight> kBattleChessFightView{"BattleChessFightView"};

/// Asks whether to turn one more reward card for diamonds.
struct BattleChessBuyCard {
  // The price in diamonds.
  int costNum = 0;
  // The position of the card that the player has tapped, from 1.
  int posIndex = 0;
  FIELDS(costNum, posIndex)
};
inline constexpr Popup<BattleChessBuyCard> kBattleChessBuyCardTipView{"BattleChessBuyCardTipView"};

/// The chosen filter; nothing when the popup was only closed.
struct ChessChecked {
  std::optional<ChessCondition> checkCondition;
};
inline constexpr Popup<None, ChessChecked> kAutoChessComposeCheckView{"AutoChessComposeCheckView"};

/// Asks for the material of one slot. `selectCache` has the materials of all slots so far.
struct ChooseMaterial {
  ChessCard cardData;
  ComposeMaterialType materialType = ComposeMaterialType::kSameId;
  ComposeMaterials selectCache;
};
/// The answer is the chosen card. Its id is empty when none was chosen.
inline constexpr Popup<ChooseMaterial, ChessCard> kAutoChessComposePopupView{"AutoChessComposePopupView"};

}  // namespace qel
