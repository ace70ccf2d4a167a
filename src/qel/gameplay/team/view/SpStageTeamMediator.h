#pragma once

#include <map>
#include <string>
#include <vector>

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/team/Formation.h"
#include "qel/gameplay/team/api.h"

namespace qel {

class BattleGroundCell;
struct Touch;

/// Puts one team in order: heroes are dragged from the company onto the field, about it, and off again. A tap does the
/// same without a choice of place.
class SpStageTeamMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void setupView(const EditTeam& data);
  void refreshView() override;
  void onRemove() override;

  bool cheakTeamChange() const { return !(_formation == _saved); }
  /// Saves without a question, and doesn't wait for the answer. An empty team stays as it was.
  void autoSaveTeam();

 private:
  struct Spot {
    int number;
    // Lies where the hero's feet are.
    Node* node;
  };
  void createField();
  void createBench();
  void showRoster();
  void showTeam();
  void showSpots();
  void showFigure(int cell, const std::string& heroId);

  void onTouchHero(const std::string& heroId, Node& node, const Touch& touch, bool fromRoster);
  void carry(const std::string& heroId, Vec2 at);
  void drop(Vec2 at);
  void putDown();
  int spotAt(Vec2 at) const;
  void toggle(const std::string& heroId);
  void onClickAuto();
  void onClickSave();
  bool isSaved() const { return !_tooMany && !cheakTeamChange(); }

  Formation read() const;
  /// The edited wave among the others.
  Team composed() const;
  /// The others, whose heroes can't be had here.
  Team others() const;
  /// The number of the fight in which somebody plays already; 0 for nobody else's.
  int otherFightOf(const std::string& heroId) const;
  bool isAllowed() const;
  EditTeam _data;
  Formation _saved, _formation;
  // Another kind of team stands in for this one, and not all of it fits.
  bool _tooMany = false;
  // The strongest first; whoever plays in another fight stands behind them.
  std::vector<std::string> _heroes;
  std::vector<Spot> _spots;
  std::map<int, Node*> _figures;
  // Who hangs on the finger.
  std::string _carried;
  Node* _carriedFigure = nullptr;
};

}  // namespace qel
