#pragma once

#include <string>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/myth/view/MythViews.h"

namespace qel {

class Figure;
class Hero;
struct MythEnemyRow;

/// A closer look at one hero: what he can do, and how much of the player's own comes along with him.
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
  bool isSpare(double combat) const;
  void showOff();
  Figure* _figure = nullptr;
  int _movement = 0;
  Connection _ended;
  bool _moves = false;
};

}  // namespace qel
