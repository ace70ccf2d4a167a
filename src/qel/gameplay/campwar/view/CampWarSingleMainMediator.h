#pragma once

#include <map>
#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/campwar/controller/CampWarSystem.h"

namespace qel {

class CampWarHallWidget;

/// The hall that all share: seats to look at, armies to send, and what they have earned.
class CampWarSingleMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  void resumeWithData(const Payload&) override { refresh(); }
  std::string getBackdrop() const override { return {}; }

 private:
  void refresh();
  void tick();
  void showArmies();
  void showArmy();
  void showSeat();
  void choose(int place);
  /// The camp's goal, or the nearest foreign seat when somebody has cut the way there.
  int firstChoice() const;
  void chooseArmy(int number);
  void onClickMarch();
  void onClickAway();
  const CampWarArmy* army() const;
  std::string stateOf(const CampWarArmy& army) const;
  std::string clock(std::int64_t until) const;

  CampWarSystem& _system = get<CampWarSystem>();
  const CampWarGame& _game = _system.getCurrentCampWarGame();
  CampWarHallWidget* _hall = nullptr;
  std::map<std::string, CampWarWay> _ways;  // to the chosen seat
  int _army = 1;
  bool _armyOpen = false;
};

}  // namespace qel
