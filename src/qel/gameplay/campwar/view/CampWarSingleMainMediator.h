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

/// The main screen of the Seat War: the hall with its seats, the player's armies, and what they have earned.
class CampWarSingleMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  void resumeWithData(const Payload&) override;
  std::string getBackdrop() const override { return {}; }
  bool canComeBack() const override { return true; }

  // --- for the lesson
  CampWarCamera& camera() const;
  void showAll();
  /// Chooses an army at home, so that the next tap on it shows who is in it. False if all are away.
  bool offerTeam();

 private:
  /// Names the nodes to which the lesson points.
  void setMarks();
  void explainOnce();
  void refresh();
  void tick();
  void showSeat();
  void showMarch(int place);
  void choose(int place);
  /// Asks the server for the odds and the latest fights of the chosen seat.
  void requestSeat();
  /// A text of everything on which the odds of a march to the chosen seat depend. When it changes, the server is asked
  /// for the odds again.
  std::string oddsBasis() const;
  bool mayPropose(int place) const;
  /// Whether another seat should be proposed: the player's camp has taken the proposed one or marches there, or the
  /// army for which it was meant is home again.
  bool isProposalOver() const;
  /// Chooses a seat for the player that his army can probably take.
  void proposeSeat();
  /// Chooses a seat that the player has not tapped.
  void showProposal(int place);
  /// A seat, and the chance of the chosen army to take it; 0 for none.
  struct Prospect {
    int place, chance;
  };
  /// Proposes the first of these seats that the army will probably take, else the one with the best chance. `best` is
  /// the best of those that were asked about before.
  void propose(std::vector<int> seats, Prospect best = {});
  void chooseArmy(int number);
  /// What keeps the chosen army from going to the chosen seat; "" for nothing.
  std::string whyNoMarch() const;
  /// The health from 0 to 1 that an army needs to march.
  double leastHealth() const;
  void onClickMarch();
  void onClickItem();
  /// Whether the player's store has oil for a step or more: that of an army which came too late waits there.
  bool hasOilForMarch() const;
  /// When the next bell rings and camps are rewarded for marked seats, as "18:00".
  std::string bellTime() const;
  /// Takes and shows the player's share of what his camp has found under seats, but only when nothing covers this
  /// screen, such as a fight or a letter that the player writes.
  void takeFoundRewards();
  CampWarArmyHandlers armyHandlers();

  CampWarSystem& _system = get<CampWarSystem>();
  const CampWarGame& _game = _system.getCurrentCampWarGame();
  CampWarHallWidget* _hall = nullptr;
  // The seat that the screen has proposed; -1 once the player has chosen one or has marched.
  int _proposed = -1;
  // Counts the searches for a seat to propose, because a new one ends the one before.
  int _search = 0;
  // The player has chosen the seat himself, so it stays chosen.
  bool _isTapped = false;
  // What the server has told of the chosen seat.
  CampWarCellInfo _seat;
  // What oddsBasis() returned when the server was last asked about the chosen seat. Once it returns something else, the
  // odds in `_seat` are out of date.
  std::string _seatOddsBasis;
  CampWarStartOffArmyList* _armies = nullptr;
  CampWarArmyInfoWidget* _armyInfos = nullptr;
  CostWidget* _cost = nullptr;
  // The number of the chosen army.
  int _army = 1;
  // Finds are shown once a popup has closed, a lesson is over or an answer has come.
  bool _findsWait = false;
};

}  // namespace qel
