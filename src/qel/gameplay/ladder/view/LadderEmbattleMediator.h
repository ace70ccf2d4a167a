#pragma once

#include <map>
#include <string>
#include <vector>

#include "qel/gameplay/ladder/view/LadderStepMediator.h"
#include "qel/gameplay/team/Formation.h"

namespace qel {

struct Touch;

/// Who of the own picks goes on stage, and where. Of the rival's only shadows can be seen. Heroes are dragged between
/// bench and cells; a tap does the same without a choice of place.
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
  /// The better ones first, once somebody comes back from the stage.
  void sortBench();

  void onClickEmbattle();
  void onClickBattle();
  /// Tells the server who stands where; once.
  void enterBattle();
  void tick(int left);
  void askTime();
  bool hasLine() const;
  void showConnectErrorAlert();

  Formation _formation;
  // In the order of the picks at first. Whoever was replaced on stage waits at its end.
  std::vector<std::string> _bench;
  // By cell
  std::map<int, Node*> _figures;
  std::string _carried;
  // The cell under it.
  int _over = 0;
  Node* _carriedFigure = nullptr;
  bool _ready = false;
};

}  // namespace qel
