#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/minigame/view/MiniGameRankView.h"

namespace qel {

class BaseRankRecord;
class PagedList;
class RankList;

/// The ranking of a game: of the club's members, or of all players for a game that runs as an activity.
class MiniGameRankMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ShowMiniGameRank& data);

 private:
  RankList* list() const;
  void ask(int first, int last, std::function<void(std::optional<int>)> came);
  void fill(Node& row, const BaseRankRecord& record);
  /// Fills the player's own row; false when he has none.
  bool fillOwn(Node& row);

  ShowMiniGameRank _data;
};

}  // namespace qel
