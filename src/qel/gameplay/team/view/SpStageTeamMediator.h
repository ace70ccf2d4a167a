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

/// The editor of one team. Heroes are dragged from the list onto the field, about it, and off again. A tap adds a hero
/// at the best free place, or takes the hero off.
class SpStageTeamMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void setupView(const EditTeam& data);
  void refreshView() override;
  void onRemove() override;

  bool cheakTeamChange() const { return !(_formation == _saved); }
  /// Saves without a question, and doesn't wait for the answer. An empty team is not saved.
  void autoSaveTeam();

 private:
  struct Spot {
    int number;
    // Where the hero's feet are.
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
  /// The whole team: the edited wave with the saved other ones.
  Team composed() const;
  /// The other waves, whose heroes can't be used in this one.
  Team others() const;
  /// The other wave, from 1, in which the hero stands already; 0 for none.
  int otherFightOf(const std::string& heroId) const;
  bool isAllowed() const;
  EditTeam _data;
  Formation _saved, _formation;
  // The team in use doesn't fit the layout, such as a main team that stands in because none of this kind was saved.
  bool _tooMany = false;
  // Ids of all owned heroes, the strongest first; heroes of other waves come last.
  std::vector<std::string> _heroes;
  std::vector<Spot> _spots;
  std::map<int, Node*> _figures;
  // The hero whom the player is dragging, or "".
  std::string _carried;
  Node* _carriedFigure = nullptr;
};

}  // namespace qel
