#pragma once

#include <string>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/myth/view/MythViews.h"

namespace qel {

class Figure;
class Hero;
struct MythEnemyRow;

/// The details of one fighter: his skills, and how much he inherits from the player's own hero.
class MythChooseHeroInfoMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const MythHeroInfo& data);
  void onTouchMaskLayer() override {}
  void onBack() override { close(); }

 private:
  void showSkills(const MythEnemyRow& row);
  void showTipWhileHeld(Node& icon, const std::string& name, const std::string& words);
  void showInheritance(const Hero* own);
  bool isTeamStronger(double combat) const;
  void playNextMovement();
  Figure* _figure = nullptr;
  // The movement that the figure shows next, from 0.
  int _movement = 0;
  Connection _ended;
  // Whether a movement runs. Until it ends, taps on the figure are ignored.
  bool _isMoving = false;
};

}  // namespace qel
