#pragma once

#include <map>
#include <optional>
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
  /// A cell or a place on the bench, numbered as in Formation.
  struct Spot {
    int number;
    // The node on which the hero stands; on the bench, the Cell with the hero's icon.
    Node* node;
  };
  void createField();
  void createBench();
  void showRoster();
  void showTeam();
  void showSpots();
  void showFigure(int cell, const std::string& heroId);

  void onTouchHero(const std::string& heroId, Node& node, const Touch& touch, bool fromRoster);
  void drag(const std::string& heroId, Vec2 at);
  void drop(Vec2 at);
  void endDrag();
  int spotAt(Vec2 at) const;
  void toggle(const std::string& heroId);
  void onClickAuto();
  void onClickSave();
  bool isSaved() const { return !_isUnfit && !cheakTeamChange(); }

  /// The edited wave of the team in use. When not all its heroes fit the layout, only those who would fight.
  Formation savedFormation() const;
  /// The whole team: the edited wave with the saved other ones.
  Team wholeTeam() const;
  /// The team with only its other waves, whose heroes can't be used in the edited one.
  Team otherWaves() const;
  /// The other wave, from 1, in which the hero stands already; 0 for none.
  int otherWaveOf(const std::string& heroId) const;
  /// Whether the team in use keeps the rules of its layout.
  bool fitsLayout() const;
  EditTeam _data;
  Formation _saved, _formation;
  // Whether the team in use breaks the rules of its layout. That happens when no team of this type was saved, and the
  // main team is used instead.
  bool _isUnfit = false;
  // Ids of all owned heroes, the strongest first; heroes of other waves come last.
  std::vector<std::string> _heroes;
  std::vector<Spot> _spots;
  std::map<int, Node*> _figures;
  // The hero who is being dragged, or "", and the finger that drags.
  std::string _dragged;
  std::optional<int> _carrier;
  Node* _draggedFigure = nullptr;
};

}  // namespace qel
