#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "qel/gameplay/ladder/view/LadderStepMediator.h"
#include "qel/gameplay/team/Formation.h"

namespace qel {

struct Touch;

/// The player arranges the heroes that he has chosen; of the rival's, only shadows are shown. Heroes are dragged
/// between bench and cells. A tap moves them, too, without a choice of the cell.
class LadderEmbattleMediator : public LadderStepMediator {
 public:
  using LadderStepMediator::LadderStepMediator;
  void enterWithData();

 private:
  void showTeam();
  void showBench();
  void showShadows();
  void onTouchHero(const std::string& hero, Node& node, const Touch& touch);
  void carry(const std::string& hero, Vec2 at);
  void drop(Vec2 at);
  void putDown();
  void toggle(const std::string& hero);
  void previewSwap(int over);
  int cellAt(Vec2 at) const;
  /// Sorts the bench by strength, after a hero has come back to it.
  void sortBench();

  void onClickEmbattle();
  void onClickBattle();
  /// Tells the server who stands where; once.
  void enterBattle();
  void tick(int left);
  void askTime();
  bool isConnected() const;
  void showConnectErrorAlert();

  Formation _formation;
  // The heroes on the bench, at first in the order in which they were chosen. A replaced hero goes to its end.
  std::vector<std::string> _bench;
  // The figures by cell.
  std::map<int, Node*> _figures;
  // The hero who is being dragged, or "", and the finger that drags.
  std::string _carried;
  std::optional<int> _carrier;
  // The cell under the dragged hero; 0 for none.
  int _over = 0;
  Node* _carriedFigure = nullptr;
  bool _ready = false;
};

}  // namespace qel
