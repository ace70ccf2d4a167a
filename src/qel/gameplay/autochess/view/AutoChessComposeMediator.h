#pragma once

#include <vector>

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/autochess/view/AutoChessViews.h"

namespace qel {

class TableView;

/// The player's cards, and the press that makes one better card of three.
class AutoChessComposeMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void enterWithData();
  void refreshView() override;

 private:
  const ChessEntry* selected() const;
  /// Sorts and narrows the cards anew, and chooses the first, or the wanted one if it still shows.
  void refreshEntries(const ChessCard* wanted = nullptr);
  void select(int row);
  void showSelected();
  void showTop(const ChessCard& card);
  void showCompose(const ChessCard& card);
  void showMaterials(const ChessCard& card);
  void showSlot(ComposeMaterialType type, const ChessCard& card);
  void onClickFilter();
  void onClickSlot(ComposeMaterialType type);
  void onClickCompose();
  void onComposed(const ChessCard& card);
  void runEnter();

  const AutoChess& _cards = get<AutoChessSystem>().getAutoChess();
  TableView* _grid = nullptr;
  ChessCategory _sort = ChessCategory::kStar;
  ChessCondition _filter;
  std::vector<ChessEntry> _entries;
  // From 1; 0 for none.
  int _selected = 0;
  ComposeMaterials _materials;
  bool _pressing = false;
};

}  // namespace qel
