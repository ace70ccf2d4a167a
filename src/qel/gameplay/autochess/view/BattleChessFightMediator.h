#pragma once

#include <set>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/autochess/view/AutoChessViews.h"

namespace qel {

class Clip;

/// Shows a fight whose winner the server has already decided. When the run is over, the player turns reward cards:
/// three for free, more for diamonds.
class BattleChessFightMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const BattleChessFight& data);
  void onBack() override;

 private:
  bool isFinalStage() const;
  bool won() const { return _data.serverData.win == 1; }
  void showCorks();
  void runEntrance();
  void runAttack();
  void hitBoss();
  void endAttack();
  void knockOut(Node& place, bool boss);
  void showOutcome();
  void showPower();

  void closeOutcome();
  void showRewardCards();
  void onClickCard(int position);
  void turnCard(int position, const ChessCard& reward);
  void showCosts();
  int nextCardPrice() const;
  void leave();

  BattleChessFight _data;
  const AutoChess& _cards = get<AutoChessSystem>().getAutoChess();
  const AutoChessFight& _game = get<AutoChessSystem>().getAutoChessFight();
  // The nodes of the player's corks.
  std::vector<Node*> _places;
  // The power that the boss has left, and his power at the start.
  double _bossPower = 0, _bossFullPower = 0;
  // Reward cards turned so far.
  int _turned = 0;
  // The positions of these cards, from 1.
  std::set<int> _turnedPositions;
};

}  // namespace qel
