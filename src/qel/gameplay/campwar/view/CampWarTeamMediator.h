#pragma once

#include <optional>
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

/// The player places the heroes of his armies: he taps them, or drags them from the list onto one of six positions.
/// Changes are saved when he chooses another army or leaves the screen.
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
  /// The placed heroes with their health, also when they are not saved yet.
  CampWarArmy placed() const;
  void refresh();
  void showStrength();
  void showBench();

  /// Shows a tip that says why the chosen army can't be changed.
  void tellWhyArmyIsFixed();
  /// False when the hero can't be moved; then a tip says why.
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
  // All heroes: first those of the chosen army, then the others, both by combat.
  std::vector<std::string> _bench;
  // The hero who is being dragged, or "", and the finger that drags.
  std::string _carried;
  std::optional<int> _carrier;
  Node* _figure = nullptr;
  // The hero under the finger can't be moved, and the player was told.
  bool _stays = false;
};

}  // namespace qel
