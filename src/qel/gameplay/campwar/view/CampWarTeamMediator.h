#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/campwar/api.h"
#include "qel/gameplay/campwar/controller/CampWarSystem.h"
#include "qel/gameplay/team/Formation.h"

namespace qel {

class CampWarStartOffArmyList;
class CampWarTeamMatrixWidget;
struct Touch;

/// Who marches in which army. Heroes are tapped or dragged from the bench onto the rugs before the own box; what has
/// changed is saved when another army is chosen or the screen left.
class CampWarTeamMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const CampWarTeam& data);
  void onRemove() override { save(); }
  std::string getBackdrop() const override { return {}; }

 private:
  const CampWarArmy* army() const { return _game.getTeamByIndex(_team); }
  bool isHome() const { return army() && army()->state == CampWarTeamState::kHome; }
  void chooseTeam(int team);
  void read();
  void save();
  /// Those who stand on the rugs, as hurt as they are, whether saved or not.
  CampWarArmy placed() const;
  void refresh();
  void showStrength();
  void showBench();

  /// Why nobody in the chosen army can be moved.
  void tellAway();
  /// False, with a word why, when the hero can't be moved.
  bool mayMove(const std::string& hero);
  void toggle(const std::string& hero);
  void onTouchHero(const std::string& hero, Node& node, const Touch& touch, bool fromBench);
  void onTouchField(Node& node, const Touch& touch);
  void carry(const std::string& hero, Vec2 at);
  void drop(Vec2 at);
  void putDown();

  CampWarSystem& _system = get<CampWarSystem>();
  const CampWarGame& _game = _system.getCurrentCampWarGame();
  CampWarStartOffArmyList* _armies = nullptr;
  CampWarTeamMatrixWidget* _matrix = nullptr;
  int _team = 1;
  Formation _saved, _formation;
  // Those of the chosen army, then the strongest first.
  std::vector<std::string> _bench;
  // Who hangs on the finger.
  std::string _carried;
  Node* _figure = nullptr;
  // The hero under the finger can't be moved, and the player was told.
  bool _stays = false;
};

}  // namespace qel
