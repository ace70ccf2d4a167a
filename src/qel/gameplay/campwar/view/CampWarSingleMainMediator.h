#pragma once

#include <map>
#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/campwar/controller/CampWarSystem.h"
#include "qel/gameplay/campwar/view/CampWarArmyInfoWidget.h"

namespace qel {

class CampWarCamera;
class CampWarHallWidget;
class CampWarStartOffArmyList;
class CostWidget;

/// The hall that all share: seats to look at, armies to send, and what they have earned.
class CampWarSingleMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  void resumeWithData(const Payload&) override;
  std::string getBackdrop() const override { return {}; }

  // --- for the lesson
  CampWarCamera& camera() const;
  void showAll();
  /// Chooses an army at home, so that the next tap on it shows who is in it.
  void offerTeam();

 private:
  void setMarks();
  void explainOnce();
  void refresh();
  void tick();
  void showSeat();
  void showMarch(int place);
  void choose(int place);
  void askSeat();
  std::string outlook() const;
  /// Foreign seats that an army could march to: the camp's goal first, then the nearest before others; or home.
  std::vector<int> goals() const;
  void proposeSeat();
  void chooseUnasked(int place);
  void propose(std::vector<int> goals);
  bool isOurs(int place) const;
  void chooseArmy(int number);
  /// What keeps the chosen army from going to the chosen seat; "" for nothing.
  std::string whyNot() const;
  void onClickMarch();
  void onClickItem();
  /// "18:00": when the next bell rings.
  std::string bellTime() const;
  /// What the camp has found is unwrapped here, not over a fight or a letter that somebody writes.
  void takeFinds();
  CampWarArmyHandlers ticketHandlers();

  CampWarSystem& _system = get<CampWarSystem>();
  const CampWarGame& _game = _system.getCurrentCampWarGame();
  CampWarHallWidget* _hall = nullptr;
  // A foreign seat that the player has neither chosen nor marched to; -1 for none.
  int _proposed = -1;
  // What is known of the chosen one.
  CampWarCellInfo _seat;
  // The outlook when that was asked.
  std::string _seen;
  CampWarStartOffArmyList* _armies = nullptr;
  CampWarArmyInfoWidget* _tickets = nullptr;
  CostWidget* _cost = nullptr;
  // The one that marches.
  int _army = 1;
  // For a popup to close, or an answer to come.
  bool _findsWait = false;
};

}  // namespace qel
