#pragma once

#include <vector>

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/autochess/view/AutoChessViews.h"

namespace qel {

class TableView;

/// The page of the player's cards, where three cards are composed into a better one.
class AutoChessComposeMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void enterWithData();
  void refreshView() override;

 private:
  const ChessEntry* selected() const;
  /// Sorts and filters the cards anew. Selects `wanted` if it is still listed, or without `wanted` the first card.
  void refreshEntries(const ChessCard* wanted = nullptr);
  void select(int row);
  void showSelected();
  void showBestCard(const ChessCard& card);
  void showCompose(const ChessCard& card);
  void showMaterials(const ChessCard& card);
  void showSlot(ComposeMaterialType type, const ChessCard& card);
  void onClickFilter();
  void onClickSlot(ComposeMaterialType type);
  void onClickCompose();
  void onComposed(const ChessCard& card);
  void slideIn();

  const AutoChess& _cards = get<AutoChessSystem>().getAutoChess();
  TableView* _grid = nullptr;
  ChessCategory _sort = ChessCategory::kStar;
  ChessCondition _filter;
  std::vector<ChessEntry> _entries;
  // The selected row of _entries, from 1; 0 for none.
  int _selected = 0;
  ComposeMaterials _materials;
  // The animation of composing is running.
  bool _isComposing = false;
};

}  // namespace qel
